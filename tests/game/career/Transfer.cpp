/*
 * Plays the signing of a new club through the real windows: choosing a club, signing, taking a
 * number, and the scene that leads to the poster of the next match. TransferGame brings the career
 * to a given progress with ArriveAt, and its helpers then press, read and photograph whatever
 * window is in front. Progress, club, number and purchases live in the save, which is why several
 * tests call StartAgain in the middle and expect to go on from the same place. Further tests cover
 * videos, impatient taps, the loyalty achievement and the windows that show a season's standing.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/avatar/catalogue/AvatarSave.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/dressing/AppearanceData.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/career/WindowID.h"
#include "game/career/transfer/ClubOffer.h"
#include "game/career/transfer/UI_ClubSlice.h"
#include "game/career/transfer/UI_NumberCard.h"
#include "game/career/transfer/UI_Transfer.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardConfig.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Canvas.h"
#include "tests/game/OpenedGame.h"
#include "tests/game/shop/Adverts.h"
#include "tools/common/OwnContent.h"
#include "tools/robot/Eyes.h"

namespace {

/// A named hero who has taken every first offer so far, and pays with tickets.
class TransferGame : public OpenedGame {
public:
    // The name counts as entered, since otherwise taking a number leads to the window that asks
    // for it. Nine tickets pay for the purchases; a test that wants videos sets them to 0.
    explicit TransferGame(const Device& device = {}) : OpenedGame(device) {
        ReachStartPage();
        PlayerSetting::SetNationality("England");
        PZ::GameData::SetHeroName("Kessler");
        PlayerSetting::SetHeroNameInputted(true);
        PZ::ABTest::SetRemoteValue("subpackage_download_remind", "10000;0");
        RewindCoinData::SetCount(9);
        EasySave::SetInt("champion_road_start", 1);   // its announcement would take the place of a poster
        EasySave::SetInt("champion_road_end", 1);
    }

    /// The first match of a season that asks for that.
    static int FirstScene(int season,
                          bool PZ::GameData::Scene::*kind = &PZ::GameData::Scene::IsFirstFormalSeasonMatch) {
        // Takes the first match in table order whose season is not earlier than the given one, so
        // a season without such a match yields one of a later season. There must be one, as the
        // result is read at once.
        const auto& scenes = PZ::GameData::GetScenes();
        return std::ranges::find_if(
                   scenes, [&](const auto& scene) { return scene.SeasonId >= season && scene.*kind; })
            ->Id;
    }
    // Walks up one step at a time, as every season passed on the way needs its club signed and its
    // award targets set. The loop ends before the given progress is handled itself, so the choice
    // that is due there is still open when the window comes up. It only goes forward: a progress
    // already reached leaves the career as it is.
    void ArriveAt(int progress) {
        for (; GameProgress::RawProgress() < progress;
             GameProgress::SetProgress(GameProgress::RawProgress() + 1))
            if (SceneHelper::SignFirstOffer())
                PZ::SeasonAwardManager::InitSeasonAward(GameProgress::SeasonID());
        LocalDataBase::SetTourChestProgress(progress);
        Arrive();
    }
    /// All that is not in the save is gone, as after a kill.
    void StartAgain() {
        // Windows and the tour scene are removed while the save stays, so whatever is seen after
        // Arrive was restored from it.
        Common::ViewManager::Instance().CloseAllWindow(false);
        SceneHelper::UnLoadScene(ScenePath::LevelTour);
        Step(3);
        Arrive();
    }
    // The path is relative to the window in front at this moment. The wait after the click gives a
    // following window time to appear; a test that needs quick taps uses Click instead.
    void Press(const std::string& path) {
        Click(Window().Path() + "/" + path);
        Wait(0.6);
    }
    void ChooseFirst() { Press("List/Content/" + Window().AllBelow<rt::Toggle>()[0]->Name()); }
    /// Gives the number; takes the first open card without one.
    int TakeNumber(int wanted = 0) {
        // The cards need time to be dealt and turned before one can be pressed.
        Wait(2);
        for (const UI_NumberCard* card : Window().AllBelow<UI_NumberCard>()) {
            const int number = card->Number();
            // A card with number 0 is still locked. With wanted at 0 any open card will do;
            // otherwise the search goes on to the one asked for, and throws if that is not open.
            if (number == 0 || (wanted && number != wanted)) continue;
            Press("Choosing/Grid/" + card->Name());
            Press("Confirm");
            Wait(0.6);
            Picture("number_" + std::to_string(number));
            // The number is confirmed twice: the first press leads to a further step, and this one
            // settles it.
            Press("Confirm");
            return number;
        }
        throw rt::Error("no such number");
    }
    // Gives the shown names from top to bottom, so that comparing two lists also compares their
    // order. A locked club appears under the text of its slice.
    std::vector<std::string> Offers() const {
        std::vector<std::string> names;
        for (const rt::Toggle* slice : Window().AllBelow<rt::Toggle>())
            names.push_back(TextOf(slice->Owner().Path() + "/Name"));
        return names;
    }
    bool Shows(const std::string& path) const { return Window().Find(path)->IsActive(); }
    // The window alone is not enough: the canvas of the tour must be enabled as well, so that the
    // scene played in between has given the screen back.
    [[nodiscard]] bool ReachPoster() {
        return WaitUntil([] { return robot::WindowName().starts_with("MatchInfo"); }) &&
               Find("Tour").Get<rt::Canvas>()->IsEnabled();
    }
    // Looked up anew on each call, because a press may have put another window in front. A
    // reference kept over such a change would belong to the old one.
    static rt::Object& Window() { return Common::ViewManager::Instance().GetCurrentWindow()->Owner(); }

private:
    void Arrive() {
        SceneHelper::SwitchToMainMenu();
        // A failure here returns only from Arrive and not from the test that called it. Both the
        // window for clubs and the one for numbers have names that begin like this.
        ASSERT_TRUE(WaitUntil([] { return robot::WindowName().starts_with("Choose"); }));
        Wait(1);
    }
};

}   // namespace

TEST(Transfer, FixesTheSeasonsTargetsAndEndsInTheNewShirt) {
    const OwnContent content(BUILD_DIR "/content");
    const std::string tables = "Assets/GameData/excels/";
    // These tables are replaced before the game starts, so it loads them from the beginning. Their
    // small round values let the expected targets be worked out by hand.
    content.Replace(
        tables + "SeasonAwardTarget_1.csv",
        "SeasonID,GoldenBootBaseTarget,GoldenBootMinTarget,GoldenBootMaxTarget,GoldenGlobeBaseTarget,"
        "GoldenGlobeMinTarget,GoldenGlobeMaxTarget\n3,8,1,99,40,1,99\n4,10,6,20,50,30,80\n");
    content.Replace(tables + "GoldenGlobeScore_1.csv", "ScoreType,ScoreValue\nHeroGoal,4\n");
    content.Replace(tables + "TeamHonorScore_1.csv", "CompetitionID,ScoreValue\nDefaultTeamHonor,0\n");
    content.Replace(tables + "GoldenBootDynamicAdjust_1.csv", "GapMin,GapMax,TargetAdjust\n5,9,2\n");
    content.Replace(tables + "GoldenGlobeDynamicAdjust_1.csv", "GapMin,GapMax,TargetAdjust\n10,100,5\n");
    TransferGame game({.content = content.folder});
    const std::string club = PZ::GameData::GetClubByIndex(12)->Id;
    // Needs the Id of club 12, which is known only after the game has loaded its clubs. The award
    // tables are therefore read again with Init below.
    content.Replace(tables + "GoldenGlobeClubAdjust_1.csv", "TargetAdjust,ClubID_1\n4," + club + "\n");
    PZ::SeasonAwardConfig::Init();
    game.ArriveAt(61);
    // Set after ArriveAt, which itself initialises the awards of the seasons it passes and could
    // replace this value.
    EasySave::SetString("season_award_target_3", "9;45;48");
    std::vector<int> goals(60);
    // A single record within the third season carries all 15 goals, worth 15 * 4 = 60 points for
    // the globe.
    goals[50] = 15;
    LocalDataBase::SetHeroGoalRecords(goals);
    // Number 9 must be in the list and among the cards open at first, as TakeNumber throws if it
    // can't find it.
    const_cast<PZ::GameData::Season*>(PZ::GameData::GetSeasonById(4))->NumberChoice = {8, 9, 10, 1, 2,
                                                                                       3, 4, 5,  6};

    EasySave::SetString("season_club", club);
    // Called directly, so the club is 12 whatever the window happens to offer.
    game.Find("Tour").Get<UI_Transfer>()->OnChooseClub({.clubIndex = 12});
    // The numbers fit like this. Boot: 9 from last season, plus 10 - 8 for the higher base, plus 2
    // because 15 goals beat the target by 6, makes 13. Globe: 48 + (50 - 40) + 5 = 63, and 63 less
    // the club's 4 is 59. The 60 points lie 15 above 45 and 12 above 48, both in the row from 10
    // to 100. No limit is touched.
    EXPECT_EQ(EasySave::GetString("season_award_target_4", ""), "13;59;63");
    // The pending number is kept in the save until one is taken, and is back at 0 below.
    EXPECT_EQ(LocalDataBase::NeedPickNumber(), 2);
    game.TakeNumber(9);

    EXPECT_EQ(AvatarSave::GetAvatarID(Srv::coat_number, false), 9);
    EXPECT_EQ(PlayerSeasonDataSave::GetClubNumberInSeason(4), 9);
    EXPECT_EQ(LocalDataBase::NeedPickNumber(), 0);
    EXPECT_EQ(robot::SceneNames(), "LevelTour+" + SceneSetting::currentStadiumName() + "+Joggling");
    game.Wait(1);
    game.Picture("juggling");
    EXPECT_TRUE(game.ReachPoster());
    EXPECT_EQ(robot::SceneNames(), "LevelTour");
}

TEST(Transfer, TheShirtThatHeHoldsUpFollowsHisName) {
    TransferGame game;
    game.ArriveAt(41);
    game.Find("Tour").Get<UI_Transfer>()->OnChooseClub({.clubIndex = 12});
    game.TakeNumber();
    ASSERT_EQ(robot::SceneNames(), "LevelTour+transfer_player");
    game.Wait(2.2);
    const rt::Object& shirt = game.Find("shirt_back");
    // Reads the texture afresh on each call, so the same expression gives the print before and
    // after the change of name.
    const auto print = [&] { return shirt.Get<rt::Renderer>()->materials[0]->values.GetTexture("_MainTex"); };
    const auto signedAs = print();
    game.Picture("held_shirt");

    PZ::GameData::SetHeroName("Tarrow");
    game.Step();
    game.Picture("held_shirt_renamed");
    // Both must exist, as a missing texture would also count as different in the next check.
    ASSERT_TRUE(signedAs && print());
    EXPECT_NE(print(), signedAs);
    EXPECT_EQ(shirt.Get<AppearanceData>()->KitInfo.Coat.MainColor,   // he himself wears the away kit
              TeamAvatarHelper::GetTeamKitPathInfo(PZ::GameDataEffective::Now().GetMyClub()->AvatarId)
                  .Coat.MainColor);
}

TEST(Transfer, GoesOnAfterARestartWithWhatWasBought) {
    TransferGame game;
    game.ArriveAt(game.FirstScene(3));
    const std::string before = EasySave::GetString("season_club", "");
    const auto offered = game.Offers();
    game.Picture("offers");
    // The first club is still locked and shows this text in place of its name; the real name
    // appears after the unlocking.
    EXPECT_EQ(offered[0], "Legend club");
    EXPECT_FALSE(game.Shows("Page/Bottom/Sign"));
    game.Window().Find("Page/Bottom/Sign")->Get<rt::Button>()->Clicked.Raise();   // with nothing chosen
    game.PressBack();
    // Neither the raised click on the hidden button nor the way back may have signed anything.
    EXPECT_EQ(EasySave::GetString("season_club", ""), before);
    game.StartAgain();
    EXPECT_EQ(game.Offers(), offered);

    game.Press("List/Content/" + game.Window().AllBelow<rt::Toggle>()[0]->Name() + "/Unlock");
    game.Picture("unlocked");
    game.Press("Page/Bottom/Add");
    const auto more = game.Offers();
    game.Picture("added");
    // Adding brings at least four clubs more than were there before.
    EXPECT_GT(more.size(), offered.size() + 3);
    game.StartAgain();
    EXPECT_EQ(game.Offers(), more);
    // Unlocking and adding cost one ticket each: 9 - 2 = 7. Coming back after the restart costs
    // nothing.
    EXPECT_EQ(RewindCoinData::Count(), 7);

    // Nothing is chosen after the restart, so this signs for the club already selected, which is
    // the unlocked one at the top.
    game.Press("Page/Bottom/Sign");
    EXPECT_EQ(PZ::GameData::GetString(PZ::GameData::MySeasonClub()->NameStr), more[0]);
    // The purchase belongs to this one choice and is cleared by signing, so it can't carry over
    // into the next season.
    EXPECT_FALSE(LocalDataBase::ChooseClubAdded());
    game.Wait(2);
    game.Picture("lockers");
    game.Press("Choosing/Offers/Row/More");
    game.StartAgain();
    game.Wait(2);
    // Of nine cards three were open and three were bought, so three are still locked. Were the
    // purchase lost in the restart, there would be six.
    EXPECT_EQ(std::ranges::count(game.Window().AllBelow<UI_NumberCard>(), 0, &UI_NumberCard::Number), 3);
    game.Press("Choosing/Offers/Row/More");
    game.Wait(2);
    game.Picture("nine");
    game.Press("Choosing/Offers/Row/All captain");
    game.Wait(2);
    game.Picture("captains");
    const int number = game.TakeNumber();
    game.Wait(2.6);
    game.Picture("new_shirt");

    EXPECT_TRUE(game.ReachPoster());
    EXPECT_EQ(PlayerSeasonDataSave::GetClubNumberInSeason(3), number);
    EXPECT_EQ(EasySave::GetInt("is_club_captain_s3", 0), 1);
}

TEST(Transfer, WaitsForTheAnswerWhetherHeLeavesTheGame) {
    TransferGame game;
    game.ArriveAt(TransferGame::FirstScene(3));
    // ArriveAt was needed to sign the earlier seasons, but it ends with the window already open.
    // So the tour is taken down again and entered without Arrive, which would wait for that
    // window.
    Common::ViewManager::Instance().CloseAllWindow(false);
    SceneHelper::UnLoadScene(ScenePath::LevelTour);
    game.Step(3);
    rt::Settings::Delete("SeasonTourAnimated3");   // while that runs, he can ask
    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(game.Reach("Tour"));
    game.Wait(1);
    game.PressBack();
    // Long enough for the animation to end: the question must still be in front, and the choice of
    // clubs may only follow once it is closed.
    game.Wait(8);
    ASSERT_EQ(robot::WindowName(), "ExitGameSimple");
    game.PressBack();
    EXPECT_TRUE(game.WaitUntil([] { return robot::WindowName().starts_with("ChooseSeasonClub"); }));
}

TEST(Transfer, AClubThatWasScrolledAwayComesBackBeforeItIsSigned) {
    TransferGame game;
    PZ::ABTest::SetRemoteValue("transfer_choose_club_new", "0");   // all open
    game.ArriveAt(game.FirstScene(3));
    const std::string before = EasySave::GetString("season_club", ""), first = game.Offers()[0];
    game.ChooseFirst();
    // Moves the chosen club out of view, while it stays chosen.
    game.Drag({540, 500}, {540, 1500});
    game.Wait(1.5);
    game.Picture("scrolled");
    const std::string sign = game.Window().Path() + "/Page/Bottom/Sign";
    // Click comes without the pause of Press, so the second tap falls while the list is still
    // moving back. Both together may do no more than show the club again.
    for (int tap = 0; tap < 2; ++tap) game.Click(sign);   // in a hurry
    game.Wait(1);
    game.Picture("back");
    ASSERT_EQ(robot::WindowName(), "ChooseSeasonClubSimple1");
    EXPECT_EQ(EasySave::GetString("season_club", ""), before);
    // Only now, with the club in view, does the same button sign.
    game.Click(sign);
    EXPECT_EQ(PZ::GameData::GetString(PZ::GameData::MySeasonClub()->NameStr), first);
}

TEST(Transfer, HeSignsOnlyForAClubThatHeHasChosenAndSeen) {
    TransferGame game;
    PZ::ABTest::SetRemoteValue("transfer_choose_club_new", "0");
    game.ArriveAt(game.FirstScene(3));
    auto& windows = Common::ViewManager::Instance();
    windows.CloseAllWindow(false);
    // Without this the shirts could be ready from the first visit, and the check that some are
    // still awaited would fail.
    ProfilePicGenerater::Instance().ForgetMenus();
    windows.OpenWindow(Common::WindowID::Win_ChooseSeasonClubSimple1, std::any(game.FirstScene(3)));
    game.Step();
    const auto slices = game.Window().AllBelow<UI_ClubSlice>();
    ASSERT_TRUE(std::ranges::any_of(slices, &UI_ClubSlice::AwaitsShirt));
    game.Picture("shirts_to_come");
    // Nothing is chosen yet, so there is nothing to sign for.
    EXPECT_FALSE(game.Shows("Page/Bottom/Sign"));
    const std::string sign = game.Window().Path() + "/Page/Bottom/Sign";
    game.Click(slices[0]->Owner().Path());
    // Follows the choice at once, while shirts are still being made; the window has to stay open.
    game.Click(sign);
    ASSERT_EQ(robot::WindowName(), "ChooseSeasonClubSimple1");
    // The slices found earlier remain valid here, because the window has not changed since.
    ASSERT_TRUE(game.WaitUntil([&] { return std::ranges::none_of(slices, &UI_ClubSlice::AwaitsShirt); }));
    game.Wait(1.1);
    game.Click(sign);
    EXPECT_NE(robot::WindowName(), "ChooseSeasonClubSimple1");
}

TEST(Transfer, WhoeverTapsHisChoiceAgainKeepsIt) {
    TransferGame game;
    game.ArriveAt(game.FirstScene(1));
    // The second round taps a club that is already chosen. A plain toggle would switch off, and
    // the button for signing would vanish.
    for (int tap = 0; tap < 2; ++tap) {
        game.ChooseFirst();
        EXPECT_TRUE(game.Shows("Page/Bottom/Sign"));
        game.Wait(2);   // he waits for something to happen
    }
    game.Press("Page/Bottom/Sign");
    game.Wait(2.5);
    const auto cards = game.Window().AllBelow<UI_NumberCard>();
    const auto press = [&](bool isOpen) {
        // Finds the first card that is open, or the first that is locked, by whether it has a
        // number. Repeated calls meet the same card as long as nothing is bought.
        const auto found =
            std::ranges::find_if(cards, [&](const auto* card) { return (card->Number() != 0) == isOpen; });
        game.Press("Choosing/Grid/" + (*found)->Name());
        game.Wait(2);
    };
    for (int tap = 0; tap < 2; ++tap) {
        press(true);
        EXPECT_TRUE(game.Shows("Confirm"));
    }
    // A locked card can't be confirmed, so the choice gives way to the offer to open more.
    press(false);
    EXPECT_FALSE(game.Shows("Confirm"));
    EXPECT_TRUE(game.Shows("Choosing/Offers/Row/More")) << "the way back to the video";
}

TEST(Transfer, AVideoOpensMoreLockersOnlyWhenItWasSeenToItsEnd) {
    TransferGame game;
    StartAdverts(game);
    // Without tickets the button has to show a video. The script then answers the first one with a
    // mere closing and the second with a reward before it closes.
    RewindCoinData::SetCount(0);
    game.Script(
        "ads.rewarded.show: opened; closed after 1\nads.rewarded.show: opened; earned; closed after 1");
    game.ArriveAt(game.FirstScene(1));
    game.ChooseFirst();
    game.Press("Page/Bottom/Sign");
    // Six of nine cards stay locked after the video that was broken off, and three after the one
    // that was earned.
    for (const int locked : {6, 3}) {
        game.Wait(2);
        game.Press("Choosing/Offers/Row/More");
        game.Wait(2.5);
        EXPECT_EQ(std::ranges::count(game.Window().AllBelow<UI_NumberCard>(), 0, &UI_NumberCard::Number),
                  locked);
    }
    // Two videos were shown, but only the rewarded one counts.
    EXPECT_EQ(EasySave::GetInt("video_vurire_count", 0), 1);
}

TEST(Transfer, AStayIsSignedAtTheDeskAndTheNationOnlyAsksForANumber) {
    TransferGame game;
    PZ::ABTest::SetRemoteValue("transfer_choose_club_new", "2");
    game.ArriveAt(game.FirstScene(2));
    // Read before anything is signed, since MySeasonClub changes with it. He plays for a reserve
    // side here, and staying means moving up to its mother club.
    const std::string mother = PZ::GameData::MySeasonClub()->MotherClubId;
    const auto offered = game.Offers();
    const std::string bottom = game.Window().Path() + "/Page/Bottom/";
    game.Click(bottom + "Refresh");
    game.Click(bottom + "Sign");   // takes its place: a double tap must not sign for the first of the clubs
    game.Wait(0.6);
    // Other clubs show that the refresh was carried out, and that the quick second tap did not
    // leave the window.
    EXPECT_NE(game.Offers(), offered);
    const char* const further = "Page/Bottom/More/Further";
    EXPECT_TRUE(game.Shows(further));
    const auto corners = rt::UiBox::Of(*game.Window().Find(further)).WorldCorners();
    const rt::UiBox& clubs = rt::UiBox::Of(*game.Window().Find("List/Content"));
    // Corners 0 and 2 lie opposite each other, so their average is the middle of the button that
    // leads further down the list.
    const rt::Vec2 sign{(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    // A drag that begins on the button must still move the list beneath it. A distance of 100 has
    // to shift it by more than 50.
    game.Drag(sign, sign + rt::Vec2{0, 100});
    EXPECT_GT(clubs.AnchoredPosition().y, 50);
    // Pulls back further than the list was moved, so it must come to rest at its start again and
    // not beyond it.
    game.Drag(sign, sign - rt::Vec2{0, 300});
    game.Wait(1);
    EXPECT_NEAR(clubs.AnchoredPosition().y, 0, 1);
    // The same spot, touched without a drag, works as a button; it disappears once the list has
    // moved down.
    game.Tap(sign);
    game.Wait(1);
    EXPECT_FALSE(game.Shows(further));
    game.Press("List/Content/Stay");
    game.Picture("stay");
    game.Press("Page/Bottom/Sign");
    EXPECT_EQ(PZ::GameData::MySeasonClub()->Id, mother);
    const int clubNumber = game.TakeNumber();
    EXPECT_EQ(robot::SceneNames(), "LevelTour+sign_contract");
    game.Picture("contract");
    ASSERT_TRUE(game.ReachPoster());

    Common::ViewManager::Instance().CloseAllWindow(false);
    SceneHelper::SetSceneRootActive(ScenePath::LevelTour, false);
    // The save goes on from the club match to the first match for the nation in the same career,
    // so the club number taken above is still there to compare.
    game.ArriveAt(game.FirstScene(2, &PZ::GameData::Scene::IsFirstSeasonNationalMatch));
    game.Picture("nation");
    game.Press("Page/Bottom/Sign");
    const int number = game.TakeNumber();
    EXPECT_TRUE(game.ReachPoster());
    EXPECT_EQ(AvatarSave::GetAvatarID(Srv::national_coat_number, false), number);
    // The two numbers are kept apart: the one for the nation must not replace the one for the
    // club.
    EXPECT_EQ(AvatarSave::GetAvatarID(Srv::coat_number, false), clubNumber);
}

TEST(Transfer, EachStayEarnsAStepOfTheAchievementForLoyalty) {
    TransferGame game;
    const TourChestManager& chests = TourChestManager::Instance();
    // The states run parallel to the items, so the place of the item with Id 13 is also the index
    // of its state. It is looked up on each call to see the present level.
    const auto level = [&] {
        const auto& items = chests.AchievementItems;
        return chests.GetAchievementState().at(std::ranges::find(items, 13, &AchievementItem::Id) -
                                               items.begin());
    };
    // The level is -1 before any stay, 0 after the first and 1 after the second. The clubs that
    // ArriveAt signs on the way must not count, or the check before each stay would fail.
    for (const auto& [season, earned] : {std::pair{3, 0}, {4, 1}}) {
        game.ArriveAt(game.FirstScene(season));
        EXPECT_EQ(level(), earned - 1);
        // The entry for staying is further down the list and has to be scrolled into reach first.
        game.Drag({540, 500}, {540, 1500});
        game.Wait(1);
        game.Press("List/Content/Stay");
        game.Press("Page/Bottom/Sign");
        game.TakeNumber();
        // The level may change some time after the number is confirmed, so it is waited for.
        ASSERT_TRUE(game.WaitUntil([&] { return level() == earned; })) << season;
        ASSERT_TRUE(game.ReachPoster());
        Common::ViewManager::Instance().CloseAllWindow(false);
        SceneHelper::SetSceneRootActive(ScenePath::LevelTour, false);
    }
    EXPECT_EQ(rt::Settings::GetInt("new_achievement_collected13", 0), 1);
}

TEST(Transfer, TheLastSeasonMayLeadBackToTheFirstClub) {
    TransferGame game;
    game.ArriveAt(game.FirstScene(10));
    game.Drag({540, 500}, {540, 1500});
    game.Wait(1);
    game.Press("List/Content/Return");
    game.Picture("return");
    game.Press("Page/Bottom/Sign");
    EXPECT_EQ(PZ::GameData::MySeasonClub(), ClubOffer::MotherClub());
    // Started again between signing and taking the number: the save must know that a number is
    // still missing, and also that this was a return, as the scene for it is expected below.
    game.StartAgain();
    game.TakeNumber();
    EXPECT_EQ(robot::SceneNames(), "LevelTour+transfer_return");
    game.Wait(1.5);
    game.Picture("homecoming");
    EXPECT_TRUE(game.WaitUntil([] { return robot::SceneNames() == "LevelTour"; }));
}

TEST(Transfer, TheWindowKeepsItsSizeWhileTheNameIsEntered) {
    TransferGame game({.width = 1080, .height = 2340});
    // Has to come after the constructor, which marks the name as entered. Only then does taking a
    // number lead to the window for the name.
    PlayerSetting::SetHeroNameInputted(false);
    game.ArriveAt(game.FirstScene(1));
    game.ChooseFirst();
    game.Press("Page/Bottom/Sign");
    rt::Quality::SetLevel(0);   // as without a graphics driver
    game.TakeNumber();
    ASSERT_THAT(robot::WindowName(), testing::HasSubstr("EnterName"));
    // Even at the lowest quality no other screen size may have been asked for while he types.
    EXPECT_FALSE(rt::Screen::TakeRequestedSize());
}

TEST(Transfer, TheWindowsAroundASeasonShowItsStanding) {
    namespace WindowID = Common::WindowID;
    TransferGame game;
    game.ArriveAt(game.FirstScene(4));
    auto& windows = Common::ViewManager::Instance();
    // Starts each window from an empty screen. A failed assertion in here leaves only the lambda,
    // and the test goes on.
    const auto open = [&](const char* id, std::any parameter, const char* picture) {
        windows.CloseAllWindow(false);
        game.Step(2);
        ASSERT_TRUE(windows.OpenWindow(id, std::move(parameter))) << id;
        game.Wait(0.8);
        game.Picture(picture);
    };
    const auto text = [&](const char* path) { return game.TextOf(game.Window().Path() + "/" + path); };
    // The boot needs 16 goals and the globe 400 points. With one goal in each of the 60 records,
    // the 20 that belong to the season reach the first but not the second.
    EasySave::SetString("season_award_target_3", "16;400;400");
    LocalDataBase::SetHeroGoalRecords(std::vector(60, 1));
    std::vector<int> stars(60);
    // Four records of three stars from index 40 on lie in the third season, which gives the 12
    // expected below.
    std::fill_n(stars.begin() + 40, 4, 3);
    LocalDataBase::SetLevelStarRecords(stars);

    open(WindowID::Win_SeasonAwardProgress, {}, "awards");
    EXPECT_EQ(text("Sheet/Boot/Value"), "20/16");
    EXPECT_TRUE(game.Shows("Sheet/Boot/Reached"));
    EXPECT_FALSE(game.Shows("Sheet/Globe/Reached"));
    game.Press("Sheet/Info");
    EXPECT_EQ(robot::WindowName(), "SeasonAwardInfo");
    game.Picture("award_rules");
    // The rules lie over the awards, so closing them must bring back the window beneath.
    game.Press("Sheet/Close");
    EXPECT_EQ(robot::WindowName(), "SeasonAwardProgress");

    PlayerSeasonDataSave::ClaimSeasonTrophy(3, -3);
    open(WindowID::Win_SeasonStats, 3, "stats");
    // Counted with one trophy claimed; claiming the other must then add exactly one entry.
    const int entries = game.Window().Find("Sheet/Strip/Content")->ChildCount();
    PlayerSeasonDataSave::ClaimSeasonTrophy(3, -2);
    open(WindowID::Win_SeasonStats, 3, "stats");
    EXPECT_EQ(game.Window().Find("Sheet/Strip/Content")->ChildCount(), entries + 1);   // the globe, once
    EXPECT_EQ(text("Sheet/Stars/Value"), "12");

    auto& tables = const_cast<PZ::GameData::Tables&>(PZ::GameData::Loaded());
    // Three thresholds for four clubs, held against the 12 stars he has. The notification was last
    // at 5, so 0 is old news, 10 has been passed since and gets the badge, and 25 is still to be
    // unlocked. Opening the window moves the notification up to 12.
    tables.TransferTargetsConfig = {{0, 10, 25}};
    for (int slot = 0; slot < 4; ++slot)
        tables.Seasons[3].SetClubId(slot, PZ::GameData::GetClubByIndex(slot + 2)->Id);
    rt::Settings::SetInt("transfer_targets_notification", 5);
    open(WindowID::Win_TransferTargets, {}, "targets");
    EXPECT_FALSE(game.Shows("Clubs/Club0/Badge"));
    EXPECT_TRUE(game.Shows("Clubs/Club1/Badge"));
    EXPECT_TRUE(game.Shows("Clubs/Club2/NeedUnlock"));
    EXPECT_FALSE(game.Shows("Clubs/Club3"));   // it has no threshold
    EXPECT_EQ(rt::Settings::GetInt("transfer_targets_notification"), 12);

    open(WindowID::Win_TransferCongratulation, {}, "welcome");
    open(WindowID::Win_NewSeasonPrompt, {}, "new_season");
    EXPECT_EQ(text("Sheet/Title"), "Season 3");
}
