/*
 * Checks how a ball moves under one shared set of default rules, frame by frame. The path tests
 * set up a ball, call MoveBall once per hundredth of a second and compare the result with known
 * figures or with the goal's geometry. SolveKick is tested the other way round: its kick is flown
 * with FlyBall and must pass the point it was solved for. The net test hands each ball step to
 * MoveNets and judges the vertices from WriteNets, so the ball has to move before the nets do.
 */
#include "football/world/Ball.h"
#include "football/world/Nets.h"

#include <gmock/gmock.h>

namespace football {
namespace {

const BallRules rules;

// Rolls without slipping: the spin about y moves the lowest point backwards at radius times spin,
// which cancels the forward speed. At a radius of 0.11, 5 m/s takes about 45 rad/s.
Ball Rolling(float speed) {
    return {.velocity = {speed, 0, 0}, .spin = {0, speed / rules.radius, 0}};
}

TEST(Ball, FliesTheKnownPaths) {
    struct Case {
        const char* what;
        Ball start;
        float seconds;
        Vec3 end;
    };
    const Case cases[] = {
        {"lofted", {.velocity = {20, 0, 10}}, 1, {17.103f, 0, 4.088f}},
        {"landing", {.velocity = {20, 0, 10}}, 2.99f, {37.144f, 0, 0.497f}},
        {"with side spin", {.velocity = {20, 0, 10}, .spin = {0, 0, -30}}, 1, {17.004f, -1.61f, 4.09f}},
        {"rolling slowly", Rolling(5), 15, {5.7f, 0, 0.11f}},
        {"rolling", Rolling(10), 20, {13.7f, 0, 0.11f}},
        {"rolling fast", Rolling(20), 25, {24.6f, 0, 0.11f}},
    };
    for (auto [what, ball, seconds, end] : cases) {
        SCOPED_TRACE(what);
        // Rounds because 2.99f * 100 need not be exactly 299, and cutting it off could lose the
        // last frame.
        for (int frame = 0; frame < std::lround(seconds * 100); ++frame) MoveBall(ball, rules);
        const float tolerance = seconds > 5 ? 0.06f : 0.01f;
        EXPECT_NEAR(ball.position.x, end.x, tolerance);
        EXPECT_NEAR(ball.position.y, end.y, tolerance);
        EXPECT_NEAR(ball.position.z, end.z, 0.01f);
    }
}

TEST(Ball, RisesAfterADrop) {
    // With a radius of 0.11 the ball falls 2 m. Its speed is 0 at first, hence the <= that carries
    // the first loop through the fall to the bounce; the second loop ends at the top of the rise.
    Ball ball{.position = {0, 0, 2.11f}};
    while (ball.velocity.z <= 0) MoveBall(ball, rules);
    while (ball.velocity.z > 0) MoveBall(ball, rules);
    EXPECT_NEAR(ball.position.z - rules.radius, 0.75f, 0.02f);
}

/// Shots from all sides at the frame and the net: nothing passes a post or a net, nothing jumps, all come to
/// rest.
TEST(Ball, NeverPassesPostsOrNets) {
    int inGoal = 0, onWoodwork = 0, onNet = 0;
    // The moduli below are different primes, so speed, start and aim vary independently and no
    // combination comes twice in 6000 shots.
    for (int shot = 0; shot < 6000; ++shot) {
        const float speed = 10 + shot % 31;
        const float around = 2 * Pi * static_cast<float>(shot % 97) / 97;
        const Vec3 start{56 + 12 * std::cos(around), 12 * std::sin(around),
                         0.11f + static_cast<float>(shot % 7)};
        if (std::fabs(start.x - 56) < 2 && std::fabs(start.y) < 5) continue;
        const Vec3 aim{55 + 2.5f * static_cast<float>(shot % 11) / 10,
                       -4 + 8 * static_cast<float>(shot % 41) / 40,
                       2.6f * static_cast<float>(shot % 13) / 12};
        Ball ball{.position = start, .velocity = Unit(aim - start) * speed};
        bool entered = false;
        for (int frame = 0; frame < 1200; ++frame) {
            const Ball before = ball;
            const BallStep step = MoveBall(ball, rules);
            onWoodwork += step.woodwork > 0;
            onNet += step.net;
            // Heights below the radius count as the radius, so a centre that dips into the ground
            // and is lifted out again is not taken for a jump.
            const auto shown = [](const Ball& b) {
                return Raise(b.position.Flat(), std::max(b.position.z, rules.radius));
            };
            const Vec3 moved = shown(ball) - shown(before);
            // At 40 m/s and a hundredth of a second per frame this allows 0.4 m, and about 2 cm
            // more. The larger of both speeds counts, as a bounce may change it within the frame.
            const float fastest = std::max(Length(before.velocity), Length(ball.velocity)) + 0.1f;
            ASSERT_LE(Length(moved), fastest * FrameTime + 0.02f) << shot << " at " << frame;
            const auto mouth = [&] {   // where the way crosses the goal line's plane
                const float share = (55 - before.position.x) / moved.x;
                const Vec3 at = before.position + moved * share;
                return std::fabs(at.y) < 3.6f && at.z < 2.4f;
            };
            // The test for a change of sides comes first, so mouth() never divides by a way of 0
            // along x. Crossing inwards through the mouth sets the flag, crossing outwards clears
            // it, and crossing elsewhere leaves it for the checks below to catch.
            if ((before.position.x < 55) != (ball.position.x < 55) && mouth()) entered = ball.position.x > 55;
            const bool within = ball.position.x > 55.3f && ball.position.x < 57.2f &&
                                std::fabs(ball.position.y) < 3.5f && ball.position.z < 2;
            // Looks at frames 99, 199 and so on up to 1199, so a ball that is inside for a moment
            // between them does not fail.
            if (frame % 100 == 99) {
                ASSERT_FALSE(within && !entered) << shot << " came in through the net";
            }
            if (entered && ball.position.x > 55.2f) {
                ASSERT_TRUE(ball.position.x < 58.6f && std::fabs(ball.position.y) < 4.9f &&
                            ball.position.z < 3.7f)
                    << shot << " left through the net";
            }
        }
        inGoal += entered;
    }
    // Without these the test could pass with shots that hit nothing. Goals count shots, but the
    // other two add up over frames, so one shot can raise them repeatedly.
    EXPECT_GT(inGoal, 500);
    EXPECT_GT(onWoodwork, 100);
    EXPECT_GT(onNet, 1000);
}

TEST(Ball, KicksMeetTheirAim) {
    int tried = 0;
    for (const float distance : {8.f, 12.f, 18.f, 25.f, 32.f})
        for (const float speed : {18.f, 24.f})
            for (const float height : {0.3f, 1.2f, 2.2f})
                for (const float bend : {0.f, 1.f, -3.f}) {
                    SCOPED_TRACE(testing::Message()
                                 << distance << " m, " << speed << " m/s, z " << height << ", bend " << bend);
                    const Vec3 from{30, 4, 0.11f}, aim{30 + distance, 1, height};
                    // The speed is the mean along the straight line. The longest case, about 32.2
                    // m at 18 m/s, takes 1.8 s, well inside the 250 frames flown below.
                    const float seconds = Distance(from, aim) / speed;
                    const Kick kick = SolveKick(from, aim, seconds, {0, 0, -58.3f * bend}, rules);
                    Ball ball{.position = from, .velocity = kick.velocity, .spin = kick.spin};
                    float nearest = 100;
                    for (int frame = 0; frame < 250; ++frame) {
                        const Vec3 before = ball.position;
                        FlyBall(ball, rules);
                        const Vec3 way = ball.position - before;
                        // Takes the nearest point on the frame's way, not just its ends: at 24 m/s
                        // a frame covers 24 cm, so the aim could lie 12 cm from both ends of a way
                        // that goes right through it.
                        const float share = Clamp01(Dot(aim - before, way) / Dot(way, way));
                        nearest = std::min(nearest, Distance(before + way * share, aim));
                    }
                    EXPECT_LT(nearest, 0.2f);
                    ++tried;
                }
    EXPECT_EQ(tried, 90);
}

TEST(Ball, AKickFromFarOutsideTheGroundStaysBounded) {
    const Kick kick = SolveKick({-1000, 1000, 1000}, {55, 0, 1}, 100, {0, 0, 100}, rules);
    EXPECT_LE(Length(kick.velocity), 1e4) << "its powers must fit a float";
}

/// A shot into the back of the net, seen through the vertices that the game draws.
TEST(Nets, GiveWayAndComeToRest) {
    constexpr int Numbers = 2 * 3 * Nets::Vertices, Back = 125;   // first vertex of the back panel
    using Vertices = std::array<float, Numbers>;
    Nets nets;
    Vertices rest, now;
    WriteNets(nets, rest.data());
    const auto at = [](const Vertices& all, int i) {
        return Vec3{all[3 * i], all[3 * i + 1], all[3 * i + 2]};
    };
    Ball ball{.position = {50, 0.7f, 0.4f}, .velocity = {28, 0, 3}};
    float deepest = 0, uncovered = 0;
    int touched = 0;
    // Frames start at 1 so that 0 can mean untouched. Each new contact moves the end on, which
    // leaves the net 204 frames to settle after the last one, within the limit of 499.
    for (int frame = 1; frame < 500 && (touched == 0 || frame < touched + 205); ++frame) {
        const BallStep step = MoveBall(ball, rules);
        MoveNets(nets, ball, step, frame);
        if (step.net) touched = frame;
        WriteNets(nets, now.data());
        float near = 0, nearest = 9;   // the net behind the ball
        for (int i = 0; i < Nets::Vertices; ++i) {
            const Vec3 still = at(rest, i), moved = at(now, i);
            deepest = std::max(deepest, Distance(still, moved));
            const bool held = still.x < 55.07f || still.z < 0.01f;
            ASSERT_FALSE(held && Distance(still, moved) > 0.001f) << "vertex " << i << " is tied";
            for (int other = 0; other < i; ++other) {
                // Vertices that share a place at rest belong to neighbouring panels or cells and
                // must move together, or a gap would show.
                const bool seam = Distance(at(rest, other), still) < 0.001f;
                ASSERT_FALSE(seam && Distance(at(now, other), moved) > 0.001f) << "seam open at " << i;
            }
            const float off = Distance(Vec2{still.y, still.z}, Vec2{ball.position.y, ball.position.z});
            if (i >= Back && off < nearest) nearest = off, near = moved.x;
        }
        // Compares the ball's centre with the back vertex nearest to it as seen from the front.
        if (step.net && ball.position.z > 0.5f) uncovered = std::max(uncovered, ball.position.x - near);
    }
    EXPECT_GT(deepest, 0.25f);
    EXPECT_LT(uncovered, 0.05f) << "the ball is through the net";
    for (int i = 0; i < Numbers; ++i) ASSERT_NEAR(now[i], rest[i], 0.002f);
}

}   // namespace
}   // namespace football
