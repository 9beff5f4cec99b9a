#pragma once

#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Routine.h"

namespace rt {

/// Resumes routines and makes scheduled calls, both in the order in which they were started.
class RoutineScheduler {
public:
    static RoutineScheduler& Get();
    ~RoutineScheduler();

    RoutineHandle Start(Routine& routine, Component* owner);
    void Stop(detail::RoutineFrame& routine);
    void StopAll(const Component& owner);
    /// Runs `child` as a part of `waiter`. True when the waiter has to wait.
    bool StartChild(Routine& child, detail::RoutineFrame& waiter);
    bool WaitFor(detail::RoutineFrame& awaited, detail::RoutineFrame& waiter);
    void Wait(const detail::RoutineFrame& routine, detail::WaitKind kind, double due);
    detail::RoutineFrame* Current() const { return current; }

    void Schedule(Component& owner, Delegate<> call, float delay, float period);
    void Cancel(const Component& owner, const Delegate<>* call);   // none: all of its calls
    bool Has(const Component& owner, const Delegate<>& call) const;

    void RunCalls();
    void RunRoutines();
    void RunEndOfFrame();

private:
    /// Kept apart from the routines themselves: 10,000 sleepers are looked at in every frame.
    struct Entry {
        detail::RoutineFrame* routine;
        double due;
        uint32_t frame;   // in which the wait began
        uint32_t pass;
        detail::WaitKind kind;
    };
    struct Call {
        Ref<Component> owner;
        Delegate<> call;
        double due;
        float period;
        bool over;
    };

    void Enter(detail::RoutineFrame& routine, Component* owner);
    void Resume(detail::RoutineFrame& routine);
    /// Frees one that has ended; returns those that waited for it.
    detail::RoutineFrame* End(detail::RoutineFrame& routine);
    void CloseHoles();
    bool IsDue(const Entry& entry, double game, double real);

    std::vector<Entry> entries;
    std::vector<Call> calls;
    detail::RoutineFrame* current = nullptr;
    uint32_t pass = 0;
    size_t holes = 0;
};

}   // namespace rt
