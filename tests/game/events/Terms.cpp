// The two events that run for each player's own term: building and minigame.

#include <gmock/gmock.h>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/JigsawEvent.h"
#include "game/career/entries/MapRules.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/WindowID.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/terms/PersonalTerm.h"
#include "runtime/assets/Files.h"
#include "runtime/services/Script.h"
#include "tests/game/gamedata/CareerGame.h"
#include "tests/game/match/WindowsGame.h"
#include "tests/game/match/WonMatch.h"

namespace {

using PZ::EventFlags;

// Players at level 11, just past the level 10 that the tests serve as the events' threshold. Terms
// begin and end when an event is asked whether it is open, so a test sets the day and the flags
// first, asks, and then looks at the save.
struct Terms : testing::Test, WindowsGame {
    Terms() : WindowsGame(11) { LocalDataBase::SetTourChestProgress(11); }

    static void Serve(std::initializer_list<std::pair<const char*, const char*>> values) {
        for (const auto& [key, value] : values) PZ::ABTest::SetRemoteValue(key, value);
    }
    // Moves the driver's clock alone, to the given second of that day. A term is over to the
    // second, so cases at its edge need both parts.
    static void SetDay(const char* day, int seconds) {
        const std::chrono::sys_seconds time = PZ::Utils::StringToDate(day) + std::chrono::seconds(seconds);
        rt::ClockDriver::SetUtc(time.time_since_epoch().count() * 1000);
    }
    // Serves scene 12 with a term of 14 days. Asking OuterBuildEnabled is what begins the term, so
    // it comes before the manager is handed out. EXPECT is used because ASSERT cannot stand in a
    // function that returns a value.
    static OuterBuildManager& OpenBuilding() {
        Serve({{"outer_build_id", "12"},
               {"outer_build_forcelevel", "10"},
               {"outer_build_personal_term", "14"},
               {"outer_build_duration", "2026-1-1,2099-1-1"}});
        EXPECT_TRUE(EventFlags::OuterBuildEnabled());
        return OuterBuildManager::Instance();
    }
    void OpenBag() {
        ASSERT_TRUE(Reach("Chest"));
        Wait(1.2);
        Click("Chest/Open");
    }
};

}   // namespace

TEST_F(Terms, OnlyTheRoadOpensWithBuiltInFlags) {
    // Serves the built-in default of each flag of the three events, so that nothing served earlier
    // decides the result.
    for (const auto& flag : PZ::ABTest::abItems)
        for (const char* event : {"champion_road_", "minigame_", "outer_build_"})
            if (flag.keyname.starts_with(event)) PZ::ABTest::SetRemoteValue(flag.keyname, flag.defaultvalues);
    GoTo(120);
    EXPECT_FALSE(EventFlags::ChampionRoad());
    GoTo(121);
    EXPECT_TRUE(EventFlags::ChampionRoad());
    EXPECT_FALSE(EventFlags::MiniGameEnabled() || EventFlags::OuterBuildEnabled());
}

TEST_F(Terms, AMinigameEndsWithThePlayersTermAndOnlyANewIdOpensAgain) {
    Serve({{"minigame_duration", "2026-6-1,2026-7-1"},
           {"minigame_level", "10"},
           {"minigame_personal_term", "7"}});
    struct Case {
        const char* day;
        int second;
        const char* id;
        bool isOpen;
        const char* start;
        int current, finished, progress;
    };
    // The rows build on each other through the save, so their order matters. The term begins on 10
    // June and lasts 7 days: at 17 June, 00:00:00, it is over, id 5 is noted as finished and the
    // progress is cleared. One second later a new start is written, but the finished id keeps the
    // event shut until id 6 is served.
    const Case cases[] = {
        {"2026-6-10", 0, "5", true, "2026-6-10", 5, 0, 4},   // at midnight, on a map that was left open
        {"2026-6-2", 0, "5", false, "2026-6-10", 5, 0, 4},   // the clock jumps back: it waits
        {"2026-6-17", 0, "5", false, "1970-1-1", 5, 5, 0}, {"2026-6-17", 1, "5", false, "2026-6-17", 5, 5, 0},
        {"2026-6-18", 0, "6", true, "2026-6-17", 6, 5, 0},
    };
    EasySave::SetInt("minigame_progress", 4);
    for (const Case& read : cases) {
        SCOPED_TRACE(testing::Message() << read.day << " " << read.second);
        SetDay(read.day, read.second);
        Serve({{"minigame_id", read.id}});
        // This call must come first: it is what writes the start, the ids and the progress that
        // are compared next.
        EXPECT_EQ(EventFlags::MiniGameEnabled(), read.isOpen);
        EXPECT_EQ(EasySave::GetString("minigame_start", ""), read.start);
        EXPECT_EQ(std::tuple(EventFlags::MiniGameCurrentId(), EasySave::GetInt("minigame_finish_id", 0),
                             EasySave::GetInt("minigame_progress", 0)),
                  std::tuple(read.current, read.finished, read.progress));
    }
}

