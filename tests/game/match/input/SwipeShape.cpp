/*
 * Checks how a swipe's points become a bend, with a sign for its side and a mark for a chip, and a
 * bulge, which tells how far the line strays from the straight one between its ends.
 */
#include "game/match/input/SwipeShape.h"

#include <gtest/gtest.h>

#include <vector>

TEST(SwipeShape, TheBendComesFromTheAngleAtTheApex) {
    // To the right is negative. There the angle at (700, 600) is 126.87 degrees, and (160 -
    // 126.87) / 35 gives 0.94657; the bulge is 100 / 300. The shaky hand's 168.6 degrees exceed
    // 160 and give no bend.
    const struct {
        const char* what;
        std::vector<rt::Vec2> points;
        float bend, bulge;
        bool isChip = false;
    } cases[] = {
        {"two points", {{600, 400}, {700, 800}}, 0, 0},
        {"straight", {{600, 400}, {600, 600}, {600, 800}}, 0, 0},
        {"straight, with a rest at its end", {{600, 400}, {600, 800}, {600, 800}}, 0, 0},
        {"straight, with a twitch as it lifts", {{600, 400}, {600, 600}, {603, 801}, {600, 800}}, 0, -0.01f},
        {"a shaky hand", {{600, 400}, {620, 600}, {600, 800}}, 0, -20 / 300.f},
        {"to the right", {{600, 400}, {700, 600}, {600, 800}}, -0.94657f, -1 / 3.f},
        {"far to the left", {{600, 400}, {100, 600}, {600, 800}}, 1, 1},
        {"up and down again", {{600, 400}, {600, 1000}, {700, 500}}, (160 - 11.3099f) / 160, 1, true},
    };
    for (const auto& [what, points, bend, bulge, isChip] : cases) {
        SCOPED_TRACE(what);
        const SwipeShape::Bend found = SwipeShape::BendOf(points, {.angle = 40, .length = 1});
        EXPECT_NEAR(found.share, bend, 0.0001f);
        EXPECT_EQ(found.isChip, isChip);
        EXPECT_NEAR(SwipeShape::BulgeOf(points), bulge, 0.0001f);
    }
}

TEST(SwipeShape, OneThatEndsWhereItBeganStillGivesANumber) {
    const rt::Vec2 loop[] = {{600, 400}, {700, 600}, {600, 400}};
    // With no distance between its ends a division could give NaN, which fails this comparison
    // too.
    EXPECT_LE(std::abs(SwipeShape::BendOf(loop, {}).share), 1);
    EXPECT_EQ(SwipeShape::BulgeOf(loop), 0);
}
