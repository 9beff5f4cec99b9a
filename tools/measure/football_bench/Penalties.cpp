/*
 * Measures penalties from both ends: how many the keeper saves when the dive is off by an angle,
 * and how many are scored by the spot aimed at. Saves and Scores each prepare a setup and a fixed
 * reply, and Wins plays it out. Seeds run from 1 upwards and also choose the side, so both sides
 * of the goal get their turn.
 */
#include <cmath>
#include <cstdio>

#include "tools/measure/football_bench/Bot.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

// Gives the same reply at every halt. A match that isn't over by frame 2000 is cut off, and its
// result is taken as it stands.
bool Wins(const Setup& setup, const Reply& reply) {
    Match match;
    match.Start(setup);
    const State& state = match.Now();
    while (state.play.phase != Phase::Over && state.frame < 2000) {
        if (state.play.phase == Phase::Halted) match.Answer(reply);
        match.Step();
    }
    return state.play.result.won;
}

bool Saves(float offDegrees, Vec2 shot, uint32_t seed) {
    Setup setup = MakeSample(FindSample("penalty save"), seed);
    setup.shot = {shot.x, shot.y, 0, 0.5f};
    return Wins(setup, Reply::Dive(Turn(shot, Radians(offDegrees))));
}

bool Scores(Setup setup, Vec2 spot, uint32_t seed) {
    setup.seed = seed;
    // The spot is across and up; the aim lies on the goal line at x = 55, so spot.x becomes its y
    // and spot.y its height.
    return Wins(setup, {.kind = Reply::Shot, .aim = {55, spot.x, spot.y}});
}

}   // namespace

int PenaltiesSaved(float offDegrees, int number) {
    int saved = 0;
    for (int seed = 1; seed <= number; ++seed) {
        // to both sides, high and low; the error turns downwards, away from what a tap would send
        const float side = seed % 2 ? 1 : -1;
        // The sine spreads the heights between -1.8 and 1.8: seed 1 shoots at (2.6, 1.22), seed 2
        // at (-2.6, -1.79).
        const Vec2 shot{side * 2.6f, 1.8f * std::sin(seed * 2.4f)};
        saved += Saves(-side * offDegrees, shot, seed);
    }
    return 100 * saved / number;
}

void PrintPenalties(int number) {
    std::printf("\nPenalties saved, by the error of the swipe\n");
    const struct {
        float degrees;
        const char* target;
    } rows[] = {{0, ">= 85"}, {14, ">= 85"}, {30, "50-70"}, {45, ""}, {65, "<= 5"}, {180, "<= 5"}};
    for (const auto& row : rows)
        std::printf("%4.0f degrees: %3d %%   %s\n", row.degrees, PenaltiesSaved(row.degrees, number),
                    row.target);

    std::printf("\nPenalties scored, %%, by the metres aimed beside the middle, and up\n          ");
    constexpr float aside[] = {0, 0.5f, 1, 2, 3};
    for (const float metres : aside) std::printf("%6.1f", metres);
    for (const int level : {11006, 11017})   // the training, the first in a match
        for (const float up : {0.5f, 1.2f, 2.f}) {
            std::printf("\n%5d %4.1f", level, up);
            for (const float metres : aside) {
                int scored = 0;
                // Odd seeds aim to one side of the middle, even seeds equally far to the other.
                for (int seed = 1; seed <= number; ++seed)
                    scored += Scores(LevelAsPlayed(level).setup, {seed % 2 ? metres : -metres, up}, seed);
                std::printf("%6.0f", 100.0 * scored / number);
            }
        }
    std::printf("\n");
}
