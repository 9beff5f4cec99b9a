#include <cmath>
#include <cstdio>

#include "tools/measure/football_bench/Bot.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

bool Saves(float offDegrees, Vec2 shot, uint32_t seed) {
    Setup setup = MakeSample(FindSample("penalty save"), seed);
    setup.shot = {shot.x, shot.y, 0, 0.5f};
    Match match;
    match.Start(setup);
    const State& state = match.Now();
    while (state.play.phase != Phase::Over && state.frame < 2000) {
        if (state.play.phase == Phase::Halted) match.Answer(Reply::Dive(Turn(shot, Radians(offDegrees))));
        match.Step();
    }
    return state.play.result.won;
}

}   // namespace

void PrintPenalties(int number) {
    std::printf("\nPenalties saved, by the error of the swipe\n");
    const struct {
        float degrees;
        const char* target;
    } rows[] = {{0, ">= 85"}, {14, ">= 85"}, {30, "50-70"}, {45, ""}, {65, "<= 5"}, {180, "<= 5"}};
    for (const auto& row : rows) {
        int saved = 0;
        for (int seed = 1; seed <= number; ++seed) {
            // to both sides, high and low; the error turns downwards, away from what a tap would send
            const float side = seed % 2 ? 1 : -1;
            const Vec2 shot{side * 2.6f, 1.8f * std::sin(seed * 2.4f)};
            saved += Saves(-side * row.degrees, shot, seed);
        }
        std::printf("%4.0f degrees: %5.1f %%   %s\n", row.degrees, 100.0 * saved / number, row.target);
    }
}
