/*
 * Checks how touches, mouse wheel and items become the one command that a kick sends, and what the
 * camera shows meanwhile. A test usually calls Ask, which places the ball, puts a new question and
 * waits for the view to rest; then it either feeds touches or calls HitTest directly, and reads
 * the command back with Answer. Tests about the camera move the ball by hand, frame by frame, and
 * measure where places land in the window. Flags, window size, items and the camera are reached
 * through global objects, so a test sets those it depends on before it asks.
 */
#include "game/match/input/BallDestInput.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/Yaw.h"
#include "game/match/input/marks/SlideArea.h"
#include "game/match/input/marks/TouchTrail.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"
#include "tests/game/match/PlayedMatch.h"

namespace {

using EngineMessages::PzInput;
using rt::InputFeed;
using InputState = PZ::BallDestInput::INPUT_STATE;

/// A match in which the test asks the questions.
class Aiming : public testing::Test, public PlayedMatch {
protected:
    Aiming() : PlayedMatch({.scene = 12, .levels = {11000}}) {}
    // A fatal failure in SetUp makes GoogleTest skip the test body, so no test goes on with a
    // match that did not reach its decision.
    void SetUp() override {
        ASSERT_TRUE(ReachDecision());
        TakeOverEngine();
        Camera().RefreshCameraParam();
    }

    PZ::BallDestInput& Touch() const { return *Match().ballDestInput; }
    static PZ::PitchcraftCamera& Camera() { return *PZ::PitchcraftCamera::Instance(); }

    /// With the sector along +x, and the camera at rest behind the ball.
    void Ask(rt::Vec3 ball, int kicker = 1) {
        // The ball is placed before the question is put, because the view that WaitInput starts is
        // built around it.
        Match().SetBallPos(ball);
        Match().FrameCount = Match().PreFrame = 10;
        PzInput request;
        // A fresh number for each question, since one that was already answered is ignored unless
        // a rewind came before it.
        request.set_sequenceid(++questions);
        request.set_playerid(kicker);
        // -1 stands for nobody: the question suggests no mate.
        request.set_targetid(-1);
        Touch().WaitInput(request);
        Wait(1.5);
        // Forgotten after the wait and not before it, so that Answer sees what the test itself
        // causes and nothing sent while the camera settled.
        ForgetSent();
        // A failed ASSERT leaves this function but not the test that called it, so the test runs
        // on and may report more failures after this one.
        ASSERT_EQ(Touch().InputStep(), InputState::WAITING_INPUT);
    }
    // Depth is dropped. Pixels count upwards from the lower edge, so a man's head has a greater y
    // than his feet.
    static rt::Vec2 Pixel(rt::Vec3 place) {
        const rt::Vec3 seen = Camera().ControlCamera->WorldToPixels(place);
        return {seen.x, seen.y};
    }
    // Empty if nothing was sent or the bytes cannot be read, and more than one command fails the
    // test. It does not forget what it read, so it can be called repeatedly; Ask or ForgetSent
    // clears it.
    static std::optional<PzInput> Answer() {
        const auto sent = Sent(OpCode::CsPzInput);
        PzInput answer;
        EXPECT_LE(sent.size(), 1u);
        return !sent.empty() && answer.ParseFromString(sent[0]) ? std::optional(answer) : std::nullopt;
    }
    // The blinking area exists below the match just while it blinks, so finding the component is
    // the answer.
    bool Blinks() const { return Match().Owner().GetBelow<SlideArea>(); }
    // Puts all 22 on one spot far from the goal that is attacked, so that nobody takes a pass,
    // hides grass or changes a kick by chance. It moves the kicker too; a test that needs him at
    // the ball puts him back.
    void MoveMenAway() {
        for (int team = 0; team < 2; ++team)
            for (int slot = 0; slot < 11; ++slot)
                Match().GetPlayer(team, slot)->Place().SetPosition({-40, 0, 30});
    }
    /// Returns the mark at the edge that tells where it is.
    const rt::Object& LookAwayFromGoal() {
        PZ::ABTest::SetRemoteValue("mark_gate", "true");
        MoveMenAway();
        // Slot 1 of team 0 is the kicker that Ask names by default.
        Match().GetPlayer(0, 1)->Place().SetPosition({30, 0, 0});
        Ask({30, 0.11f, 0});
        // At 18 pixels a degree these 780 pixels would turn the view by 43 degrees; it stops at
        // the 35 of the sector, which leaves the goal outside the picture.
        Drag({900, 1400}, {120, 1400});
        Step();
        return *Match().gameView->Owner().FindBelow("Marks")->FindBelow("Gate");
    }

    // Tests that put a question of their own raise this as well, so their numbers do not clash
    // with the next Ask.
    int questions = 0;
};

}   // namespace

TEST_F(Aiming, ABentSwipeBecomesTheEnginesCommand) {
    std::vector<std::pair<bool, float>> kicks;
    // The listener refers to the local list, and the match belongs to the fixture, so kicks have
    // to stay within this test body.
    Touch().OnInputBallKick.AddListener({nullptr, [&](const bool& item, const float& slideSqr, const float&) {
                                             kicks.emplace_back(item, slideSqr);
                                         }});
    const auto kick = [&] {
        // The camera is set by hand so that the bend on the screen maps to the same curve on the
        // pitch, whatever view the question brought.
        Camera().Place().SetPositionAndRotation({40, 3, 9}, rt::Quat::Euler(90, 0, 0));   // +x to the right
        // The middle point lies 100 pixels to the right of the line between the ends; this is the
        // bend that becomes the angle.
        Touch().gestures = {{600, 400}, {700, 600}, {600, 800}};
        Touch().HitTest(false, {40, 0, 5}, {40, 0, 5});
        return Answer().value();
    };
    Ask({20, 0, 0}, 7);
    const PzInput pass = kick();
    EXPECT_EQ(pass.func(), 4);
    // Places travel as x, z, height: the target {40, 0, 5} arrives as 40, 5, 0.
    EXPECT_THAT(pass.vec(), testing::Pointwise(testing::FloatNear(1e-5f), {40.f, 5.f, 0.f, 0.f, 0.8f, 0.6f}));
    EXPECT_NEAR(pass.angle(), -0.94657f, 1e-4f);
    EXPECT_FALSE(pass.chip() || pass.forceshoot());
    EXPECT_EQ(pass.targetid(), -1);
    EXPECT_EQ(pass.playerid(), 7);
    // 425 is the squared way over the ground from the ball to the target: 20 * 20 + 5 * 5.
    EXPECT_THAT(kicks, testing::ElementsAre(std::pair(false, 425.f)));
    EXPECT_FALSE(Touch().Waitinput || Touch().IsHeroTime());

    Ask({20, 0, 0}, 7);
    // The charge turns the same swipe into a forced shot with three times the curve: 3 * -0.94657
    // is -2.8397.
    Touch().ChargeBall(PZ::BallCharge::PowerByVideo);
    const PzInput buffed = kick();
    EXPECT_NEAR(buffed.angle(), -2.83972f, 1e-4f);
    EXPECT_EQ(buffed.func(), 7);
    EXPECT_TRUE(buffed.forceshoot());

    Ask({20, 0, 0}, 7);
    // Two sources meet here, the curve from the charge and the power from the item. Neither may
    // cancel the other, so the threefold curve is expected again.
    Touch().ChargeBall(PZ::BallCharge::PickedCurve);
    Touch().Shoot(true);
    EXPECT_NEAR(kick().angle(), -2.83972f, 1e-4f) << "a power shot keeps the curve he has picked up";
}

