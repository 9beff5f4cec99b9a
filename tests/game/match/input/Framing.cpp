/*
 * Projects places on the pitch into pixels and measures whether the view from PZ::FramingOf shows
 * what a player needs at that moment. A test describes the moment in a PZ::Motif, passes it with
 * the window's width over height to FramingOf, and hands the resulting view to PixelOf, which asks
 * PZ::EyeOf for the eye at the same ratio. The expectations then compare pixels with the window's
 * edges or with one another. A man is taken as 1.8 m tall, and his height in pixels often serves
 * as the scale for sideways distances. One test looks at the yaw alone.
 */
#include "game/match/input/Framing.h"

#include <gtest/gtest.h>

#include "game/level/Court.h"
#include "game/match/input/Yaw.h"
#include "runtime/core/Text.h"
#include "runtime/math/Quat.h"

namespace {

/// Pixels of that window, from the lower left.
rt::Vec2 PixelOf(const PZ::Framing& view, rt::Vec3 place, rt::Vec2 window) {
    // The window has to be the one for which the view was framed, since the eye is worked out from
    // its ratio and the pixels from its size.
    const PZ::Eye eye = PZ::EyeOf(view, window.x / window.y);
    // Both directions lie flat on the ground, as the tilt is applied separately below. Swapping x
    // and z and negating one turns ahead by a right angle without changing its length.
    const rt::Vec3 ahead = Yaw::Forward(Yaw::Turn(view.yaw)), right{ahead.z, 0, -ahead.x},
                   way = place - eye.at;
    const float tilt = eye.tilt * Yaw::Radians, along = Dot(way, ahead);
    // A positive tilt looks down. With the eye 5 m up, a place on the ground 5 m ahead and a tilt
    // of 45 degrees, depth is 3.54 + 3.54 = 7.07 m and the height in the picture -3.54 + 3.54 = 0,
    // its middle. The result has a meaning for places before the eye: behind it depth is negative
    // and the picture comes out mirrored.
    const float depth = std::cos(tilt) * along - std::sin(tilt) * way.y;
    // Metres that one pixel covers at this depth; the lens is the vertical angle in degrees, hence
    // window.y. With a lens of 60 at 10 m in a window 972 high that is 0.577 * 10 * 2 / 972 =
    // 0.0119 m, so a man of 1.8 m is about 152 pixels tall. Pixels are square, so the same scale
    // serves sideways.
    const float half = std::tan(eye.lens / 2 * Yaw::Radians) * depth * 2 / window.y;
    return window / 2.f + rt::Vec2{Dot(way, right), std::cos(tilt) * way.y + std::sin(tilt) * along} / half;
}

}   // namespace

