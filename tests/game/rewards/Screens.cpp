/*
 * Plays the reward screens as a player would: it brings a career to a chosen match, opens a
 * screen, taps through it, and compares what is shown with what is saved. A recurring rule is that
 * a reward is stored at the tap or before the show, so leaving early or coming back neither loses
 * it nor pays it twice. Most tests share one opened game through the fixture, while those that
 * need a fresh game for each case or their own content build it themselves. The last tests cover
 * the season pictures: their cache on disk, their limit in memory and the order in which requests
 * are answered.
 */
#include <gmock/gmock.h>

#include <map>
#include <set>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/career/entries/MapRules.h"
#include "game/career/map/Titles.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/SceneHelper.h"
#include "game/level/pictures/InstanceImageHelper.h"
#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/match/show/CutsceneProps.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/online/WindowID.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/LevelChestManager.h"
#include "game/rewards/chests/OpenChest.h"
#include "game/rewards/chests/UI_OpenTourChest.h"
#include "game/rewards/chests/Win_ChestTip.h"
#include "game/rewards/glory/UI_GloryRoom.h"
#include "game/rewards/journey/GloryJourneyImageHelper.h"
#include "game/rewards/prize/UI_Prize.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Renderer.h"
#include "runtime/scene/Asset.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"
#include "tests/game/OpenedGame.h"
#include "tests/game/shop/Adverts.h"
#include "tools/common/LongCareer.h"

namespace {

// An opened game in a portrait window that has already reached the start page. An empty content
// folder is the default; a test with its own tables passes their folder.
struct RewardGame : OpenedGame {
    explicit RewardGame(const std::string& content = {})
        : OpenedGame({.width = 547, .height = 972, .content = content}) {
        ReachStartPage();
        PlayerSetting::SetHeroNameInputted(true);
        PZ::ABTest::SetRemoteValue("subpackage_download_remind", "10000;0");
    }
    /// With the first club that each season offers.
    static void PlayUpTo(int progress) {
        // Starts from the stored progress, so a later call carries the career on: after
        // PlayUpTo(20), PlayUpTo(21) takes up where it stopped. A target below the stored progress
        // skips the loop and only sets up the season.
        for (int next = GameProgress::RawProgress(); next <= progress; ++next) {
            GameProgress::SetProgress(next);
            SceneHelper::SignFirstOffer();
        }
        // An ASSERT leaves only this function, so a calling test runs on after a failure here.
        ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(GameProgress::Progress()));
    }
    // An object that does not exist counts as not shown, so EXPECT_FALSE on this cannot tell a
    // hidden object from a missing or misspelt one.
    bool IsShown(std::string_view path) const {
        const rt::Object* found = rt::Object::FindInScenes(path);
        return found && found->IsActiveInScene();
    }
    // The wait lets the bag finish its fall, because a tap before that does nothing.
    void OpenBag() {
        ASSERT_TRUE(Reach("Chest"));
        Wait(1.2);
        Picture("bag");
        Click("Chest/Open");
    }
    static int Pieces(int id) { return AvatarManager::PiecesCollected(id); }
};

// Joins the test base with an opened game, so the tests call the helpers directly and each gets a
// new game.
struct RewardScreens : testing::Test, RewardGame {};

}   // namespace