TEST_F(Terms, OneBegunByAClockAYearAheadIsTakenBackUnlessSomethingWasEarned) {
    Serve({{"minigame_duration", "2026-1-1,2099-1-1"}, {"minigame_level", "10"}, {"minigame_id", "12"}});
    // Nothing is earned in 2027, so going back a year drops that term and begins another, and both
    // events are open on both days.
    for (const char* day : {"2027-6-2", "2026-6-2"}) {
        SetDay(day, 60);
        OpenBuilding();
        EXPECT_TRUE(EventFlags::MiniGameEnabled()) << day;
    }
    // Points now hang on the term of 2 June. Before its start the event is closed, but the start
    // stays as it was.
    OuterBuildManager::AddUncollectPoints(3);
    SetDay("2026-5-2", 60);
    EXPECT_FALSE(EventFlags::OuterBuildEnabled());
    EXPECT_EQ(EasySave::GetString("outerbuild_start", ""), "2026-6-2");
}

TEST_F(Terms, AWrongClockCostsNothing) {
    Serve({{"jigsaw_config", "10"}, {"minigame_level", "10"}, {"outer_build_forcelevel", "10"}});
    for (const std::string event : {"jigsaw", "minigame", "outer_build"}) {
        PZ::ABTest::SetRemoteValue(event + "_duration", "2026-1-1,2099-1-1");
        PZ::ABTest::SetRemoteValue(event + "_personal_term", "33");
    }
    const char* keys[] = {"jigsaw_activity_coins", "jigsaw_activity_uncollect_coins", "minigame_progress",
                          "outerbuild_points", "outerbuild_uncollect_points"};
    // On each day the test expects to find one number under all the keys and then stores another,
    // which shows later whose term was brought back.
    struct Case {
        const char* what;
        const char* day;
        const char* id;
        bool isOpen;
        int finds, earns;   // under each key
    };
    // Each row goes on from the save of the one before. A term lasts 33 days, so the one begun on
    // 10 June 2026 runs until 13 July: 3 July finds its 2, and 25 July begins at 0. Going back to
    // 20 June brings up the 4 of the older term, and 26 July the 5 of the newer. The last row
    // finds the 1 earned in the very first. Ids count months from January 2026, so June 2027 is 12
    // + 6 = 18.
    const Case cases[] = {
        {"first met a year ahead", "2027-6-10", "18", true, 0, 1},
        {"put right", "2026-6-10", "6", true, 0, 2},
        {"some days back", "2026-6-2", "6", false, 2, 2},
        {"back into May, where no whole term fits", "2026-5-20", "5", false, 2, 2},
        {"three years ahead", "2029-1-5", "37", true, 0, 3},
        {"and four", "2030-1-5", "49", true, 0, 0},
        {"put right in the next month", "2026-7-3", "7", true, 2, 4},
        {"his term is over", "2026-7-25", "7", true, 0, 5},
        {"back into that term", "2026-6-20", "6", true, 4, 4},
        {"a year back", "2025-7-25", "1", false, 4, 4},
        {"put right again", "2026-7-26", "7", true, 5, 5},
        {"the first wrong day has come", "2027-6-11", "18", true, 1, 1},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        SetDay(one.day, 60);
        Serve({{"jigsaw_id", one.id}, {"minigame_id", one.id}, {"outer_build_id", one.id}});
        for (const auto isOpen :
             {PZ::JigsawEvent::JigsawActivity, EventFlags::MiniGameEnabled, EventFlags::OuterBuildEnabled}) {
            isOpen();   // may end a term
            EXPECT_EQ(isOpen(), one.isOpen);
        }
        for (const char* key : keys) {
            EXPECT_EQ(EasySave::GetInt(key, 0), one.finds) << key;
            EasySave::SetInt(key, one.earns);
        }
        // The streak belongs to the term as the points do, so it must come and go with them.
        EXPECT_EQ(OuterBuildManager::Instance().WinningStreak(), one.finds);
        OuterBuildManager::Instance().SetWinningStreak(one.earns);
    }
}

