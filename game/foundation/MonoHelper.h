#pragma once

#include <functional>
#include <type_traits>

#include "game/foundation/Singleton.h"

namespace Common {

/// Serves code that is no component: a call each frame, routines of its own, and the way from other threads
/// to the main thread.
///
/// Each frame: all update listeners, then tasks. A task queued in one frame first runs in the next, before
/// those that still repeat.
class MonoHelper : public MonoSingleton<MonoHelper> {
public:
    static void Describe(rt::Fields<MonoHelper>& saved);

    // Main thread. An error in a listener costs the later ones this frame.
    static void AddUpdateListener(const rt::Delegate<>& listener);
    static void RemoveUpdateListener(const rt::Delegate<>& listener);   // the last equal one

    /// Any thread. An action runs once; a task that returns bool repeats each frame until it returns true.
    /// One that throws is logged and dropped.
    template <class Task>
    static void AddTaskToMainThread(Task task) {
        if constexpr (std::is_same_v<std::invoke_result_t<Task&>, bool>)
            Queue(std::move(task));
        else
            Queue([task = std::move(task)]() mutable {
                task();
                return true;
            });
    }
    /// Any thread. At once when this is the main thread, else like a queued action.
    static void RunTaskInMainThread(std::function<void()> action);
    static bool IsMainThread();

    /// Routines that outlive every screen: test after each wait whether their objects are still there.
    static rt::RoutineHandle StartCoroutine(rt::Routine routine);
    static void StopCoroutine(const rt::RoutineHandle& handle);

    // Ready-made routines, in game time

    static rt::Routine delaySetActive(rt::Ref<rt::Object> object, float seconds, bool enable);
    static rt::Routine delayAction(float seconds, rt::Delegate<> action);

private:
    void Enabled() override;
    void Update() override;

    static void Queue(std::function<bool()> task);
    static void TakeQueued();
    static void RunTasks();
};

}   // namespace Common
