/*
 * Runs delayed and repeating callbacks from one manager component. A new timer takes its start
 * time from the game or real clock and waits in timersToAdd; UpdateAllTimers moves it into timers,
 * updates the list and drops what is done. Elapsed time is worked out from startTime rather than
 * summed, so a pause or a new loop just moves startTime. The manager and the counter for automatic
 * names are shared through one static state.
 */
#include "game/ui/Timer.h"

#include <algorithm>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace {

struct State {
    rt::Ref<Timer::TimerManager> manager;
    int index = 0;   // next automatic name
};
rt::Static<State> state;

/// Sums of frame lengths miss a round number by less than this.
constexpr double slack = 0.000001;

}   // namespace

// --- Making and finding.

Timer::TimerManager& Timer::Manager(bool persistent) {
    // The call that makes the manager decides whether it persists; while that manager lives, the
    // argument of later calls has no effect.
    if (!state->manager) {
        rt::Object& object = rt::Object::Create("TimerManager");
        if (persistent) object.Persist();
        state->manager = object.Add<TimerManager>();
    }
    return *state->manager;
}

std::shared_ptr<Timer> Timer::Register(float duration, Done onComplete, std::string_view name,
                                       Progress onUpdate, bool isLooped, bool useRealTime) {
    // Must come before RegisterRet, whose Manager(false) would otherwise make a manager that does
    // not persist.
    Manager(true);
    return RegisterRet(duration, std::move(onComplete), name, std::move(onUpdate), isLooped, useRealTime);
}

std::shared_ptr<Timer> Timer::RegisterRet(float duration, Done onComplete, std::string_view name,
                                          Progress onUpdate, bool isLooped, bool useRealTime) {
    auto timer = std::make_shared<Timer>();
    timer->Reset(name, duration, std::move(onComplete), std::move(onUpdate), isLooped, useRealTime);
    Manager(false).RegisterTimer(timer);
    return timer;
}

std::shared_ptr<Timer> Timer::GetTimerByName(std::string_view name) {
    return state->manager ? state->manager->GetTimerByName(name) : nullptr;
}

void Timer::CancelAllRegisteredTimers() {
    if (state->manager) state->manager->CancelAllTimers();
}

void Timer::Cancel(const std::shared_ptr<Timer>& timer) {
    if (timer) timer->Cancel();
}
void Timer::Pause(const std::shared_ptr<Timer>& timer) {
    if (timer) timer->Pause();
}
void Timer::Resume(const std::shared_ptr<Timer>& timer) {
    if (timer) timer->Resume();
}

// --- One timer.

void Timer::Reset(std::string_view name, float seconds, Done done, Progress progress, bool looped,
                  bool realTime) {
    Name = name.empty() ? std::to_string(state->index++) : std::string(name);
    isCompleted = false;
    timeElapsedBeforeCancel.reset();
    timeElapsedBeforePause.reset();
    duration = seconds;
    onComplete = std::move(done);
    onUpdate = std::move(progress);
    isLooped = looped;
    usesRealTime = realTime;
    startTime = lastUpdateTime = GetWorldTime();
}

double Timer::GetWorldTime() const {
    return usesRealTime ? rt::Clock::RealTime() : rt::Clock::GameTime();
}

float Timer::GetTimeElapsed() const {
    if (isCompleted) return duration;
    const double now = GetWorldTime();
    // The slack lets a timer end in the frame meant for it: started at 10 with duration 2, it
    // counts as full at 11.9999995, since adding 0.000001 passes 12.
    if (now + slack >= GetFireTime()) return duration;
    if (timeElapsedBeforeCancel) return *timeElapsedBeforeCancel;
    if (timeElapsedBeforePause) return *timeElapsedBeforePause;
    return static_cast<float>(now - startTime);
}

void Timer::Cancel() {
    if (isDone()) return;
    // Read while the pause value still stands, so a timer cancelled during a pause keeps the time
    // it was paused at.
    timeElapsedBeforeCancel = GetTimeElapsed();
    timeElapsedBeforePause.reset();
}

void Timer::Pause() {
    if (!isPaused() && !isDone()) timeElapsedBeforePause = GetTimeElapsed();
}

void Timer::Resume() {
    if (isPaused() && !isDone()) timeElapsedBeforePause.reset();
}

void Timer::Update() {
    if (isDone()) return;
    const double before = std::exchange(lastUpdateTime, GetWorldTime());
    if (isPaused()) {
        // Shifting the start by the length of each paused frame moves the fire time along: start
        // 10 and duration 5, paused for 3 s, gives start 13 and fire time 18.
        startTime += lastUpdateTime - before;
        return;
    }
    if (onUpdate) onUpdate(GetTimeElapsed());
    // Checked again because onUpdate may have cancelled or paused this timer, or ended the target
    // of its callback.
    if (isDone() || isPaused() || GetWorldTime() + slack < GetFireTime()) return;
    // A standard exception is logged here, so the timers after this one still get their update.
    try {
        if (const Done done = onComplete) done();   // it may reset this timer
    } catch (const std::exception& error) {
        rt::Log::Error("timer {0}: {1}", Name, error.what());
    }
    // The next round counts from now, not from the planned fire time, so lateness adds up: a 1 s
    // loop that fires at 1.02 is next due at 2.02.
    if (isLooped)
        startTime = GetWorldTime();
    else
        isCompleted = true;
}

// --- All timers.

void Timer::TimerManager::Describe(rt::Fields<TimerManager>& saved) {
    saved.Order(rt::UpdateOrder::Timers);
}

void Timer::TimerManager::RegisterTimer(std::shared_ptr<Timer> timer) {
    timersToAdd.push_back(std::move(timer));
}

void Timer::TimerManager::UnRegedisterTimer(const std::shared_ptr<Timer>& timer) {
    std::erase(timers, timer);
}

std::shared_ptr<Timer> Timer::TimerManager::GetTimerByName(std::string_view name) const {
    // Looks through the waiting timers too, so one registered in this frame is already found; a
    // running timer wins over a waiting one of the same name.
    for (const auto* list : {&timers, &timersToAdd})
        for (const auto& timer : *list)
            if (timer->Name == name) return timer;
    return nullptr;
}

void Timer::TimerManager::CancelAllTimers() {
    for (const auto& timer : timers) timer->Cancel();
    timers.clear();
    timersToAdd.clear();
}

void Timer::TimerManager::UpdateAllTimers() {
    // Timers registered by a callback below land in timersToAdd and get their first update in the
    // next frame.
    timers.insert(timers.end(), timersToAdd.begin(), timersToAdd.end());
    timersToAdd.clear();
    const auto running = timers;   // a callback may cancel all
    for (const auto& timer : running) timer->Update();
    std::erase_if(timers, [](const auto& timer) { return timer->isDone(); });
}
