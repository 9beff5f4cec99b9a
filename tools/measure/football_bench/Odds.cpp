/*
 * Plays the chosen levels many times over and prints one row of odds for each. PrintLevel gives
 * every round its own Impression, which notes questions, ball and stars while PlayRound runs.
 * Afterwards those notes go into a Tally and two sums that all rounds of the level share; the sums
 * are atomic, so rounds may add to them from several threads. One more round supplies the columns
 * about the first question.
 */
#include <atomic>
#include <cstdio>

#include "game/engine/LoadLevelData.h"
#include "game/match/stars/HeroStar.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Tally.h"

using namespace football;

namespace {

/// What a player feels of one round.
struct Impression : Onlooker {
    explicit Impression(const CareerLevel& level) : level(level) {}

    // The first question and its reply are kept for the printed row, while firstTime is
    // overwritten each time and so ends up describing the last question.
    void Asked(const Match& match, const Reply& reply) override {
        const Question& question = match.Now().play.question;
        if (swipes++ == 0) first = question, firstKick = reply;
        firstTime = question.firstTime;
    }
    // These fields are overwritten at every step and hold the last state seen once the round is
    // over. The star flags only ever turn on, so touching a star once is enough.
    void Stepped(const Match& match) override {
        const State& state = match.Now();
        frames = state.frame;
        header = state.play.flight.header;
        byHero = state.play.scorer == level.setup.hero;
        for (size_t star = 0; star < level.stars.size(); ++star)
            tookStar[star] |= Distance(state.ball.position, level.stars[star]) < HeroStar::reach;
    }
    bool SeesAftermath() const override { return false; }

    const CareerLevel& level;
    int swipes = 0, frames = 0;
    Question first;
    Reply firstKick;
    bool firstTime = false, header = false, byHero = false;
    // Room for two stars: a level must not bring more.
    bool tookStar[2] = {};
};

void PrintLevel(const CareerLevel& level, int rounds, bots::Habit habit) {
    Tally tally;
    std::atomic<int> swipes = 0, frames = 0;
    ForEachRound({&level, 1}, rounds, [&](const CareerLevel&, int seed) {
        Impression round(level);
        const bool won = PlayRound(level, seed, habit, &round);
        tally.Add("won", won);
        tally.Add("unasked", round.swipes == 0);
        frames += round.frames;
        // What follows counts won rounds only, so those percentages are shares of the wins, while
        // won, unasked and the frames cover all rounds.
        if (!won) return;
        swipes += round.swipes;
        tally.Add("hero", round.byHero);
        tally.Add("header", round.header);
        // A header is left out here, so no round counts in both columns.
        tally.Add("first time", round.firstTime && !round.header);
        for (size_t star = 0; star < level.stars.size(); ++star)
            tally.Add("star " + std::to_string(star), round.tookStar[star]);
    });
    // Always seed 1 and the plain bot, whatever habit the rest of the row is for.
    Impression one(level);
    PlayRound(level, 1, bots::Habit::Plain, &one);
    const auto percent = [&](const char* name) { return tally.Of(name).Percent(); };
    // The swipes are averaged over the wins, with a divisor of at least 1, so a level that is
    // never won shows 0.
    std::printf(
        "%5d %-22s %5.1f %7.0f %5.1f %6.1f %5.0f %6.0f %6.0f %4.0f %3.0f  %4.1f s, man %2d at %5.1f %5.1f: "
        "%s to "
        "%5.1f %5.1f\n",
        level.id, level.situation.c_str(), percent("won"), percent("unasked"), frames * FrameTime / rounds,
        swipes / std::max(1.0, double(tally.Of("won").hits)), percent("hero"), percent("header"),
        percent("first time"), percent("star 0"), percent("star 1"), one.first.frame * FrameTime,
        one.first.player, one.first.ball.x, one.first.ball.y,
        one.firstKick.kind == Reply::Shot ? "shot" : "pass", one.firstKick.aim.x, one.firstKick.aim.y);
    std::fflush(stdout);
}

}   // namespace

void PrintOdds(int rounds, bots::Habit habit, int firstId, int lastId) {
    CareerLevels();   // opens the content
    std::printf("%28s %13s %5s %34s\n", "", "% of rounds", "s", "of those that are won");
    std::printf("level %-22s   won unasked lasts swipes  hero header volley    stars  the first question\n",
                "");
    for (const int id : LoadLevelData::GetLevelIDInBuff())
        if (id >= std::max(firstId, 1) && id <= lastId) PrintLevel(LevelAsPlayed(id), rounds, habit);
}
