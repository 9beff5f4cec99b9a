/*
 * Shoots a ball at one or more tools and checks whether they stop it, fall, stay stacked, vanish,
 * count a goal or follow their path. Range holds the setup and the state, and Shoot moves both
 * ball and tools on while adding up events and extremes. A test that changes the setup afterwards
 * has to call PlaceWorld again before it shoots, because the state was laid out from the earlier
 * tools.
 */
#include <gmock/gmock.h>

#include "football/link/Setup.h"
#include "football/world/State.h"

namespace football {
namespace {

using Shape = ToolShape;

/// One tool at the origin; the ball comes from x = -4.
struct Range {
    explicit Range(ToolSetup tool) {
        setup.tools.push_back(std::move(tool));
        setup.Refresh();
        PlaceWorld(state, setup);
        state.ball.position = {-4, 0, 0.6f};
    }

    // Leaves the ball where it is and replaces only its velocity. A frame is 0.01 s, so 0.5 s
    // makes 50 frames. A speed of 0 just lets time pass for the tools.
    void Shoot(float speed, float seconds) {
        state.ball.velocity = {speed, 0, 1};
        for (int frame = 0; frame < seconds * 100; ++frame) {
            ++state.frame;
            // Emptied before each frame, so that the loop below adds only what this frame brought.
            state.eventCount = 0;
            MoveBall(state, setup);
            for (int i = 0; i < state.eventCount; ++i) ++events[state.events[i].kind];
            farthest = std::max(farthest, state.ball.position.x);
            deepest = std::min(deepest, state.tools.all[0].position.z);
        }
    }

