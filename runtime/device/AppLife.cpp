/*
 * Carries the program through focus, pause, closing and end, and paces its frames. Most calls from
 * the platform only change flags and queue a notice; the game hears of it when `Deliver` runs, in
 * the notices step of a frame or, while the app is away, straight from `RunFrame`. `EndNow` skips
 * the queue. `RunFrame` is called again and again until `HasEnded`, and throws if called after
 * that.
 */
#include "runtime/device/AppLife.h"

#include <algorithm>
#include <chrono>
#include <functional>
#include <optional>
#include <thread>
#include <vector>

#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Input.h"
#include "runtime/device/Window.h"
#include "runtime/draw/Presenter.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/SceneLoader.h"

namespace rt {

namespace {

enum class Notice { FocusLost, Paused, Resumed, FocusGained, LowMemory, WindowClosed, Quit };
constexpr double doubleClick = 0.5;   // s

struct Life {
    Life();
    void Deliver();
    void Tell(Notice notice);
    bool MayClose();

    std::vector<Notice> waiting;
    Callbacks<> lowMemory, ending, closing;
    std::optional<double> keptOpenAt;
    bool hadFocus = false;   // ever
    bool hasFocus = false;
    bool isAway = false;
    bool hasEnded = false;
    bool keepsLit = false;
    bool keepsAwake = false;
    int frameRate = 60;
    std::chrono::steady_clock::time_point nextFrame = std::chrono::steady_clock::now();
};
Static<Life> life;

Life::Life() {
    // Hooked up when the static is first used, which is also when the first notice can be queued.
    Frame::On(Step::Notices, [this] { Deliver(); });
}

void Life::Deliver() {
    // The list is emptied before the first notice is told, so a callback may queue more without
    // disturbing the loop; those wait for the next delivery.
    for (const Notice notice : std::exchange(waiting, {})) Tell(notice);
}

bool Life::MayClose() {
    // A close that follows a refusal within half a second is refused without asking. Refused at
    // 10.0, a click at 10.3 is ignored and one at 10.6 raises `closing` again.
    if (keptOpenAt && Clock::UnscaledTime() - *keptOpenAt < doubleClick) return false;
    // Forgets the old refusal, so that a value found after the callbacks can only come from a
    // `KeepOpen` called by one of them.
    keptOpenAt.reset();
    closing.RaiseGuarded();
    return !keptOpenAt;
}

// The cases that return skip the flush at the end; being paused and quitting reach it. A closed
// window gets there through the nested `Tell`.
void Life::Tell(Notice notice) {
    switch (notice) {
        case Notice::FocusLost:
            return Frame::Focus(false);
        case Notice::FocusGained:
            return Frame::Focus(true);
        case Notice::Resumed:
            return Frame::Pause(false);
        case Notice::LowMemory:
            return lowMemory.RaiseGuarded();
        case Notice::Paused:
            Frame::Pause(true);
            break;
        case Notice::WindowClosed:
            return MayClose() ? Tell(Notice::Quit) : void();
        case Notice::Quit:
            ending.RaiseGuarded();
            Frame::Quit();
            // Set last: callbacks of `ending` still see `HasEnded` as false.
            hasEnded = true;
            break;
    }
    Settings::Flush();   // nobody may come back
}

/// Keeps the rate when no display does. A frame that comes a little late is made up for by the next one;
/// after a long one there is no hurry to catch up.
void WaitForNextFrame(int framesPerSecond) {
    using namespace std::chrono;
    const auto length =
        duration_cast<steady_clock::duration>(duration<double>(1.0 / std::max(framesPerSecond, 1)));
    // At 60 frames a second, with a frame due at 100 ms, the next is due at 116.7. Arriving at 120
    // it does not sleep and the one after stays due at 133.3. Arriving at 300 moves the due time
    // to 291.7, so at most half a frame is caught up.
    life->nextFrame = std::max(life->nextFrame + length, steady_clock::now() - length / 2);
    std::this_thread::sleep_until(life->nextFrame);
}

}   // namespace

void AppLife::Leave() {
    if (life->isAway) return;
    // Comes before the pause is queued, so the game hears of the lost focus first. `Return` keeps
    // the opposite order.
    LoseFocus();
    life->isAway = true;
    life->waiting.push_back(Notice::Paused);
}

void AppLife::Return() {
    if (life->isAway) {
        life->isAway = false;
        ClockDriver::LeaveOutTimeAway();
        life->waiting.push_back(Notice::Resumed);
    }
    GainFocus();
}

void AppLife::LoseFocus() {
    if (!std::exchange(life->hasFocus, false)) return;
    // Done at once, not with the notice, so no key stays down in the meantime.
    InputFeed::ReleaseAll();
    life->waiting.push_back(Notice::FocusLost);
}

void AppLife::GainFocus() {
    if (std::exchange(life->hasFocus, true)) return;
    // The first focus belongs to the start and is not told.
    if (std::exchange(life->hadFocus, true)) life->waiting.push_back(Notice::FocusGained);
}

void AppLife::ReportLowMemory() {
    life->waiting.push_back(Notice::LowMemory);
}
void AppLife::Quit() {
    life->waiting.push_back(Notice::Quit);
}
void AppLife::CloseWindow() {
    life->waiting.push_back(Notice::WindowClosed);
}
void AppLife::KeepOpen() {
    life->keptOpenAt = Clock::UnscaledTime();
}
Callbacks<>& AppLife::Closing() {
    return life->closing;
}
void AppLife::EndNow() {
    // Callbacks and flush run inside this call, for when no further frame can be counted on.
    life->Tell(Notice::Quit);
}
bool AppLife::IsAway() {
    return life->isAway;
}
bool AppLife::IsInFront() {
    // Until the first focus arrives, the app counts as in front.
    return life->hasFocus || !life->hadFocus;
}
bool AppLife::HasEnded() {
    return life->hasEnded;
}
Callbacks<>& AppLife::LowMemory() {
    return life->lowMemory;
}
Callbacks<>& AppLife::Ending() {
    return life->ending;
}
void AppLife::KeepLit(bool lit) {
    life->keepsLit = lit;
}
bool AppLife::IsKeptLit() {
    return life->keepsLit && life->hasFocus && !life->isAway;
}
void AppLife::KeepAwake(bool awake) {
    life->keepsAwake = awake;
}
bool AppLife::IsKeptAwake() {
    return life->keepsAwake;
}
int AppLife::TargetFrameRate() {
    return life->frameRate;
}
void AppLife::SetTargetFrameRate(int framesPerSecond) {
    life->frameRate = framesPerSecond;
}

void AppLife::RunFrame(Window* window) {
    if (HasEnded()) throw Error("the game has ended");
    if (window) window->TakeEvents();
    if (HasEnded()) return;   // with its display
    if (IsAway()) {
        // Without this the pause itself would not be told, as `Frame::Run` is not reached while
        // away.
        life->Deliver();   // no frame will
        if (window && !HasEnded()) return window->WaitForEvent();
        return WaitForNextFrame(TargetFrameRate());
    }
    Frame::Run();
    if (SceneLoader::Get().IsLoading()) return;   // it goes on with the next frame
    // Half the rate while calm: 60 becomes 30. A rate of 1 becomes 0, which `WaitForNextFrame`
    // raises to 1 again.
    WaitForNextFrame(Presenter::IsCalm() ? TargetFrameRate() / 2 : TargetFrameRate());
}

}   // namespace rt