TEST_F(RewardScreens, AChestPaysAtTheTapAndItsVideoOnceMore) {
    StartAdverts(*this);
    PlayUpTo(5);
    // Noted before the claim, since the claim changes what the chest would offer next.
    const auto offer = TourChestManager::Instance().IsChestAvailable(4, false).items;
    const int first = offer.at(0).Id, second = offer.at(1).Id;
    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(Reach("Chest"));
    Click("Chest/Open");   // still falling
    EXPECT_EQ(LocalDataBase::TourChestProgress(), 0);

    OpenBag();
    // The bag is down now, so this tap pays: 4 and 3 pieces are saved and the progress moves to
    // match 4 before the cells have played their show.
    Click("Chest/Open");
    EXPECT_EQ(std::tuple(Pieces(first), Pieces(second), LocalDataBase::TourChestProgress()),
              std::tuple(4, 3, 4));
    Wait(1);
    EXPECT_EQ(rt::UiBox::Of(Find("Chest/Cells/Cell1")).AnchoredPosition(), rt::Vec2(-285, 300));
    // Item two already has 3 pieces in the save, but its bar still shows the count from before the
    // claim. It must not jump ahead of the pieces flying in.
    EXPECT_EQ(TextOf("Chest/Cells/Cell2/Face/Bar"), "0/6");
    Wait(0.55);
    Picture("pieces");
    Wait(1.5);
    Picture("offer");
    EXPECT_EQ(TextOf("Chest/Cells/Cell1/Face/Bar"), "COMPLETE");
    EXPECT_EQ(TextOf("Chest/Bonus"), "7");

    // The video pays the missing 3 of 6 for the second item, which unlocks it. The button must
    // then be gone, so the bonus cannot be taken again.
    Click("Chest/Bonus");
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Chest/Continue"); }));
    Picture("bonus");
    EXPECT_FALSE(IsShown("Chest/Bonus"));
    EXPECT_TRUE(AvatarManager::Instance().IsItemUnLocked(second, false));
    SceneHelper::SwitchToMainMenu();   // as after a start, with the bag left open
    ASSERT_TRUE(Reach("Tour"));
    // Leaving without "Continue" neither pays the bag anew nor takes anything back.
    EXPECT_EQ(std::pair(Pieces(first), Pieces(second)), std::pair(4, 6));
}

TEST(Settlement, BagsOfTheFirstMatchesArePaidOnceWhoeverHasPassedThem) {
    // openedUpTo is the last match whose bag is claimed directly, 0 for none. mark is the chest
    // progress stored afterwards, which need not agree with it.
    struct Case {
        const char* what;
        int openedUpTo, mark;
    };
    const Case cases[] = {{"all matches in the other style", 0, 0},
                          {"an earlier version has marked its bags", 0, 40},
                          {"the same, after twelve matches on the map", 12, 40},
                          {"all on the map", 24, 40}};
    for (const auto& [what, openedUpTo, mark] : cases) {
        SCOPED_TRACE(what);
        // A new game for each case, because the expected counts are the same for all four and
        // pieces of an earlier case would add to them.
        RewardGame game;
        for (const auto& [key, value] : {std::pair{"card_collection_event_id", "1"},
                                         {"card_collection_level", "27"},
                                         {"card_collection_calendar", "2026-1-1,2099-12-31"}})
            PZ::ABTest::SetRemoteValue(key, value);
        RewardGame::PlayUpTo(41);
        // Bags lie at every fourth match, so 12 means the claims of 4, 8 and 12.
        for (int scene = 4; scene <= openedUpTo; scene += 4)
            TourChestManager::Instance().ClaimReward(scene, false);
        // Must follow the claims, which move the progress themselves; the mark has to be the last
        // word.
        LocalDataBase::SetTourChestProgress(mark);
        // The first visit settles the bags that are still owed. The second must find nothing to
        // pay, so both see the same pieces and a progress of 40.
        for (int visit = 0; visit < 2; ++visit) {
            SceneHelper::SwitchToLevelSelect();
            std::vector<int> pieces;
            for (const int item : {22006, 10009, 3047, 34013, 8002, 4003, 10004})
                pieces.push_back(RewardGame::Pieces(item));
            EXPECT_THAT(pieces, testing::ElementsAre(4, 6, 8, 6, 6, 7, 8));
            EXPECT_EQ(LocalDataBase::TourChestProgress(), 40);
        }
    }
}

TEST_F(RewardScreens, AnEventChestWithoutItemsPaysTickets) {
    PlayUpTo(4);
    PZ::ABTest::SetRemoteValue("daily_challenge_bonus_video", "2");
    TourChestManager& chests = TourChestManager::Instance();
    // Without items the claim has to fall back on tickets. The ladder has one step, the repeating
    // last one: a mark of 20 coins and 3 tickets.
    chests.ChallengeBasicCollections = {};
    chests.dailyChallengeBonuses = {{.Level = 0, .Progress = 20, .Id = -1, .Count = 3}};
    EasySave::SetInt("daily_challenge_uncollect_coins", 45);
    RewindCoinData::SetCount(1);
    int closed = 0;
    // The callbacks hold references to chests and closed, which live until the end of the test and
    // so outlast the screen.
    UI_OpenTourChest::Prepare({1, ChestType::DailyChallengeBasic,
                               [&](bool isBonus) {
                                   return chests.ClaimChallengeReward(1, isBonus,
                                                                      ChestType::DailyChallengeBasic);
                               },
                               [&] { ++closed; }});
    SceneHelper::SwitchToOpenTourChest();
    OpenBag();
    // The 1 ticket from before and the 3 of the step make 4, paid as soon as the bag is opened.
    EXPECT_EQ(RewindCoinData::Count(), 4);
    Wait(3);
    Picture("tickets");
    Click("Chest/Bonus");   // one ticket pays for two
    EXPECT_EQ(RewindCoinData::Count(), 5);
    // The default of -1 tells a stored 0 from a value that was never written. The waiting coins
    // fall by one mark, 45 - 20 = 25, although both the claim and the bonus have run.
    EXPECT_EQ(EasySave::GetInt("daily_challenge_coins", -1), 0);
    EXPECT_EQ(EasySave::GetInt("daily_challenge_uncollect_coins", -1), 25);
    Wait(2.2);
    PressBack();   // as a tap on "Continue"
    ASSERT_TRUE(Reach("Tour"));
    // The close action must run once, even though the screen is left with the back key and not
    // with the button.
    EXPECT_EQ(closed, 1);
}

