/*
 * Checks how a celebration is chosen after a goal. The tests set the state that the choice reads,
 * which is who scored, who passed, where the ball was played from and which level is on, and then
 * call CelebrationChoice::Choose without playing the goals. One goes through 200 scenes and
 * watches for repeats and unfit moods; the other draws many times at one corner to see which
 * celebrations can come there.
 */
#include "game/match/show/CelebrationChoice.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneSetting.h"
#include "game/match/state/MatchLevels.h"
#include "game/protocol/game.pb.h"
#include "runtime/scene/Scene.h"
#include "tests/game/match/PlayedMatch.h"

namespace {

using PZ::MatchLevels;

/// Takes up the match of a career with all its levels.
void Enter(int scene) {
    // A failed assertion leaves only this helper, not the test that called it.
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(scene));
    // The entries outlive a scene, so the old ones go before the new levels are added.
    MatchLevels::ClearEntries();
    for (const int level : PZ::GameDataEffective::Now().Scene->Levels) MatchLevels::AppendEntry(level);
}

/// Three of five goals are the hero's, one is after his pass; the fifth is nobody's that he knows.
bool IsCelebrated(PZ::Match& match, int goal) {
    // Goals 0, 1 and 2 of five are his own, 3 is his pass, and 4 leaves both at -1 and asks for no
    // celebration. Goal 7 has the remainder 2 and is his.
    match.LastScorePlayerId = goal % 5 < 3 ? match.HeroDatabaseId : -1;
    match.LastAssistPlayerId = goal % 5 == 3 ? match.HeroDatabaseId : -1;
    return goal % 5 != 4;
}

}   // namespace

TEST(CelebrationChoice, FitsEachGoalOfACareerAndNoneComesAgainSoon) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachMatch());
    int goal = 0;
    std::vector<std::string> shown;
    std::map<std::string, int> counts;
    for (int scene = 1; scene <= 200; ++scene) {
        Enter(scene);
        for (int index = 0; index < std::ssize(MatchLevels::Entries()); ++index) {
            MatchLevels::GoToEntry(index);
            // The level is looked up anew after each change of entry, because the score below is
            // read from it.
            MatchLevels::LookUpCurrentLevel();
            // Every seventh goal comes from farther out, at x 25. Sevens and fives fall together
            // only every 35 goals, so far and near goals meet each kind of scorer.
            MatchLevels::CurrentEntry().LastInputPos = {goal % 7 == 0 ? 25.f : 42.f, 0, 0};
            // The count goes on for goals without a celebration too, or the pattern would stick at
            // the fifth.
            if (!IsCelebrated(game.Match(), goal++)) continue;
            const auto [mood, celebration] = PZ::CelebrationChoice::Choose(game.Match(), {}, false, false);
            ASSERT_TRUE(celebration);
            const PZ::GameData::Level& level = *MatchLevels::CurrentLevel();
            // The score is the one before this goal. At 0:2 he is still behind after it, 1 < 2,
            // and must not be excited; at 0:1 he has drawn level and may be.
            if (level.MyScore + 1 < level.OppoScore) {
                EXPECT_NE(mood, EngineMessages::Excited) << celebration->Timeline << " saves nothing";
            }
            // The last four shown, or fewer at the start.
            const auto recent = shown.end() - std::min<ptrdiff_t>(std::ssize(shown), 4);
            EXPECT_EQ(std::count(recent, shown.end(), celebration->Timeline), 0) << celebration->Timeline;
            shown.push_back(celebration->Timeline);
            ++counts[celebration->Timeline];
        }
    }
    // No celebration may take more than a twelfth of all: of 600 shown, 50. That also means at
    // least twelve different ones must appear.
    for (const auto& [timeline, count] : counts) EXPECT_LE(count, std::ssize(shown) / 12) << timeline;
}

/// In this ground they sit to the right of the goal that he attacks.
TEST(CelebrationChoice, AtHomeNobodyCheersBeforeTheGuests) {
    // Scene 9 forbids the corner at z -30 but allows the one at 30. Scene 10 allows the first
    // corner too, so the place alone does not decide.
    for (const auto& [scene, side, isShown] :
         {std::tuple(9, -30.f, false), {9, 30.f, true}, {10, -30.f, true}}) {
        PlayedMatch game({.scene = scene, .levels = {11000}});
        ASSERT_TRUE(game.WaitUntil([] { return rt::Scenes::Find("Start"); }));
        // Set once the start scene is there and before the match is reached, so that the match is
        // built in this ground.
        SceneSetting::StadiumOverride() = "s2";
        ASSERT_TRUE(game.ReachDecision());
        game.Match().LastScorePlayerId = game.Match().HeroDatabaseId;
        MatchLevels::CurrentEntry().LastInputPos = {42, 0, 0};
        std::set<std::string> shown;
        // One choice proves little, so 60 are gathered. A celebration that is allowed must turn up
        // among them, and one that is not must never do so.
        for (int goal = 0; goal < 60; ++goal)
            shown.insert(PZ::CelebrationChoice::Choose(game.Match(), {45, 0, side}, false, false)
                             .celebration->Timeline);
        for (const char* beforeCorner : {"blown_kiss", "flag_swing"})
            EXPECT_EQ(shown.contains(beforeCorner), isShown) << scene << " " << side;
    }
}
