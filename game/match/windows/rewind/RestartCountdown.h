#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/ui/UiImage.h"

/// The time that a rewind offer leaves the player: a bar that empties, and a ticking. Starts with its window,
/// and waits while another program's is in front.
class RestartCountdown : public rt::Component {
public:
    static void Describe(rt::Fields<RestartCountdown>& saved);

    // Around a video. The bar stays where it is.
    void StopCountdown();
    void ResumeCountdown();   // without the ticking
    // Around a visit to the store
    void Pause() { runing = false; }
    void Resume() { runing = true; }
    void Restart();

    rt::Callbacks<> OnCountdownOver;
    rt::Ref<rt::UiImage> Countdown;   // its fill amount is the time left

private:
    void Start() override;
    void Destroyed() override { StopCountdown(); }
    rt::Routine CountDown();
    void Tick(bool runs);

    rt::Ref<rt::UiImage> RewindIcon;
    float totalTime = 3;   // seconds; the ticking comes with the last three
    rt::RoutineHandle _restartCountdown;
    bool runing = true;   // sic
    bool wasStopped = false, isTicking = false;
};