TEST_F(RewardScreens, ACardBonusShowsItsSoundSlotsAndNamesTheOthers) {
    PlayUpTo(4);
    using Claim = TourChestConfig;
    // Three ways in which the first slot can be wrong: no kind, a kind that does not exist, and an
    // item that no collection holds. Each has its own message with the slot or the id.
    const std::pair<int, const char*> faults[] = {
        {Claim::RewardKindNone, "malformed bonus slot 0"},
        {7, "unknown RewardKind 7 at slot 0"},
        {Claim::RewardKindAvatar, "reward collection missing: id=3008"}};
    for (const auto& [kind, error] : faults) {
        SCOPED_TRACE(error);
        // Announced before the screen opens, because the message comes while the bag is being
        // opened.
        ExpectError(error);
        const auto claim = std::make_shared<Claim>();
        // The second slot is a sound ticket. JigsawId has one entry only, as a ticket needs no
        // item.
        claim->RewardKind = {kind, Claim::RewardKindTicket};
        claim->JigsawId = {3008};
        claim->Amount = {1, 2};
        int closed = 0;
        UI_OpenTourChest::Prepare({.TourChestCallback = [&](bool) { return claim; },
                                   .CloseAction = [&] { ++closed; },
                                   .BinderBonusProgress = 1,
                                   .PreviewVideo = [] { return Claim{}; }});
        SceneHelper::SwitchToOpenTourChest();
        OpenBag();
        ASSERT_TRUE(WaitUntil([&] { return IsShown("Chest/Continue"); }));
        // The faulty slot leaves no gap: the ticket moves up into the first cell and no second
        // cell appears.
        EXPECT_TRUE(IsShown("Chest/Cells/Cell1") && !IsShown("Chest/Cells/Cell2"));
        Click("Chest/Continue");
        EXPECT_EQ(closed, 1);
    }
}

TEST_F(RewardScreens, AWholeItemThatIsGivenUpNeverComesAgain) {
    // Must be set before Init, which then offers whole items instead of pieces. That is what
    // brings up the "Give up" button.
    ABTestSave::SetString("collection_avatar_jigsaw", "false");
    TourChestManager& chests = TourChestManager::Instance();
    chests.Init();
    PlayUpTo(5);
    // Only reads the offer. The id is kept to compare with what a later match offers.
    const int offered = chests.IsChestAvailable(4, false).items.at(0).Id;
    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Chest/Give up"); }));
    Wait(0.4);
    Picture("preview");
    Click("Chest/Give up");
    ASSERT_TRUE(Reach("Tour"));
    EXPECT_FALSE(AvatarManager::Instance().IsItemUnLocked(offered, false));
    // Giving up has to be remembered, because the item is still not owned and would otherwise be a
    // candidate again at match 12.
    EXPECT_NE(chests.IsChestAvailable(12, false).items.at(0).Id, offered);
}