TEST_F(Aiming, TheSameQuestionCountsAgainOnlyAfterARewind) {
    Ask({30, 0, 0});
    const PzInput request = *Touch().CurrentInput;
    // This answers the question, after which the same number must not open the input a second
    // time.
    Touch().HitTest(false, {40, 0, 0}, {});
    Touch().WaitInput(request);   // in its turn, after it was handed over early
    EXPECT_FALSE(Touch().Waitinput);
    // The retry has to arrive before the question: it is what makes the old number count again.
    // Both go in as messages, so two steps are left for them to be handled.
    Tell(OpCode::ScPzRetry);
    Tell(OpCode::ScPzWaitInput, request.SerializeAsString());
    Step(2);
    EXPECT_TRUE(Touch().IsHeroTime());
}

TEST_F(Aiming, ARewindBringsBackTheViewOfItsKick) {
    MoveMenAway();
    // Turns and zooms by one number, then kicks. With 200 the view turns by about 11 degrees and
    // the wheel moves by 2; with 0 the drag has no length and the view stays as it was found.
    const auto kick = [&](float turn) {
        Drag({540, 1400}, {540 - turn, 1400});
        InputFeed::MouseWheel(turn / 100);
        Wait(0.5);
        // Read before the kick, because the camera leaves this view as soon as the ball is hit.
        const PZ::Framing seen = *Camera().Framed();
        Touch().HitTest(false, {40, 0, 0}, {});
        return std::pair(*Touch().CurrentInput, seen);
    };
    const auto rewindTo = [&](const std::pair<PzInput, PZ::Framing>& kicked) {
        Tell(OpCode::ScPzRetry);
        Tell(OpCode::ScPzWaitInput, kicked.first.SerializeAsString());
        Wait(1);
        EXPECT_NEAR(Camera().Framed()->yaw, kicked.second.yaw, 0.1f);
        EXPECT_NEAR(Camera().Framed()->distance, kicked.second.distance, 0.1f);
    };
    Ask({30, 0.11f, 0});
    const auto first = kick(200);
    Ask({30, 0.11f, 0});
    // The view of a question that nobody has touched yet, taken as the measure for both kicks,
    // which start from the same spot.
    const PZ::Framing usual = *Camera().Framed();
    const auto second = kick(-300);
    // Without a clear difference from the usual view, the comparisons after the rewinds would pass
    // even if nothing were restored.
    ASSERT_GT(std::abs(first.second.yaw - usual.yaw), 5);
    ASSERT_GT(std::abs(first.second.distance - usual.distance), 0.5f);
    // The rewinds go backwards through the kicks, first to the later one and then to the earlier,
    // so more than one view has to be remembered.
    rewindTo(second);
    kick(0);
    rewindTo(first);
    kick(0);
    // No retry precedes this question. The view once kept for its number belongs to a course of
    // play that was rewound, so the usual view is due.
    Touch().WaitInput(second.first);
    Wait(1);
    EXPECT_NEAR(Camera().Framed()->yaw, usual.yaw, 0.1f) << "it follows another kick now";
}

TEST_F(Aiming, ShadowsLieAsBeforeAfterARewind) {
    // Fetched anew at each call, since the current light is what changes.
    const auto sun = [] { return rt::SceneLight::Current().toSun; };
    Ask({30, 0.11f, 0});
    Drag({540, 1400}, {340, 1400});   // within a shot they keep still
    Wait(0.5);
    const rt::Vec3 seen = sun();
    Touch().HitTest(false, {40, 0, 0}, {});
    Match().SetBallPos({-20, 0.11f, 20});   // where it was lost
    Camera().Arrive();
    Step(1);
    // Proves that the light did move with the lost ball; otherwise the last check would hold
    // without any work by FrameAgain.
    ASSERT_GT(Length(sun() - seen), 0.1f);
    Match().SetBallPos({30, 0.11f, 0});
    Touch().FrameAgain(1);
    Wait(1);
    EXPECT_LT(Length(sun() - seen), 0.01f);
}

TEST_F(Aiming, AShotIsSeenFromLowDownAlsoWhenItComesUnannounced) {
    // The eye must be within 13 m of the ball over the ground and below 7 m, with the ball at a
    // fifth of the window's height: 384 of 1920 pixels, give or take 38.
    const auto isLowBehindTheBall = [&] {
        const rt::Vec3 eye = Camera().Place().Position();
        return rt::Length(rt::Vec2{eye.x - 30, eye.z}) < 13 && eye.y < 7 &&
               std::abs(Pixel(Match().GetBallPos()).y / 1920 - 0.2f) < 0.02f;
    };
    Ask({30, 0.11f, 0});
    EXPECT_TRUE(isLowBehindTheBall()) << "he can shoot, whatever is suggested";
    Touch().HitTest(false, {40, 0, 0}, {});
    Step(5);   // the camera is still rising
    PzInput shot = *Touch().CurrentInput;
    // Ask has used 1 in this test, so 9 makes it a new question, and it arrives while the camera
    // is still on its way elsewhere.
    shot.set_sequenceid(9);
    shot.set_func(EngineMessages::SHOT);
    Touch().WaitInput(shot);
    Wait(1.5);
    EXPECT_TRUE(isLowBehindTheBall());
}

TEST_F(Aiming, AShotIsSeenWhereItEnds) {
    // One end is short of the line, one high behind it and one wide of the post, so the camera
    // cannot simply look at the middle of the goal.
    for (const rt::Vec3 end : {rt::Vec3{54, 1, 0}, {57, 5, -3}, {56, 0.11f, 6}}) {
        SCOPED_TRACE(end.z);
        Ask({25, 0.11f, 0});
        Touch().HitTest(true, {55, 1, 0}, {});
        for (int frame = 0; frame < 100; ++frame) {   // it flies for 1.2 s
            // The ball reaches its end after 72 frames and lies still for the other 28, in which
            // the camera must not drift off it. At frame 36 of the first flight it is at x = 39.5.
            Match().SetBallPos(rt::Lerp({25, 0.11f, 0}, end, std::min(frame / 72.f, 1.f)));
            Step();
            ASSERT_NEAR(Pixel(Match().GetBallPos()).x, 540, 540);
            ASSERT_NEAR(Pixel(Match().GetBallPos()).y, 960, 960);
        }
        const rt::Vec3 feet{end.x, 0, end.z};
        // A man of 1.8 m standing there would fill more than 160 of the 1920 pixels, so the camera
        // has to come near enough and not merely point the right way.
        EXPECT_GT(Pixel(feet + rt::Vec3{0, 1.8f, 0}).y - Pixel(feet).y, 160);
    }
}

TEST_F(Aiming, WhoRunsUpToABallThatLiesIsSeenAsWhenHeWasAsked) {
    constexpr rt::Vec3 ball{30, 0.11f, 6};
    constexpr int runUp = 54, flight = 72;   // frames
    // The vector between the two posts on the screen. It changes when the camera turns, zooms or
    // moves nearer, so one number covers all three.
    const auto goal = [] { return Pixel(Court::GoalPosts[0]) - Pixel(Court::GoalPosts[1]); };
    Ask(ball);
    const rt::Vec2 usual = goal();
    Touch().HitTest(true, {55, 1, 0}, {});
    rt::Vec3 eye = Camera().Place().Position(), pace;
    for (int frame = 1; frame < runUp + flight; ++frame) {
        // The ball lies still up to frame 54, the run-up, and is half way at frame 90.
        Match().SetBallPos(rt::Lerp(ball, {55, 1, 0}, std::max(frame - runUp, 0) / float(flight)));
        Step();
        // After the run-up the view may change, and the 0 lets the check pass.
        ASSERT_LT(frame <= runUp ? Length(goal() - usual) : 0, 2);
        // The way of the eye in this frame; the exchange keeps the new position for the next one.
        const rt::Vec3 way = Camera().Place().Position() - std::exchange(eye, Camera().Place().Position());
        // Compares two successive ways, so it measures the change of speed. A fast but even
        // movement passes, a sudden start or stop does not.
        EXPECT_LT(Length(way - std::exchange(pace, way)), 0.06f) << "a jerk " << frame - runUp;
    }
}