/// Before a shot all of the goal; else the mate whom the hint means. Always the
/// ball where a swipe can begin, and the man on it at a size at which one sees
/// what he does.
TEST(Framing, HoldsWhatADecisionIsAboutAndKeepsTheManLarge) {
    // A shot of 0 marks a pass: it sets the motif's goal to 0 and leads to the check of the mate
    // instead of the posts.
    const struct {
        const char* what;
        rt::Vec3 ball;
        float yaw, shot;
        rt::Vec3 mate;
    } cases[] = {
        {"from the spot", {44, 0, 0}, 0, 0.85f, {48, 0, 8}},
        {"from the corner of the area", {42, 0, 15}, 40, 0.6f, {46, 0, -2}},
        {"from 28 m", {28, 0, -6}, 0, 0.27f, {33, 0, 4}},
        {"a pass to the wing", {5, 0, 0}, 0, 0, {20, 0, 17}},
        {"a long pass", {-20, 0, 10}, 10, 0, {4, 0, -4}},
        {"a header to a mate who seems to stand behind the ball", {10, 2.3f, 0}, 0, 0, {22, 0, 0}},
    };
    // Tall and wide windows are both needed, because the limits below take the smaller of two
    // measures and either one has to win at times.
    for (const rt::Vec2 window : {rt::Vec2{547, 972}, {600, 800}, {432, 960}, {1280, 720}, {1680, 720}})
        for (const auto& [what, ball, yaw, shot, mate] : cases) {
            SCOPED_TRACE(rt::Format("{0} in {1}", what, window.x));
            // The goal's number rises with the shot while the mate's falls: 0.85 gives 12 + 10.2 =
            // 22.2 against 10 - 6.07 = 3.93, a pass gives 0 against 10. The kicker's feet stay on
            // the ground even when the ball is in the air.
            const PZ::Motif motif{.ball = ball,
                                  .yaw = yaw,
                                  .goal = shot > 0 ? 12 + 12 * shot : 0,
                                  .shot = shot,
                                  .places = {{mate, 10 - 8.4f * shot * shot, 1}},
                                  .kicker = rt::Vec3{ball.x - 0.4f, 0, ball.z - 0.2f}};
            const PZ::Framing view = PZ::FramingOf(motif, window.x / window.y);
            // The words take a strip at the top, as wide as a 3:4 screen in the middle of the
            // window. In 1280 by 720 that screen is 540 wide, so within 270 pixels of the middle a
            // place must stay below 720 - 221 = 499, and farther out below 691. A window narrower
            // than 3:4 has nothing beside the strip.
            const auto isInside = [&](rt::Vec3 place) {
                const rt::Vec2 pixel = PixelOf(view, place, window);
                const float screen = std::min(window.x, 3 * window.y / 4);
                const bool isBesideWords = std::abs(pixel.x - window.x / 2) > screen / 2;
                return pixel.x > 8 && pixel.x < window.x - 8 && pixel.y > 8 &&
                       pixel.y < window.y - (isBesideWords ? 0.04f * window.y : 0.41f * screen);
            };
            // The least distance grows with the window: in 547 by 972 it is (547 + 972) / 25,
            // about 61 pixels.
            EXPECT_GT(rt::Length(PixelOf(view, ball, window) - PixelOf(view, mate, window)),
                      (std::min(window.x, 3 * window.y / 4) + window.y) / 25)
                << "else the swipe is too short";
            if (shot > 0) {
                // The tops of the posts are tested, as they come closest to the words.
                for (const rt::Vec3 post : Court::GoalPosts)
                    EXPECT_TRUE(isInside({post.x, Court::goalHeight, post.z}))
                        << "or the commentator's words lie over the bar";
            } else {
                // The arms reach 0.7 m to both sides across the line of sight, so it is his full
                // width that has to fit and not just his middle.
                const rt::Vec3 ahead = Yaw::Forward(Yaw::Turn(view.yaw)),
                               arm{0.7f * ahead.z, 0, -0.7f * ahead.x};
                EXPECT_TRUE(isInside(mate - arm) && isInside(mate + arm)) << "he is cut off";
            }
            // In 432 by 960 the sheet is 768 high and lies in the middle, with 96 pixels above and
            // below it.
            const float sheet =
                std::min(window.y, window.x * 16 / 9);   // a narrower one has more above and below
            // The ball's height is dropped, so for a header this is the spot on the ground beneath
            // it.
            const rt::Vec2 seen = PixelOf(view, {ball.x, 0, ball.z}, window);
            EXPECT_NEAR(seen.x, window.x / 2, 0.18f * window.x);
            // The view's low is the share of the sheet that lies under this spot. A low of 0.25 in
            // 432 by 960 would put it at 480 - 0.25 * 768 = 288 pixels.
            EXPECT_NEAR(seen.y, window.y / 2 - (0.5f - view.low) * sheet, 1);
            EXPECT_GT(PixelOf(view, motif.kicker + rt::Vec3{0, 1.8f, 0}, window).y -
                          PixelOf(view, motif.kicker, window).y,
                      0.1f * sheet);
        }
}