TEST_F(RewardScreens, TheTreasureBagDealsThreeCardsAndPaysAll) {
    PlayUpTo(4);
    PZ::ABTest::SetRemoteValue(
        "level_chest_plan",
        R"({"LevelChestConfig": [{"id": 1, "sceneId": 9, "medal": 7, "energy": 30, "itemFeint": 2, "avatar": 3017}]})");
    LevelChestManager& chests = LevelChestManager::Instance();
    // A copy, taken while chest 1 is current. The claim moves the manager on to chest 2, so asking
    // again later would describe the wrong chest.
    const LevelChestConfig chest = chests.GetCurrentConfig().value();
    auto& windows = Common::ViewManager::Instance();
    // Each window gets its own type of parameter, so the list stores them as std::any. The first
    // pair is spelled out so that the others can be plain braces.
    for (const auto& [id, parameter] :
         {std::pair<const char*, std::any>{Common::WindowID::Win_ChestTip,
                                           Win_ChestTip::ContentType::LevelChest},
          {Common::WindowID::Win_LevelChestReward, chest},
          {Common::WindowID::Win_HeroStarReward, HeroStarConfig{}}}) {
        ASSERT_TRUE(windows.OpenWindow(id, parameter));
        Wait(1);
        Picture(windows.GetCurrentWindow()->Name());
        windows.CloseAllWindow(false);
    }
    // The comma first runs the claim and then returns the copy made above, so the screen pays once
    // and shows what was paid.
    OpenChest::SetLevelChestConfig([&] { return chests.ClaimReward(), chest; });
    SceneHelper::SwitchToTreasureBag();
    ASSERT_TRUE(Reach("Treasure"));
    Wait(1);
    Click("Treasure/Claim");
    Wait(1.5);
    Picture("treasure");
    // The 30 of "energy" in the plan is shown as minutes on the second card.
    EXPECT_EQ(TextOf("Treasure/Cards/Card2/Face/Count"), "30 min");
    EXPECT_TRUE(AvatarManager::Instance().IsItemUnLocked(3017, false));
    EXPECT_EQ(chests.GetCurrentConfig()->id, 2);
    // The first tap dealt the cards and paid. This one only leaves for the tour.
    Click("Treasure/Claim");
    EXPECT_TRUE(Reach("Tour"));
}

TEST_F(RewardScreens, TwoCupsAreNotedBeforeTheyAreShownAndEndOnTheMap) {
    using Awards = PZ::SeasonAwardManager;
    // The table is changed in place, before the career is played, so that match 20 has a scene
    // with the second cup.
    const_cast<PZ::GameData::Tables&>(PZ::GameData::Loaded())
        .TimelineConfigs.push_back({.SceneId = 20, .Parameter = "GoldenGlobe"});
    PlayUpTo(20);
    Awards::InitSeasonAward(1);
    PlayerSeasonDataSave::ClaimSeasonTrophy(1, -2);   // so only the boot is new
    // Five goals in each of twenty matches, 100 in all, earn the golden boot.
    LocalDataBase::SetHeroGoalRecords(std::vector<int>(20, 5));
    LocalDataBase::SetTourChestProgress(20);
    PZ::GameDataEffective::Now().SnapshotMatchMode();
    // An attempt is begun, finished and completed in this order, as in a played match. Only then
    // does the career move to match 21 and the season get settled.
    Awards::BeginAttempt(20);
    Awards::OnSceneFinished();
    Awards::OnSceneCompleted();
    PlayUpTo(21);
    ASSERT_TRUE(Awards::SettleSeasonAndCheckPrize());
    PZ::GameDataEffective::Now().LastPlayedScene = 21;

    SceneHelper::SwitchToPrize({});
    ASSERT_TRUE(WaitUntil([] { return rt::Scenes::Find("prize_2"); }));
    // The record is written when the prize scene opens, well before the second cup is seen, so
    // closing the game in between does not show it again.
    EXPECT_TRUE(TimelinePrizeRecord::HavePrized(20));
    Wait(6);
    Picture("prize");
    std::vector<std::string> shown;
    // Collects the cups that are switched on, in the order of their roots: the boot first, then
    // the cup of the timeline.
    for (const rt::Object* root : UI_Prize::FindCupRoots())
        for (const rt::Object* cup : root->Children())
            if (cup->IsActive()) shown.push_back(cup->Name());
    EXPECT_THAT(shown, testing::ElementsAre("cup_goldenboot", "GoldenGlobe"));
    // Waits for whichever comes first, the map or the end of the prize scene. Had the scene gone
    // before the map was there, the next line would fail.
    EXPECT_TRUE(WaitUntil([&] { return IsShown("Tour") || !rt::Scenes::Find("prize_2"); }));
    EXPECT_TRUE(IsShown("Tour"));   // nothing is dark between the two
}