TEST_F(Aiming, NoPostStandsRightBeforeTheEye) {
    rt::Screen::SetWindow(1728, 1080);   // there a shot is seen from nearer
    for (const rt::Vec3 start : {rt::Vec3{46, 0.11f, 28}, {50, 0.11f, -20}, {53, 0.11f, 14}})
        for (const float behind : {2.f, 15.f}) {   // in the net, and wide
            SCOPED_TRACE(start.x + behind);
            // The ball crosses to the other side from where it starts. With 2 m behind the line it
            // ends 3 m from the middle, between the posts; with 15 m it ends 9.5 m from it, well
            // outside.
            const float far = -std::copysign(behind / 2 + 2, start.z);
            Ask(start);
            Touch().HitTest(true, {55, 1, 0}, {});
            for (int frame = 0; frame < 90; ++frame) {
                // The flight takes half of the frames, and the posts are checked in the other half
                // too, while the camera comes to rest.
                Match().SetBallPos(rt::Lerp(start, {55 + behind, 1, far}, std::min(frame / 45.f, 1.f)));
                Step();
                for (const rt::Vec3 post : Court::GoalPosts)
                    ASSERT_GT(Length(Camera().Place().Position() - post), 1.8f);
            }
        }
}

TEST_F(Aiming, AShotThatVanishesBehindTheBoardsLeavesTheGoalInThePicture) {
    for (const rt::Vec3 end : {rt::Vec3{75, 4, 16}, {75, 14, -2}, {80, 2, -30}}) {
        SCOPED_TRACE(end.z);
        Ask({30, 0.11f, 0});
        Touch().HitTest(true, {55, 1, 0}, {});
        for (int frame = 0; frame < 150; ++frame) {
            // After 110 frames the ball stays out of sight beyond the boards, and 40 more let the
            // view settle before the goal is looked for.
            Match().SetBallPos(rt::Lerp({30, 0.11f, 0}, end, std::min(frame / 110.f, 1.f)));
            Step();
        }
        const rt::Vec2 goal = Pixel(Court::GoalCenter);
        EXPECT_NEAR(goal.x, 540, 300);
        EXPECT_NEAR(goal.y, 960, 500);
    }
}

TEST_F(Aiming, AShotThatComesBackIsSeenWithThePostItCameFrom) {
    constexpr int frames = 360;   // slowly: nothing tells the camera where it goes
    for (const rt::Vec3 end : {rt::Vec3{40, 0.11f, -9}, {50, 0.11f, 10}, {36, 2, 2}, {34, 0.11f, -4}}) {
        SCOPED_TRACE(end.z);
        Ask({30, 0.11f, 0});
        Touch().HitTest(true, {55, 1, 0}, {});
        // In the first 60 frames the ball hangs on the goal line, so the camera arrives as after
        // any shot before the way back begins.
        for (int frame = -60; frame <= frames; ++frame) {
            Match().SetBallPos(rt::Lerp({55, 1, 0}, end, std::max(frame, 0) / float(frames)));
            Step();
            if (frame < 0) continue;   // it is still on its way to the goal
            // The comparison serves as an index: an end at z = -9 takes post 0, one at z = 10
            // takes post 1.
            for (const rt::Vec3 place : {Match().GetBallPos(), Court::GoalPosts[end.z > 0]})
                ASSERT_NEAR(Pixel(place).x, 540, 540);
            // The camera may lean by up to 25 degrees but must go on looking towards the goal, not
            // turn round after the ball.
            EXPECT_NEAR(Yaw::Of(Camera().Place().Forward()), 0, 25);
        }
    }
}

TEST_F(Aiming, ALostBallIsFollowedToWhereItEnds) {
    for (const rt::Vec3 end : {rt::Vec3{58, 0.11f, 22}, {20, 0.11f, 38}, {-10, 0.11f, -38}}) {
        SCOPED_TRACE(end.x);
        Ask({30, 0.11f, 0});
        Touch().HitTest(false, {40, 0, 0}, {});
        // The ball jumps to its end at once and the message follows, so the camera has the whole
        // way to make up in 2.5 seconds.
        Match().SetBallPos(end);
        Match().remoteMatch->OnMessage.Invoke(OpCode::ScCommOverSideline, nullptr);
        Wait(2.5);
        // The ball should rest in the middle across and a little above a quarter of the height, at
        // 520 of 1920.
        EXPECT_LT(Length(Pixel(end) - rt::Vec2{540, 520}), 20);
    }
}

TEST_F(Aiming, AWidePictureOfALostBallLooksAlongNoStand) {
    rt::Screen::SetWindow(1728, 1080);   // 459 are left at each side
    for (const rt::Vec3 end : {rt::Vec3{-30, 0.11f, 41}, {-18, 0.11f, -41}, {4, 0.11f, -40}}) {
        SCOPED_TRACE(end.x);
        // The first case runs from {-45, 28.7} to {-30, 41}, slantwise out over the side line.
        const rt::Vec3 start{end.x - 15, 0.11f, end.z * 0.7f};
        Ask(start);
        Touch().HitTest(false, {end.x, 0, start.z}, {});
        Match().remoteMatch->OnMessage.Invoke(OpCode::ScCommOverSideline, nullptr);
        for (int frame = 0; frame < 240; ++frame) {
            Match().SetBallPos(rt::Lerp(start, end, std::min(frame / 180.f, 1.f)));
            Step();
            // 1728 - 2 * 459 leaves 810 in the middle, so the ball may stray 405 from 864.
            ASSERT_NEAR(Pixel(Match().GetBallPos()).x, 405, 864);
            const rt::View view = Camera().ControlCamera->Seen();
            // Tested at both side edges of the view. Either the eye is no farther out than half a
            // metre past the boards, or the ray leads back to the pitch: its z and that of the
            // ball then differ in sign and their product is negative.
            for (const float edge : {0.f, 1.f})
                ASSERT_TRUE(std::abs(view.position.z) < Court::Boards.z + 0.5f ||
                            view.ViewportRay({edge, 0.5f}).direction.z * end.z < 0);
        }
    }
}

TEST_F(Aiming, APassIsFramedWithThePlaceWhereTheMateWillMeetIt) {
    for (const rt::Vec3 meeting : {rt::Vec3{22, 0, 16}, {16, 0, 20}, {29, 0, 17}}) {
        SCOPED_TRACE(meeting.x);
        Ask({20, 0.11f, 0});
        Match().GetPlayer(0, 2)->Place().SetPosition({22, 0, 16});
        PzInput pass = *Touch().CurrentInput;
        // Without a new number the question would be taken for the one that Ask has just put.
        pass.set_sequenceid(++questions);
        pass.set_targetid(2);
        pass.set_angle(-90);   // its sector holds both
        // The last three numbers are measured from the ball, as x, z, height: the meeting at {22,
        // 0, 16} is sent as 2, 16, 0.
        for (const float number : {20.f, 0.f, 0.f, meeting.x - 20, meeting.z, 0.f}) pass.add_vec(number);
        Touch().WaitInput(pass);
        Wait(1.5);
        // The ball, the mate and the meeting place have to be in the picture together, with 40
        // pixels to spare at each side.
        for (const rt::Vec3 place : {meeting, {22, 0, 16}, Match().GetBallPos()})
            EXPECT_NEAR(Pixel(place).x, 540, 500);
    }
}

