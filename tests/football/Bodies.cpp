/*
 * Checks that players move, jump, collide and block the ball as bodies would. One test lets the
 * bot play whole matches and has BodyCheck gather figures; the others build a small world of one
 * or two men, set their intents and step it by hand. Such a world needs a fixed order: fill the
 * setup, refresh it, place the world, then for each frame raise the frame number, clear the events
 * and move the bodies. Every test chooses its motions first, so none depends on another having run
 * before it.
 */
#include <gmock/gmock.h>

#include "football/Match.h"
#include "football/bodies/Acts.h"
#include "tests/football/Levels.h"
#include "tools/common/BodyCheck.h"
#include "tools/measure/football_bench/Bot.h"

namespace football {
namespace {

/// A level of each open-play situation, played by the bot: nobody jumps, slides, overlaps or kicks thin air.
TEST(Bodies, MoveLikeBodiesInPlay) {
    UseMotions(TestMotions());
    BodyCheck check;
    for (int sample = 0; sample < OpenPlaySamples; ++sample) {
        Match match;
        match.Start(MakeSample(Samples()[sample], 1));
        for (int frame = 0; frame < 900 && match.Now().play.phase != Phase::Over; ++frame) {
            // A halted match waits for a reply, so the bot answers before the step. Only frames in
            // which the match really moved on are looked at.
            if (match.Now().play.phase == Phase::Halted) match.Answer(BotReply(match));
            if (match.Step()) check.Look(match.Now(), match.Settings());
        }
    }
    // Bad() is compared as a share and worst as a single extreme: here fewer than 1 in 25,000 may
    // be bad, and even the worst must stay under its own limit.
    EXPECT_LT(check.steps.Bad(), 0.00004) << check.steps.worst << check.steps.where;
    EXPECT_LT(check.steps.worst, 0.2f) << check.steps.where;
    EXPECT_LT(check.turns.Bad(), 0.002) << check.turns.worst << check.turns.where;
    EXPECT_LT(check.stances.Bad(), 0.01) << check.stances.worst << check.stances.where;
    EXPECT_LT(check.overlaps.Bad(), 0.015) << check.overlaps.worst << check.overlaps.where;
    EXPECT_EQ(check.deep.bad, 0) << check.deep.worst << check.deep.where;
    EXPECT_LT(check.jumps.worst, 0.03f) << check.jumps.where;
    long touches = 0, missed = 0;
    for (const auto& [action, shares] : check.touches) {
        if (action == Action::Dive || action == Action::StandingTackle) continue;   // some are meant to fail
        touches += shares.count;
        missed += shares.bad;
    }
    // Enough touches for the share below to mean something. That division is in whole numbers: of
    // 51 touches at most 9 may miss, since 51 / 5 is 10.
    EXPECT_GT(touches, 50);
    EXPECT_LT(missed, touches / 5);
}

/// One man and a ball, and no football.
struct Alone {
    explicit Alone(PlayerSetup man) {
        setup.playerCount[0] = state.playerCount[0] = 1;
        setup.players = {std::move(man)};
        setup.Refresh();
        PlaceWorld(state, setup);
    }
    // Clearing the count leaves only this frame's events for the caller to read. The bodies move
    // before the ball, so the ball meets them where they stand at the end of the frame.
    void Step() {
        ++state.frame;
        state.eventCount = 0;
        MoveBodies(state, setup);
        MoveBall(state, setup);
    }
    Limbs Body() const { return LimbsOf(PosePlayer(state, setup, 0), setup.players[0].height); }

