#pragma once

#include <array>
#include <span>

#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Tally.h"

/// Watches one round as a spectator who knows football, and counts what he likes and what he doesn't.
class Critic : public Onlooker {
public:
    Critic(Tally& tally, const CareerLevel& level, int seed) : tally(tally), level(level), seed(seed) {}

    void Asked(const football::Match& match, const football::Reply& reply) override;
    void Stepped(const football::Match& match) override;

    /// A share that he counts, and the bounds of good football in percent.
    struct Bound {
        const char* name;
        double least, most;
    };
    static std::span<const Bound> Bounds();

private:
    void Count(const char* name, bool hit);
    void SeeBystanders(const football::State& state, const football::Setup& setup);
    void SeeDistance(const football::State& state, const football::Setup& setup);
    bool IsInCelebration(const football::State& state, football::Vec2 place) const;
    void SeeCelebration(const football::State& state);
    void SeeKick(const football::State& state, const football::Setup& setup);
    void SeeFlight(const football::State& state);
    void SeeArrival(const football::State& state);
    void SeeGoal(const football::State& state, const football::Setup& setup, int assist);
    void SeeOwnBody(const football::State& state, const football::Setup& setup, football::Vec3 ballBefore);
    void SeeKeeper(const football::State& state, const football::Setup& setup, football::Vec3 ballBefore);
    void SeeLegs(const football::State& state, const football::Setup& setup, football::Vec3 ballBefore);
    void SeeJumps(const football::State& state, const football::Setup& setup);
    void SeeRebound(const football::State& state);
    void SeeDropped(const football::State& state);
    void SeeDive(const football::State& state);
    void SeeWall(const football::State& state, const football::Setup& setup);
    void SeeMen(const football::State& state, const football::Setup& setup);
    void SeeEnd(const football::State& state);
    void Hear(const football::Match& match);

    Tally& tally;
    const CareerLevel& level;
    int seed;
    int frame = 0;

    // the last answer
    football::Question question;
    bool kicked = true, shot = false, passing = false, intoSpace = false;
    bool flies = false;   // as he has kicked it
    int passer = -1;      // of the pass before, if it was played first time
    football::Vec3 takerPlace;
    bool wasHigh = false;   // the ball, as he was asked
    int kickFrame = -1000;
    int throughSelf = -1000;   // frame in which the ball was last inside his own trunk, head or thigh
    int takerSteps = 0;
    bool takerFeet[2] = {true, true};

    bool tooNear = false;   // at a set piece

    football::Vec3 ballBefore = level.setup.ballPosition;
    // frames in which the ball was last inside the keeper's trunk or head, behind him as the shooter sees it,
    // in his hands as it seems, and bounced off anybody
    int throughKeeper = -1000, hiddenByKeeper = -1000, seemsHeld = -1000, bounced = -1000;
    int atHand = 0;                              // frames in a row
    std::array<football::Vec3, 2> handsBefore;   // the keeper's, when the ball came near
    int passedNear = -1000;
    bool stoodStill = false;
    bool isHeldBehind = false;
    int droppedFrame = 0;   // in which a ball came off his hands as he stood
    football::Vec2 taken;   // where whoever has the ball got it
    uint32_t offsideAtShot = 0;
    bool rebounds = false;   // from keeper or defender: nobody has the ball yet

    uint32_t wall = 0, inAir = 0;                         // a bit for each man
    std::array<int, football::MaxPlayers> besideBall{};   // frames
    int clearedFrame = 0;   // in which the game was told so; 0: it is known whether that was true
    bool decided = false, dead = false;
    bool throughBody = false, throughLeg = false, inNet = false, ignoredBall = false, ourBallAtEnd = false,
         lateWord = false;
};

/// Lets him watch so many rounds of each career level and daily challenge. Also counts "won" and "daily
/// challenges won".
void Criticise(Tally& tally, bots::Habit habit, int rounds);