/// From far behind it the end of a stand would fill a side of the picture.
TEST(Framing, AWidePictureOfACornerHoldsTheGoalWithItsNetAndNoStandFromItsEnd) {
    for (const rt::Vec2 window : {rt::Vec2{1280, 800}, {1280, 720}, {1680, 720}})
        for (const float side : {-1.f, 1.f}) {
            SCOPED_TRACE(rt::Format("{0} in {1}", side, window.x));
            // Mirrors a place to the other corner; the yaw below has to change its sign along with
            // z, or the view would face away from the goal.
            const auto at = [&](float x, float z) { return rt::Vec3{x, 0, z * side}; };
            const PZ::Framing view = PZ::FramingOf({.ball = at(54.4f, 35.4f),
                                                    .yaw = 106 * side,
                                                    .goal = 12,
                                                    .places = {{at(44, 1), 14, 1}, {at(48, 25), 0.3f}},
                                                    .kicker = at(53.7f, 38),
                                                    .men = {at(44, 1), at(48, 25), at(47, 25.5f)}},
                                                   window.x / window.y);
            // An eye within the line of the boards needs no further check of their ends.
            const bool isBeforeBoards = std::abs(PZ::EyeOf(view, window.x / window.y).at.z) < Court::Boards.z;
            float first = window.x, last = 0;   // of the court
            // The zero in y keeps the four corners on the ground, whatever height the boards have.
            for (const rt::Vec3 corner : {rt::Vec3{1, 0, 1}, {1, 0, -1}, {-1, 0, 1}, {-1, 0, -1}}) {
                const float seen = PixelOf(view, Court::Boards * corner, window).x;
                first = std::min(first, seen), last = std::max(last, seen);
            }
            // With the eye outside, the court has to reach from the left 3% of the picture to the
            // right 3%, which leaves no broad strip beside it.
            EXPECT_TRUE(isBeforeBoards || (first < 0.03f * window.x && last > 0.97f * window.x))
                << first << " to " << last;
            for (const rt::Vec3 post : Court::GoalPosts) {
                // Moved back by the goal's depth, the post gives the rear of the net, which has to
                // be in the picture too.
                const float net = PixelOf(view, post + rt::Vec3{Court::goalDepth, 0, 0}, window).x;
                EXPECT_TRUE(net > 0 && net < window.x) << net;
            }
        }
}

// Measures the ball against the keeper as he appears on the screen, since it is there that the two
// seem to touch, however many metres lie between them.
TEST(Framing, HeaderDoesNotSeemToLieInTheKeepersHands) {
    constexpr rt::Vec2 window{547, 972};
    for (const auto& [ball, keeper] : {std::pair<rt::Vec3, rt::Vec3>{{42, 2.4f, 0}, {51, 0, 0}},
                                       {{44, 2, 0}, {49, 0, 0}},
                                       {{46, 2, 0}, {51, 0, 0}}}) {
        const PZ::Motif motif{.ball = ball,
                              .goal = 22,
                              .shot = 0.85f,
                              .kicker = rt::Vec3{ball.x - 0.4f, 0, -0.2f},
                              .men = {keeper},
                              .opponents = {keeper}};
        const PZ::Framing view = PZ::FramingOf(motif, window.x / window.y);
        // The ball's offset from his feet in units of his height: y is 0 at the feet and 1 at the
        // top of the head. Sideways, 0.22 of a height is about 0.4 m at his distance. One of the
        // three conditions is enough.
        const rt::Vec2 feet = PixelOf(view, keeper, window),
                       head = PixelOf(view, keeper + rt::Vec3{0, 1.8f, 0}, window),
                       way = (PixelOf(view, ball, window) - feet) / (head.y - feet.y);
        EXPECT_TRUE(way.y < 0.25f || way.y > 0.9f || std::abs(way.x) > 0.22f)
            << rt::Format("a ball at {0}: {1}, {2}", ball.x, way.x, way.y);
    }
}

// The other man stands 2 to 6 m behind the ball, on the side from which one looks, so he may be
// before the eye or behind it.
TEST(Framing, WhoeverStandsBehindTheBallNeitherHidesTheManNorLosesHisFeet) {
    for (const rt::Vec2 window : {rt::Vec2{547, 972}, {1280, 800}})
        for (const rt::Vec3 way : {rt::Vec3{-2, 0, 0.3f}, {-4, 0, 1}, {-5, 0, -2}, {-6, 0, 0.5f}}) {
            SCOPED_TRACE(rt::Format("{0}, {1} in {2}", way.x, way.z, window.x));
            const rt::Vec3 ball{38, 0, 4}, other = ball + way;
            const PZ::Motif motif{.ball = ball,
                                  .goal = 20,
                                  .shot = 0.7f,
                                  .kicker = ball - rt::Vec3{0.4f, 0, 0},
                                  .men = {other}};
            const PZ::Framing view = PZ::FramingOf(motif, window.x / window.y);
            const auto isBeyondEye = [&] {
                return Dot(other - PZ::EyeOf(view, window.x / window.y).at,
                           Yaw::Forward(Yaw::Turn(view.yaw))) < 0;
            };
            const rt::Vec2 feet = PixelOf(view, other, window),
                           head = PixelOf(view, other + rt::Vec3{0, 1.8f, 0}, window),
                           kicker = PixelOf(view, motif.kicker, window);
            // Whoever is behind the eye gets a mirrored pixel that says nothing, so he has to be
            // sorted out before the expectations. A head below the picture or beside it means that
            // he hides nobody.
            if (isBeyondEye() || head.y < 0 || head.x < 0 || head.x > window.x) continue;
            EXPECT_GE(feet.y, 0);
            // Scales 0.25 m to his distance: if he is 360 pixels tall, his feet have to be more
            // than 50 pixels to the side of the kicker's.
            EXPECT_GT(std::abs(feet.x - kicker.x), 0.25f / 1.8f * (head.y - feet.y));
        }
}

