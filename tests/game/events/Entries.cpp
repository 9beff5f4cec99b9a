// The events as the map shows them.

#include <gmock/gmock.h>

#include "game/career/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/events/OuterBuildManager.h"
#include "tests/game/events/LadderGame.h"
#include "tests/game/match/WonMatch.h"

namespace {

// Adds the way back to the map, where the events are looked at again, and a list of the event
// buttons found there.
struct EventEntries : LadderGame {
    void ReturnToMap() {
        Press("Locker");
        Press("Close");
        Wait(3);
    }
    // Progress can only be raised: the loop starts above the present value, so calls in one test
    // must go upwards. Chest progress and the match popup are moved along, as in ReachMap, to keep
    // other windows away. Names are compared by their beginning, because a button may carry more,
    // such as "Daily 3".
    std::vector<std::string> EventsAt(int progress) {
        for (int next = GameProgress::Progress() + 1; next <= progress; ++next) {
            GameProgress::SetProgress(next);
            SceneHelper::SignFirstOffer();
        }
        LocalDataBase::SetTourChestProgress(progress - 1);
        rt::Settings::SetInt("popped_match_info", progress);
        ReturnToMap();
        Common::ViewManager::Instance().CloseAllWindow(false);
        Wait(1);
        std::vector<std::string> shown;
        for (const robot::Pressable& control : robot::Pressables())
            for (const char* event : {"Daily", "Road", "Jigsaw", "Minigame", "Build"})
                if (control.name.starts_with(event)) shown.push_back(control.name);
        return shown;
    }
};

TEST_F(EventEntries, BuiltInFlagsShowOnlyTheRoadAbove120) {
    ReachMap({});
    EXPECT_THAT(EventsAt(120), testing::IsEmpty());
    EXPECT_THAT(EventsAt(121), testing::ElementsAre("Road"));
}

TEST_F(EventEntries, TheMapMultipliesTheBuildingsPoints) {
    ReachMap({{"outer_build_id", "12"},
              {"outer_build_forcelevel", "8"},
              {"outer_build_duration", "2026-1-1,2099-1-1"}});
    EasySave::SetInt("new_outerbuild_start", 1);
    OuterBuildManager& build = OuterBuildManager::Instance();
    build.SetWinningStreak(2);
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(9));
    // The match itself leaves the points at 0. Back on the map the 3 given here become 9, three
    // times as many with a streak of 2, and none stay waiting.
    WinMatch(3);
    EXPECT_EQ(build.GetCurrentPoints(), 0);
    ReturnToMap();
    EXPECT_EQ(std::pair(build.GetCurrentPoints(), build.GetUncollectPoints()), std::pair(9, 0));
}

/// The page's chest leads back to the map, which tells what is due once more.
TEST_F(EventEntries, CoinsOfTheDailyWaitUntilThePageOfTheRoadsChapterIsClosed) {
    ReachMap({{"champion_road_level1", "8"},
              {"daily_challenge_level", "8"},
              {"daily_challenge_event_id", "10006"},
              {"daily_challenge_calendar1", "2026-5-28,2026-7-1"}});
    BeginAlbum();
    // Marks the other announcements as done, so that the finished chapter comes first on the map.
    for (const char* done : {"champion_road_start", "new_activity_start", "lost_chests_are_back",
                             "card_collection_start_popup_event", "card_collection_start_popup_round"})
        EasySave::SetInt(done, 1);
    EasySave::SetString("champion_road_finish", "1");
    SetCoins(false, 0, 6);   // a pack of cards

    ReturnToMap();
    TakeChest();
    Wait(8);
    EXPECT_EQ(Common::ViewManager::Instance().CurrentWindowId(), Common::WindowID::Win_MatchInfoInstance);
    // All six coins still wait behind the chapter's page. Closing it starts the count, which
    // reaches the step at 6 and pays the pack.
    EXPECT_EQ(Coins(false), std::pair(0, 6));
    Press("Close");
    TakeChest();
    EXPECT_EQ(Coins(false), std::pair(6, 0));
}

TEST_F(EventEntries, TheLastMinigameCountsWhenItsTimeRunsOutMeanwhile) {
    ReachMap({{"minigame_id", "6"},
              {"minigame_level", "8"},
              {"minigame_personal_term", "7"},
              {"minigame_duration", "2026-1-1,2099-1-1"}});
    EasySave::SetInt("minigame_progress", 29);
    // The match is set up under id 6, before clock and id change. 9 June is 8 days after 1 June
    // and so past the term of 7; the win must still count as number 30, and the new game then
    // starts at 0.
    ASSERT_TRUE(PZ::GameDataEffective::SetupForMinigame(29));
    SetClockTo(std::chrono::year(2026) / 6 / 9);
    PZ::ABTest::SetRemoteValue("minigame_id", "7");
    WinMatch();

    Press("Locker");
    Press("Close");
    TakeChest();
    EXPECT_EQ(EasySave::GetInt("minigame_reward_claimed", 0), 1);
    Wait(2);
    EXPECT_EQ(Common::ViewManager::Instance().CurrentWindowId(), Common::WindowID::Win_NewMinigame);
    Press("Close");
    Press("Minigame");
    EXPECT_EQ(Shown("Foot/Row/Count"), "0/30");
}

}   // namespace
