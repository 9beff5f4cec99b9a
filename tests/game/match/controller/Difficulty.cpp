// What a win books, and how the game adapts to its player.
#include "game/gamedata/match/Difficulty.h"

#include <gtest/gtest.h>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/activities/Activities.h"
#include "game/match/controller/StoredDifficulty.h"
#include "game/match/controller/TeamStrength.h"
#include "game/match/scene/Match.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "tests/game/gamedata/CareerGame.h"
#include "tests/game/match/WindowsGame.h"
#include "tests/game/match/WonMatch.h"
#include "tests/game/match/controller/ControlledMatch.h"
#include "tools/common/wire/TestWire.h"

namespace {

// The sends are expected at the first decision, so the stored level, the failures and the players'
// stats are set between reaching the match and reaching that decision.
TEST(MatchDifficulty, TheFirstDecisionOfALevelSendsEveryPassInOrder) {
    ControlledMatch game({.scene = 9, .levels = {11008}},
                         "adjust_difficulty_by_fail=true\ngk_ability_modifier=2\ncamera_auto_modified=false\n"
                         "auto_difficulty_range=0,0,0");
    ASSERT_TRUE(game.ReachMatch());
    EasySave::SetInt("difficulty_level", 1);
    EasySave::SetInt("failed_in_scene", 25);
    for (auto& team : *game.Match().matchConfig->mutable_team_data()) {
        ASSERT_EQ(team.players_size(), 11);
        for (auto& player : *team.mutable_players()) {
            // Equal stats for all 22 players make each message of a pass carry the same number, so
            // one expected value per kind of pass is enough.
            player.clear_properties();
            player.set_base_stat(0.6f);
        }
    }
    ASSERT_TRUE(game.ReachDecision());

    const auto sent = game.SentAs<EngineMessages::FloatValues>(OpCode::CsUpdatePlayerProperty);
    // Two teams of eleven make 22 messages a pass: eleven passes give 242, and the keepers' pass
    // adds 22 more.
    ASSERT_EQ(sent.size(), 242u + 22);
    for (int index = 0; index < std::ssize(sent); ++index) {
        const bool isKeepersPass = index >= 242;
        // The first value counts the passes from 11 to 21, so message 22 opens pass 12 and message
        // 241 closes pass 21. The keepers' pass then starts at 242 with 11 again.
        ASSERT_EQ(sent[index].values(0), isKeepersPass ? 11 : 11 + index / 22) << index;
        ASSERT_EQ(sent[index].values(1), index % 22) << index;
        ASSERT_FLOAT_EQ(sent[index].values(2), isKeepersPass ? 0.5f : 0.3f) << index;
    }

    // Dropping the first batch makes the empty check below speak for the second decision alone.
    game.ForgetSent();
    game.KickAsSuggested();
    ASSERT_TRUE(game.ReachDecision());
    EXPECT_TRUE(game.Sent(OpCode::CsUpdatePlayerProperty).empty());
}

TEST(MatchDifficulty, WhatOneTeamCannotGainTheOtherLoses) {
    struct Case {
        int own, opponent, wanted;
        std::pair<int, int> levels;
    };
    // Each pair is the change to the own team, then to the opponent. Wanting 2 at 10 against 10
    // gives 9 against 11, and wanting -4 at 9 against 6 gives 11 against 4. A team already at 11
    // gets no more: 11 against 3 with -9 leaves the own team alone and takes the opponent to 0.
    // Wanting 0 can still lift a weak own team, here from 2 to 7.
    const Case cases[] = {{10, 10, 2, {-1, 1}}, {10, 11, 3, {-1, 0}}, {8, 4, 0, {0, 0}},
                          {9, 6, -4, {2, -2}},  {11, 3, -9, {0, -3}}, {2, 9, 0, {5, 0}}};
    for (const auto& [own, opponent, wanted, levels] : cases)
        EXPECT_EQ(PZ::TeamStrength::Shift(own, opponent, wanted), levels)
            << own << " " << opponent << " " << wanted;
}

TEST(MatchDifficulty, FailuresSinceTheLastWinMoveTheCareersLevel) {
    struct Case {
        int failures, level, tier, newLevel;
    };
    // The tier is the number of thresholds reached: 11 failures pass 1, 2, 3, 5 and 8, which makes
    // tier 5, and 12 makes tier 6. No failures raise level 0 by two, but level 4 just to 5; one
    // failure raises by one, three change nothing, and 11 or 12 lower by one.
    const Case cases[] = {{0, 0, 0, 2}, {0, 4, 0, 5},   {1, 0, 1, 1},
                          {3, 1, 3, 1}, {11, 0, 5, -1}, {12, -2, 6, -3}};
    WindowsGame game(3);
    // The expected tiers rest on these thresholds, so a changed table stops the test here instead
    // of failing case by case.
    ASSERT_EQ(*PZ::GameData::Difficulty().AdjustDiffData.Find(3), (std::array{1, 2, 3, 5, 8, 12}));
    for (const auto& [failures, level, tier, newLevel] : cases) {
        SCOPED_TRACE(failures);
        EasySave::SetInt("failed_in_phase", failures);
        EasySave::SetInt("difficulty_level", level);
        PZ::StoredDifficulty::CaculateDiffOnWin();
        // The win has already set the failure count back to 0, so the tier asked for here has to
        // come from what the win stored.
        EXPECT_EQ(PZ::StoredDifficulty::Tier(), tier);
        EXPECT_EQ(EasySave::GetInt("difficulty_level", 99), newLevel);
        EXPECT_EQ(EasySave::GetInt("failed_in_phase", 99), 0);
    }
}

TEST(MatchDifficulty, TheRangeActsOnlyInNewCareerMatchesAndItsNumbersAreToldWithoutASign) {
    WindowsGame game(12);
    EXPECT_TRUE(PZ::ABTest::AutoDifficultyRange());
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(11));
    EXPECT_FALSE(PZ::ABTest::AutoDifficultyRange());
    PZ::ABTest::SetRemoteValue("auto_difficulty_range", "1,3000,1");
    EXPECT_TRUE(PZ::ABTest::AutoDifficultyRange());

