#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// What players see and foresee: where a man or the ball can be in a moment, which passes arrive, what a
/// place is worth. "Ahead" means along x towards the goal that a team attacks.
namespace football {

constexpr int FramesPerSecond = 100;

/// +1 for team 0, which attacks x = +55, else -1. Also turns y, so that both teams see the same picture.
constexpr float Side(int team) {
    return team == 0 ? 1.0f : -1.0f;
}

inline Vec2 GoalOf(const Setup& setup, int attackers) {
    return {Side(attackers) * setup.keys.pitchHalfW, 0};
}

/// A man as the formula for his reach sees him.
struct Runner {
    Vec2 place, velocity;
    float top = 8;            // m/s
    float acceleration = 6;   // m/s²
    float reaction = 0.25f;   // s until he changes his way
    float tau = 4 / 3.0f;     // s from standing to top speed
};

Runner RunnerOf(const State& state, const Setup& setup, int man);
float TopSpeed(const State& state, const Setup& setup, int man);

/// Where he can be after some seconds: anywhere within `radius` of `centre`.
struct Reach {
    Vec2 centre;
    float radius = 0;
};

inline Reach ReachIn(const Runner& runner, float seconds) {
    const float free = std::max(seconds - runner.reaction, 0.0f);
    const float speeding = std::min(free, runner.tau);
    const float k = speeding * speeding / (2 * runner.tau);
    return {runner.place + runner.velocity * (std::min(seconds, runner.reaction) + speeding - k),
            runner.top * (free - speeding + k)};
}

/// The ball's centre after that frame, if nobody touches it.
Vec3 BallAt(State& state, const Setup& setup, int frame);

/// Forgets the foreseen path: the ball has been touched.
void ForgetPath(State& state);

/// Keeps seconds of it ahead while nobody touches the ball.
void LookFarther(State& state);

/// When and where a man can play the ball.
struct Meeting {
    int frame = 0;   // 0: never within the time looked at
    Vec3 ball;
};

/// How hard somebody tries to get to a ball.
struct Effort {
    float stretch = 0.35f;     // m from his body to the ball that he still reaches
    bool heads = false;        // also with the head, if that is much sooner
    float share = 1;           // of his speed and acceleration
    int until = 1 << 30;       // frame after which it is no use
    float airStretch = 0.1f;   // the same in the air
    float lowest = 1.55f;      // m; with `heads` he plays the ball in the air from this height
    float highest = 0;         // ... up to this one; 0: as high as he jumps
};

/// The first chance from `notBefore` on to play the ball.
Meeting MeetBall(State& state, const Setup& setup, int man, int notBefore, Effort effort = {});

/// How far it reaches before the goal line and beyond the goal's frame, m.
struct GoalZone {
    float before, beside, over;
};

/// The frame in which the ball comes that near to the line of that team's goal, if it is within the zone
/// then; else 0.
int FrameAtGoal(State& state, const Setup& setup, int defenders, const GoalZone& zone);

/// A frame in which the ball would cross the line of that team's goal, between the posts or nearly; else 0.
int GoalFrame(State& state, const Setup& setup, int defenders);

/// Near enough to the goal that a team attacks to score with the head.
bool IsHeadingRange(const Setup& setup, int team, Vec2 place);

/// A pass or shot of the other team is under way.
inline bool IsRival(const State& state, int man) {
    return state.play.flight.open && state.TeamOf(state.play.flight.from) != state.TeamOf(man);
}

/// The mate whose pass is under way, if that man gets it now; else -1.
inline int PasserTo(const State& state, int man) {
    const Flight& flight = state.play.flight;
    return flight.open && !flight.shot && flight.from != man && !IsRival(state, man) ? flight.from : -1;
}

/// Whether a ball at that height is played with the head.
constexpr bool IsHeader(float height) {
    return height > 1.3f;
}

/// 0 to 1: how far the first of two men has the better of the second, by their levels; a half between equals.
/// A tenth makes a difference that can be felt.
inline float Edge(float level, float against) {
    return 1 / (1 + std::exp((against - level) / 0.16f));
}

/// Whether somebody there stands in the man with the ball, or hides him from who looks over the ball along
/// `looks`.
inline bool HidesMan(Vec2 man, Vec2 ball, Vec2 looks, Vec2 other) {
    constexpr float Body = 1.0f, Before = 4.7f, Beside = 0.65f;   // m
    const float behind = Dot(ball - other, looks), beside = Cross(looks, other - ball);
    return Distance(man, other) < Body || (behind > 0 && behind < Before && std::fabs(beside) < Beside);
}

/// About the chance of a goal for a shot from there.
float GoalChance(const Setup& setup, int team, Vec2 place);

/// Worth of having the ball there.
float Worth(const Setup& setup, int team, Vec2 place);

/// A pass as it is judged before it is played.
struct PassView {
    float chance = 0;
    float worth = 0;   // chance times the worth of the place, less for going backwards
    bool lofted = false;
    bool cross = false;   // lofted, to a head before the goal
    float seconds = 0;
    Vec2 aim;
};

/// Judges passes of one team against the other as they stand now. Make one, ask often.
class PassSense {
public:
    PassSense(const State& state, const Setup& setup, int team);

    /// Chance (0-1) that a ball kicked now from `from` to `aim` arrives. `receiver` < 0: somebody waits
    /// there.
    float Chance(Vec2 from, Vec2 aim, int receiver, const PassKick& kick, bool lofted) const;

    /// The better of the ground pass and the one through the air.
    PassView Best(Vec2 from, Vec2 aim, int receiver) const;

    /// Led into the receiver's run.
    PassView To(Vec2 from, int receiver) const;

    /// The opponent who could cut out that pass most easily, without the keeper; -1 if nobody is near it.
    int Interceptor(Vec2 from, Vec2 aim, const PassKick& kick) const;

    /// Opponents, without the keeper, between a place and the goal mouth.
    int MenBeforeGoal(Vec2 from) const;

    /// Only the keeper is nearer to the goal than a man there.
    bool IsThrough(Vec2 from) const;

    /// Metres from a place to the nearest opponent.
    float Gap(Vec2 place) const;

private:
    float CrossChance(Vec2 from, Vec2 aim, int receiver, const PassKick& kick) const;

    const State& state;
    const Setup& setup;
    int team;
    int opponents = 0;
    std::array<Runner, MaxPlayers> runners;   // opponents
    int keeper = -1;                          // of the opponents, place in `runners`
};

/// The speed to ask of his legs now, so that he is at `place` in `seconds`. If that is towards the goal he
/// holds his run back, to come there at pace.
float TimedSpeed(const State& state, const Setup& setup, int man, Vec2 place, float seconds);

/// Where a running man will be if he keeps to what he is about.
Vec2 PlaceIn(const State& state, const Setup& setup, int man, float seconds);

/// m that he can pass or throw the ball.
float LongestPass(const State& state, const Setup& setup, int man);

/// False at corners, throw-ins and goal kicks.
bool HasOffside(const State& state, const Setup& setup);

/// A bit for each mate whom that man cannot play to now.
uint32_t OffsideMates(const State& state, const Setup& setup, int man);

bool IsOffsidePlace(const State& state, const Setup& setup, int man);

}   // namespace football
