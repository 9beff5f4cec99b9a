#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tools/robot/CallSampler.h"

namespace robot {

/// What the game costs while the robot plays it: the frames of its matches, and its memory.
class Meter {
public:
    /// `frame` runs one and waits for its picture. `sight` is what the one before showed.
    void Time(const std::string& sight, const std::function<void()>& frame);
    void WeighMemory();
    void Print() const;

private:
    struct Cost {
        double clock = 0, allThreads = 0, mainThread = 0;   // ms
        std::string moment, sight;
        std::vector<CallSampler::Calls> calls;   // of the main thread, when it took long
    };
    void PrintLongest() const;

    std::optional<CallSampler> sampler;    // from the first frame on
    std::vector<Cost> ofPlay, ofMatches;   // those in which the ball moves; all behind the loading
    std::string moment;
    int framesOfMoment = 0;
    std::map<int, std::vector<double>> megabytes;   // by tens of matches
};

}   // namespace robot
