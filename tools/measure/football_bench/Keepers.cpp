/*
 * Plays single shots at a lone keeper and prints the percentage that become goals, next to the
 * wanted figures. GoalsAgainst and PrintKeepers both go through Goals, which runs a fresh match
 * for each seed and counts what Scores reports. Seeds start at 1 in each call, so different spots
 * and keepers meet the same seeds.
 */
#include <cstdio>

#include "football/Match.h"
#include "football/link/Samples.h"
#include "football/play/Keeper.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

struct Shot {
    Vec2 from;
    Vec2 aim;      // y, z in the goal
    float speed;   // mean, m/s
};

/// One shot without an error at a keeper in his place; true for a goal.
bool Scores(const Shot& shot, float keeper, uint32_t seed) {
    Practice practice(seed);
    practice.Add(0, shot.from - Vec2{0.35f, 0}, 1);   // hardly an error
    // Beyond 40 m from the goal line at x = 55 he stands 4 m out, otherwise 0.8 m.
    practice.Add(1, {shot.from.x < 15 ? 51 : 54.2f, 0}, keeper, 0);
    practice.setup.ballPosition = Raise(shot.from, 0.11f);
    practice.setup.keys.fix_shot_direction = true;
    practice.setup.keys.pz_min_shot_momentum = practice.setup.keys.pz_max_shot_momentum = shot.speed;
    Match match;
    match.Start(practice.Done());
    const State& state = match.Now();
    for (int step = 0; step < 1000 && state.play.phase != Phase::Over; ++step) {
        if (state.play.phase == Phase::Halted) {
            if (state.play.answers > 0) return false;   // a rebound
            Reply reply;
            reply.kind = Reply::Shot;
            // aim.x runs across the goal and aim.y upwards, so they become y and z on the goal
            // line.
            reply.aim = {55, shot.aim.x, shot.aim.y};
            match.Answer(reply);
        }
        match.Step();
        // Asked before endFrame, so a step that sets both still counts as a goal.
        if (state.play.goalFrame) return true;
        if (state.play.endFrame || state.inHands >= 0) return false;
        // A parried ball that still moves towards the goal plays on, since it may yet go in.
        if (state.play.parried && state.ball.velocity.x <= 0) return false;
    }
    return false;
}

int Goals(const Shot& shot, float keeper, int shots) {
    int goals = 0;
    for (int seed = 1; seed <= shots; ++seed) goals += Scores(shot, keeper, seed);
    // Whole percent, rounded down: 2 goals of 3 shots give 66. It needs at least one shot.
    return 100 * goals / shots;
}

}   // namespace

int GoalsAgainst(float keeper, Vec2 spot, int shots) {
    return Goals({{35, 0}, spot, 21}, keeper, shots);
}

void PrintKeepers(int shots) {
    const struct {
        const char* name;
        Vec2 aim;
        int wanted[3];
    } aims[] = {
        {"centre (0, 1.2)", {0, 1.2f}, {20, 8, 2}},
        {"half-way (1.9, 1.2)", {1.9f, 1.2f}, {55, 35, 15}},
        {"low corner (3.2, 0.4)", {3.2f, 0.4f}, {85, 65, 40}},
        {"top corner (3.2, 2.1)", {3.2f, 2.1f}, {95, 80, 60}},
    };
    std::printf("\nGoals in 100 shots from 20 m, 21 m/s  (target +-10)\n%-24s", "keeper");
    for (float keeper : {0.2f, 0.5f, 0.8f}) std::printf("%14.1f", keeper);
    std::printf("\n");
    for (const auto& aim : aims) {
        std::printf("%-24s", aim.name);
        for (int column = 0; column < 3; ++column)
            std::printf("%8d (%3d)", GoalsAgainst(0.2f + 0.3f * column, aim.aim, shots), aim.wanted[column]);
        std::printf("\n");
    }
    std::printf("\nInside the far post, 1 m high, keeper 0.6:");
    for (float distance : {12.0f, 16.0f, 20.0f, 30.0f})
        std::printf("  %2.0f m %3d", distance, Goals({{55 - distance, 0}, {2.93f, 1}, 21}, 0.6f, shots));
    std::printf("\n\nThe same at 0.5, from elsewhere: centre, half-way, low, top\n");
    // At x = 15 the keeper still has his place near the line; only the shot from x = 0 meets him 4
    // m out.
    for (Vec2 from : {Vec2{47, 0}, {43, 0}, {39, 0}, {41, 12}, {25, 0}, {15, 0}, {0, 0}}) {
        std::printf("from %2.0f, %2.0f  ", 55 - from.x, from.y);
        for (const auto& aim : aims) std::printf("%5d", Goals({from, aim.aim, 21}, 0.5f, shots));
        std::printf("\n");
    }
}
