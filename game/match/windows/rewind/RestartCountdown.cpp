/*
 * Empties a bar over `totalTime` seconds and raises OnCountdownOver when nothing is left. The
 * coroutine lets Tick switch the sound and then takes off the frame's share. StopCountdown ends
 * the coroutine but keeps the fill, so ResumeCountdown goes on from there, while Pause leaves it
 * running without counting.
 */
#include "game/match/windows/rewind/RestartCountdown.h"

#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"

void RestartCountdown::Describe(rt::Fields<RestartCountdown>& saved) {
    saved("RewindIcon", &RestartCountdown::RewindIcon);   // on no template
    saved("Countdown", &RestartCountdown::Countdown);
    saved("totalTime", &RestartCountdown::totalTime);
    saved.Method("Restart", &RestartCountdown::Restart);
}

void RestartCountdown::Start() {
    if (RewindIcon) RewindIcon->SetNativeSize();
    if (wasStopped) return;   // decided in the frame in which it opened
    Restart();
    ResumeCountdown();
}

void RestartCountdown::Restart() {
    Countdown->fillAmount = 1;
    isTicking = false;
}

void RestartCountdown::Tick(bool runs) {
    constexpr float length = 3;   // of the sound, s
    // With a `totalTime` of 10 the ticking begins at a fill of 0.3, with 3 or less at once.
    const bool ticks = runs && Countdown->fillAmount * totalTime <= length;
    // Only a change passes, else the sound would start anew in each frame.
    if (std::exchange(isTicking, ticks) == ticks) return;
    SoundEffect& sounds = SoundEffect::Instance();
    ticks ? sounds.Play(SoundID::Rewind_Countdown) : sounds.Stop(SoundID::Rewind_Countdown);
}

void RestartCountdown::StopCountdown() {
    wasStopped = true;
    _restartCountdown.Stop();
    // Also reached from Destroyed, when the sounds may already be gone.
    if (SoundEffect::Exists()) SoundEffect::Instance().Stop(SoundID::Rewind_Countdown);
}

void RestartCountdown::ResumeCountdown() {
    // A second coroutine would empty the bar twice as fast.
    if (!_restartCountdown) _restartCountdown = StartCoroutine(CountDown());
}

rt::Routine RestartCountdown::CountDown() {
    while (Countdown->fillAmount > 0) {
        const bool runs = runing && rt::AppLife::IsInFront();
        Tick(runs);
        if (runs)
            Countdown->fillAmount = std::max(0.f, Countdown->fillAmount - rt::Clock::DeltaTime() / totalTime);
        co_await rt::NextFrame();
    }
    OnCountdownOver.RaiseGuarded();
}
