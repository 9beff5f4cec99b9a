/*
 * Measures what single frames of a match cost and how much memory the process holds. Time runs the
 * frame it is given between two readings of three clocks, with the sampler at work, and files the
 * cost under the moment of the match. WeighMemory adds a sample to the group of ten matches that
 * the career has reached. Print sums up both, and PrintLongest picks the three dearest frames of
 * each moment.
 */
#include "tools/robot/Meter.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <numeric>

#include "game/foundation/AppState.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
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

// Needs a match with its driver; Time calls it only after ShownFrameOfMatch has found both. The
// first case that fits wins, so a replay after a goal is a "replay" and not a "goal".
static std::string MomentOfMatch() {
    const PZ::Match* match = PZ::Match::GetMatch();
    const PZ::RemoteMatch& driver = *match->remoteMatch;
    using enum PZ::GamePhase;
    return driver.GamePhase == Retry           ? "rewind"
           : driver.GamePhase == Replay        ? "replay"
           : driver.GamePhase == WaitUserRetry ? "miss"
           : driver.goalScored                 ? "goal"
           : driver.pauseUpdate                ? "cutscene"
           : match->ballDestInput->Waitinput   ? "decision"
                                               : "play";
}

void Meter::Time(const std::string& sight, const std::function<void()>& frame) {
    // The robot's clock stands still within a frame: the game would find time to spare, and raise its
    // quality.
    for (const rt::Camera* camera : rt::Camera::All())
        if (auto* timer = camera->Get<MeasureFrameTime>()) timer->SetEnabled(false);
    if (!sampler) sampler.emplace();
    const int before = ShownFrameOfMatch();
    const double clock = Milliseconds(CLOCK_MONOTONIC), all = Milliseconds(CLOCK_PROCESS_CPUTIME_ID),
                 main = ThreadMilliseconds();
    sampler->Begin();
    frame();
    Cost cost{Milliseconds(CLOCK_MONOTONIC) - clock, Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - all,
              ThreadMilliseconds() - main};
    const int after = ShownFrameOfMatch();
    // A frame that enters or leaves a match, or touches its loading, is run but not kept.
    if (before < 0 || after < 0) return;
    const std::string now = MomentOfMatch();
    // Counts from 0 when the moment changes; at 60 frames a second the 31st frame of a moment is
    // told as 0.50 s after it began.
    framesOfMoment = std::exchange(moment, now) == now ? framesOfMoment + 1 : 0;
    cost.moment = now;
    cost.sight =
        rt::Format("{0:F2} s after it began, {1}, frame {2}", framesOfMoment / 60.0, sight, ofMatches.size());
    constexpr double longFrame = 10;   // ms
    // Other frames keep an empty list, which PrintLongest takes as having no calls to tell.
    if (cost.mainThread > longFrame) cost.calls = sampler->Seen();
    ofMatches.push_back(cost);
    // While the match's own frame count stands still, the cost goes into ofMatches alone and
    // doesn't touch the figures of play.
    if (after != before) ofPlay.push_back(cost);
}

void Meter::WeighMemory() {
    if (!PZ::AppState::Instance().GameReady) return;
    long all = 0, resident = 0;
    // The first two numbers of statm are the total and the resident size, both in pages; the page
    // size turns them into bytes.
    std::ifstream("/proc/self/statm") >> all >> resident;
    // Rounds up to tens: progress 1 to 10 falls under 1, and 11 to 20 under 2, which Print shows
    // as 10 and 20.
    megabytes[(GameProgress::RawProgress() + 9) / 10].push_back(
        static_cast<double>(resident * getpagesize()) / (1 << 20));
}

/// Of each moment of a match, by the main thread: what others do to the machine doesn't count there.
void Meter::PrintLongest() const {
    std::map<std::string, std::vector<const Cost*>> moments;
    // The pointers hold because ofMatches doesn't grow during this method.
    for (const Cost& cost : ofMatches) moments[cost.moment].push_back(&cost);
    for (auto& [name, longest] : moments) {
        std::ranges::sort(longest, std::greater(), &Cost::mainThread);
        longest.resize(std::min<size_t>(longest.size(), 3));
        for (const Cost* cost : longest) {
            std::printf(
                "robot: longest of a %s: %.0f ms on the clock, %.0f of all threads, %.0f of the main one: "
                "%s\n",
                name.c_str(), cost->clock, cost->allThreads, cost->mainThread, cost->sight.c_str());
            if (!cost->calls.empty()) std::printf("    %s\n", CallSampler::TellMost(cost->calls).c_str());
        }
    }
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
    PrintLongest();
    std::string told;
    // No list here is empty, since an entry comes into being only with its first sample; the mean
    // and the maximum rely on that.
    for (const auto& [tens, samples] : megabytes)
        told += rt::Format(" {0}: {1:F0} ({2:F0})", 10 * tens,
                           std::reduce(samples.begin(), samples.end()) / static_cast<double>(samples.size()),
                           std::ranges::max(samples));
    if (!told.empty())
        std::printf("robot: resident MB, mean (most) of the ten matches up to%s\n", told.c_str());
}

}   // namespace robot