TEST_F(Aiming, WhoeverCanShootSeesAndReachesAllOfTheGoalWhereverThePassGoes) {
    const struct {
        rt::Vec3 ball, mate;
        float angle;   // of the sector
    } cases[] = {
        {{42, 0.11f, -6}, {40, 0, 20}, -30}, {{28, 0.11f, 4}, {24, 0, 19}, -50},
        {{44, 0.11f, 12}, {50, 0, -8}, 20},  {{51, 0.11f, 1}, {45, 0, 2}, 40},
        {{50, 0.11f, 13}, {42, 0, 2}, 110},   // beside the goal
    };
    for (const auto& [ball, mate, angle] : cases) {
        SCOPED_TRACE(ball.x);
        Ask(ball);
        Match().GetPlayer(0, 2)->Place().SetPosition(mate);
        PzInput pass = *Touch().CurrentInput;
        pass.set_sequenceid(++questions);
        pass.set_targetid(2);
        pass.set_angle(angle);
        Touch().WaitInput(pass);
        Wait(1.5);
        // Seeing the posts is not enough: AngleTest must also find them inside the sector that a
        // kick may use, although the question turns that sector towards the mate.
        for (const rt::Vec3 post : Court::GoalPosts) {
            EXPECT_NEAR(Pixel(post).x, 540, 480);
            EXPECT_FALSE(Touch().AngleTest(post));
        }
        // A swipe begins at the ball, so making room for the goal must not push it to the edge.
        EXPECT_TRUE(rt::Screen::IsAwayFromEdges(Pixel(ball)));
    }
}

TEST_F(Aiming, TheCameraLeavesWithItsSpeedAndIsThereOnTime) {
    Ask({20, 0.11f, 0});
    Touch().HitTest(false, {40, 0, 0}, {});
    const rt::Transform& eye = Camera().Place();
    rt::Vec3 before = eye.Position();
    const auto step = [&] {   // a ball at 15 m/s
        // 0.25 m a frame, at 60 frames a second.
        Match().SetBallPos(Match().GetBallPos() + rt::Vec3{0.25f, 0, 0});
        Step();
        // Returns how far the eye went in this frame and keeps its place for the next call.
        return Length(eye.Position() - std::exchange(before, eye.Position()));
    };
    // Half a second for the camera to fall in with the ball, so that the pace measured next is a
    // steady one.
    for (int frame = 0; frame < 30; ++frame) step();
    const float pace = step();
    Camera().Frame({.ball = {40, 0.11f, 0}}, 0.5f);
    // The first frame of the new movement must go on at the old speed; a movement that started
    // from rest would fail here.
    EXPECT_NEAR(step(), pace, 0.15f);
    Wait(0.2);
    InputFeed::MouseWheel(1);   // goes nearer, and is there in time
    // With the 0.2 seconds before it this makes up the half second that Frame was given, so the
    // wheel must not put off the arrival.
    Wait(0.3);
    EXPECT_NEAR(Camera().Framed()->distance, 9, 0.2f);
    // The waits moved the eye without step, so its place is taken anew; otherwise the next step
    // would count all of that way.
    before = eye.Position();
    EXPECT_LT(step(), 0.01f);
    EXPECT_NEAR(Pixel({40, 0.11f, 0}).x, 540, 1);
}

TEST_F(Aiming, ANarrowerWindowShowsAsMuchOfTheGoal) {
    Ask({42, 0.11f, 0});
    // A share of the window's width and not a pixel, so that windows of 1080 and 864 can be
    // compared.
    const auto post = [&] { return Camera().ControlCamera->WorldToViewport({55, 1, 3.73f}).x; };
    const float usual = post();
    rt::Screen::SetWindow(864, 1920);
    Ask({42, 0.11f, 0});
    EXPECT_NEAR(post(), usual, 0.01f);
}

TEST_F(Aiming, AWindowThatChangesItsShapeStillShowsTheWholeGoal) {
    rt::Screen::SetWindow(1440, 1920);
    Ask({44, 0.11f, 6});
    rt::Screen::SetWindow(1080, 1920);
    // No new question is asked here: the change of the window alone has to bring about the new
    // view.
    Wait(0.5);
    for (const rt::Vec3 post : Court::GoalPosts) EXPECT_NEAR(Pixel(post).x, 540, 480);
}

TEST_F(Aiming, AnAveragePlayerMeetsTheFormationsThatTheLevelWasMadeWith) {
    // Cleared first, so that the message at index 0 is the one from the call that follows; at()
    // throws if there is none.
    ForgetSent();
    Touch().MutateFormationConfig();
    EngineMessages::StringMapList changes;
    ASSERT_TRUE(changes.ParseFromString(Sent(OpCode::CsUpdateFootballConfigList).at(0)));
    std::vector<std::string> values;
    for (const auto& change : changes.keyvalues()) values.push_back(change.value());
    EXPECT_THAT(values, testing::ElementsAre("27", "55", "55", "25", "30",
                                             "47.5"));   // 30 is a limit
}

TEST_F(Aiming, PlayTakesThePictureBackAfterAMissThatACutsceneFollowed) {
    Ask({30, 0.11f, 0});
    Match().picture.SwitchToFaileCamera(Camera().ControlCamera->Seen());
    // The view has passed from the miss to somebody else, and the switch back has to work from
    // that state as well.
    Match().picture.LeaveToOthers();
    Match().picture.SwitchToPzCamera();   // as the end of the offside cutscene does
    // Far from the first ball, so a camera that stayed where it was would not have this one in the
    // middle.
    Ask({0, 0.11f, 20});
    EXPECT_NEAR(Pixel(Match().GetBallPos()).x, 540, 5);
}

TEST_F(Aiming, OutsideTheSectorNothingIsSentAndThePitchBlinks) {
    PZ::ABTest::SetRemoteValue("plot_text", "true");
    Ask({30, 0, 0});
    ASSERT_EQ(Touch().slideAngle, 35);
    // From the ball this is 10 m ahead and 7.1 m aside, which is 35.4 degrees and just outside.
    // The 7 m tried below make 34.99 degrees and still count.
    Touch().HitTest(false, {40, 0, -7.1f}, {});
    EXPECT_FALSE(Answer());
    EXPECT_TRUE(Blinks());
    EXPECT_EQ(Match().gameView->Owner().Find("Plot")->GetBelow<rt::UiText>()->Text(),
              StringLoader::Instance().GetString("Aim_Sector"));
    // The blinking ends by itself; no new touch is needed for it.
    Wait(2.1);
    EXPECT_FALSE(Blinks());
    Touch().HitTest(false, {40, 0, -7}, {});
    EXPECT_TRUE(Answer());

    PZ::ABTest::SetRemoteValue("slide_angle_extra", "-1000");
    Ask({30, 0, 0});
    // At 5.7 degrees this lies well inside the usual sector, which a flag of -1000 would close if
    // it were simply added.
    Touch().HitTest(false, {40, 0, 1}, {});
    EXPECT_TRUE(Answer()) << "no flag shuts it";
}

TEST_F(Aiming, AMateOnTheSectorsEdgeGetsTheBallAndNobodyFartherOut) {
    // The sector ends at 35 degrees, so 38 shows the allowance made for a mate, and 44 is past it.
    for (const auto& [aside, isIn] : {std::pair(33.f, true), {38.f, true}, {44.f, false}}) {
        SCOPED_TRACE(aside);
        MoveMenAway();
        const rt::Vec3 mate = rt::Vec3{30, 0, 0} + Yaw::Forward(Yaw::Turn(aside)) * 9;
        Match().GetPlayer(0, 2)->Place().SetPosition(mate);
        Ask({30, 0.11f, 0});
        // 400 pixels turn the view by about 22 degrees, so that a mate at the edge can be reached
        // by a swipe on the screen.
        Drag({740, 1400}, {340, 1400});   // towards him
        SwipeTo(mate + rt::Vec3{0, 1, 0});
        EXPECT_EQ(Answer().has_value(), isIn);
    }
}