TEST_F(Terms, GoalsBecomePointsThatBuyLevels) {
    OuterBuildManager& build = OpenBuilding();
    PZ::MapRules::Fetch({"activity"});
    ASSERT_TRUE(WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
    build.SetWinningStreak(2);
    WinMatch(2);
    // The win raises the streak from 2 to 3 and brings a point for each goal, not yet multiplied.
    EXPECT_EQ(std::pair(build.WinningStreak(), build.GetUncollectPoints()), std::pair(3, 2));
    build.NoteLapse();
    EXPECT_TRUE(build.TakeLapse()) << "points alone are worth a word, too";
    build.GainUncollectPoints();
    // The factor is applied when the points are gained: 2 points at a streak of 3 make 6.
    EXPECT_EQ(build.GetCurrentPoints(), 6);

    Open(Common::WindowID::Win_OuterBuild);
    // The first tap pays 3 of the 6 points. The second finds 3 left for a level that costs 4, so
    // the building stays at level 1.
    for (int tap = 0; tap < 2; ++tap) Press("Card3");
    Wait(0.3);
    Picture("rising");
    EXPECT_FALSE(build.UpgradeBuilding(3));   // 4 is too much
    EXPECT_EQ(Says("Points/Text"), "3");
    EXPECT_EQ(EasySave::GetString("outerbuild_building_levels", ""), "3:1");
    Wait(2);
    Press("Card3");
    EXPECT_TRUE(Shows("Earn"));
    Picture("too_dear");
    EXPECT_THAT(
        rt::ServiceScript::Calls(),
        testing::Contains(testing::FieldsAre(
            "analytics.event", testing::ContainsRegex("outer_build_obtained.*1231.*obtained_order.1"))));

    ASSERT_TRUE(PZ::GameDataEffective::SetupForInstance(20));   // its id lies beyond the career's progress
    WinMatch(2);
    // The points were gained above, so 0 shows that a match of the road adds none.
    EXPECT_EQ(build.GetUncollectPoints(), 0);

    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(12));
    const auto offer = Open<Win_UseEnergy>(Common::WindowID::Win_RewindConfirmOuterBuild);
    offer->InitWindow(true, {}, {}, 0);
    // The streak of 3 has outlived the road's match and is now at stake. Closing the offer
    // declines it, and the streak falls to 0.
    EXPECT_EQ(Says("Sheet/AtStake/Stake/Sign/Factor/Text"), "×3");
    offer->Close();
    Wait(1);
    EXPECT_EQ(build.WinningStreak(), 0);
}

TEST_F(Terms, ThePlansSetPricesAndFactors) {
    OuterBuildManager& build = OpenBuilding();
    struct Case {
        const char* plans;
        int price, points;
        bool hasBar;
    };
    // The first number of a plan sets the prices, the second the factors. At a streak of 4 the 3
    // points become 3 * 3 = 9 or 3 * 5 = 15; with 0 they stay 3 and the bar of factors is gone.
    for (const Case& plan : {Case{"1,1", 3, 9, true}, {"2,2", 6, 15, true}, {"1,0", 3, 3, false}}) {
        SCOPED_TRACE(plan.plans);
        // Without this the points of one plan would be added to those of the next.
        build.Term().earned.Clear();
        build.SetWinningStreak(4);
        Serve({{"outer_build_config_new", plan.plans}});
        build.AddUncollectPoints(3);
        build.GainUncollectPoints();
        EXPECT_EQ(build.GetCurrentPoints(), plan.points);
        EXPECT_EQ(build.GetNextLevelConfig(3)->NeedPoint, plan.price);
        Open(Common::WindowID::Win_OuterBuild);
        EXPECT_EQ(Shows("Factors"), plan.hasBar);
        Picture(std::string("plans") + plan.plans);
    }
}