    // A negative sum is told as 20000 plus its size without the fraction, so -4.700 becomes 20004.
    // Grouping commas are read over, 70,000 is held at 65535, the largest 16-bit number, and text
    // that is no number gives 0.
    for (const auto& [sum, told] :
         {std::pair{"-4.700", 20004}, {"1,200.000", 1200}, {"70,000.000", 65535}, {"damaged", 0}}) {
        EasySave::SetString("sum_level_standard_difference1", sum);
        EXPECT_EQ(PZ::ABTest::SumLevelStandardDifference4Log(), told);
    }
}

// Wins the same scene twice and expects the same state after both, so whatever the second win
// booked again would show up in the second round.
TEST(WinSettlement, OnlyTheFirstWinOfASceneMovesTheCareer) {
    CareerGame game({.progress = 30, .season = 2});
    ASSERT_TRUE(
        rt::Files::Write(game.OwnTables() + "level_standard_failed_times.csv", "scene,failures\n30,1\n"));
    PZ::GameDataEffective::Now().MatchSceneId = 30;
    PZ::ABTest::SetRemoteValue("save_upload", "31;10");
    TestWire wire;
    // Five failures against the table's standard of one would make a difference of -4; the limit
    // turns that into the -2.000 expected below.
    EasySave::SetInt("current_level_failed_time", 5);

    for (const char* win : {"first", "again"}) {
        SCOPED_TRACE(win);
        WinMatch(0, 2, 3);
        EXPECT_EQ(GameProgress::Progress(), 31);
        EXPECT_EQ(PZ::Utils::GetLevelStarRecordCount(30), 3);
        EXPECT_EQ(EasySave::GetString("sum_level_standard_difference1", ""),
                  "-2.000");   // at most twice the standard
        game->Step(5);
        // The wire outlives both rounds, so a count of one after the second win means that it
        // asked for no further upload.
        EXPECT_EQ(std::ranges::count(wire.askedPaths, "/auto/save"), 1);
        EXPECT_EQ(EasySave::GetInt("video_rewind_level_interval", 0), 999);
        EXPECT_EQ(EasySave::GetInt("current_level_failed_time", -1), 0) << "the next match counts anew";
        EXPECT_EQ(PZ::GameDataEffective::Now().SeasonWinningStreakCount(), 1);
    }
}

// A tournament win moves two things at different times: the saved index at once, the opponent in
// the running context not before the next setup.
TEST(WinSettlement, ATournamentGoesOnInTheSaveWhileItsMatchEndsAndEventsCountBesideIt) {
    using Context = PZ::GameDataEffective;
    CareerGame game({"Spain", 60, 3, "Club_SpanishA_Costabrea"});
    PZ::ABTest::SetRemoteValue("max_scene_id", "59");
    Srv::CommonActivityConfig round;
    round.set_id(1);
    round.set_start_time(1);
    // The round starts at second 1 and ends an hour from now, so it is open whenever the test
    // runs.
    round.set_end_time(static_cast<uint32_t>(rt::Clock::UtcSeconds() + 3600));
    round.set_entries(R"({"entries":[]})");
    round.set_rewards(R"({"rewards":[]})");
    LegendaryMatchManager::Instance().SetConfig(&round);
    LocalDataBase::SetLegendarySeasonId(1);
    Context::ChooseLegendaryMatchClub(1);
    ASSERT_TRUE(Context::SetupForLegendaryMatch(true));

    // Both are read after the setup, which prepares the match, and before the win, so they can
    // serve as the state to compare with.
    const int index = LocalDataBase::LegendaryMatchIndex();
    const auto* opponent = Context::Now().OppoClub;
    WinMatch();
    EXPECT_EQ(LocalDataBase::LegendaryMatchIndex(), index + 1);
    EXPECT_EQ(Context::Now().OppoClub, opponent) << "the closing scenes still show this match";
    ASSERT_TRUE(Context::SetupForLegendaryMatch(false));
    EXPECT_NE(Context::Now().OppoClub, opponent);

    // The daily challenge is won on top of the advanced tournament; the index must stay where the
    // tournament win left it.
    ASSERT_TRUE(Context::SetupForDailyChallenge(false, -1, true));
    WinMatch();
    EXPECT_TRUE(Context::Now().DailyChallengeJustFinished);
    EXPECT_EQ(LocalDataBase::LegendaryMatchIndex(), index + 1);
}

}   // namespace