/// Who takes a free kick stands back for his run-up, beside the line on which one looks.
TEST(Framing, FarFreeKickShowsTheWholeKickerAndAMateLargeEnoughToPassTo) {
    constexpr rt::Vec2 window{547, 972};
    // The kickers stand about 2.7 m from the ball, the last two on opposite sides of the same
    // ball, so that making room on one side is not enough.
    const struct {
        rt::Vec3 ball, kicker, mate;
        float yaw;
    } cases[] = {{{-49.5f, 0, -5.5f}, {-52, 0, -4.5f}, {-16, 0, -4}, 3},
                 {{19, 0, -9}, {18.7f, 0, -11.7f}, {32, 0, 19}, -50},
                 {{19, 0, -9}, {17, 0, -7.2f}, {32, 0, 19}, -50}};
    for (const auto& [ball, kicker, mate, yaw] : cases) {
        SCOPED_TRACE(rt::Format("{0}, {1}", kicker.x, kicker.z));
        const PZ::Framing view = PZ::FramingOf(
            {.ball = ball, .yaw = yaw, .places = {{mate, 13, 1}}, .kicker = kicker}, window.x / window.y);
        const auto heightOf = [&](rt::Vec3 man) {
            return PixelOf(view, man + rt::Vec3{0, 1.8f, 0}, window).y - PixelOf(view, man, window).y;
        };
        // Half a man's width, 0.25 m, at the kicker's own distance; both his edges have to be in
        // the picture.
        const float seen = PixelOf(view, kicker, window).x, half = heightOf(kicker) / 1.8f * 0.25f;
        EXPECT_GT(seen - half, 0);
        EXPECT_LT(seen + half, window.x);
        EXPECT_GT(heightOf(mate), 55);
    }
}

/// A pass for a man behind an opponent: he comes out from behind him, or the goal is there in his place.
TEST(Framing, DoesNotTurnFromTheGoalToAMateWhomNobodySees) {
    constexpr rt::Vec2 window{547, 972};
    // The opponent stands close to the line from the ball to the mate, so a view along that line
    // would hide the mate.
    const struct {
        rt::Vec3 ball, mate, opponent;
        float yaw;
    } cases[] = {{{24.9f, 0.1f, 11.4f}, {34.4f, 0, -11.7f}, {33.5f, 0, -10}, 34},
                 {{14.8f, 0.1f, 8.2f}, {23.3f, 0, 26.1f}, {17.9f, 0, 16.7f}, -31},
                 {{17.3f, 0.1f, -6.2f}, {26, 0, -24.2f}, {20.5f, 0, -15}, 31}};
    for (const auto& [ball, mate, opponent, yaw] : cases) {
        SCOPED_TRACE(ball.x);
        const PZ::Framing view = PZ::FramingOf({.ball = ball,
                                                .yaw = yaw,
                                                .goal = 12,
                                                .places = {{mate, 14, 1}},
                                                .kicker = {ball.x, 0, ball.z},
                                                .men = {mate, opponent}},
                                               window.x / window.y);
        // Looks at the width alone, as the question here is which way the view turns.
        const auto isInside = [&](rt::Vec3 place) {
            const float x = PixelOf(view, place, window).x;
            return x > 8 && x < window.x - 8;
        };
        const rt::Vec2 feet = PixelOf(view, mate, window), other = PixelOf(view, opponent, window);
        // Pixels to a metre at the opponent's distance, because it is he who covers the mate.
        const float metre = (PixelOf(view, opponent + rt::Vec3{0, 1.8f, 0}, window).y - other.y) / 1.8f;
        const bool isSeen = isInside(mate) && std::abs(feet.x - other.x) > 0.3f * metre;
        // Either answer will do, but a view that shows neither the mate clear of him nor all the
        // posts fails.
        EXPECT_TRUE(isSeen || std::ranges::all_of(Court::GoalPosts, isInside));
    }
}

