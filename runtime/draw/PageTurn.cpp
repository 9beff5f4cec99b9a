/*
 * Holds the picture back while something new gets ready. `Begin` and `Wait` only set flags; the
 * layout step uses them up and decides, and the end of the frame restores `isWatched` and leaves
 * the held time out of the clock. Both calls must come before the layout step to count in the same
 * frame.
 */
#include "runtime/draw/PageTurn.h"

#include <optional>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"

namespace rt {
namespace {

constexpr double longestWait = 0.25;   // s

struct Turn {
    Turn() {
        Frame::On(Step::Layout, [this] { HoldPicture(); });
        Frame::On(Step::EndOfFrame, [this] { LetGo(); });
    }
    void HoldPicture();
    void LetGo();

    bool hasBegun = false, isWaiting = false;   // in this frame
    std::optional<double> heldSince;
    bool isFirstLook = false;
    bool wasWatched = false;
};
Static<Turn> turn;

void Turn::HoldPicture() {
    const bool waits = std::exchange(isWaiting, false) && heldSince;
    const double now = Clock::RealTime(), since = heldSince.value_or(now);
    // Begun at 10.0 s, a wait renewed in each frame holds until 10.25 s. Another `Begin` meanwhile
    // doesn't start the time anew.
    if ((!std::exchange(hasBegun, false) && !waits) || now > since + longestWait) {
        isFirstLook = std::exchange(heldSince, std::nullopt).has_value();
        return;
    }
    heldSince = since;
    if (Gpu* gpu = Gpu::Current()) wasWatched = std::exchange(gpu->isWatched, false);
}

/// What happened unseen took no time: motions begin when they are seen.
void Turn::LetGo() {
    if (Gpu* gpu = Gpu::Current(); gpu && std::exchange(wasWatched, false)) gpu->isWatched = true;
    if (heldSince || std::exchange(isFirstLook, false)) ClockDriver::LeaveOutTimeAway();
}

}   // namespace

void PageTurn::Begin() {
    turn->hasBegun = true;
}

void PageTurn::Wait() {
    turn->isWaiting = true;
}

}   // namespace rt