TEST_F(RewardScreens, TheChampionRoadAnswersForAChapterWithoutAPicture) {
    ExpectError("no picture of season 99");
    bool isAnswered = false;
    // The answer must come within the call, with an empty picture, since no frame runs before it
    // is checked. A caller that waits for a picture is never left without one.
    InstanceImageHelper::Instance().GetTextureBySeason(99, [&](auto picture) { isAnswered = !picture; });
    EXPECT_TRUE(isAnswered);

    auto& rows = const_cast<PZ::GameData::Tables&>(PZ::GameData::Loaded()).InstanceSeasonImgConfigs;
    // Gives season 98 a row of its own, so its picture is taken from frame 150 of the timeline w1.
    rows.push_back({.Id = 98, .Stadium = "s2", .Timeline = "w1", .Frame = 150});
    SeasonPictures::Picture taken;
    InstanceImageHelper::Instance().GetTextureBySeason(98, [&](auto picture) { taken = picture; });
    ASSERT_TRUE(WaitUntil([&] { return taken; }));
    EXPECT_EQ(std::pair(taken->Width(), taken->Height()), std::pair(2560, 606));
    // The timeline is loaded only for the shot. A few frames later it must be gone, with the start
    // page still in place.
    Step(2);
    EXPECT_FALSE(rt::Scenes::Find("w1"));
    EXPECT_TRUE(IsShown("StartPage"));
}

TEST_F(RewardScreens, EachCupStandsInTheGloryRoomAsHeHasLiftedIt) {
    // Maps the name of a cup picture to the mesh of the same cup. An unknown picture makes at()
    // throw, so a new cup cannot pass unnoticed.
    const std::map<std::string, std::string> forms = {
        {"trophy_league", "column"},       {"trophy_leaguecup", "goblet"}, {"trophy_championcup", "winged"},
        {"trophy_continentalcup", "bowl"}, {"trophy_olympic", "torch"},    {"trophy_worldcup", "star"}};
    PlayUpTo(PZ::ABTest::MaxSceneId() + 1);
    // Loaded beside the running scenes instead of replacing them.
    const auto load =
        rt::Scenes::LoadNow(LevelTimeLineConfig::FullPath("endleague"), rt::Scenes::Mode::Additive);
    Step(2);
    const rt::Object& cups = *PZ::CutsceneProps::FindRoot("endleague", "hold_cup_animation");
    const auto atlas =
        Common::ResourcesManager::Instance().GetSpriteAtlas(PZ::Const::SpriteAtlasLevelTour, false);
    // Walks a copy, so nothing that SetupForSeason does to the list can disturb the loop. Only
    // scenes that decide a first place count.
    for (const PZ::GameData::Scene& scene : std::vector(PZ::GameData::GetScenes())) {
        if (scene.SeasonRank != 1) continue;
        SCOPED_TRACE(scene.Id);
        const auto won = TrophyShelves::TrophyOf(scene, int(scene.MatchType));
        ASSERT_TRUE(won && PZ::GameDataEffective::SetupForSeason(scene.Id));
        // The same choice between a special and a plain picture that depends on the atlas: the
        // special one is used only if its "_lt" sprite exists.
        const std::string& picture = atlas->Find(won->picture + "_lt") ? won->picture : won->plainPicture;
        // All cups are switched off first, so the one found active afterwards is the one that
        // SetupChampionCup chose, not a leftover of the last round.
        for (rt::Object* cup : cups.Children()) cup->SetActive(false);
        PZ::CutsceneProps::SetupChampionCup("endleague", "hold_cup_animation");
        const auto lifted = std::ranges::find_if(cups.Children(), &rt::Object::IsActive);
        ASSERT_NE(lifted, cups.Children().end());
        EXPECT_EQ((*lifted)->Get<rt::MeshRenderer>()->mesh,
                  rt::Assets::Load<rt::Mesh>("TimeLineResources/Props/" + forms.at(picture) + ".mesh"))
            << (*lifted)->Name() << ", but " << picture;
    }
}