/// The buildings once cost twice as much: so many points were too few for the next level of each.
TEST_F(Terms, AnIslandHalfBuiltAtDearerPricesKeepsWhatStandsAndItsPoints) {
    OuterBuildManager& build = OpenBuilding();
    for (const auto& [levels, points] :
         {std::pair{"", 2}, {"1:2,2:3,3:1,4:4", 7}, {"1:4,2:2,3:4,4:1", 9}, {"1:5,2:5,3:5,4:4", 29}}) {
        SCOPED_TRACE(levels);
        EasySave::SetString("outerbuild_building_levels", levels);
        EasySave::SetInt("outerbuild_points", points);
        Open(Common::WindowID::Win_OuterBuild);
        // Opening the window must leave the stored levels and points as they are, whatever prices
        // they were reached at.
        EXPECT_EQ(EasySave::GetString("outerbuild_building_levels", ""), levels);
        EXPECT_EQ(Says("Points/Text"), std::to_string(points));
        EXPECT_TRUE(build.CanAffordAnyUpgrade());
    }
    ASSERT_TRUE(build.UpgradeBuilding(4));
    // The last level costs 15, so 29 points leave 14. With all four buildings at level 5 the scene
    // is complete.
    EXPECT_EQ(std::pair(build.GetCurrentPoints(), build.HasSceneBuildCompleted()), std::pair(14, true));
}