    football::Setup setup;
    State state;
};

/// A man in the way of a shot: it comes back off him, whatever it hits, or misses him clearly.
TEST(Bodies, StopTheBall) {
    UseMotions(TestMotions());
    int hits = 0;
    for (const float speed : {8.f, 20.f, 40.f})
        for (const float height : {0.2f, 0.7f, 1.2f, 1.68f})
            for (const float beside : {0.f, 0.1f, 0.6f}) {
                SCOPED_TRACE(testing::Message()
                             << speed << " m/s, " << height << " m high, " << beside << " beside");
                Alone alone({.facing = 90});   // towards the ball
                State& state = alone.state;
                // The kick is solved to cross the 3 m to the man in this time. At 8 m/s that is
                // 0.375 s, so the loop below runs 37 + 6 = 43 frames, a little past the arrival.
                const float seconds = 3 / speed;
                const Kick kick =
                    SolveKick({-3, beside, 0.5f}, {0, beside, height}, seconds, {}, alone.setup.ballRules);
                state.ball = {.position = {-3, beside, 0.5f}, .velocity = kick.velocity};
                bool hit = false;
                while (state.frame < static_cast<int>(seconds * 100) + 6) {
                    alone.Step();
                    for (int i = 0; i < state.eventCount; ++i) hit |= state.events[i].kind == Event::BodyHit;
                }
                // Holds both ways: a reported hit must take more than half of the forward speed,
                // and a ball that lost so much must have been reported. At 20 m/s the line is 10
                // m/s.
                EXPECT_EQ(hit, state.ball.velocity.x < 0.5f * speed);
                EXPECT_FALSE(hit && beside > 0.5f);
                hits += hit;
            }
    // Of the 36 shots, the 12 that pass 0.6 m beside him cannot count, so at least 19 of the other
    // 24 must hit.
    EXPECT_GT(hits, 18);   // some go between the legs
}

/// A shot gets between the legs of a beaten man or brushes them, but does not go through one.
TEST(Bodies, StopAShotWithALegEvenWhenBeaten) {
    UseMotions(TestMotions());
    int hits = 0, passes = 0;
    for (const float speed : {12.f, 25.f, 40.f})
        for (const float height : {0.2f, 0.4f, 0.7f})
            for (float beside = -0.24f; beside < 0.25f; beside += 0.04f) {
                SCOPED_TRACE(testing::Message()
                             << speed << " m/s, " << height << " m high, " << beside << " beside");
                Alone alone({.facing = 90});
                // Frame 1000 lies far beyond the shot, which needs about 17 frames for 2 m at 12
                // m/s, so he counts as beaten throughout.
                alone.state.players[0].ballPassesUntil = 1000;
                Ball& ball = alone.state.ball;
                ball = {.position = {-1, beside, height}, .velocity = {speed, 0, 0}};
                // Ends when the ball turns back or is 1 m behind him; the sign of its speed then
                // tells a hit from a pass.
                while (ball.velocity.x > 0 && ball.position.x < 1) {
                    const Vec3 before = ball.position;
                    alone.Step();
                    EXPECT_FALSE(GoesThroughLeg(alone.Body(), before, ball.position));
                }
                ++(ball.velocity.x > 0 ? passes : hits);
            }
    EXPECT_GT(hits, 20);
    EXPECT_GT(passes, 40);
}

/// Wherever his feet are when he sees a high ball, and however late that is.
TEST(Bodies, JumpOffTheGround) {
    constexpr float Speed = 5;   // m/s
    UseMotions(TestMotions());
    for (const int notice : {20, 30, 38})
        for (int seen = 0; seen < 60; seen += 4) {
            SCOPED_TRACE(testing::Message() << "seen in frame " << seen << ", there " << notice << " later");
            Alone alone({.facing = -90, .startClips = {"run"}});
            Player& man = alone.state.players[0];
            man.intent = {.point = {50, 0, 0}, .speed = Speed, .arrives = false};
            while (alone.state.frame < seen) alone.Step();
            man.intent.action = Action::Header;
            man.intent.contactFrame = seen + notice;
            // Puts the contact where his run will take him. With 30 frames' notice at 5 m/s that
            // is 1.5 m on, plus 0.3 m in front of him and 2.35 m up.
            man.intent.contact = man.position + Vec3{0.3f + Speed * FrameTime * notice, 0, 2.35f};
            man.intent.incoming = {-1, 0, 0};
            man.intent.aim = {1, 0, 0};
            while (man.position.z <= 0 && alone.state.frame < seen + notice) alone.Step();
            EXPECT_GT(man.position.z, 0);
            // Looked at in the first frame off the ground, when the lowest part of him must still
            // be near the grass: he may not pop up into the air.
            EXPECT_LT(AboveGrass(alone.Body()), 0.07f);
            while (alone.state.frame < seen + notice) alone.Step();
            const Pose pose = PosePlayer(alone.state, alone.setup, 0);
            EXPECT_LT(MissOf(pose, man, alone.setup.players[0].height, man.intent.contact), 0.05f);
        }
}

/// Two men run into each other.
TEST(Bodies, AreHeardToBumpOnlyByTheBall) {
    UseMotions(TestMotions());
    // The first case is heard. Each of the others changes one thing: the ball is farther off, the
    // men are slower, or the ball is out.
    constexpr struct {
        float speed, toBall;
        bool ballOut, isHeard;
    } cases[] = {
        {2.5f, 1, false, true}, {2.5f, 3, false, false}, {1, 1, false, false}, {2.5f, 1, true, false}};
    for (const auto& [speed, toBall, ballOut, isHeard] : cases) {
        SCOPED_TRACE(testing::Message() << 2 * speed << " m/s, " << toBall << " m from the ball");
        // The qualified name is needed inside a test, because testing::Test has a member called
        // Setup that would hide the type.
        football::Setup setup;
        setup.playerCount[0] = setup.playerCount[1] = 1;
        setup.players.resize(2);
        setup.players[0].start = {-1.5f, 0, 0};
        setup.players[1].start = {1.5f, 0, 0};
        setup.ballPosition = {0, toBall, 0.11f};
        setup.Refresh();
        State state;
        state.playerCount[0] = state.playerCount[1] = 1;
        PlaceWorld(state, setup);
        state.play.ballOut = ballOut;
        for (const int man : {0, 1})
            state.players[man].intent = {
                .point = setup.players[1 - man].start, .speed = speed, .arrives = false};
        bool heard = false;
        // Even the slow pair meets in time: 3 m at a closing speed of 2 m/s takes 150 frames.
        while (state.frame < 200) {
            ++state.frame;
            state.eventCount = 0;
            MoveBodies(state, setup);
            for (int i = 0; i < state.eventCount; ++i) heard |= state.events[i].kind == Event::Collision;
        }
        EXPECT_EQ(heard, isHeard);
    }
}

/// From each side of either goal to each other one: he gets there, and into the goal only by its mouth.
TEST(Bodies, WalkRoundTheNets) {
    UseMotions(TestMotions());
    // Given for the goal at positive x; side mirrors x for the other goal. From and to can be the
    // same place, and then he has to stay there.
    constexpr Vec2 places[] = {{50, 1}, {55.8f, 3}, {56.8f, -1}, {56, 4.3f}, {58, 0}, {57, -5}};
    for (const float side : {1.f, -1.f})
        for (const Vec2 from : places)
            for (const Vec2 to : places) {
                SCOPED_TRACE(testing::Message()
                             << side << ": " << from.x << " " << from.y << " to " << to.x << " " << to.y);
                football::Setup setup;
                setup.playerCount[0] = 1;
                setup.players.resize(1);
                setup.players[0].start = {from.x * side, from.y, 0};
                setup.Refresh();
                State state;
                state.playerCount[0] = 1;
                PlaceWorld(state, setup);
                state.play.inNet = true;
                Player& man = state.players[0];
                man.intent = {.point = {to.x * side, to.y, 0}, .speed = 5};
                const auto isInside = [&] {
                    const float x = man.position.x * side;
                    return x > NetBox::Line && x < NetBox::Line + NetBox::Depth &&
                           std::fabs(man.position.y) < NetBox::Width / 2;
                };
                while (state.frame < 600) {
                    const bool wasInside = isInside();
                    ++state.frame;
                    state.eventCount = 0;
                    MoveBodies(state, setup);
                    // He may change between inside and outside only within 20 cm behind the goal
                    // line. A change farther back means that he went through the net.
                    const bool atMouth = std::fabs(man.position.x) < 55.2f;
                    ASSERT_TRUE(isInside() == wasInside || atMouth) << "through the net";
                }
                EXPECT_LT(Distance(man.position.Flat(), {to.x * side, to.y}), 0.2f);
            }
}

}   // namespace
}   // namespace football