TEST_F(RewardScreens, TheGloryRoomShelvesACareerAndForgetsWhatWasSeen) {
    PlayUpTo(PZ::ABTest::MaxSceneId() + 1);
    for (int season = 1; season <= 6; ++season) {
        PZ::SeasonAwardManager::InitSeasonAward(season);
        // Award -2 is claimed in all six seasons, -3 only in seasons 3 and 6.
        for (int award : {-3, -2})
            if (season % 3 == 0 || award == -2) PlayerSeasonDataSave::ClaimSeasonTrophy(season, award);
    }
    const TrophyShelves::Trophy newest = TrophyShelves::Collect().at(0).back();
    UI_GloryRoom::SaveTrophyTime(newest.season, newest.matchType, 2026);
    rt::Settings::Flush();
    const auto settings = [] { return rt::Files::Read(rt::Folders::Config() + "/settings.json"); };
    const auto onDisk = settings();
    // Without this, two failed reads would compare as equal and the check after the badges would
    // prove nothing.
    ASSERT_TRUE(onDisk);
    // Granting changes the settings in memory only. The file must stay as the flush left it.
    for (int badge : {191, 192, 201}) BadgeList::Grant(badge);
    EXPECT_EQ(settings(), onDisk) << "no frame waits for the disk";
    EasySave::SetInt("team_goals", 120);
    Titles::CheckClubAchievement();
    Titles::CheckAchievement();
    PZ::MapRules::Fetch({"gloryroom"});
    ASSERT_TRUE(WaitUntil([] { return RemoteAssetLoaderCommon::IsAssetsLoaded("gloryroom"); }));
    // What depends on the fixtures and the offers alone must be within the career.
    for (const AchievementItem& item : TourChestManager::Instance().AchievementItems)
        if ((item.Id >= 5 && item.Id <= 9) || item.Id == 14 || item.Id == 15 || item.Id == 17 ||
            item.Id == 20) {
            // The count has to reach the last threshold over a whole career, otherwise the top
            // level of that achievement could not be won.
            EXPECT_GE(TourChestManager::CheckAchievement(item).count, item.Progress.back()) << item.Id;
        }

    SceneHelper::SwitchToGloryRoom();
    ASSERT_TRUE(Reach("GloryRoom"));
    Step(3);
    Picture("trophies");
    Wait(2.1);
    // Showing a page for about two seconds marks its news as seen. The badges keep their mark, as
    // their tab has not been opened yet.
    EXPECT_EQ(EasySave::GetInt("new_trophy_collected", -1), 0);
    EXPECT_EQ(EasySave::GetInt("new_badge_collected", -1), 1);
    Drag({270, 100}, {270, 700}, 30);
    Picture("trophies_below");

    Click("GloryRoom/Sheet/Tabs/Badges");
    Picture("badges");
    Wait(2.1);
    EXPECT_EQ(EasySave::GetInt("new_badge_collected", -1), 0);

    Click("GloryRoom/Sheet/Tabs/Achievements");
    Picture("achievements");
    Wait(2.1);
    // Here the mark is kept for each achievement and removed once seen. Number 20 lies outside the
    // visible part of the list, so it stays new.
    EXPECT_FALSE(rt::Settings::Has("new_achievement_collected2"));
    EXPECT_TRUE(rt::Settings::Has("new_achievement_collected20"));   // far below
    // Pressed through the button itself and not by a tap at a place on the screen.
    Find("GloryRoom/Sheet/AchievementPage/Content").Child(2).Find("Image")->Get<rt::Button>()->Click();
    Wait(0.5);
    Picture("medal");
    EXPECT_EQ(TextOf("GloryRoom/Detail/time"), "2026/06/01");
    // The back key closes the detail alone; the room behind it stays open.
    PressBack();
    EXPECT_TRUE(IsShown("GloryRoom") && !IsShown("GloryRoom/Detail"));
}

TEST_F(RewardScreens, AWideGloryRoomShowsAllCupsAtOnceAndFewOnesLarge) {
    // Two cups after 21 matches are few enough to be enlarged, the 11 of a full career are not.
    for (const auto& [progress, cups, isLarge] :
         {std::tuple{21, 2u, true}, {PZ::ABTest::MaxSceneId() + 1, 11u, false}}) {
        PlayUpTo(progress);
        SceneHelper::SwitchToGloryRoom();
        ASSERT_TRUE(Reach("GloryRoom"));
        // A portrait size stands between two wide ones, so the layout has to change in both
        // directions while the room is open.
        for (const auto& [width, height] : {std::pair{1280, 800}, {547, 972}, {1920, 1080}}) {
            rt::Screen::SetWindow(width, height);
            Step(3);
            const rt::Object& list = Find("GloryRoom/Sheet/TrophyPage/Content");
            const bool isWide = width > height;
            ASSERT_EQ(list.ChildCount(), cups);
            EXPECT_EQ(list.Child(0).Place().LocalScale().x > 1.5f, isWide && isLarge);
            // In a wide window the list may be no taller than the frame around it, so no cup needs
            // scrolling. Portrait is exempt.
            EXPECT_TRUE(!isWide || rt::UiBox::Of(list).Size().y <= rt::UiBox::Of(*list.Parent()).Size().y);
        }
        SceneHelper::SwitchToMainMenu();
        // The old room must be gone first, or the next round could find it and measure its cups.
        ASSERT_TRUE(WaitUntil([&] { return !rt::Object::FindInScenes("GloryRoom"); }));
    }
}