    Setup setup;
    State state;
    // Counted by kind and not set back between shots: a second Shoot adds to the first.
    std::array<int, 16> events{};
    // Both start out of reach, so the first frame replaces them. deepest follows the first tool
    // only.
    float farthest = -10, deepest = 10;
};

Shape Box(Vec3 size, Vec3 at = {}) {
    return {.kind = Shape::Box, .numbers = {size.x, size.y, size.z}, .position = at};
}

Shape Wedge() {   // as fine as a model's mesh
    Shape shape{.kind = Shape::Mesh};
    // The points lie on two sides and two heights while y creeps from -0.5 to 0.495. Point 0 is
    // (-0.2, -0.5, 0) and point 1 is (0.2, -0.495, 1.5).
    for (int i = 0; i < 200; ++i)
        for (const float number :
             {i % 2 ? 0.2f : -0.2f, -0.5f + 0.005f * static_cast<float>(i), i % 3 ? 1.5f : 0.0f})
            shape.numbers.push_back(number);
    FindHull(shape);
    return shape;
}

TEST(Tools, StopTheBallWhateverTheirShape) {
    const struct {
        const char* what;
        Shape shape;
    } cases[] = {
        {"box", Box({0.1f, 1, 1.6f}, {0, 0, 0.8f})},
        {"sphere", {.kind = Shape::Sphere, .numbers = {0.5f}, .position = {0, 0, 0.6f}}},
        {"capsule", {.kind = Shape::Capsule, .numbers = {0.2f, 1.8f, 2}, .position = {0, 0, 0.9f}}},
        {"mesh", Wedge()},
    };
    // At 40 the ball covers 0.4 in a frame, four times the depth of the box. Looking only at where
    // it stands after each frame could miss the hit.
    for (const auto& [what, shape] : cases)
        for (const float speed : {8.f, 40.f}) {
            SCOPED_TRACE(testing::Message() << what << " at " << speed);
            Range range({.shapes = {shape}});
            range.Shoot(speed, 1);
            EXPECT_EQ(range.events[Event::ToolTouch], 1);
            EXPECT_LT(range.farthest, 0.1f);
            EXPECT_LT(range.state.ball.velocity.x, 0);
        }
}

TEST(Tools, KnockEachOtherOver) {
    const ToolSetup board{.shapes = {Box({0.1f, 0.5f, 1.8f})}, .mass = 4, .restitution = 0.1f};
    Range range(board);
    // The boards are 1.8 high and 0.9 apart, so each one that falls reaches the next and the ball
    // needs to hit only the first. resize adds four boards in the first pass and changes nothing
    // later.
    for (int i = 0; i < 5; ++i) {
        range.setup.tools.resize(5, board);
        range.setup.tools[i].position = {0.9f * static_cast<float>(i), 0, 0.9f};
    }
    PlaceWorld(range.state, range.setup);
    range.Shoot(0, 1);
    EXPECT_EQ(range.events[Event::ToolFell], 0) << "stand by themselves";
    // A whole new ball also drops the motion left over from the quiet second. The boards keep
    // their state.
    range.state.ball = {.position = {-4, 0, 1.5f}};
    range.Shoot(25, 6);
    EXPECT_EQ(range.events[Event::ToolFell], 5);
}

TEST(Tools, StandOnEachOther) {
    const ToolSetup crate{.shapes = {Box({0.5f, 0.5f, 0.5f})}, .mass = 2, .restitution = 0.1f};
    Range range(crate);
    range.setup.tools.resize(4, crate);
    // The crates are 0.5 high, so their centres lie at 0.25, 0.75, 1.25 and 1.75, each resting on
    // the one below.
    for (int i = 0; i < 4; ++i) range.setup.tools[i].position = {0, 0, 0.25f + 0.5f * static_cast<float>(i)};
    PlaceWorld(range.state, range.setup);
    // Out of the way, so that nothing but their own weight acts on the crates.
    range.state.ball.position = {-9, 9, 0.11f};
    range.Shoot(0, 4);
    for (int i = 0; i < 4; ++i) {
        const Tool& tool = range.state.tools.all[i];
        EXPECT_LT(Distance(tool.position, range.setup.tools[i].position), 0.03f) << i;
        EXPECT_FALSE(tool.awake) << i;
    }
    range.state.ball = {.position = {-4, 0, 1.2f}};
    range.Shoot(35, 4);
    EXPECT_LT(range.state.tools.all[3].position.z, 1.3f) << "the tower comes down";
}

TEST(Tools, DoWhatTheirKindSays) {
    const Shape bottle = Box({0.3f, 0.3f, 1.5f});
    {
        // Half the height is 0.75, so the bottle starts 0.01 above the grass and has to survive a
        // small drop.
        Range range({.position = {0, 0, 0.76f}, .shapes = {bottle}, .mass = 1.5f});
        range.Shoot(0, 1);
        EXPECT_EQ(range.events[Event::ToolFell], 0) << "stands by itself";
        range.state.ball = {.position = {-4, 0, 1.1f}};
        range.Shoot(18, 3);
        EXPECT_EQ(range.events[Event::ToolFell], 1);
        // Lying down, a bottle 0.3 thick has its centre at 0.15.
        EXPECT_GT(range.deepest, 0.1f) << "lies on the grass, not in it";
        EXPECT_FALSE(range.state.tools.all[0].awake);
    }
    {
        Range range({.kind = ToolSetup::VanishesWhenTouched, .position = {0, 0, 0.6f}, .shapes = {bottle}});
        range.Shoot(20, 0.5f);
        EXPECT_TRUE(range.state.tools.all[0].gone);
        EXPECT_GT(range.farthest, 3) << "the ball flies on";
    }
    {
        Range range({.position = {0, 0, 0.6f}, .shapes = {bottle}, .breakable = true});
        range.Shoot(20, 0.5f);
        EXPECT_TRUE(range.state.tools.all[0].gone);
    }
    {
        // The posts leave a gap from y = -0.6 to 0.6, which the goal fills exactly. A ball through
        // the middle meets the goal and neither post.
        Range ring({.shapes = {Box({0.1f, 0.2f, 2}, {0, 0.7f, 1}), Box({0.1f, 0.2f, 2}, {0, -0.7f, 1})},
                    .goals = {Box({0.02f, 1.2f, 2}, {0, 0, 1})},
                    .goalable = true});
        ring.Shoot(38, 0.5f);   // farther in a frame than the goal is deep
        EXPECT_EQ(ring.events[Event::ToolGoal], 1);
        EXPECT_EQ(ring.events[Event::ToolTouch], 0);
    }
    {
        // The movement is an offset and the seconds it takes: y is 3 after 1.5 s and back at 0
        // after 1.5 s more.
        Range moving({.shapes = {bottle}, .movement = {{0, 3, 0, 1.5f}}, .rotationSpeed = {0, 0, 90}});
        moving.Shoot(0, 1.5f);
        EXPECT_NEAR(moving.state.tools.all[0].position.y, 3, 0.05f);
        moving.Shoot(0, 1.5f);
        EXPECT_NEAR(moving.state.tools.all[0].position.y, 0, 0.05f);
    }
}

}   // namespace
}   // namespace football
