/*
 * Feeds a goal net with knots from the match engine or with a ball to simulate, and compares
 * single knots of the resulting cloth. Positions in the cloth are relative to the net's own place,
 * while the engine's are not.
 */
#include "game/stadium/ground/GoalNet.h"

#include <gtest/gtest.h>

#include "runtime/draw/Mesh.h"
#include "tests/TestGame.h"

static void ExpectKnot(const GoalNet& net, int knot, rt::Vec3 expected) {
    const rt::Vec3 at = net.Cloth()->Data().positions.at(knot);
    EXPECT_LT(Length(at - expected), 0.002f) << knot << ": " << at.x << " " << at.y << " " << at.z;
}

TEST(GoalNet, ShowsItsHalfOfTheEnginesKnotsAndKeepsItsShapeForAnyOtherCount) {
    TestGame game;
    auto& net = game.Add<GoalNet>();
    net.Place().SetPosition({55, 0, 0});
    game.Step();
    EXPECT_EQ(net.Cloth()->Data().positions.size(), 200u);
    EXPECT_EQ(net.Cloth()->Data().indexes.size(), 288u * 3);
    EXPECT_EQ(net.Constraints().size(), 375u);

    std::vector<float> both(1200);
    // The array holds 400 knots of three floats, 200 for each net, and float 600 begins the second
    // half. The engine gives height last, so (56, 2, 1.5) becomes (1, 1.5, 2) for a net standing
    // at x = 55.
    both[600] = 56, both[601] = 2, both[602] = 1.5f;
    net.UpdateVertices(both.data(), 600, 1200);
    ExpectKnot(net, 0, {1, 1.5f, 2});

    // None of these pairs of start and count may move a knot, and all four together may log one
    // line only.
    for (const auto& [start, count] : {std::pair{0, 600}, {0, 3}, {900, 1200}, {-3, 1200}})
        net.UpdateVertices(both.data(), start, count);
    ExpectKnot(net, 0, {1, 1.5f, 2});
    EXPECT_EQ(std::ranges::count_if(game.Log().Lines(),
                                    [](const auto& line) { return line.text.starts_with("goal net"); }),
              1);
}

TEST(GoalNet, WrapsRoundABallThatHasPassedAPanel) {
    TestGame game;
    auto &hit = game.Add<GoalNet>(), &missed = game.Add<GoalNet>(), &notYet = game.Add<GoalNet>();
    hit.Simulate({0, 1.25f, 2.6f}, {}, 0.2f, true, true);
    missed.Simulate({0, 1.25f, 2.6f}, {}, 0.2f, false, true);
    notYet.Simulate({0, 1, 1}, {}, 0.2f, true, true);

    // The panel hangs at z = 2.3. The ball's centre is at 2.6, and the knot near it is drawn out
    // to 2.533.
    ExpectKnot(hit, 162, {-0.044f, 1.268f, 2.533f});
    ExpectKnot(hit, 192, {0, 0, 2.3f});   // pinned to the ground
    EXPECT_NEAR(missed.Cloth()->Data().positions[162].z, 2.3f, 0.001f);
    // A ball at z = 1 has not reached the panel, so the whole net must equal the one whose
    // simulation had the flag off.
    EXPECT_EQ(notYet.Cloth()->Data().positions, missed.Cloth()->Data().positions);
}