TEST_F(RewardScreens, TheGloryRoomIsLeftAtEachVisit) {
    PlayUpTo(22);
    LocalDataBase::SetTourChestProgress(21);
    PZ::MapRules::Fetch({"gloryroom"});
    ASSERT_TRUE(WaitUntil([] { return RemoteAssetLoaderCommon::IsAssetsLoaded("gloryroom"); }));
    // The second visit starts from whatever the first one left behind, which a single visit could
    // not show.
    for (int visit = 1; visit <= 2; ++visit) {
        Common::ViewManager::Instance().CloseAllWindow(false);
        SceneHelper::SwitchToGloryRoom();
        ASSERT_TRUE(Reach("GloryRoom"));
        Wait(1);
        PressBack();
        Wait(2);
        ASSERT_FALSE(IsShown("GloryRoom")) << "visit " << visit;
    }
}

TEST_F(RewardScreens, TheJourneyKeepsItsPicturesAndMendsADamagedOne) {
    // The test reads pixels, so something has to draw. Unless the environment asks for pictures,
    // it makes its own offscreen device, which lives until the end of the test.
    const auto gpu = std::getenv("GOALRUSH_PICTURES") ? nullptr : rt::Gpu::Offscreen(547, 972);
    if (gpu) gpu->isWatched = false;
    PlayUpTo(65);
    LocalDataBase::SetTourChestProgress(64);
    GloryJourneyImageHelper& pictures = GloryJourneyImageHelper::Instance();
    const std::string file = pictures.UnLockedFolderPath() + "3.jpg";
    // One round through the journey: open it, wait until no picture is in work, close it, and
    // check the file of season 3. An ASSERT inside leaves only this lambda, not the test.
    const auto visit = [&] {
        Common::ViewManager::Instance().CloseAllWindow(false);
        SceneHelper::SwitchToGloryJourney();
        ASSERT_TRUE(Reach("Journey"));
        Step(3);
        ASSERT_TRUE(WaitUntil([&] { return pictures.GetCurrentTaskCount() == 0; }));
        Wait(0.6);
        Picture("journey");
        Click("Journey/Close");
        // Closing has to release all pictures from memory; the files on disk remain.
        ASSERT_TRUE(WaitUntil([&] { return pictures.PicturesInMemory() == 0; }));
        const auto stored = rt::LoadImage(file);
        ASSERT_TRUE(stored);
        EXPECT_EQ(std::pair(stored->width, stored->height), std::pair(600, 800));
        EXPECT_GT(stored->Pixel(20, 780).r, 150);    // the poster of this season is red
        EXPECT_GT(stored->Pixel(300, 330).b, 120);   // the hero's shirt is painted, and light
    };
    visit();
    // Ten bytes are too few for a picture. The next visit must report the file, draw it anew and
    // store it, so the same checks on size and colour pass again.
    ASSERT_TRUE(rt::Files::Write(file, rt::Files::Read(file).value().substr(0, 10)));
    ExpectError("invalid cache gloryjounery file");
    visit();
}