TEST_F(Aiming, GrassInsideTheLinesIsReachedAlsoPastAMateWhoStandsOutside) {
    constexpr rt::Vec3 ball{30, 0, 0};
    MoveMenAway();
    Ask(ball);
    Drag({740, 1400}, {440, 1400});
    const rt::Vec3 eye = Camera().Place().Position(), grass = ball + Yaw::Forward(Yaw::Turn(32)) * 10;
    // The point at 1.2 m on the line from the eye to the grass. From 6 m up the share is 4.8 / 6 =
    // 0.8, and 0.8 of the way down leaves 1.2 m.
    const rt::Vec3 chest = rt::Lerp(eye, grass, (eye.y - 1.2f) / eye.y);   // he hides it
    // Makes sure that the mate himself is out of reach; nearer to the sector he could rightly get
    // the ball.
    ASSERT_GT(Yaw::Of(chest - ball), 42);
    Match().GetPlayer(0, 2)->Place().SetPosition({chest.x, 0, chest.z});
    SwipeTo(grass);
    const auto answer = Answer();
    ASSERT_TRUE(answer);
    // The command carries x, z, height, so the last two are swapped back to make a place.
    EXPECT_LT(Length(rt::Vec3{answer->vec(0), answer->vec(2), answer->vec(1)} - grass), 0.1f);
}

TEST_F(Aiming, ABallThatHangsBeforeTheGoalNeedsOnlyAShortSwipe) {
    MoveMenAway();
    Ask({47, 2.2f, 0});
    const rt::Vec2 ball = Pixel(Match().GetBallPos());
    Drag(ball, ball + rt::Vec2{70, 0});   // elsewhere 120 are the least
    const auto answer = Answer();
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->func(), 7);
}

TEST_F(Aiming, AClickBesideTheBallKicksNothing) {
    PZ::ABTest::SetRemoteValue("plot_text", "true");
    MoveMenAway();
    // A mouse seldom stays exactly still, so a click that slips by 11 pixels has to be refused
    // like one that does not move.
    for (const rt::Vec2 jitter : {rt::Vec2{}, {7, -9}}) {
        Ask({47, 2.2f, 0});
        const rt::Vec2 beside =
            Pixel(Match().GetBallPos()) + rt::Vec2{130, 20};   // farther than a swipe must be
        Drag(beside, beside + jitter);
        EXPECT_FALSE(Answer());
        EXPECT_EQ(Match().gameView->Owner().Find("Plot")->GetBelow<rt::UiText>()->Text(),
                  StringLoader::Instance().GetString("Aim_Short"));
    }
}

TEST_F(Aiming, WhereASwipeEndsDecidesTheKick) {
    const struct {
        const char* what;
        // The end is a place in the world. Pixel turns it into the tip of the swipe, and the kick
        // has to find it again from that tip.
        rt::Vec3 end, mate;
        int func;   // 0: refused
        float nearness = 0.05f;
        const char* reason = "";
    } cases[] = {
        {"into the goal", {55, 1.5f, 2}, {-40, 0, 0}, 7},
        {"at the boards beside the post", {55, 1, 5}, {-40, 0, 0}, 7},
        {"onto the grass", {45, 0, -2}, {-40, 0, 0}, 4},
        {"at a mate's chest", {44, 1.2f, 3}, {44, 0, 3}, 4, 1},
        {"onto the grass that a mate at the ball hides", {38, 0, 0}, {34.4f, 0, 0.1f}, 4},
        {"just before the goal", {53, 0, 1}, {-40, 0, 0}, 7},
        {"just before the goal, where a mate waits", {53, 0, 1}, {52, 0, 3}, 4},
        {"hardly off the ball", {34.3f, 0, 0}, {-40, 0, 0}, 0, 0, "Aim_Short"},
        {"into the sky", {150, 40, 0}, {-40, 0, 0}, 0, 0, "Aim_Sky"},
    };
    // Switches on the line of text that names the reason for a refusal, which is checked below.
    PZ::ABTest::SetRemoteValue("plot_text", "true");
    for (const auto& [what, end, mate, func, nearness, reason] : cases) {
        SCOPED_TRACE(what);
        MoveMenAway();
        // The kicker stands 0.6 m behind the ball, as in play, so the cases also show that he does
        // not catch the swipe himself.
        Match().GetPlayer(0, 1)->Place().SetPosition({33.4f, 0, 0});
        Match().GetPlayer(0, 2)->Place().SetPosition(mate);
        Ask({34, 0.11f, 0});
        rt::Vec2 tip = Pixel(end);
        // The point in the sky may lie above the window. A finger lifted outside would break the
        // swipe, and the refusal would then come from something else.
        tip.y = std::min(tip.y, 1915.f);
        Drag(Pixel(Match().GetBallPos()), tip);
        const auto answer = Answer();
        ASSERT_EQ(answer ? answer->func() : 0, func);
        const rt::Object& line = *Match().gameView->Owner().Find("Plot");
        // A line that is switched off may keep its old text, so that text counts only while the
        // line can be seen.
        const std::string said = line.IsActiveInScene() ? line.GetBelow<rt::UiText>()->Text() : "";
        EXPECT_EQ(said, answer ? "" : StringLoader::Instance().GetString(reason));
        if (answer) {
            // A kick at a mate may end up to 1 m from the touched point, the others within 5 cm.
            EXPECT_LT(Length(rt::Vec3{answer->vec(0), answer->vec(2), answer->vec(1)} - end), nearness);
        }
    }
}

TEST_F(Aiming, WhoIsRefusedTwiceIsShownWhatHeCouldDo) {
    const auto hand = [this] { return Match().Owner().GetBelow<PZ::TutorialHint>(); };
    // Ends five pixels below the top of the window, so that the finger is still lifted inside it.
    // Blinking and GoesNowhere show that the swipe was taken and refused, not overlooked.
    const auto flickIntoTheSky = [this] {
        const rt::Vec2 ball = Pixel(Match().GetBallPos());
        Drag(ball, {ball.x, 1915});
        EXPECT_FALSE(Answer());
        EXPECT_TRUE(Blinks());
        EXPECT_TRUE(Touch().GoesNowhere());
    };
    constexpr rt::Vec3 meets{42, 0.11f, -3}, runner{40, 0, 1};
    MoveMenAway();
    Match().GetPlayer(0, 2)->Place().SetPosition(runner);
    for (const bool isHidden : {false, true}) {   // by another mate, who would get the ball
        SCOPED_TRACE(isHidden);
        Ask({30, 0.11f, 0});
        // A point a little over 1.2 m high on the line from the eye to the meeting place. A man
        // standing there covers that place on the screen.
        const rt::Vec3 eye = Camera().Place().Position(), chest = rt::Lerp(eye, meets, 1 - 1.2f / eye.y);
        if (isHidden) Match().GetPlayer(0, 3)->Place().SetPosition({chest.x, 0, chest.z});
        // Replaces the question with a copy that suggests a pass, without going through WaitInput,
        // so the view that has come to rest is not set off again.
        auto asked = std::make_shared<PzInput>(*Touch().CurrentInput);
        // Measured from the ball at {30, 0}: 12 and -3 lead to the meeting place {42, -3}.
        for (const float number : {0.f, 0.f, 0.f, 12.f, -3.f, 0.f}) asked->add_vec(number);
        asked->set_targetid(2);
        Touch().CurrentInput = asked;
        flickIntoTheSky();
        // One refusal is not enough for the hand. This holds in the second pass too, so the count
        // starts anew with each question.
        EXPECT_FALSE(hand());
        flickIntoTheSky();
        ASSERT_TRUE(hand());
        // With the meeting place hidden, a swipe there would go to the other mate, so the hand
        // points at the runner himself.
        EXPECT_LT(Length(hand()->PointAt(1) - (isHidden ? runner : meets)), 0.1f);
        // What the hand shows must really work: a swipe to that very point is accepted, and the
        // hand goes.
        SwipeTo(hand()->PointAt(1));
        EXPECT_TRUE(Answer());
        EXPECT_FALSE(hand() || Touch().GoesNowhere());
    }
}

