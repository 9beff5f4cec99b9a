/*
 * Drives a whole game to the career map and checks what a return there opens, pays, counts and
 * places. A test usually replaces hooks in MapFeatures or CareerRewards, sets flags and stored
 * values, comes back at a given progress, lets time pass and then reads the current window, the
 * input state or the scene objects. Tests on the CareerMap fixture start at progress 9; those that
 * need their own screen size, content folder or save build a MapGame themselves. Hooks, flags and
 * expected errors have to be in place before the return that meets them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "game/career/UI_StartSimple.h"
#include "game/career/WindowID.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/career/map/UI_TourPitch.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/CareerRewards.h"
#include "game/level/ProgressJumpMarker.h"
#include "game/level/SceneHelper.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/Record.h"
#include "game/protocol/level_generated.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Asset.h"
#include "runtime/scene/Scene.h"
#include "runtime/services/Script.h"
#include "runtime/ui/Canvas.h"
#include "tests/game/OpenedGame.h"
#include "tests/game/shop/Adverts.h"
#include "tools/common/OwnContent.h"
#include "tools/common/wire/TestWire.h"
#include "tools/robot/Eyes.h"

namespace {

namespace WindowID = Common::WindowID;

/// A player with a club and a name, on his way to the map.
class MapGame : public OpenedGame {
public:
    using OpenedGame::OpenedGame;

    // Ends at progress 9, so eight matches count as won and the ninth is next. A test that comes
    // back at 9 therefore passes no further match.
    void BeginCareer() {
        ReachStartPage();
        PlayerSetting::SetHeroNameInputted(true);
        PZ::ABTest::SetRemoteValue("subpackage_download_remind", "10000;0");
        PlayUpTo(9);
    }
    // Goes through each progress value in turn instead of jumping, and calls SignFirstOffer after
    // each one. A value below the present progress leaves the progress as it is, since the loop
    // then does not run.
    static void PlayUpTo(int progress) {
        for (int next = GameProgress::RawProgress(); next <= progress; ++next) {
            GameProgress::SetProgress(next);
            SceneHelper::SignFirstOffer();
        }
        // With progress 9 this stores 8, so no chest of a won match is waiting. While the cards
        // are enabled the stored value stays untouched, and a test can leave old chests to be
        // found.
        if (!CareerRewards::Now().cards.isEnabled())
            LocalDataBase::SetTourChestProgress(progress - 1);   // he has opened them all
    }
    // Leaves the map first if it is loaded, so that the next visit counts as a new return even at
    // the same progress. The assertion ends only this helper, not the test that called it.
    void ComeBackAt(int progress) {
        if (rt::Object::FindInScenes("Tour")) SceneHelper::SetSceneRootActive(ScenePath::LevelTour, false);
        PlayUpTo(progress);
        SceneHelper::SwitchToMainMenu();
        ASSERT_TRUE(Reach("Tour"));
    }
    // Puts a small template in the place of an asset. It takes effect for what is loaded
    // afterwards, so call it before the scene or window in question is opened.
    void StandIn(const std::string& path, const char* text) {
        rt::Assets::Provide(path, kept.emplace_back(rt::Template::Read(text, path)));
    }
    // A window's id is also its asset path below Assets/GameData/, so the id alone is enough to
    // replace its content.
    void PlainWindow(const std::string& id) {
        StandIn("Assets/GameData/" + id,
                R"({"name": "Plain", "components": [{"type": "UiBox"}, {"type": "DummyWindow"}]})");
    }
    /// The events' windows come with packs, which the first visit asks for.
    void FetchPacks() {
        // The match poster opens by itself only for a match above this stored number. Setting it
        // to the progress of the visit keeps the poster away.
        rt::Settings::SetInt("popped_match_info", 9);
        ComeBackAt(9);
        ASSERT_TRUE(WaitUntil([] { return PZ::MapRules::AreLoaded({"activity", "activityscene"}); }));
    }
    bool TakesInput() const { return Find("Tour").Get<PZ::UI_LevelTour>()->TakesInput(); }
    // Gives an empty string when no window is open, which the tests compare with directly.
    static std::string Window() { return Common::ViewManager::Instance().CurrentWindowId().value_or(""); }
    static void CloseWindow() { Common::ViewManager::Instance().GetCurrentWindow()->Close(); }

private:
    // Holds a reference to each template for as long as this game lives.
    std::vector<std::shared_ptr<rt::Template>> kept;
};

// GoogleTest builds a new fixture for each test, so each gets its own game and nothing carries
// over from the test before.
class CareerMap : public testing::Test, public MapGame {
    void SetUp() override { BeginCareer(); }
};

}   // namespace

// The name changes after the map has come up, and there is no second return: the card has to
// follow while it is on show.
TEST_F(CareerMap, ANewNameReachesTheCardAtOnce) {
    ComeBackAt(9);
    PZ::GameData::SetHeroName("Nova");
    EXPECT_EQ(TextOf("Tour/Edges/Hero/Player/Name"), "Nova");
}

TEST_F(CareerMap, AsksFirstWhichCareerGoesOnAlsoWhereNoNewMatchIsShown) {
    PlainWindow(WindowID::Win_AutoSaveFile);
    // The question needs both this mark and the file of the replaced career. The file written here
    // is an image of the present settings.
    EasySave::SetInt("replaced_career", 1);
    ASSERT_TRUE(rt::Files::Write(PlayerSetting::Paths().ReplacedCareer(),
                                 SaveFile::Image(Record::Encode(PlayerSetting::setting()))));
    // The same number as the progress below, so no poster is due and the question has to come up
    // without one.
    rt::Settings::SetInt("popped_match_info", 20);
    ComeBackAt(20);
    Wait(3);
    EXPECT_EQ(Window(), WindowID::Win_AutoSaveFile);
}

TEST_F(CareerMap, ShowsWhatIsDueOneThingAtATimeAndOnlyOnce) {
    for (const char* id :
         {WindowID::Win_AutoSaveFile, WindowID::Win_Subscription1, WindowID::Win_NewMinigame})
        PlainWindow(id);
    MapFeatures& features = MapFeatures::Now();
    TestWire wire;
    // Saves a copy at progress 40 outside and then falls back to 2, so the copy being sought is
    // further on than the game. The steps between let the saving run before the progress drops.
    GameProgress::SetProgress(40);
    SaveOnServer::SaveToExternal();
    Step(5);
    GameProgress::SetProgress(2);
    SaveOnServer::SeekOlderCopy();
    Step(2);
    features.minigame.isOpen = [] { return true; };
    StartAdverts(*this);
    PZ::ABTest::SetRemoteValue("iap_item_popup_rule", "subscription_weekly,2,10|5;no_ads,0");
    PZ::ABTest::SetRemoteValue("video_skip_ticket", "1;0;15");
    // One below the progress of the return, so match 20 counts as new. The check further down
    // finds 20 stored.
    rt::Settings::SetInt("popped_match_info", 19);

    ComeBackAt(20);
    Wait(3);
    ASSERT_EQ(Window(), WindowID::Win_AutoSaveFile);
    EXPECT_FALSE(TakesInput());
    // Settled before its window closes, because the second return below expects no question any
    // more.
    SaveOnServer::SettleOlderCopy();
    CloseWindow();
    // The next window comes between 0.9 and 1.2 seconds after the last one has closed: nothing may
    // be open at the first check, and the second must find the subscription.
    Wait(0.9);
    EXPECT_EQ(Window(), "");
    Wait(0.3);
    ASSERT_EQ(Window(), WindowID::Win_Subscription1);
    CloseWindow();
    Wait(2);
    ASSERT_EQ(Window(), WindowID::Win_NewMinigame);
    // Input is back while the last window is still open, unlike at the first window, where more
    // was still to come.
    EXPECT_TRUE(TakesInput());
    EXPECT_EQ(rt::Settings::GetInt("popped_match_info"), 20);
    CloseWindow();

    // The same progress once more: all three windows have had their turn, so this return opens
    // none and leaves the map free.
    ComeBackAt(20);
    Wait(3);
    EXPECT_EQ(Window(), "");
    EXPECT_TRUE(TakesInput());
}

TEST_F(CareerMap, ShowsNoEventThatHasEndedWhileItWasLeftOpen) {
    bool isOn = true;
    // Reads the local variable at each call, so the test can end the event while the map stays
    // open.
    MapFeatures::Now().minigame.isOpen = [&] { return isOn; };
    EasySave::SetInt("new_minigame_start", 1);
    rt::Settings::SetInt("popped_match_info", 9);
    ComeBackAt(9);
    Wait(3);
    const rt::Object& entry = Find("Tour/Edges/Left/Minigame");
    EXPECT_TRUE(entry.IsActive());
    isOn = false;
    // Moves the clock on by 86,400,000 ms, one day. The map is not entered again, so the entry has
    // to notice the end by itself within the next second.
    rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() + 86'400'000);   // the laptop has slept
    Wait(1);
    EXPECT_FALSE(entry.IsActive());
}

TEST_F(CareerMap, OffersAPlayedMatchAgainButNoLockedOne) {
    rt::Settings::SetInt("popped_match_info", 12);
    ComeBackAt(12);
    Wait(1);
    // At progress 12 match 13 is still locked, so the click opens nothing. Match 11 has been
    // played, and its poster must select 11 and not the current 12.
    Click("Tour/Strip/Content/Season1/PointLayer/Point13");
    EXPECT_EQ(Window(), "");
    Click("Tour/Strip/Content/Season1/PointLayer/Point11");
    EXPECT_EQ(Window(), WindowID::Win_MatchInfoSimple1);
    EXPECT_EQ(PZ::GameDataEffective::Now().MatchSceneId, 11);
}

TEST_F(CareerMap, SettlesEachChestOnceAndShowsTheLastBeforeTheMap) {
    StandIn(ScenePath::OpenTourChest, R"({"name": "x", "children": [{"name": "Chest"}]})");
    using Type = CareerRewards::ChestType;
    std::vector<int> paid;
    std::function<void(bool)> claim;
    CareerRewards::Chests& chests = CareerRewards::Now().chests;
    // Only matches 6 and 8 have a chest. With 5 stored as settled and progress 9, both are due.
    chests.at = [](int scene) { return scene == 6 || scene == 8 ? Type::Avatar : Type::None; };
    // Notes each payment in order, so a chest paid twice would show up as a repeated number. It
    // hands out no rewards.
    chests.claim = [&](int scene, bool) {
        paid.push_back(scene);
        return std::vector<int>();
    };
    // Keeps the callback that the chest scene would call, so the test itself decides when the
    // chest is opened.
    chests.prepareScene = [&](int, Type, std::function<void(bool)> given) { claim = given; };
    LocalDataBase::SetTourChestProgress(5);
    // Sets the progress directly. PlayUpTo would also store the chests as opened while the cards
    // are disabled, and none would be left to settle.
    GameProgress::SetProgress(9);

    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(Reach("Chest"));
    EXPECT_FALSE(rt::Object::FindInScenes("Tour"));
    EXPECT_THAT(paid, testing::ElementsAre(6));
    // Chest 6 was paid on the way without being shown; the callback belongs to chest 8. Calling it
    // twice stands for a repeated tap and must pay 8 only once.
    claim(false);
    claim(false);
    ComeBackAt(9);
    EXPECT_THAT(paid, testing::ElementsAre(6, 8));
    EXPECT_EQ(LocalDataBase::TourChestProgress(), 8);
}

TEST_F(CareerMap, RefillsTheFreeRewindsAfterEightInTheEvening) {
    // Seconds since 1970 that fall on 20:00 UTC. The 1772481600 further down is exactly 86,400
    // more, the same hour a day later.
    constexpr int evening = 1772395200;
    const auto leftAt = [this](int utc) {
        // Sets the network time again before each of the 40 frames, so the clock stays at the
        // given second while the map gets time to react. The result pairs the rewinds left with
        // the stored time of the next refill.
        for (int frame = 0; frame < 40; ++frame) {
            PZ::Utils::SetNetworkTime(std::chrono::sys_seconds(std::chrono::seconds(utc)));
            Step();
        }
        return std::pair(SyncIntData::GetInt(Srv::key_count), EasySave::GetInt("free_rewind_refresh", 0));
    };
    rt::Profile::Current().network = rt::Profile::Network::Local;
    PZ::ABTest::SetRemoteValue("daily_free_rewind", "15;3");
    ComeBackAt(16);
    EasySave::SetInt("free_rewind_refresh", 0);
    // With no refill time stored, the first look fills up to 3 and sets the next refill for this
    // evening, 60 seconds ahead.
    EXPECT_EQ(leftAt(evening - 60), std::pair(3, evening));
    SyncIntData::SetInt(Srv::key_count, 1);
    // The exact second does not refill yet: the 1 stays and so does the time. One second later the
    // count is 3 again and the refill moves on by a day.
    EXPECT_EQ(leftAt(evening), std::pair(1, evening));
    EXPECT_EQ(leftAt(evening + 1), std::pair(3, 1772481600));
    SyncIntData::SetInt(Srv::key_count, 1);
    // 400 days back, the stored refill time lies far in the future. Waiting for it would leave the
    // player without rewinds, so the count has to be filled again.
    EXPECT_EQ(leftAt(evening - 400 * 86400).first, 3) << "the clock was ahead";
}

TEST_F(CareerMap, RewindsAreCountedOnlyWhereItSaysHowManyAreLeft) {
    // At match 12 a served 10000 is out of reach, so the 2 rewinds drop to 0 and the entry is
    // missing. With 10 the match is past it, the 2 stay and the entry is there.
    for (const auto& [served, left] : {std::pair{"10000;3", 0}, {"10;3", 2}}) {
        PZ::ABTest::SetRemoteValue("daily_free_rewind", served);
        ComeBackAt(12);
        SyncIntData::SetInt(Srv::key_count, 2);   // of an earlier day
        UI_StartSimple::ResumeCareer();
        EXPECT_EQ(SyncIntData::GetInt(Srv::key_count), left) << served;
        EXPECT_EQ(rt::Object::FindInScenes("Tour/Edges/Rewinds/Free") != nullptr, left > 0);
    }
}

TEST_F(CareerMap, ATicketTellsWhatItIsForUntilTheStoreOpens) {
    PZ::ABTest::SetRemoteValue("iap_store_level", "19");
    RewindCoinData::SetCount(1);
    // The store level is 19. At match 18 the button shows the tips and no store; at 19 it opens
    // the store and no tips appear.
    for (const int match : {18, 19}) {
        ComeBackAt(match);
        ASSERT_TRUE(WaitUntil([this] { return TakesInput(); }));
        // Closes whatever the return has opened, such as the match poster, so that the window read
        // after the click comes from the click.
        Common::ViewManager::Instance().CloseAllWindow(false);
        Click("Tour/Edges/Rewinds/Buy tickets");
        const bool isStoreOpen = match == 19;
        EXPECT_EQ(Window() == WindowID::Win_Store, isStoreOpen) << Window();
        EXPECT_EQ(rt::Object::FindInScenes("Tour/Edges/tips") != nullptr, !isStoreOpen);
    }
}

TEST_F(CareerMap, KeepsTheLastPitchAtItsVeryTopAndFindsTheNextMatchAgain) {
    const std::string strip = "Tour/Strip/Content";
    rt::Settings::SetInt("popped_match_info", 200);
    ComeBackAt(52);
    Wait(1);
    rt::UiBox& content = rt::UiBox::Of(Find(strip));
    // The content moves down, to negative y, as the view climbs. Its whole height is more than it
    // can travel, so the map has to pull it back and still have the third pitch there.
    content.SetAnchoredPosition({0, -content.Size().y});   // beyond its end
    Wait(2);
    EXPECT_TRUE(rt::Object::FindInScenes(strip + "/Season3"));
    // Back to the very start, far from match 52, which lies on the third pitch (matches 41 to 60).
    // The button then has to bring that point back within half a second.
    content.SetAnchoredPosition({});
    Step(2);
    Click("Tour/Edges/To the next match");
    Wait(0.5);
    EXPECT_TRUE(rt::Object::FindInScenes(strip + "/Season3/PointLayer/Point52"));
}

TEST(CareerMapEnd, TheLastMatchIsSeenBelowTheCupAndPlayLeadsToAnOpenStar) {
    // A narrow, a wide and a very wide screen. The size is fixed when the game is built, so each
    // pass needs a game and a career of its own.
    for (const auto& [width, height] : {std::pair{547, 972}, {1280, 800}, {2560, 1080}}) {
        SCOPED_TRACE(width);
        MapGame game({.width = width, .height = height});
        game.BeginCareer();
        const int last = PZ::ABTest::MaxSceneId();
        // Three stars for each match, so that nothing is left to improve until one star is taken
        // away below.
        for (int scene = 1; scene <= last; ++scene) PZ::Utils::SetLevelStarRecordCount(scene, 3);
        game.ComeBackAt(last + 1);
        // The height as a share of the screen, 0 at the bottom and 1 at the top, which makes one
        // pair of limits fit all three sizes.
        const auto heightOf = [&game](const char* name) {
            const rt::Object& node = game.Find(std::string("Tour/Strip/Content/") + name);
            return node.Place().Position().y / rt::Canvas::ScreenSize().y;
        };
        ASSERT_TRUE(game.WaitUntil([&game] { return game.TakesInput(); }, 20));
        EXPECT_GT(heightOf("Season10/PointLayer/Point200"), 0.04f);
        EXPECT_LT(heightOf("End/Reached/Cup"), 0.9f) << "the hero stands below it";

        auto& map = *game.Find("Tour").Get<PZ::UI_LevelTour>();
        // With all matches won there is no next one to open. Match 122 now has 2 stars of 3, so
        // play must lead there.
        PZ::Utils::SetLevelStarRecordCount(122, 2);
        map.OpenNextMatch();
        ASSERT_EQ(game.Window(), WindowID::Win_MatchInfoSimple1);
        EXPECT_EQ(PZ::GameDataEffective::Now().MatchSceneId, 122);
    }
}

TEST(CareerMapPosition, FollowsTheHeightsOfThePitchesAndTheDevice) {
    const OwnContent content(BUILD_DIR "/content");
    flatbuffers::FlatBufferBuilder file;
    std::vector<flatbuffers::Offset<PZLevel::TourPoint>> route;
    // Each third route point carries a match: 19 × 3 + 1 = 58 points for twenty matches. The fifth
    // match, 45 on this pitch, is at index 12, and 12 × 25 gives 300.
    for (int at = 0; at < 58; ++at) {
        const PZLevel::Vector3 place(0, static_cast<float>(at * 25), 0);   // the fifth point at 300
        route.push_back(PZLevel::CreateTourPoint(file, &place));
    }
    // The buffer may be read only once it is finished, so this comes before its pointer and size
    // are taken.
    file.Finish(PZLevel::CreateTourPitchDataDirect(file, "03", nullptr, -1, -1, &route));
    content.Replace("Assets/GameData/TourPitchData/bytes/pitch03.bytes",
                    {reinterpret_cast<const char*>(file.GetBufferPointer()), file.GetSize()});

    for (const auto& [width, y] : {std::pair{1080, -6156}, {1440, -6756}}) {
        SCOPED_TRACE(width);
        MapGame game({.width = width, .content = content.folder});
        game.BeginCareer();
        // Gives the pitches unequal heights in place of 2970. The first two then add up to 5800
        // instead of 5940, so a position reckoned with the old height would be off by 140, far
        // beyond the tolerance of 0.1.
        for (const auto& [name, height] : {std::pair{"01", "2800"}, {"02", "3000"}, {"03", "2800"}}) {
            const std::string view = rt::Format("Assets/GameData/UI/Views/TourPitch{0}.json", name);
            game.StandIn(view, rt::Replace(content.Read(view), "2970", height).c_str());
        }
        game.ComeBackAt(45);
        game.Wait(0.5);
        EXPECT_NEAR(rt::UiBox::Of(game.Find("Tour/Strip/Content")).AnchoredPosition().y, y, 0.1);
    }

    // The third pitch now has unreadable route data. The error is expected, but the pitch must
    // still appear with the point of match 45 on it.
    content.Replace("Assets/GameData/TourPitchData/bytes/pitch03.bytes", "damaged, as by a download");
    MapGame game({.content = content.folder});
    game.ExpectError("failed to load Assets/GameData/TourPitchData/bytes/pitch03.bytes");
    game.BeginCareer();
    game.ComeBackAt(45);
    EXPECT_TRUE(game.Reach("Tour/Strip/Content/Season3/PointLayer/Point45"));
}

TEST_F(CareerMap, GoesOnPastAWindowThatDoesNotOpenAndAStepThatFails) {
    // The template has no components and so cannot serve as a window. Its failure must be reported
    // and the poster of match 10 must still follow.
    StandIn(std::string("Assets/GameData/") + WindowID::Win_Subscription1, R"({"name": "No window"})");
    ExpectError(WindowID::Win_Subscription1);
    PZ::ABTest::SetRemoteValue("iap_item_popup_rule", "subscription_weekly,1,10");
    ComeBackAt(10);
    Wait(3);
    ASSERT_EQ(Window(), WindowID::Win_MatchInfoSimple1);
    CloseWindow();

    // The event answers normally while the map loads and is swapped for a failing one after the
    // return, so the exception falls into the steps that run on the open map.
    MapFeatures::Now().minigame.isOpen = [] { return true; };
    ComeBackAt(11);
    // The return type has to be spelled out: a lambda that only throws would return void, which
    // does not fit a hook that answers with a bool.
    MapFeatures::Now().minigame.isOpen = []() -> bool { throw rt::Error("a broken event"); };
    ExpectError("a broken event");
    EXPECT_FALSE(TakesInput());
    Wait(2);
    EXPECT_TRUE(TakesInput());
}

TEST(CareerMapDoors, TakesNoTouchesOnTheWayOutUnlessThatFails) {
    const OwnContent content(BUILD_DIR "/content");
    // The empty package causes an expected error at the start. Once scenes come from single files,
    // deleting three of them makes just those doors fail.
    content.Replace("bundles/scenes.package", "");   // the single files take its place
    for (const char* lost : {ScenePath::LockRomm, ScenePath::PvP, ScenePath::OpenTourChest})
        std::filesystem::remove(rt::Format("{0}/{1}.json", content.folder, lost));
    MapGame game({.content = content.folder});
    game.ExpectError("scenes.package");
    game.BeginCareer();
    rt::Settings::SetInt("popped_match_info", 9);
    game.ComeBackAt(9);
    game.Wait(1);
    for (const char* lost : {ScenePath::LockRomm, ScenePath::PvP}) {
        SCOPED_TRACE(lost);
        game.ExpectError(lost);
        // Turned into a string so that the text is compared; two char pointers would compare by
        // address.
        if (lost == std::string(ScenePath::PvP))
            game.Find("Tour").Get<PZ::UI_LevelTour>()->ShowPvP();
        else
            game.Click("Tour/Edges/Hero/Locker");
        // Read before a frame has passed: input stops at the touch itself, not only once loading
        // has begun. It returns after the alert about the failed scene has been closed.
        EXPECT_FALSE(game.TakesInput());
        game.Wait(1);
        ASSERT_EQ(game.Window(), WindowID::Win_AlertBox);
        game.CloseWindow();
        game.Wait(1);
        EXPECT_TRUE(game.TakesInput());
    }

    CareerRewards::Now().chests.at = [](int) { return CareerRewards::ChestType::Avatar; };
    LocalDataBase::SetTourChestProgress(7);
    game.ExpectError(ScenePath::OpenTourChest);
    // Goes to the menu without ComeBackAt, which would store 8 and so mark the waiting chest as
    // opened. With 7 stored and progress 9, the chest of match 8 is due.
    SceneHelper::SwitchToMainMenu();
    game.Wait(1);
    ASSERT_EQ(game.Window(), WindowID::Win_AlertBox);
    game.CloseWindow();
    // A chest whose scene fails to load must not count as settled, so the stored number stays at
    // 7. The map still opens behind the alert, as the click on match 9 shows.
    EXPECT_EQ(LocalDataBase::TourChestProgress(), 7) << "the chest waits";
    game.Wait(1);

    game.Click("Tour/Strip/Content/Season1/PointLayer/Point9");
    EXPECT_EQ(game.Window(), WindowID::Win_MatchInfoSimple1);
}

// The list of announcements is also the order in which they are expected, one at each return.
TEST_F(CareerMap, AnnouncesOneEventAtEachReturnAndOfThoseThatHaveBeenOpenedOnlyTheJigsaw) {
    const std::vector<std::string> announcements = {
        WindowID::Win_NewPvP,           WindowID::Win_NewInstance,       WindowID::Win_NewActivity1,
        WindowID::Win_NewOuterBuild,    WindowID::Win_JigsawNewActivity, WindowID::Win_NewMinigame,
        WindowID::Win_NewCardCollection};
    for (const std::string& id : announcements) PlainWindow(id);
    PlainWindow(WindowID::Win_JigsawActivity);
    FetchPacks();
    MapFeatures& features = MapFeatures::Now();
    CareerRewards::Cards& cards = CareerRewards::Now().cards;
    TestWire wire;
    ServerLink::Connect();
    ASSERT_TRUE(WaitUntil(ServerLink::IsServerReachable));
    // Turns all these events on at once, so that the map has to choose among them at each return.
    for (auto* isSo :
         {&features.daily.isOpen, &features.road.isOpen, &features.outerBuild.isOpen, &features.jigsaw.isOpen,
          &features.minigame.isOpen, &cards.isEnabled, &cards.areAssetsReady})
        *isSo = [] { return true; };
    features.jigsaw.complete = [] { return 100; };
    features.jigsaw.setUpWindow = [](auto&&...) {};
    EasySave::SetInt("clicked_dc", 1);
    PZ::ABTest::SetRemoteValue("pvp_level", "0");
    PZ::ABTest::SetRemoteValue("daily_challenge_calendar1", "2026-6-1,2026-7-1");
    // Comes back, then notes and closes one window after another until none is left. The result
    // holds all that one return has opened, in order, and there may be only one window at a time.
    const auto shownAt = [this](int progress) {
        std::vector<std::string> shown;
        ComeBackAt(progress);
        for (Wait(2); !Window().empty(); Wait(1)) {
            EXPECT_EQ(Common::ViewManager::Instance().WindowCount(), 1);
            shown.push_back(Window());
            CloseWindow();
        }
        return shown;
    };
    for (const std::string& id : announcements) {
        const bool isMinigame = id == WindowID::Win_NewMinigame;
        // Opens these two from their entries before they have been announced. The jigsaw is
        // announced all the same; the minigame is not.
        if (isMinigame || id == WindowID::Win_JigsawNewActivity) {
            Click(isMinigame ? "Tour/Edges/Left/Minigame" : "Tour/Edges/Left/Jigsaw");
            Wait(1);
            Common::ViewManager::Instance().CloseAllWindow(false);
        }
        // No return is made for the minigame. The next pass expects the card collection straight
        // away, which fails if the minigame is announced after all.
        if (isMinigame) continue;
        EXPECT_THAT(shownAt(10), testing::ElementsAre(id));
    }
    // Nothing is left to announce, so the poster of the new match 11 gets its turn. The later
    // returns at 11 do not show it again.
    EXPECT_THAT(shownAt(11), testing::ElementsAre(WindowID::Win_MatchInfoSimple1));
    features.road.isOpen = [] { return false; };
    // With a window already open, the return shows only that one. The announcement of the road's
    // end is held back and comes at the following return, once.
    Common::ViewManager::Instance().OpenWindow(WindowID::Win_NewPvP);
    EXPECT_THAT(shownAt(11), testing::ElementsAre(WindowID::Win_NewPvP)) << "not over an open window";
    EXPECT_THAT(shownAt(11), testing::ElementsAre(WindowID::Win_NewInstance)) << "its end";
    EXPECT_THAT(shownAt(11), testing::IsEmpty());
    // The cards are now disabled but won out, which is worth one more announcement and then
    // silence.
    cards.isEnabled = [] { return false; };
    features.cards.isWonOut = [] { return true; };
    EXPECT_THAT(shownAt(11), testing::ElementsAre(WindowID::Win_NewCardCollection)) << "the album is won out";
    EXPECT_THAT(shownAt(11), testing::IsEmpty());
}

TEST_F(CareerMap, OpensOldBagsUnseenPassesAnEmptyOneAndMakesUpForAJump) {
    StandIn(ScenePath::CardCollectionOpen, R"({"name": "x", "children": [{"name": "Bag"}]})");
    PlainWindow(WindowID::Win_NewCardCollection);
    using Bag = CareerRewards::Bag;
    CareerRewards& rewards = CareerRewards::Now();
    std::vector<std::string> paid;
    int claimed = 2;
    // A chest at each fourth match. Of those before match 12, these are 4 and 8, and only the
    // chest of match 4 gives an item.
    rewards.chests.at = [](int scene) { return CareerRewards::ChestType(scene % 4 == 0); };
    rewards.chests.claim = [&](int scene, bool) {
        paid.push_back(rt::Format("chest {0}", scene));
        return scene == 4 ? std::vector{22005} : std::vector<int>();
    };
    // Enabled before the return, which also stops PlayUpTo from storing the chests as opened;
    // otherwise the 0 set below would be overwritten.
    rewards.cards.isEnabled = rewards.cards.areAssetsReady = [] { return true; };
    rewards.cards.lastClaimedScene = [&] { return claimed; };
    rewards.cards.markClaimed = [&](int scene) { claimed = scene; };
    rewards.cards.hasDropTable = [](int type) { return type == 1; };
    // Offers only bags above the last claimed match and below the current progress. At 12 the bag
    // of 13 is still held back; at 14 it is the only one left.
    rewards.cards.pendingBags = [&] {
        std::vector<Bag> bags{{7, 1}, {10, 1}, {11, 9}, {13, 1}};
        std::erase_if(
            bags, [&](Bag bag) { return bag.scene <= claimed || bag.scene >= GameProgress::RawProgress(); });
        return bags;
    };
    // Assigning claimed inside the call marks the bag as taken at the moment it is opened, so
    // pendingBags no longer offers it.
    rewards.cards.open = [&](Bag bag) {
        paid.push_back(rt::Format("bag {0}", claimed = bag.scene));
        return CareerRewards::Cards::Opened{.newCards = 2, .stars = 1};
    };
    rewards.cards.prepareScene = [&](Bag bag) { paid.push_back(rt::Format("shown {0}", bag.scene)); };
    LocalDataBase::SetTourChestProgress(0);
    // The bag of match 7 lies below this mark and is not opened. Bag 10 is. Bag 11 has type 9,
    // which has no drop table, so it causes the expected error and is passed.
    ProgressJumpMarker::Set(9);
    ExpectError("the bag of scene 11");

    ComeBackAt(12);
    // The claimed number has moved past the bag without a drop table, so that bag cannot hold up
    // the later ones.
    EXPECT_EQ(claimed, 11);
    ASSERT_TRUE(WaitUntil([] { return Window() == WindowID::Win_UnseenReward; }));
    Wait(1);
    Picture("unseen_rewards");
    CloseWindow();
    // Closing the window must also clear the stored rewards, or they would be shown again.
    EXPECT_FALSE(CareerRewards::Unseen::Stored().IsAny());
    // Match 13 has now been won, so its bag is fresh: it gets a scene of its own instead of being
    // opened unseen like bag 10.
    PlayUpTo(14);
    SceneHelper::SwitchToMainMenu();
    EXPECT_TRUE(Reach("Bag"));
    EXPECT_THAT(paid, testing::ElementsAre("chest 4", "chest 8", "bag 10", "shown 13"));
}

TEST(CareerMapOnline, ResetsTheDuelsRankOnlyOnceAfterItsKnownEnd) {
    // The cases run one after another in the same game and build on each other: the third repeats
    // the second calendar and must send nothing, while the fourth brings a new end and sends once
    // more.
    const struct {
        const char* what;
        const char* calendar;
        int resets;
    } cases[] = {
        {"closed for this player alone", "2026-1-1,2026-12-1", 0},
        {"over", "2026-1-1,2026-2-1", 1},
        {"still over", "2026-1-1,2026-2-1", 0},
        {"the next one is over", "2026-3-1,2026-4-1", 1},
    };
    for (const bool areFlagsFetched : {true, false}) {
        MapGame game;
        TestWire wire;
        // Scripted before the career begins, so the fetch at the start already meets it. When it
        // fails, the end of the duels is not known for sure and no case may reset the rank.
        game.Script(areFlagsFetched ? "remote-config.fetch: success" : "remote-config.fetch: failure");
        game.BeginCareer();
        for (const auto& one : cases) {
            SCOPED_TRACE(one.what);
            // Drops what earlier cases have sent, so the count below belongs to this return alone.
            wire.sent.clear();
            PZ::ABTest::SetRemoteValue("pvp_duration", one.calendar);
            game.ComeBackAt(9);
            game.Wait(2);
            EXPECT_EQ(wire.CountSent(Srv::PVP_CHEAT_REQUEST), areFlagsFetched ? one.resets : 0);
        }
    }
}

/// Two chests, and three coins that a winning streak makes nine. Stored settings are lost with the game.
TEST(CareerMapKilled, GoesOnAtAnyStepAndPaysNothingTwice) {
    namespace fs = std::filesystem;
    // All that can be paid on the way back: the chests paid so far, the coins collected and the
    // coins still to collect. A change in any of them marks a step at which the game might be
    // killed.
    const auto standing = [] {
        return std::tuple(EasySave::GetString("paid", ""), EasySave::GetInt("jigsaw_activity_coins", 0),
                          EasySave::GetInt("jigsaw_activity_uncollect_coins", 0));
    };
    // Takes a game from the start page back to the map and calls afterEachStep along the way. The
    // hooks are set anew each time, as every run has a game of its own, and the end result must be
    // the same from wherever it starts.
    const auto walkBack = [&](MapGame& game, const std::function<void()>& afterEachStep) {
        game.StandIn(ScenePath::OpenTourChest, R"({"name": "x", "children": [{"name": "Chest"}]})");
        std::function<void(bool)> claim;
        CareerRewards::Chests& chests = CareerRewards::Now().chests;
        chests.at = [](int scene) { return CareerRewards::ChestType(scene == 6 || scene == 8); };
        chests.claim = [](int scene, bool) {
            // Notes the payment in the save itself, so a copy of the save carries what had been
            // paid by then, and a second payment would lengthen the text.
            EasySave::SetString("paid", EasySave::GetString("paid", "") + std::to_string(scene));
            return std::vector<int>();
        };
        chests.prepareScene = [&](int, CareerRewards::ChestType, auto given) { claim = given; };
        MapFeatures::Jigsaw& jigsaw = MapFeatures::Now().jigsaw;
        jigsaw.isOpen = [] { return true; };
        jigsaw.complete = jigsaw.collecting = [] { return 100; };

        game.Wait(1);
        game.Tap(robot::Pressables().at(0).place);   // the start page has one button
        // Set only if a chest scene was prepared. A save taken after both chests were settled goes
        // straight to the map.
        if (claim) {
            EXPECT_TRUE(game.Reach("Chest"));
            afterEachStep();
            claim(false);
            afterEachStep();
            SceneHelper::SwitchToMainMenu();
        }
        ASSERT_TRUE(game.Reach("Tour"));
        // The comma runs afterEachStep at each poll and then gives the input state as the result,
        // so changes between two polls are caught while the map settles.
        ASSERT_TRUE(game.WaitUntil([&] { return afterEachStep(), game.TakesInput(); }));
        EXPECT_EQ(standing(), std::tuple("68", 9, 0));
        EXPECT_EQ(game.Window(), WindowID::Win_MatchInfoSimple1);
    };

    // Declared outside the block so that the copies outlast the first game, which is closed before
    // any of them is opened.
    const rt::TemporaryFolder kills;
    {
        MapGame game;
        game.BeginCareer();
        LocalDataBase::SetTourChestProgress(5);
        PZ::GameDataEffective::Now().SetWinningStreakCount(2);
        EasySave::SetInt("new_jigsaw_activity_start", 1);
        EasySave::SetInt("jigsaw_activity_uncollect_coins", 3);
        int count = 0;
        // Keeps the last standing between calls, hence mutable. exchange stores the new one and
        // returns the old, so the lambda leaves early when nothing has changed and copies the save
        // only at a real step.
        walkBack(game, [&, before = standing()]() mutable {
            if (std::exchange(before, standing()) == standing()) return;
            // Writes the settings to disk first; the copied folder would otherwise lack what is
            // still held in memory.
            ASSERT_TRUE(PlayerSetting::SaveBeforeLeaving());
            fs::copy(rt::Folders::Save(), kills.path + "/" + std::to_string(++count));
        });
        // The chests make two of the four copies, paid as 6 and then as 68; the coins make the
        // other two.
        EXPECT_EQ(count, 4);
    }
    for (const fs::path& save : fs::directory_iterator(kills.path)) {
        SCOPED_TRACE(save);
        MapGame game;
        // Supplied before the start page is reached, so the game starts from the killed one's save
        // and not from an empty one.
        rt::Folders::SupplySave(save);
        game.ReachStartPage();
        walkBack(game, [] {});
    }
}

TEST_F(CareerMap, CountsTitlesAnewAtEachReturnAndOnlyThoseThatAreWon) {
    const auto titlesAt = [this](int progress) {
        ComeBackAt(progress);
        // The default of -1 tells a title count that was not stored from a stored zero, which the
        // first return must write.
        return std::pair(EasySave::GetInt("champion_league", -1),
                         EasySave::GetInt("champion_league_cup", -1));
    };
    EXPECT_EQ(titlesAt(9), std::pair(0, 0));
    EXPECT_EQ(titlesAt(20), std::pair(1, 0));
    // The cup is won with match 20 and counts from progress 21. The repeated return must give the
    // same numbers: the titles are counted afresh, not added to the old sum.
    EXPECT_EQ(titlesAt(21), std::pair(1, 1));
    EXPECT_EQ(titlesAt(21), std::pair(1, 1));
}

TEST_F(CareerMap, SettlesTheJigsawUnderItsOpenWindowAndShowsACompleteOneFull) {
    PlainWindow(WindowID::Win_JigsawActivity);
    MapFeatures::Jigsaw& jigsaw = MapFeatures::Now().jigsaw;
    jigsaw.isOpen = [] { return true; };
    // All three hooks get the same answer of 100, so the last collected, the current and the
    // complete state agree and the jigsaw has no pieces left to win.
    jigsaw.lastCollected = jigsaw.collecting = jigsaw.complete = [] { return 100; };
    EasySave::SetInt("new_jigsaw_activity_start", 1);
    EasySave::SetInt("jigsaw_activity_uncollect_coins", 2);
    rt::Settings::SetInt("popped_match_info", 9);
    // Opened before the return, so the map finds the window already there. The 2 coins must stay
    // uncollected, because the map leaves them to that window.
    Common::ViewManager::Instance().OpenWindow(WindowID::Win_JigsawActivity);
    ComeBackAt(9);
    EXPECT_TRUE(WaitUntil([this] { return TakesInput(); }));
    EXPECT_EQ(EasySave::GetInt("jigsaw_activity_uncollect_coins", 0), 2) << "the window takes them";
    const UI_MapEntry& entry = *Find("Tour/Edges/Left/Jigsaw").Get<UI_MapEntry>();
    EXPECT_FLOAT_EQ(entry.progress->fillAmount, 0.82f);
    Wait(1);
    EXPECT_FALSE(entry.loading->IsActive()) << "its pack has come";
}

/// In each season: awards, cups and shirts, won or not.
TEST_F(CareerMap, NothingBesideTheRoadLiesUnderAnythingElse) {
    // Stops at each season's last match, 20, 40 and so on, where the whole pitch of that season
    // can be checked.
    for (int match = 20; match <= PZ::ABTest::MaxSceneId(); match += 20) {
        ComeBackAt(match);
        const int season = GameProgress::SeasonID();
        const rt::Object& pitch = Find(rt::Format("Tour/Strip/Content/Season{0}", season));
        struct Thing {
            const rt::Object* object;
            rt::Rect place;
            bool isHonour;
        };
        std::vector<Thing> things;
        const auto add = [&](const rt::Object& object, bool isHonour) {
            // Takes the anchored position as the middle of the box and scales the size by the
            // object's own scale, which gives a rectangle in the pitch's coordinates.
            const rt::Vec2 middle = rt::UiBox::Of(object).AnchoredPosition(),
                           size = rt::UiBox::Of(object).Size() * object.Place().LocalScale().x;
            things.push_back(
                {&object, {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}, isHonour});
        };
        for (const rt::Object* point : pitch.Find("PointLayer")->Children()) add(*point, false);
        for (const rt::Object* sundry : pitch.Find("Sundries")->Children())
            if (const auto* stand = sundry->Get<UI_TourStand>(); stand && stand->IsShown())
                add(*sundry, true);
        // Twenty match points and at least two honours. Without this check a pitch with no honours
        // would pass the loops below untested.
        ASSERT_GE(things.size(), 22u);
        // Half the width of the map's edges less 192, measured from the middle. An honour that
        // reaches further out on either side would lie under the entries there.
        const float entries = rt::UiBox::Of(Find("Tour/Edges")).Size().x / 2 - 192;
        for (const Thing& one : things) {
            if (!one.isHonour) continue;
            EXPECT_LE(std::max(-one.place.x, one.place.Right()), entries) << season << one.object->Name();
            // Two boxes overlap only if they do so both across and upwards; those that merely
            // touch pass. Honours are checked against points and against each other, but points
            // are not checked among themselves.
            for (const Thing& other : things)
                EXPECT_FALSE(&one != &other && one.place.x < other.place.Right() &&
                             other.place.x < one.place.Right() && one.place.y < other.place.Top() &&
                             other.place.y < one.place.Top())
                    << season << one.object->Name() << " lies on " << other.object->Name();
        }
    }
}

/// On the way back from the match that has won a cup; at a season's end also what the whole season can win.
TEST(CareerMapTrophies, LandInSightBesideTheirMatch) {
    // The furthest a cup may stand from its match point, in the pitch's units: 500 for the one
    // just won, 980 for the golden trophies at a season's last match.
    constexpr float twoWantOnePlace = 500, seenWithTheLastMatch = 980;
    for (const auto& [width, height] : {std::pair{547, 972}, {1280, 800}, {1920, 1080}}) {
        MapGame game({.width = width, .height = height});
        game.BeginCareer();
        for (int season = 1; season <= 10; ++season) PZ::SeasonAwardManager::InitSeasonAward(season);
        // Walks a copy of the list, so nothing the games do to the original can upset the loop.
        for (const PZ::GameData::Scene& scene : std::vector(PZ::GameData::GetScenes())) {
            const bool isLast = scene.Id % 20 == 0;
            // Leaves the matches that win a cup and each twentieth, which ends a season.
            if (scene.SeasonRank != 1 && !isLast) continue;
            SCOPED_TRACE(rt::Format("{0} at {1}x{2}", scene.Id, width, height));
            // The match has just been won. After the last one of a season the progress is already
            // in the next, for example 21, while the cup stands on the pitch of the season before.
            game.ComeBackAt(scene.Id + 1);
            const rt::Object& pitch = game.Find(rt::Format("Tour/Strip/Content/Season{0}", scene.SeasonId));
            const rt::UiBox& point = rt::UiBox::Of(*pitch.Find(rt::Format("PointLayer/Point{0}", scene.Id)));
            // Corner 0 is the lower left and corner 2 the upper right, so the whole box has to lie
            // between the bottom and the top of the screen.
            const auto expectInSight = [&](const rt::Object& cup, float furthest) {
                const rt::UiBox& box = rt::UiBox::Of(cup);
                EXPECT_GE(box.WorldCorners()[0].y, 0) << cup.Name();
                EXPECT_LE(box.WorldCorners()[2].y, rt::Canvas::ScreenSize().y) << cup.Name();
                EXPECT_LT(std::abs(box.AnchoredPosition().y - point.AnchoredPosition().y), furthest)
                    << cup.Name();
            };
            const auto& stands = pitch.Find("Sundries")->Children();
            const auto isDropping = [](const rt::Object* sundry) {
                const auto* stand = sundry->Get<UI_TourStand>();
                return stand && stand->IsDropping();
            };
            if (scene.SeasonRank == 1) {
                // The drop lasts only a moment. The cup is looked up right after the wait, with no
                // frame between, so the search still finds the one that is dropping and its result
                // can be used directly.
                ASSERT_TRUE(game.WaitUntil([&] { return std::ranges::any_of(stands, isDropping); }));
                expectInSight(**std::ranges::find_if(stands, isDropping), twoWantOnePlace);
            }
            for (const rt::Object* stand : stands)
                if (isLast && stand->Name().starts_with("trophy_golden"))
                    expectInSight(*stand, seenWithTheLastMatch);
            game.Wait(0.5);
            game.Picture(rt::Format("cup_{0}_{1}", scene.Id, width));
        }
    }
}

/// At each match of the three pitches.
TEST_F(CareerMap, TheFlagHidesNoPointAndTheyHideLittleOfIt) {
    const auto areaOf = [](const rt::Object& object) {
        const auto corners = rt::UiBox::Of(object).WorldCorners();   // of a flag that may fly to the left
        const float left = std::min(corners[0].x, corners[2].x);
        return rt::Rect{left, corners[0].y, std::abs(corners[2].x - corners[0].x),
                        corners[2].y - corners[0].y};
    };
    for (int season = 1; season <= 3; ++season) {
        // The fourteenth match of each season: 14, 34 and 54.
        ComeBackAt(season * 20 - 6);
        Wait(2);
        Common::ViewManager::Instance().CloseAllWindow(false);   // the match's poster
        Wait(0.5);
        Picture("flag" + std::to_string(season));
        auto& pitch = *Find("Tour").Get<PZ::UI_LevelTour>()->FindPitchOfSeason(season);
        for (int match = season * 20 - 19; match <= season * 20; ++match) {
            SCOPED_TRACE(match);
            // Sets the match directly and refreshes the pitch, as this loop starts again at the
            // season's first match and PlayUpTo does not go back.
            GameProgress::SetProgress(match);
            pitch.RefreshSeason(season, true);
            const auto& planted = *pitch.Owner().GetBelow<UI_TourPointFlag>(true);
            // The flag hangs on the point it is planted at, so its owner's parent is that point.
            const rt::Object &cloth = *planted.flag->Find("Cloth"), &point = *planted.Owner().Parent();
            EXPECT_EQ(point.SiblingIndex(), 0) << "the others lie on it";
            const rt::Rect flag = areaOf(cloth);
            float hidden = 0;
            for (const rt::Object* other : point.Parent()->Children()) {
                if (other == &point) continue;
                const rt::Rect tile = areaOf(*other);
                // Width times height of the shared area. Each side is held at zero, since two
                // negative sides would multiply to a positive area for tiles that do not touch the
                // flag. Where tiles overlap each other the area counts twice, so the sum is not
                // below what is really hidden.
                hidden += std::max(std::min(flag.Right(), tile.Right()) - std::max(flag.x, tile.x), 0.f) *
                          std::max(std::min(flag.Top(), tile.Top()) - std::max(flag.y, tile.y), 0.f);
            }
            EXPECT_LT(hidden / (flag.width * flag.height), 0.4f);
        }
    }
}

TEST_F(CareerMap, ScrollsByTheWheel) {
    FetchPacks();
    Wait(1);
    const rt::UiBox& content = rt::UiBox::Of(Find("Tour/Strip/Content"));
    const float before = content.AnchoredPosition().y;
    // The pointer is placed first, as the wheel acts on what lies under it. One notch must lower
    // the content by more than 100, which moves the view on towards later matches.
    rt::InputFeed::MouseMove({540, 960});
    rt::InputFeed::MouseWheel(1);
    Step(2);
    EXPECT_LT(content.AnchoredPosition().y, before - 100);
}

TEST_F(CareerMap, MakesUpForTheStartPagesAdvertOnlyWhenNothingElseIsDue) {
    Script("ads.interstitial.load: loaded");
    StartAdverts(*this);
    PZ::ABTest::SetRemoteValue("interstitial_frequency_win", "1");
    PZ::ABTest::SetRemoteValue("simple_interstitial_min_interval", "-1");
    PZ::ABTest::SetRemoteValue("simple_interstitial_enter_game_plan", "0");
    // The function returns a reference, so this sets the game's own permission. It is given once
    // for all three returns below.
    SceneHelper::AllowSupplementaryInterstitial() = true;
    rt::Settings::SetInt("popped_match_info", 200);
    const auto shownAfterReturn = [&] {
        ComeBackAt(PZ::ABTest::SimpleInterstitialEnterGameLevel());
        Wait(2);
        return rt::ServiceScript::Count("ads.interstitial.show");
    };
    // A daily challenge that has just finished is something else that is due, so this return shows
    // no advert and the chance remains for the next.
    PZ::GameDataEffective::Now().DailyChallengeJustFinished = true;
    EXPECT_EQ(shownAfterReturn(), 0);
    PZ::GameDataEffective::Now().DailyChallengeJustFinished = false;
    EXPECT_EQ(shownAfterReturn(), 1);
    // The count is a running total: still 1 means that the third return has shown no further
    // advert.
    EXPECT_EQ(shownAfterReturn(), 1);
}
