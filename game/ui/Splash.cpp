/*
 * Keeps the splash plan and the once-only start-up report in one static state, and computes how
 * far pictures shift on tall screens. SendStartUpEvent logs first and then notifies, so listeners
 * must be added through OnStartUpSent before it runs.
 */
#include "game/ui/Splash.h"

#include <algorithm>
#include <utility>

#include "game/foundation/log/EventLog.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/ui/Canvas.h"

namespace {
struct SplashState {
    int SplashPlan = 1;
    bool startupTimeSent = false;
    rt::Callbacks<> startUpSent;
};
rt::Static<SplashState> splashState;
}   // namespace

int Splash::SplashPlan() {
    return splashState->SplashPlan;
}

void Splash::SetSplashPlan(int plan) {
    splashState->SplashPlan = plan;
}

float Splash::adaptedHeight() {
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // A 1080 by 2400 screen scales to 1242 by 2760, which is 552 over 2208, so the shift is 193.2.
    // At a ratio of exactly 0.5 it is already 96.6, and just above that it is 0.
    return screen.x / screen.y <= 0.5f ? (1242 / screen.x * screen.y - 2208) * 0.35f : 0;
}

void Splash::Raise(rt::Object* object) {
    rt::UiBox* box = object ? object->Get<rt::UiBox>() : nullptr;
    // Adds to the current position, so a second call raises the object again.
    if (box) box->SetAnchoredPosition(box->AnchoredPosition() + rt::Vec2{0, adaptedHeight()});
}

void Splash::SendStartUpEvent() {
    // The flag is set before anything is logged, so a call made from a listener returns here.
    if (std::exchange(splashState->startupTimeSent, true)) return;
    // Whole seconds, capped: 3.9 is sent as 3 and 40 as 15.
    EventLog::LogEvent("startup", "time", std::min(15, static_cast<int>(rt::Clock::RealTime())));
    if (PZ::ABTest::ExtraLog()) {
        const rt::Profile& device = rt::Profile::Current();
        EventLog::LogEvent("sound_switch", "param", SoundEffect::SoundOn());
        EventLog::LogEvent("internet_type", "param", static_cast<int>(device.network));
        EventLog::LogEvent("device_memory", "memory", device.memoryMB);
    }
    OnStartUpSent().RaiseGuarded();
}

rt::Callbacks<>& Splash::OnStartUpSent() {
    return splashState->startUpSent;
}