TEST_F(Aiming, ABallInTheAirIsAlsoKickedFromItsRing) {
    MoveMenAway();
    Ask({44, 2.9f, 0});
    const rt::Vec2 ring = Pixel({44, 0, 0});
    // Makes sure that the ring is more than 150 pixels from the ball on the screen, so that a
    // touch on it cannot pass for one on the ball.
    ASSERT_GT(Length(ring - Pixel(Match().GetBallPos())), 3000 / 20);
    Drag(ring, Pixel({55, 1.5f, 2}));
    EXPECT_TRUE(Answer());

    Ask({50, 2.3f, 0});   // a header, with the goal right behind the ball
    const rt::Vec2 ball = Pixel(Match().GetBallPos()), goal = Pixel({55, 1.5f, 0});
    // Ball and goal are less than 120 pixels apart here, which is too short for a usual swipe, so
    // the way has to be measured from the ring.
    ASSERT_LT(Length(goal - ball), 3000 / 25);
    Drag(Pixel({50, 0, 0}), goal);
    EXPECT_TRUE(Answer());
}

TEST_F(Aiming, ASwipeInThreeSlowFramesIsDrawnAndBentToItsEnd) {
    MoveMenAway();
    Ask({30, 0.11f, 0});
    const rt::Vec2 start = Pixel(Match().GetBallPos()), end = Pixel({44, 0, 1});
    InputFeed::TouchDown(0, start);
    Step();
    // The only point between the ends lies 120 pixels beside the straight line; without it there
    // would be no bend to find.
    InputFeed::TouchMove(0, (start + end) / 2 + rt::Vec2{120, 0});
    Step();
    const TouchTrail& trail = *Match().Owner().GetBelow<TouchTrail>();
    const int drawn = trail.PointCount();
    // The last move and the lifting fall into one frame. The end must still be added to the trail
    // and to the curve.
    InputFeed::TouchMove(0, end);
    InputFeed::TouchUp(0, end);
    Step();
    EXPECT_GT(trail.PointCount(), drawn);
    const auto answer = Answer();
    ASSERT_TRUE(answer);
    EXPECT_GT(std::abs(answer->angle()), 0.1f);
}

TEST_F(Aiming, ABrokenSwipeKicksNothingAndTheNextOneWorks) {
    // The case that changes the window stands last, so no other one runs in a window 2000 high.
    const std::pair<const char*, void (*)()> cases[] = {
        {"lifted out of the window",
         [] {
             InputFeed::TouchUp(0, {-20, 1300});
         }},
        {"a second finger",
         [] {
             InputFeed::TouchDown(1, {300, 1300});
         }},
        {"lost focus", [] { InputFeed::ReleaseAll(); }},
        {"another size", [] { rt::Screen::SetWindow(1080, 2000); }},
    };
    for (const auto& [what, disturb] : cases) {
        SCOPED_TRACE(what);
        MoveMenAway();
        Ask({30, 0.11f, 0});
        const rt::Vec2 end = Pixel({42, 0, 1});
        // Kept to show that the broken swipe does not turn into a drag of the view either.
        const float yaw = Camera().Framed()->yaw;
        InputFeed::TouchDown(0, Pixel(Match().GetBallPos()));
        Step();
        InputFeed::TouchMove(0, end);
        Step();
        const TouchTrail& trail = *Match().Owner().GetBelow<TouchTrail>();
        EXPECT_GT(trail.PointCount(), 0);
        disturb();
        Step();
        // The finger is still down and moves on. The swipe must not be taken up again from here,
        // so the trail stays empty.
        InputFeed::TouchMove(0, end + rt::Vec2{90, 0});
        Step();
        EXPECT_EQ(trail.PointCount(), 0);
        // Lifts both fingers whatever the case did, so that none is left down for the swipe that
        // follows.
        InputFeed::TouchUp(0, end);
        InputFeed::TouchUp(1, end);
        Step(3);
        EXPECT_FALSE(Answer());
        EXPECT_EQ(Camera().Framed()->yaw, yaw);
        SwipeTo({42, 0, 1});
        EXPECT_TRUE(Answer());
    }
}

TEST_F(Aiming, AHandMayHoldTheScreenMeanwhile) {
    MoveMenAway();
    // This hand rests 30 pixels from the left edge. A second finger at x = 300 breaks a swipe, as
    // the test before shows, so the place makes the difference.
    const auto hold = [] { InputFeed::TouchDown(1, {30, 1100}); };
    for (const bool isLate : {false, true}) {
        SCOPED_TRACE(isLate);
        Ask({30, 0.11f, 0});
        const rt::Vec2 start = Pixel(Match().GetBallPos()), end = Pixel({42, 0, 1});
        if (!isLate) hold();
        Step(5);
        InputFeed::TouchDown(0, start);
        Step();
        if (isLate) hold();
        for (int frame = 1; frame <= 8; ++frame) {
            InputFeed::TouchMove(0, rt::Lerp(start, end, frame / 8.f));
            Step();
        }
        // The swipe ends while the other hand is still down, so the kick cannot wait until the
        // screen is free.
        InputFeed::TouchUp(0, end);
        Step(2);
        EXPECT_TRUE(Answer());
        InputFeed::TouchUp(1, {30, 1100});
        Step(2);
    }
}

TEST_F(Aiming, InAWideWindowASwipeMayEndBesideThePicture) {
    rt::Screen::SetWindow(2400, 1920);   // 480 are left at each side
    const auto plot = [&] { return Match().gameView->Owner().Find("Plot")->GetBelow<rt::UiText>()->Text(); };
    PZ::ABTest::SetRemoteValue("plot_text", "true");
    MoveMenAway();
    Ask({30, 0.11f, 0});
    Drag({640, 1400}, {740, 1400});
    const rt::Vec3 ball = Match().GetBallPos(), grass = ball + Yaw::Forward(Yaw::Turn(33)) * 12;
    // The picture reaches from 480 to 1920. These two checks put the grass into its right third,
    // past where a window of 1440 would end.
    ASSERT_GT(Pixel(grass).x, 1440);
    ASSERT_LT(Pixel(grass).x, 1920);
    SwipeTo(grass);
    EXPECT_TRUE(Answer());

    Ask({30, 0.11f, 0});
    InputFeed::TouchDown(0, Pixel(Match().GetBallPos()));
    Step();
    InputFeed::TouchMove(0, Pixel({42, 0, 1}));
    Step();
    // Lifted beyond the picture, without a move there before. The last move was on good grass, so
    // a refusal shows that the place of lifting decides.
    InputFeed::TouchUp(0, {2000, 1000});
    Step();
    EXPECT_FALSE(Answer());
    EXPECT_EQ(plot(), StringLoader::Instance().GetString("Aim_Sky"));
}