/// He is at the picture's side or has his mark there: from midfield the goal would be behind one's back.
TEST(Framing, LooksTowardsTheGoalAlsoForAPassAcross) {
    constexpr rt::Vec3 ball{17, 0, -8};
    const float toGoal = Yaw::Of(Court::GoalCenter - ball);
    // Both signs are tried, as the view may turn to either side. The motif asks for 40 degrees
    // towards the mate, and the result may be at most 46 off the goal.
    for (const float across : {-75.f, -66.f, 66.f, 75.f}) {
        const rt::Vec3 mate = ball + Yaw::Forward(Yaw::Turn(toGoal + across)) * 17;
        const PZ::Framing view = PZ::FramingOf({.ball = ball,
                                                .yaw = toGoal + std::copysign(40.f, across),
                                                .goal = 12,
                                                .places = {{mate, 14, 1}},
                                                .kicker = ball,
                                                .men = {mate}},
                                               9.f / 16);
        EXPECT_LE(std::abs(rt::DeltaAngle(toGoal, view.yaw)), 46) << across;
    }
}

/// The ball has passed the gate that opens the goal. The view doesn't spin round to it: it lies before the
/// eye, and the goal behind the ball.
TEST(Framing, WhoeverHasToPlayBackStillLooksAhead) {
    constexpr rt::Vec3 gate{37, 0, -1};
    constexpr float mostTurn = 60;
    for (const rt::Vec2 window : {rt::Vec2{547, 972}, {1280, 800}, {1920, 1080}})
        for (const rt::Vec3 ball : {rt::Vec3{47, 0, 2}, {46, 0, 5}, {42, 0, -8}, {53.7f, 0, 4.2f}}) {
            SCOPED_TRACE(rt::Format("{0}, {1} in {2}", ball.x, ball.z, window.x));
            const PZ::Framing view = PZ::FramingOf({.ball = ball,
                                                    .yaw = Yaw::Of(gate - ball),
                                                    .mostTurn = mostTurn,
                                                    .goal = 2,
                                                    .places = {{gate, 30, 0, 1.5f}},
                                                    .kicker = ball - rt::Vec3{0.4f, 0, 0}},
                                                   window.x / window.y);
            // The limit counts from the direction of play at the ball and not from the yaw that
            // was asked for.
            EXPECT_LE(std::abs(rt::DeltaAngle(PZ::YawOfPlay(ball), view.yaw)), mostTurn);
            const rt::Vec2 seen = PixelOf(view, gate, window);
            // The gate has to stay below the top fifth of the picture.
            EXPECT_TRUE(seen.x > 0 && seen.x < window.x && seen.y > 0 && seen.y < 0.8f * window.y);
            EXPECT_GT(PixelOf(view, ball + rt::Vec3{0, 1.8f, 0}, window).y - PixelOf(view, ball, window).y,
                      0.08f * window.y);
        }
}

/// The ball can take it on its way to the goal or to a mate: whoever doesn't see it has no reason to try.
TEST(Framing, TheManOnTheBallDoesNotStandBeforeAStar) {
    for (const rt::Vec2 window : {rt::Vec2{547, 972}, {1280, 800}})
        for (const auto& [ball, star] :
             {std::pair<rt::Vec3, rt::Vec3>{{20, 0, -4}, {27, 0.6f, -3.1f}}, {{33, 0, 0}, {39, 0.6f, 0}}}) {
            SCOPED_TRACE(rt::Format("{0} in {1}", ball.x, window.x));
            const PZ::Motif motif{.ball = ball,
                                  .goal = 18,
                                  .shot = 0.4f,
                                  .places = {{{ball.x + 14, 0, 9}, 12, 1}},
                                  .kicker = ball - rt::Vec3{0.4f, 0, 0},
                                  .prizes = {star}};
            const PZ::Framing view = PZ::FramingOf(motif, window.x / window.y);
            const rt::Vec2 feet = PixelOf(view, motif.kicker, window),
                           head = PixelOf(view, motif.kicker + rt::Vec3{0, 1.8f, 0}, window),
                           seen = PixelOf(view, star, window);
            const float wide = 0.25f / 1.8f * (head.y - feet.y);
            // Seen over his head or more than 0.25 m beside his middle, measured at his own
            // distance, the star counts as free.
            EXPECT_TRUE(seen.y > head.y || std::abs(seen.x - feet.x) > wide)
                << seen.x - feet.x << ", " << seen.y - head.y;
        }
}
