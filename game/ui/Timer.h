#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/scene/Component.h"

/// A delayed or repeating callback for code that is no component. It counts from its registration and is
/// first looked at in the next frame. Main thread.
///
/// It ends with the target of its callback, so it never fires into a window that is gone.
///
///     Timer::Register(2, {this, &Coach::ShowHint});
///     Timer::Register(0.5f, {this, [this] { Blink(); }});
class Timer : public std::enable_shared_from_this<Timer> {
public:
    using Done = rt::Delegate<>;
    using Progress = std::function<void(float elapsed)>;

    static std::shared_ptr<Timer> Register(float duration, Done onComplete, std::string_view name = {},
                                           Progress onUpdate = {}, bool isLooped = false,
                                           bool useRealTime = false);
    /// The same; but when this call makes the manager, that one ends with the scene, and all timers with it.
    static std::shared_ptr<Timer> RegisterRet(float duration, Done onComplete, std::string_view name = {},
                                              Progress onUpdate = {}, bool isLooped = false,
                                              bool useRealTime = false);

    /// The first of this name. Names are not unique.
    static std::shared_ptr<Timer> GetTimerByName(std::string_view name);
    static bool Contains(std::string_view name) { return GetTimerByName(name) != nullptr; }
    static void Cancel(const std::shared_ptr<Timer>& timer);
    static void Pause(const std::shared_ptr<Timer>& timer);
    static void Resume(const std::shared_ptr<Timer>& timer);
    static void CancelAllRegisteredTimers();

    void Cancel();
    void Pause();   // the paused time does not count
    void Resume();

    bool isPaused() const { return timeElapsedBeforePause.has_value(); }
    bool isCancelled() const { return timeElapsedBeforeCancel.has_value(); }
    bool isOwnerDestroyed() const { return !onComplete.IsAlive(); }
    bool isDone() const { return isCompleted || isCancelled() || isOwnerDestroyed(); }

    float GetTimeElapsed() const;
    float GetTimeRemaining() const { return duration - GetTimeElapsed(); }
    float GetRatioComplete() const { return GetTimeElapsed() / duration; }
    float GetRatioRemaining() const { return GetTimeRemaining() / duration; }

    /// Begins anew with other values. Without a name it gets a number.
    void Reset(std::string_view name, float duration, Done onComplete, Progress onUpdate, bool isLooped,
               bool usesRealTime);

    std::string Name;
    float duration = 0;
    bool isLooped = false;
    bool isCompleted = false;
    bool usesRealTime = false;

    class TimerManager;

private:
    static TimerManager& Manager(bool persistent);
    double GetWorldTime() const;
    double GetFireTime() const { return startTime + double(duration); }
    void Update();

    Done onComplete;
    Progress onUpdate;
    double startTime = 0;
    double lastUpdateTime = 0;
    std::optional<float> timeElapsedBeforeCancel;
    std::optional<float> timeElapsedBeforePause;
};

/// Drives all timers, on an object of its own.
class Timer::TimerManager : public rt::Component {
public:
    static void Describe(rt::Fields<TimerManager>& saved);

    void RegisterTimer(std::shared_ptr<Timer> timer);
    void UnRegedisterTimer(const std::shared_ptr<Timer>& timer);   // sic
    std::shared_ptr<Timer> GetTimerByName(std::string_view name) const;
    bool Contains(std::string_view name) const { return GetTimerByName(name) != nullptr; }
    void CancelAllTimers();
    void UpdateAllTimers();

private:
    void Update() override { UpdateAllTimers(); }

    std::vector<std::shared_ptr<Timer>> timers;
    std::vector<std::shared_ptr<Timer>> timersToAdd;   // since the last update
};

namespace TimerExtensions {

/// A timer that ends with this component, without its callback.
inline std::shared_ptr<Timer> AttachTimer(rt::Component& owner, float duration,
                                          std::function<void()> onComplete, std::string_view name = {},
                                          Timer::Progress onUpdate = {}, bool isLooped = false,
                                          bool useRealTime = false) {
    return Timer::Register(duration, {&owner, std::move(onComplete)}, name, std::move(onUpdate), isLooped,
                           useRealTime);
}

}   // namespace TimerExtensions