TEST_F(Terms, LeavingAfterTheWarningEndsTheBuildingsStreakFirst) {
    OuterBuildManager& build = OpenBuilding();
    PZ::MapRules::Fetch({"activity"});
    ASSERT_TRUE(WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
    build.SetWinningStreak(4);
    // Filled by the callback at the moment it runs. If it never ran, the empty value would differ
    // from 0 and the test would fail.
    std::optional<int> streakAtHome;
    Open(Common::WindowID::Win_OuterBuildQuitConfirm,
         rt::Delegate<>(nullptr, [&] { streakAtHome = build.WinningStreak(); }));
    EXPECT_EQ(Says("Sheet/Stakes/AtStake/Stake/Sign/Factor/Text"), "×4");
    Picture("building_warning");
    Press("Sheet/Leave");
    EXPECT_EQ(streakAtHome, 0);
}

TEST_F(Terms, AnIdWithoutRowsClosesTheBuildingAndCostsNothing) {
    OuterBuildManager& build = OpenBuilding();
    build.AddUncollectPoints(3);
    // Errors must be announced before the id is served, because they come up when the flag is
    // asked.
    ExpectError("No config found for SceneId 999");
    ExpectError("No bonus config found");
    Serve({{"outer_build_id", "999"}});
    EXPECT_FALSE(EventFlags::OuterBuildEnabled());
    Serve({{"outer_build_id", "13"}});
    EXPECT_TRUE(EventFlags::OuterBuildEnabled());
    // Neither the id without rows nor the change from scene 12 to 13 has touched the points of the
    // running term.
    EXPECT_EQ(build.GetUncollectPoints(), 3);
}

TEST(BuildingTable, LosesOnlyItsBadRows) {
    CareerGame game;
    const std::string table = game.OwnTables() + "outer_build_config_new.csv";
    // Of the rows for scene 12, just the first survives: the others have a price at level 0, a
    // repeated level, a level that is no number, a negative price, building 0 or too few columns.
    // Scene 13 has nothing but a level that costs 0. Rows are counted from 0 after the heading, so
    // 'high' is at row 3.
    ASSERT_TRUE(rt::Files::Write(table,
                                 "SceneId,BuildingId,Level,Icon,NeedPoint_7\n"
                                 "12,1,2,b,9\n12,1,0,a,4\n12,1,2,twin,1\n12,1,high,c,1\n12,1,1,free,-3\n"
                                 "12,0,1,d,1\n12,2\nx,2,1,e,1\n13,2,1,f,0\n"));
    for (const char* error :
         {"NeedPoint_1 column not found", "Level 0 has NeedPoint 4", "duplicate BuildingId 1 Level 2",
          "invalid Level 'high' at row 3", "no purchasable level for SceneId 13", "missing required columns"})
        game->ExpectError(error);
    OuterBuildManager& build = OuterBuildManager::Instance();
    // The id is set first, because LoadConfig picks the rows of the scene that is served. It reads
    // the file again at each call, so the table written further down takes effect.
    const auto load = [&](const char* scene) {
        PZ::ABTest::SetRemoteValue("outer_build_id", scene);
        build.LoadConfig();
        return build.HasValidConfig();
    };
    ASSERT_TRUE(load("12"));
    EXPECT_EQ(build.Buildings().size(), 1u);
    // Level 1 is lost, so the next level is 2. Its price is 9, from the one price column there is,
    // and not the 1 of its twin.
    EXPECT_EQ(std::pair(build.GetNextLevelConfig(1)->Level, build.GetNextLevelConfig(1)->NeedPoint),
              std::pair(2, 9));
    EXPECT_FALSE(load("13"));
    ASSERT_TRUE(rt::Files::Write(table, "SceneId,Level,NeedPoint_1\n12,1,3\n"));
    EXPECT_FALSE(load("12"));
}

/// Also when the next scene is served, and the clock is wrong for a while, between the last purchase and the
/// chest.
TEST_F(Terms, TheIslandsChestIsNotedInTheFrameThatPays) {
    OuterBuildManager& build = OpenBuilding();
    // The x is skipped; the levels around it must still be read.
    EasySave::SetString("outerbuild_building_levels", "1:5,2:5,x,3:5,4:4");
    EasySave::SetInt("outerbuild_points", 30);
    ASSERT_TRUE(build.UpgradeBuilding(4) && build.HasSceneBuildCompleted());
    Serve({{"outer_build_id", "13"}});
    // The wrong year shows an island of its own, not yet built. Back in 2026 the finished one is
    // there again, although scene 13 is being served, for its chest is still due.
    for (const auto& [day, isBuilt] : {std::pair{"2027-6-1", false}, {"2026-6-2", true}}) {
        SetDay(day, 60);
        EXPECT_TRUE(EventFlags::OuterBuildEnabled()) << day;
        EXPECT_EQ(build.IsAllBuildingsMaxed(), isBuilt) << day;
    }
    Open(Common::WindowID::Win_OuterBuild);
    EXPECT_FALSE(build.HasClaimedReward());
    OpenBag();
    // No Wait may come before this: the claim has to be stored by the time the click returns, or
    // leaving now would lose it.
    EXPECT_TRUE(build.HasClaimedReward());
    EXPECT_TRUE(AvatarManager::Instance().IsItemUnLocked(build.RewardAvatarId(), false));

    SetDay("2027-6-1", 60);
    EXPECT_TRUE(EventFlags::OuterBuildEnabled());
    // In the other term nothing is claimed or built, but the last completed scene is remembered
    // across terms.
    EXPECT_EQ(std::tuple(build.HasClaimedReward(), build.GetBuildingVisualLevel(4),
                         build.GetLastCompletedSceneId()),
              std::tuple(false, 0, 12));
    SetDay("2026-6-3", 0);
    EXPECT_TRUE(EventFlags::OuterBuildEnabled() && build.HasClaimedReward());
}

TEST_F(Terms, TheMinigamesChestComesAfterTheLastTileAndOnlyOnce) {
    Serve({{"minigame_duration", "2026-1-1,2099-1-1"}, {"minigame_level", "10"}, {"minigame_id", "12"}});
    ASSERT_TRUE(EventFlags::MiniGameEnabled());
    EasySave::SetInt("minigame_progress", 30);
    EasySave::SetInt("minigame_unlocked", 28);
    EasySave::SetInt("minigame_reward_claimed", 1);   // in an earlier term
    Open(Common::WindowID::Win_Minigame);
    // 30 tiles are earned and 28 unlocked, so 2 are still to be laid. They are counted before the
    // wait, during which they go.
    EXPECT_EQ(Node("Room/Frame/Picture").ChildCount(), 2);
    Wait(3);
    EXPECT_TRUE(Shows("Foot/Done"));
    EXPECT_FALSE(Shows("Foot/Row/Way/Prize"));   // there is no round left for the glory
    EXPECT_THAT(Says("Time/Text"), testing::StartsWith("The next one in"));

    EasySave::SetInt("minigame_reward_claimed", 0);
    Open(Common::WindowID::Win_Minigame);
    OpenBag();
    EXPECT_EQ(EasySave::GetInt("minigame_reward_claimed", 0), 1);
}