TEST_F(Aiming, ADragTurnsTheViewAsFarAsTheSectorAndTheWheelZooms) {
    MoveMenAway();
    Ask({30, 0.11f, 0});
    const auto button = rt::UiBox::Of(Match().gameView->exitButton->Owner()).WorldCorners();
    // The touch begins on the exit button and belongs to it, even after sliding off, so the view
    // keeps its yaw of 0.
    Drag({button[0].x + 50, button[0].y + 50}, {900, 1400});   // he slips off it
    EXPECT_EQ(Camera().Framed()->yaw, 0);
    // 270 pixels make 15 degrees, which is 18 pixels for one.
    Drag({900, 1400}, {630, 1400});
    EXPECT_NEAR(Camera().Framed()->yaw, 15, 0.2f);
    // Another 43 degrees would follow, but the view stops at 35, the edge of the sector.
    Drag({900, 1400}, {120, 1400});
    EXPECT_NEAR(Camera().Framed()->yaw, 35, 0.2f);
    Drag({50, 1400}, {90, 1400});   // in the band along the edge
    EXPECT_NEAR(Camera().Framed()->yaw, 35, 0.2f);

    const auto wayToBall = [&] { return Length(Camera().Place().Position() - Match().GetBallPos()); };
    const float before = wayToBall();
    InputFeed::MouseMove(Pixel(Match().GetBallPos()));
    // Turning the wheel back moves the camera away. The direction of the view and the open
    // question must survive it, and a swipe must still work afterwards.
    InputFeed::MouseWheel(-2);
    Wait(0.5);
    EXPECT_GT(wayToBall(), 1.15f * before);
    EXPECT_NEAR(Camera().Framed()->yaw, 35, 0.2f);
    EXPECT_FALSE(Answer());
    SwipeTo({40, 0, -6});
    EXPECT_TRUE(Answer());
}

TEST_F(Aiming, InAWideWindowADragMayBeginBesideTheMiddle) {
    rt::Screen::SetWindow(2400, 1920);   // 480 are left at each side
    MoveMenAway();
    for (const float start : {-100.f, 1800.f}) {
        SCOPED_TRACE(start);
        Ask({30, 0.11f, 0});
        const float before = Camera().Framed()->yaw;
        Drag({start, 1400}, {start - 270, 1400});
        // The picture is 1440 wide here, not 1080, so a degree takes 24 pixels where it took 18,
        // and 270 of them make 11.25 degrees.
        EXPECT_NEAR(Camera().Framed()->yaw - before, 11.25f, 0.2f);
    }
}

TEST_F(Aiming, ATapOnAMarkTurnsTheViewThere) {
    const rt::Object& mark = LookAwayFromGoal();
    ASSERT_TRUE(mark.IsActive());
    const rt::Vec3 place = mark.Place().Position();
    const float turned = Camera().Framed()->yaw;
    InputFeed::TouchDown(0, {place.x, place.y});
    // Held for 0.6 seconds, the touch is no longer a tap, although it is lifted where it began.
    Wait(0.6);
    InputFeed::TouchUp(0, {place.x, place.y});
    Wait(0.1);
    EXPECT_EQ(Camera().Framed()->yaw, turned) << "a thumb holds the screen there";
    Tap({place.x, place.y});
    Wait(0.5);
    EXPECT_NEAR(Camera().Framed()->yaw, 0, 0.5f);
    EXPECT_FALSE(mark.IsActive());
    EXPECT_FALSE(Answer());

    PzInput back = *Touch().CurrentInput;
    back.set_sequenceid(++questions);
    // The sector now points away from the goal, so the view turns with it and the mark is needed
    // again.
    back.set_angle(180);
    Touch().WaitInput(back);
    Wait(1);
    EXPECT_TRUE(mark.IsActive()) << "it tells where the goal is, wherever he looks";
}

TEST_F(Aiming, AMarkAtTheEdgeStandsOnNobody) {
    const rt::Object& mark = LookAwayFromGoal();
    ASSERT_TRUE(mark.IsActive());
    const rt::Vec3 wanted = mark.Place().Position();
    const rt::Ray sight = Camera().ControlCamera->PixelRay({wanted.x, wanted.y});
    // Follows the line of sight through the mark down to 1.3 m. From an eye at 6 m with a slope of
    // -0.5 that is 9.4 along the ray.
    const rt::Vec3 chest = sight.At((1.3f - sight.origin.y) / sight.direction.y);
    // A man there has the mark right on his chest, so it has to give way.
    Match().GetPlayer(1, 0)->Place().SetPosition({chest.x, 0, chest.z});
    Step();
    const float place = mark.Place().Position().y;
    // Either below his feet or above his head; beside him is not accepted.
    EXPECT_TRUE(place < Pixel({chest.x, 0, chest.z}).y || place > Pixel({chest.x, 1.8f, chest.z}).y);
}

TEST_F(Aiming, OneSeesABallThatFliesBehindThePlates) {
    Ask({30, 0.11f, 0});
    const rt::Object& board = *Match().gameView->Owner().FindBelow("ScoreBoard");
    const auto opacity = [&] { return board.Get<rt::UiGroup>()->alpha; };
    ASSERT_EQ(opacity(), 1);
    const rt::Vec3 plate = board.Place().Position();
    // The place of a plate is given in pixels, so a ray through it leads to a ball that is hidden
    // exactly behind the plate.
    Match().SetBallPos(Camera().ControlCamera->PixelRay({plate.x, plate.y}).At(20));
    Wait(0.2);
    EXPECT_LT(opacity(), 0.3f);
    Match().SetBallPos({30, 0.11f, 0});
    Wait(1);
    // The plate has to come back in full once the ball has left, and not stay faint.
    EXPECT_EQ(opacity(), 1);
}

TEST_F(Aiming, ABallBesideTheMiddleStaysWhereASwipeCanBegin) {
    Ask({30, 0.11f, 0});
    // Three things push the ball towards the edge together: a view that holds it aside, a drag to
    // the limit and far more zoom than there is room for.
    Camera().Frame({.ball = {30, 0.11f, 0}, .aside = 0.35f}, 0.1f);
    Wait(1);
    Drag({900, 1400}, {120, 1400});
    InputFeed::MouseMove({540, 1400});
    InputFeed::MouseWheel(20);
    Wait(0.5);
    EXPECT_TRUE(rt::Screen::IsAwayFromEdges(Pixel(Match().GetBallPos())));
}

