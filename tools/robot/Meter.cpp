#include "tools/robot/Meter.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <numeric>

#include "game/foundation/AppState.h"
#include "game/match/scene/Match.h"
#include "game/net/save/GameProgress.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "runtime/core/Format.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "tools/common/Timing.h"
#include "tools/robot/Eyes.h"

namespace robot {

/// -1 outside a match, and while it loads.
static int ShownFrameOfMatch() {
    const PZ::Match* match = PZ::Match::GetMatch();
    return match && match->remoteMatch && !WindowName().starts_with("Loading") ? match->FrameCount : -1;
}

void Meter::Time(const std::string& sight, const std::function<void()>& frame) {
    // The robot's clock stands still within a frame: the game would find time to spare, and raise its
    // quality.
    for (const rt::Camera* camera : rt::Camera::All())
        if (auto* timer = camera->Get<MeasureFrameTime>()) timer->SetEnabled(false);
    const int before = ShownFrameOfMatch();
    const double clock = Milliseconds(CLOCK_MONOTONIC), all = Milliseconds(CLOCK_PROCESS_CPUTIME_ID),
                 main = ThreadMilliseconds();
    frame();
    const Cost cost{Milliseconds(CLOCK_MONOTONIC) - clock, Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - all,
                    ThreadMilliseconds() - main, rt::Format("{0}, frame {1}", sight, ofMatches.size())};
    const int after = ShownFrameOfMatch();
    if (before < 0 || after < 0) return;
    ofMatches.push_back(cost);
    if (after != before) ofPlay.push_back(cost);
}

void Meter::WeighMemory() {
    if (!PZ::AppState::Instance().GameReady) return;
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    megabytes[(GameProgress::RawProgress() + 9) / 10].push_back(
        static_cast<double>(resident * getpagesize()) / (1 << 20));
}

void Meter::Print() const {
    if (!ofPlay.empty()) {
        const auto of = [this](double Cost::*part, double share) {
            std::vector<double> times;
            for (const Cost& cost : ofPlay) times.push_back(cost.*part);
            return Quantile(times, share);
        };
        std::printf(
            "robot: a frame of play: %.1f ms on the clock (95 %%: %.1f), %.1f of all threads, %.1f of the "
            "main one; quality %d\n",
            of(&Cost::clock, 0.5), of(&Cost::clock, 0.95), of(&Cost::allThreads, 0.5),
            of(&Cost::mainThread, 0.5), rt::Quality::Level());
    }
    std::vector<Cost> longest = ofMatches;
    for (const auto& [part, name] :
         {std::pair{&Cost::clock, "on the clock"}, {&Cost::mainThread, "in the main thread"}}) {
        std::ranges::sort(longest, std::greater(), part);
        for (size_t place = 0; place < std::min<size_t>(longest.size(), 5); ++place) {
            const Cost& cost = longest[place];
            std::printf(
                "robot: longest %s: %.0f ms on the clock, %.0f of all threads, %.0f of the main one: %s\n",
                name, cost.clock, cost.allThreads, cost.mainThread, cost.sight.c_str());
        }
    }
    std::string told;
    for (const auto& [tens, samples] : megabytes)
        told += rt::Format(" {0}: {1:F0} ({2:F0})", 10 * tens,
                           std::reduce(samples.begin(), samples.end()) / static_cast<double>(samples.size()),
                           std::ranges::max(samples));
    if (!told.empty())
        std::printf("robot: resident MB, mean (most) of the ten matches up to%s\n", told.c_str());
}

}   // namespace robot
