#include "game/match/show/CelebrationChoice.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "game/match/controller/MatchLevels.h"
#include "game/protocol/game.pb.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace {

using Occasion = PZ::GameData::CelebrationNewType;

/// As if the hero had scored so many goals in this level.
std::vector<PZ::CelebrationChoice::Choice> CheersOf(ControlledMatch& game, int goals) {
    PZ::Match& match = game.Match();
    match.LastScorePlayerId = match.HeroDatabaseId;
    std::vector<PZ::CelebrationChoice::Choice> cheers;
    while (std::ssize(cheers) < goals)
        cheers.push_back(PZ::CelebrationChoice::Choose(match, cheers.size() % 2 == 1, false));
    return cheers;
}

}   // namespace

TEST(CelebrationChoice, FitsTheGoalAndDoesNotComeAgainSoon) {
    ControlledMatch game({.scene = 12});   // he scores at 0-1, and then at 1-3
    ASSERT_TRUE(game.ReachDecision());
    auto cheers = CheersOf(game, 12);
    EXPECT_TRUE(std::ranges::count(cheers[0].celebration->NewType, Occasion::super));

    ASSERT_TRUE(game.WinLevel());
    ASSERT_TRUE(game.WaitUntil([] { return PZ::MatchLevels::LevelIndex() == 1; }));
    ASSERT_TRUE(game.ReachDecision());
    for (const auto& calm : CheersOf(game, 12)) {
        EXPECT_NE(calm.type, EngineMessages::Excited) << calm.celebration->Timeline << " after a lost cause";
        cheers.push_back(calm);
    }

    for (size_t goal = 0; goal < cheers.size(); ++goal)
        for (size_t next = goal + 1; next < std::min(goal + 5, cheers.size()); ++next)
            EXPECT_NE(cheers[goal].celebration->Timeline, cheers[next].celebration->Timeline) << goal;
}
