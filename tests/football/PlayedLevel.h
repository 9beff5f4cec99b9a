/*
 * Runs one match to a chosen frame or to its end and logs the reports it gives, so that a test can
 * ask afterwards what happened, how often and when. The constructor starts the match, Step moves
 * it on and logs its reports, and the longer runs are loops over Step.
 */
#pragma once

#include <gmock/gmock.h>

#include <memory>
#include <vector>

#include "football/Match.h"
#include "football/link/Samples.h"
#include "tools/common/ShippedMotions.h"
#include "tools/measure/football_bench/Bot.h"

namespace football {

struct Told {
    int frame;
    Op op;
    std::array<int, 4> values;
};

/// Plays with the bot and writes down what the game is told.
struct Game {
    explicit Game(Setup setup) { match->Start(std::move(setup)); }

    const Play& Now() const { return match->Now().play; }
    void Listen() {
        for (const Report& report : match->Events())
            told.push_back({match->Now().frame, report.op, report.values});
    }
    bool Step() {
        const bool stepped = match->Step();
        if (stepped) Listen();
        return stepped;
    }
    // May stop short of the frame, since a Step that returns false ends the loop.
    void StepTo(int frame) {
        while (match->Now().frame < frame && Step()) {
        }
    }
    // With questions = 0 it returns at the first halt and leaves that question open. The 20000
    // rounds bound a match that never ends.
    void PlayOn(int questions = 1000) {
        for (int step = 0; step < 20000 && Now().phase != Phase::Over; ++step) {
            if (Now().phase == Phase::Halted) {
                if (questions-- == 0) return;
                match->Answer(BotReply(*match));
            }
            Step();
        }
    }
    std::vector<Op> Ops() const {
        std::vector<Op> ops;
        for (const Told& each : told) ops.push_back(each.op);
        return ops;
    }
    int Count(Op op) const {
        int count = 0;
        for (const Told& each : told) count += each.op == op;
        return count;
    }
    // Gives the first match, or -1 if nothing of that kind was logged.
    int FrameOf(Op op) const {
        for (const Told& each : told)
            if (each.op == op) return each.frame;
        return -1;
    }

    std::unique_ptr<Match> match = std::make_unique<Match>();
    std::vector<Told> told;
};

class Football : public testing::Test {
protected:
    static void SetUpTestSuite() { UseShippedMotions(); }
};

}   // namespace football