TEST(SeasonPictures, StayOnTheirCardsThroughALongJourney) {
    // Declared before the game, so the folder outlives the game that reads from it.
    const OwnContent content(BUILD_DIR "/content");
    LengthenCareer(content, 120);
    RewardGame game(content.folder);
    game.PlayUpTo(20);
    // One signing for each further season, at its first match: from 21 to 2381 in steps of 20,
    // which is 119 seasons after the first.
    for (int first = 21; first < 2400; first += 20) {
        GameProgress::SetProgress(first);
        SceneHelper::SignFirstOffer();
    }
    const GloryJourneyImageHelper& pictures = GloryJourneyImageHelper::Instance();
    const std::vector<std::byte> jpg = rt::EncodeJpg(rt::Image(6, 8));   // quicker than rendering them
    // Stores tiny pictures for seasons 50 to 119, somewhat more than the 60 cards scrolled past
    // below.
    for (int season = 50; season < 120; ++season)
        ASSERT_TRUE(rt::Files::Write(rt::Format("{0}{1}.jpg", pictures.UnLockedFolderPath(), season),
                                     {reinterpret_cast<const char*>(jpg.data()), jpg.size()}));
    SceneHelper::SwitchToGloryJourney();
    ASSERT_TRUE(game.Reach("Journey"));
    game.Wait(0.5);
    rt::UiBox& list = *game.Find("Journey/List").Get<rt::ScrollView>()->content;
    std::set<std::string> pictured;
    for (int step = 0; step < 60; ++step) {
        list.SetAnchoredPosition(list.AnchoredPosition() + rt::Vec2{0, 696});   // one card
        game.Step(2);
        // Each step waits for the loads to end, so a card without a picture is a real gap and not
        // a late one.
        ASSERT_TRUE(game.WaitUntil([&] { return pictures.GetCurrentTaskCount() == 0; }));
        // The limit holds at each step of the scroll, although 60 seasons pass by.
        ASSERT_LE(pictures.PicturesInMemory(), 31u);
        for (const rt::Object* card : list.Owner().Children()) {
            const std::string season = card->Find("outerBg/seasonNum")->Get<rt::UiText>()->Text();
            // Cards are reused while scrolling, so each is checked with the season number it
            // carries at the moment.
            ASSERT_TRUE(card->GetBelow<rt::UiRawImage>(true)->IsEnabled()) << season;
            pictured.insert(season);
        }
    }
    EXPECT_THAT(pictured, testing::IsSupersetOf({"Season 119", "Season 60"}));
}

TEST(SeasonPictures, ServeEachRequestOnceAndDropWhatIsFarthest) {
    // A stand-alone store with no folders and no files, so a request is met from memory or by
    // Render. Render does not answer at once but keeps the callback until Finish is called, which
    // lets the test pile up requests.
    struct Pictures : SeasonPictures {
        std::string BasePath() const override { return "none/"; }
        std::vector<std::string> CurrentFolders() const override { return {}; }
        std::string FileOf(int) const override { return "none"; }
        void Render(int season, Rendered done) override {
            // Thrown before the count goes up, so a season that fails is not among the renders.
            if (season == 0) throw rt::Error("it has no row");
            ++renders;
            waiting = std::move(done);
        }
        // The callback is taken out before it is called, because it may start the next render,
        // which fills waiting again. The loop then serves that one too, until nothing is left.
        void Finish() {
            while (waiting) std::exchange(waiting, {})(std::make_shared<rt::RenderTarget>(6, 8));
        }
        int renders = 0;
        Rendered waiting;
    };
    TestGame game;
    game.ExpectError("no picture of season 0");
    Pictures pictures;
    std::vector<int> answers;
    const auto ask = [&](int season) {
        pictures.GetTextureBySeason(season,
                                    [&, season](auto picture) { answers.push_back(picture ? season : -1); });
    };
    // Asks again from inside an answer, so the store has to cope with new requests while it is
    // handing out a picture.
    pictures.GetTextureBySeason(5, [&](auto) { ask(5), ask(6); });
    ask(0);
    ask(5);
    pictures.Finish();
    // Season 5 is asked for three times and rendered once, and season 6 once, hence two renders.
    // The failure of season 0 is answered with an empty picture and does not hold up those behind
    // it.
    EXPECT_THAT(answers, testing::ElementsAre(5, -1, 5, 6));
    EXPECT_EQ(pictures.renders, 2);

    // Goes down through 61 seasons one at a time, twice what may stay in memory, so older pictures
    // have to be dropped on the way.
    for (int season = 120; season >= 60; --season) {
        ask(season);
        pictures.Finish();
        EXPECT_LE(pictures.PicturesInMemory(), 31u);
    }
    const int before = pictures.renders;
    // The seasons next to the last request must still be held. They are asked for without Finish,
    // and the count of renders shows that none is made again.
    for (int season = 60; season < 70; ++season) ask(season);
    EXPECT_EQ(pictures.renders, before);
}
