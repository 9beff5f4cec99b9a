/*
 * Shoots at a goal without a keeper and prints flight time, scatter and bend beside their targets.
 * Shoot runs one match, gathers the ball's places from the kick on and returns where, when and how
 * bent it reaches x = 55. PrintKicks gets each figure from such arrivals; the aim is fixed at y =
 * 0, z = 1.2, which its error sums rely on.
 */
#include <cmath>
#include <cstdio>
#include <vector>

#include "football/Match.h"
#include "football/link/Samples.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

struct Arrival {
    Vec3 at;
    float seconds = 0;
    float bend = 0;   // m off the straight line, at most
};

/// One shot without a keeper: where and when it crosses the aim's plane.
Arrival Shoot(float distance, float shot, float power, float curve, uint32_t seed) {
    const float x = 55 - distance;
    Practice practice(seed);
    const int man = practice.Add(0, {x - 0.35f, 0}, 0.6f);
    practice.Add(1, {-40, 30}, 0.5f);   // somebody must play against him
    practice.setup.ballPosition = {x, 0, 0.11f};
    practice.setup.start = Setup::Start::FreeKickNoWall;
    Setup setup = practice.Done();
    setup.players[man].properties[int(Property::Shot)] = shot;
    setup.players[man].properties[int(Property::ShotPower)] = power;
    Match match;
    match.Start(setup);
    const State& state = match.Now();
    std::vector<Vec3> way;
    int kick = 0;
    for (int step = 0; step < 1000; ++step) {
        if (state.play.phase == Phase::Halted) {
            Reply reply;
            reply.kind = Reply::Shot;
            reply.aim = {55, 0, 1.2f};
            reply.curve = curve;
            match.Answer(reply);
        }
        const Vec3 before = state.ball.position;
        match.Step();
        // Zero until the flight opens; the frames before that are neither timed nor kept in way.
        if (!kick && state.play.flight.open) kick = state.frame;
        if (!kick) continue;
        way.push_back(state.ball.position);
        if (state.ball.position.x < 55) continue;
        Arrival arrival;
        // The part of the last step that lies before the plane: from 54.9 to 55.3 it is 0.1 / 0.4
        // = 0.25.
        const float share = (55 - before.x) / (state.ball.position.x - before.x);
        arrival.at = Mix(before, state.ball.position, share);
        arrival.seconds = (state.frame - 1 - kick + share) * FrameTime;
        // Seen from above, so the arc of the flight doesn't count as bend. Cross with a unit
        // vector gives the distance from the line.
        const Vec2 line = Unit(arrival.at.Flat() - way.front().Flat());
        for (const Vec3& place : way)
            arrival.bend = std::max(arrival.bend, std::fabs(Cross(line, place.Flat() - way.front().Flat())));
        return arrival;
    }
    // Not there within 1000 steps: all zero.
    return {};
}

}   // namespace

void PrintKicks(int number) {
    std::printf("\nShots\n");
    const auto time = [](float distance, float power) { return Shoot(distance, 1, power, 0, 1).seconds; };
    std::printf("25 m at shot power 1: %.2f s   1.04 +- 0.05\n", time(25, 1));
    std::printf("18 m at shot power 0: %.2f s   1.00 +- 0.05\n", time(18, 0));
    const struct { float level, target; } levels[] = {{0, 0.9f}, {0.5f, 0.5f}, {1, 0.15f}};
    for (auto [level, target] : levels) {
        double across = 0, up = 0;
        for (int seed = 1; seed <= number; ++seed) {
            // Summed for the root of the mean square: misses of 0.3 and 0.4 m give 0.35.
            const Vec3 at = Shoot(20, level, 0.5f, 0, seed).at;
            across += at.y * at.y;
            up += (at.z - 1.2f) * (at.z - 1.2f);
        }
        std::printf("error at 20 m, property %.1f: %.2f m across, %.2f m up   %.2f +- 20 %%, half of it\n",
                    level, std::sqrt(across / number), std::sqrt(up / number), target);
    }
    // The same seed for both, so the curve is the only argument that differs.
    const Arrival bent = Shoot(18, 1, 0.5f, 1, 3), straight = Shoot(18, 1, 0.5f, 0, 3);
    std::printf(
        "full bend at 18 m: %.2f m off the line, %.2f m from where it goes without   0.7-0.9, <= 0.2\n",
        bent.bend, Distance(bent.at, straight.at));
}