TEST_F(Aiming, ItemsChangeTheKickAndArePaidWithIt) {
    using Item = ItemManager::ItemID;
    ItemManager& items = ItemManager::Instance();
    // The bag is shared by the whole program, so it is emptied first; the counts below rest on one
    // item of each kind.
    items.ClearItems();
    for (const Item item : {Item::Feint, Item::TargetMate, Item::ForceShoot, Item::Sight})
        items.AddItem(item, 1);
    MoveMenAway();
    Match().GetPlayer(0, 2)->Place().SetPosition({40, 0, 17});

    Ask({30, 0.11f, 20});
    Touch().Feint(true);
    EXPECT_TRUE(Touch().IsHeroTime()) << "the marks stay, though no edges are drawn";
    // This lies behind the ball, outside the sector along +x, and is accepted because of the
    // feint.
    Touch().HitTest(true, {25, 0, 21}, {});   // backwards
    ASSERT_TRUE(Answer());
    EXPECT_TRUE(Answer().value().feint());
    EXPECT_EQ(Answer().value().func(), 6);

    Ask({30, 0.11f, 20});
    Touch().TargetMate(true);
    SwipeTo({42, 0, 18});   // he picks nobody, and kicks all the same
    ASSERT_TRUE(Answer());
    EXPECT_EQ(Answer().value().targetid(), -1);
    EXPECT_EQ(items.Quantity(Item::TargetMate), 1);

    for (const rt::Vec3 onHim :
         {rt::Vec3{40, 1, 17}, {40, 0, 17.75f}}) {   // his body; the ring round his feet
        // The first pass of the loop spends the item with its kick, so the second needs a new one.
        if (items.Empty(Item::TargetMate)) items.AddItem(Item::TargetMate, 1);
        Ask({30, 0.11f, 20});
        Touch().TargetMate(true);
        Tap(Pixel(onHim));
        // Picking the mate costs nothing yet; the item is gone with the kick, which the check at
        // the end of the test confirms.
        EXPECT_EQ(items.Quantity(Item::TargetMate), 1) << "the match may start over before the pass";
        SwipeTo({42, 0, 18});
        ASSERT_TRUE(Answer());
        EXPECT_EQ(Answer().value().targetid(), 2);
    }

    Ask({30, 0.11f, 20});
    Touch().Sight(true);
    Touch().HitTest(false, {40, 0, 30}, {});   // 45 degrees
    EXPECT_TRUE(Answer());
    // The wider sector holds for one kick, after which the usual 35 degrees are back.
    EXPECT_EQ(Touch().slideAngle, 35);

    Ask({30, 0.11f, 20});
    const rt::Vec3 eye = Camera().Place().Position();
    const auto widthOfGoal = [] { return Length(Pixel(Court::GoalPosts[0]) - Pixel(Court::GoalPosts[1])); };
    const float width = widthOfGoal();
    Touch().Shoot(true);
    Wait(0.7);
    EXPECT_NEAR(Pixel({55, 0, 0}).x, 540, 20);
    EXPECT_GE(widthOfGoal(), width);
    // Taking the shot back must undo all of it: the eye returns, the angle is 0 again and the item
    // is still there.
    Touch().Shoot(false);
    Wait(1);
    EXPECT_LT(Length(Camera().Place().Position() - eye), 0.05f);
    EXPECT_EQ(Touch().InputAngle, 0);
    EXPECT_EQ(items.Quantity(Item::ForceShoot), 1);
    Touch().Shoot(true);
    Wait(0.7);
    // The swipe ends on the grass, which would usually be a pass; the item makes it a shot.
    SwipeTo({45, 0, 8});
    ASSERT_TRUE(Answer());
    EXPECT_TRUE(Answer().value().forceshoot());
    EXPECT_EQ(Answer().value().func(), 7);

    for (const Item item : {Item::Feint, Item::TargetMate, Item::ForceShoot, Item::Sight})
        EXPECT_TRUE(items.Empty(item));
}

TEST_F(Aiming, APowerShotLeavesAViewThatShowsTheGoal) {
    MoveMenAway();
    Ask({37, 0.11f, 3});
    const rt::Vec3 eye = Camera().Place().Position();
    Touch().Shoot(true);
    Wait(0.7);
    // Here the goal is already in view when the question is asked, so the item must not move the
    // camera.
    EXPECT_LT(Length(Camera().Place().Position() - eye), 0.05f);
}

TEST_F(Aiming, WhoPicksAMateSeesOneAndIsOfferedItOnlyWithSomebodyInReach) {
    MoveMenAway();
    Ask({30, 0.11f, 0});
    EXPECT_FALSE(Touch().KickAfter(*Touch().CurrentInput).hasMateInReach);
    const rt::Vec3 place{50, 0, -12};
    // 20 m ahead and 12 m aside is 31 degrees, inside the sector but, as the check below makes
    // sure, outside the picture.
    Match().GetPlayer(0, 2)->Place().SetPosition(place);
    EXPECT_TRUE(Touch().KickAfter(*Touch().CurrentInput).hasMateInReach);
    ASSERT_GT(Pixel(place).x, 1080);
    Touch().TargetMate(true);
    Wait(0.7);
    EXPECT_LT(Pixel(place).x, 1080);
}

TEST_F(Aiming, ADiveIsASwipeOrATapBesideTheKeeper) {
    // Returns the dive as it looks on the screen. The command carries the sideways part with its
    // sign turned, so 200 stands for a swipe of -200. Without an answer the result is zero.
    const auto dive = [&](rt::Vec2 from, rt::Vec2 to) {
        ForgetSent();
        Touch().ResetSave();
        Step(2);
        Drag(from, to);
        const auto answer = Answer();
        return answer ? rt::Vec2{-answer->vec(1), answer->vec(2)} : rt::Vec2{};
    };
    EXPECT_EQ(dive({500, 900}, {300, 1000}), (rt::Vec2{-200, 100}));
    // 60 pixels each way make a swipe of 85.
    EXPECT_EQ(dive({500, 900}, {560, 960}), rt::Vec2{});   // too short
    Match().GetPlayer(0, 0)->Place().SetPosition(Match().GetBallPos());
    Wait(1.5);   // the picture comes to rest
    const rt::Vec2 beside = Pixel(Match().GetBallPos()) + rt::Vec2{250, 0};
    // A tap has no direction of its own, so the dive is measured from the keeper to the finger.
    EXPECT_LT(Length(dive(beside, beside) - rt::Vec2{250, 0}), 2);
    const rt::Vec2 above = beside + rt::Vec2{0, 200};
    // A slip of 5 pixels is still a tap: the dive leads from the keeper to where the finger ends,
    // not along the slip.
    EXPECT_LT(Length(dive(above, above + rt::Vec2{3, 4}) - rt::Vec2{253, 204}), 2) << "no hand is still";
    PZ::ABTest::SetRemoteValue("gk_direction_rule", "1");
    // The swipe leans only 31 pixels aside over 200 upwards, and under this rule it counts as
    // straight up.
    EXPECT_EQ(dive({500, 900}, {531, 1100}).x, 0);
}

TEST_F(Aiming, AKeeperWhoIsAskedCannotKickThePenalty) {
    PZ::GameDataEffective::Now().SavePenalty = true;
    Ask({-44, 0.11f, 0});
    EXPECT_FALSE(Touch().IsHeroTime());
    SwipeTo({-34, 0, 0});
    EXPECT_FALSE(Answer());

    Touch().ResetSave();   // ready before the question comes
    Step(2);
    // An empty question that comes after the keeper is ready must not replace the state he is in.
    Touch().WaitInput(PzInput());
    EXPECT_EQ(Touch().InputStep(), InputState::SAVE_PENALTY);
}

TEST_F(Aiming, FromBehindTheOwnGoalOneSeesNoEndOfTheGround) {
    PZ::GameDataEffective::Now().SavePenalty = true;
    for (const auto& [width, height] : {std::pair{547, 972}, {1280, 800}, {2560, 1080}})
        for (const float aside : {0.f, 3.f}) {
            SCOPED_TRACE(rt::Format("{0} x {1}, ball {2} m aside", width, height, aside));
            rt::Screen::SetWindow(width, height);
            Match().GetBall()->Place().SetPosition({-54, 0.11f, aside});
            Wait(0.1);
            const rt::Camera& camera = *rt::Camera::Main();
            const rt::Rect picture = camera.Picture();
            // The two lower corners of the picture show the ground nearest to the eye, so they are
            // the first to reach past its end.
            for (const float x : {picture.x, picture.Right()}) {
                const rt::Ray lowest = camera.PixelRay({x, 0});
                // Follows the ray down to height 0 and compares where it lands with the boards
                // behind the own goal, allowing 0.1 m.
                EXPECT_GT(lowest.At(-lowest.origin.y / lowest.direction.y).x, -Court::Boards.x - 0.1f);
            }
        }
}

TEST_F(Aiming, ADoubleTapInterruptsPlayWhenTheFlagAllowsIt) {
    const auto interruptsAfter = [&](double pause) {
        // A second of rest keeps the last tap of one call from pairing with the first tap of the
        // next.
        Wait(1);
        ForgetSent();
        Tap({500, 900});
        Wait(pause);
        Tap({500, 900});
        return !Sent(OpCode::CsPzQuickDecision).empty();
    };
    EXPECT_FALSE(interruptsAfter(0.1));
    PZ::ABTest::SetRemoteValue("ai_interrupt_enabled", "true");
    EXPECT_TRUE(interruptsAfter(0.1));
    EXPECT_FALSE(interruptsAfter(0.5));
}
