/*
 * Plays a training penalty up to the shot, swipes it into the goal and watches the scene while the
 * match goes on. The state of net and boards is taken before the swipe, as everything afterwards
 * is measured against it.
 */
#include <gtest/gtest.h>

#include "game/stadium/ground/GoalNet.h"
#include "runtime/draw/Renderer.h"
#include "tests/game/match/PlayedMatch.h"

TEST(Grounds, AGoalBulgesTheNetRaisesTheFansAndChangesTheBoards) {
    constexpr int trainingPenalty = 11006;
    PlayedMatch game({.scene = 9, .levels = {trainingPenalty}});
    ASSERT_TRUE(game.ReachDecision());
    const rt::Mesh& net = *game.Match().Owner().GetBelow<GoalNet>()->Cloth();
    const rt::Mesh& fans = *game.Find("crowd/crowd_north_4").Get<rt::MeshRenderer>()->mesh;
    const char* const goalBoard = "AD_2/north_2/board_1";   // stands in for the placement
    EXPECT_FALSE(rt::Object::FindInScenes(goalBoard));
    // A copy, because the net's own positions move on with the match.
    const std::vector<rt::Vec3> hanging = net.Data().positions;

    game.SwipeTo({55, 1.9f, 3.1f});
    float bulge = 0;
    ASSERT_TRUE(game.WaitUntil([&] {
        for (size_t knot = 0; knot < hanging.size(); ++knot)
            bulge = std::max(bulge, Length(net.Data().positions[knot] - hanging[knot]));
        return fans.Data().colors.front().g == 22;   // the clip of those who stand
    })) << "no goal, or nobody cheers";

    EXPECT_GT(bulge, 0.15f);
    EXPECT_LT(bulge, 2);
    EXPECT_TRUE(rt::Object::FindInScenes(goalBoard));
}
