/*
 * Runs coroutines across frames and makes delayed calls to components. Each running routine has an
 * entry in `entries`, in order of start, and knows its index there as `place`. When a routine
 * suspends, `Wait` notes in the entry what it waits for; `RunRoutines` or `RunEndOfFrame` later
 * finds it due and hands it to `Resume`. `Resume` also frees routines that have ended and goes on
 * with those that waited for them. An ended routine leaves a hole in the list, closed at the start
 * of the next `RunRoutines`, so indexes hold while routines run.
 */
#include "runtime/scene/RoutineScheduler.h"

#include <algorithm>
#include <array>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/World.h"

namespace rt {

using detail::RoutineFrame;
using detail::WaitKind;

namespace {

Static<RoutineScheduler> scheduler;

/// Sums of frame lengths miss a round number by less than this.
constexpr double slack = 0.000001;
constexpr int mostTurns = 10000;

void LogFailure(const Component* owner) {   // inside a catch block
    if (owner)
        World::LogError(*owner);
    else
        detail::LogListenerError();
}

// Needs a waiter that is in the list of the routine it awaits, since the search has no check for
// the end. Walking the links rather than the frames makes the first waiter no special case.
void LeaveWaiters(RoutineFrame& waiter) {
    RoutineFrame** link = &waiter.awaited->firstWaiter;
    while (*link != &waiter) link = &(*link)->nextWaiter;
    *link = waiter.nextWaiter;
    waiter.nextWaiter = waiter.awaited = nullptr;
}

}   // namespace

RoutineScheduler& RoutineScheduler::Get() {
    return *scheduler;
}

// `Stop` can empty further entries but removes none, so the index stays right.
RoutineScheduler::~RoutineScheduler() {
    for (size_t place = 0; place < entries.size(); ++place)
        if (RoutineFrame* routine = entries[place].routine) Stop(*routine);
}

// --- Running.

void RoutineScheduler::Enter(RoutineFrame& routine, Component* owner) {
    routine.owner = owner;
    if (owner) {
        routine.nextOfOwner = owner->routines;
        if (owner->routines) owner->routines->previousOfOwner = &routine;
        owner->routines = &routine;
    }
    routine.place = static_cast<int>(entries.size());
    // `None` is never due: the entry sleeps until the routine's first wait fills it in.
    entries.push_back({&routine, 0, 0, 0, WaitKind::None});
}

RoutineHandle RoutineScheduler::Start(Routine& routine, Component* owner) {
    // Takes the frame from `routine`, whose destructor would otherwise destroy it.
    RoutineFrame* started = std::exchange(routine.frame, nullptr);
    RT_ASSERT(started);
    Enter(*started, owner);
    // Made before `Resume`, in which the routine may already end and be freed.
    const RoutineHandle handle(started);
    Resume(*started);
    return handle;
}

/// A loop, not a recursion: who waited for the one that ends goes on within the same call.
void RoutineScheduler::Resume(RoutineFrame& first) {
    RoutineFrame* ready = nullptr;   // to be resumed, linked by `nextReady`
    RoutineFrame** end = &ready;
    const auto add = [&](RoutineFrame& routine) {
        // Set on queuing, not just while its code runs: a `Stop` in between then only marks the
        // routine, and the queue keeps no pointer to a freed frame.
        routine.running = true;
        routine.nextReady = nullptr;
        *end = &routine;
        end = &routine.nextReady;
    };
    add(first);
    while (ready) {
        RoutineFrame& now = *ready;
        ready = now.nextReady;
        // `end` pointed into `now`, which may be freed below; the next `add` has to write to
        // `ready` again.
        if (!ready) end = &ready;
        if (!now.stopped) {
            // Calls nest when a routine starts another, so the outer one becomes current again
            // afterwards.
            RoutineFrame* outer = std::exchange(current, &now);
            now.code.resume();
            current = outer;
        }
        now.running = false;
        // It has suspended again, and its entry says for what.
        if (!now.finished && !now.stopped) continue;

        // A failed or stopped routine takes its waiters with it. If A waits for B and B throws, A
        // is stopped and does not go on after its wait.
        const bool succeeded = !now.failed && !now.stopped;
        for (RoutineFrame* waiter = End(now); waiter;) {
            RoutineFrame* following = std::exchange(waiter->nextWaiter, nullptr);
            waiter->awaited = nullptr;
            if (!succeeded)
                Stop(*waiter);
            else if (!waiter->running)
                add(*waiter);   // else it is just about to ask whether it has to wait
            waiter = following;
        }
    }
}

// Unlinks the routine from all lists before it destroys the frame. The returned waiters still have
// `awaited` set, so the caller must clear it before it stops or resumes them.
RoutineFrame* RoutineScheduler::End(RoutineFrame& routine) {
    if (routine.awaited) {
        RoutineFrame& awaited = *routine.awaited;
        // Comes before the `Stop`: an awaited routine that is running is only marked there and
        // ends later, when its list must no longer lead to this freed waiter.
        LeaveWaiters(routine);
        // Only a child from `StartChild` ends with its waiter; a routine awaited by handle goes
        // on.
        if (routine.ownsAwaited) Stop(awaited);
    }
    if (routine.nextOfOwner) routine.nextOfOwner->previousOfOwner = routine.previousOfOwner;
    if (routine.previousOfOwner)
        routine.previousOfOwner->nextOfOwner = routine.nextOfOwner;
    else if (routine.owner)
        routine.owner->routines = routine.nextOfOwner;
    // Emptied, not erased, since the loops over `entries` and each `place` rely on fixed indexes.
    entries[static_cast<size_t>(routine.place)].routine = nullptr;
    ++holes;
    RoutineFrame* waiters = routine.firstWaiter;
    routine.code.destroy();
    return waiters;
}

// Ends a suspended routine at once and a running one later, in `Resume`. Whoever waits for it is
// stopped too, along the whole chain.
void RoutineScheduler::Stop(RoutineFrame& routine) {
    if (routine.stopped) return;
    routine.stopped = true;
    if (routine.running) return;   // ends as soon as its present stretch returns
    for (RoutineFrame* waiter = End(routine); waiter;) {
        RoutineFrame* following = std::exchange(waiter->nextWaiter, nullptr);
        // Cleared first, or `End` would search for the waiter in the list of the routine just
        // freed.
        waiter->awaited = nullptr;
        Stop(*waiter);
        waiter = following;
    }
}

void RoutineScheduler::StopAll(const Component& owner) {
    for (RoutineFrame* routine = owner.routines; routine;) {
        // Stopped but still listed means that it is running. Skipping it lets the loop come to an
        // end.
        if (routine->stopped) {
            routine = routine->nextOfOwner;
        } else {
            Stop(*routine);
            routine = owner.routines;   // it may have taken others with it
        }
    }
}

// Appends, so that several waiters go on in the order in which they began to wait. The entry's
// kind `Routine` is never due by itself; the end of `awaited` wakes or stops the waiter.
bool RoutineScheduler::WaitFor(RoutineFrame& awaited, RoutineFrame& waiter) {
    RoutineFrame** link = &awaited.firstWaiter;
    while (*link) link = &(*link)->nextWaiter;
    *link = &waiter;
    waiter.awaited = &awaited;
    waiter.ownsAwaited = false;
    Wait(waiter, WaitKind::Routine, 0);
    return true;
}

bool RoutineScheduler::StartChild(Routine& child, RoutineFrame& waiter) {
    RoutineFrame* started = std::exchange(child.frame, nullptr);
    RT_ASSERT(started);
    Enter(*started, waiter.owner);
    // Waits before the child runs, so that a child ending at once finds its waiter and clears
    // `awaited`.
    WaitFor(*started, waiter);
    // Has to follow `WaitFor`, which resets it.
    waiter.ownsAwaited = true;
    Resume(*started);
    // A child that ends in its first stretch leaves `awaited` null, and the waiter goes on without
    // suspending. If the child failed, the waiter is marked as stopped and must suspend, so that
    // `Resume` can end it.
    return waiter.awaited || waiter.stopped;
}

void RoutineScheduler::Wait(const RoutineFrame& routine, WaitKind kind, double due) {
    Entry& entry = entries[static_cast<size_t>(routine.place)];
    entry.kind = kind;
    entry.due = due;
    // `frame` keeps `RunRoutines` from ending a wait in the frame in which it began; `pass` does
    // the same for one round of `RunEndOfFrame`.
    entry.frame = static_cast<uint32_t>(Clock::Frame());
    entry.pass = pass;
}

// --- Steps of the frame.

void RoutineScheduler::CloseHoles() {
    if (!holes) return;
    size_t end = 0;
    // Keeps the order and moves entries only forward: from A, hole, C, the entry of C goes from 2
    // to 1 and its `place` follows.
    for (const Entry& entry : entries) {
        if (!entry.routine) continue;
        entry.routine->place = static_cast<int>(end);
        entries[end++] = entry;
    }
    entries.resize(end);
    holes = 0;
}

bool RoutineScheduler::IsDue(const Entry& entry, double game, double real) {
    switch (entry.kind) {
        case WaitKind::Frame:
            // The caller has already skipped waits that began in this frame.
            return true;
        case WaitKind::GameTime:
            // Ten frames of 0.1 add up to 0.9999999999999999; with the slack, a wait of 1 second
            // ends there and not a frame later.
            return game + slack >= entry.due;
        case WaitKind::RealTime:
            return real + slack >= entry.due;
        case WaitKind::Condition: {
            RoutineFrame& routine = *entry.routine;
            try {
                return routine.condition(routine.context);
            } catch (...) {
                LogFailure(routine.owner);
                // A condition that throws would do so again in every frame, so its routine ends.
                Stop(routine);
                return false;
            }
        }
        default:
            return false;
    }
}

void RoutineScheduler::RunRoutines() {
    CloseHoles();
    ++pass;
    const auto frame = static_cast<uint32_t>(Clock::Frame());
    const double game = Clock::GameTime(), real = Clock::RealTime();
    // `end` is fixed beforehand: routines started meanwhile are appended and not visited in this
    // round.
    for (size_t place = 0, end = entries.size(); place < end; ++place) {
        const Entry entry = entries[place];   // the list may grow and move
        if (!entry.routine || entry.frame == frame || !IsDue(entry, game, real)) continue;
        if (entries[place].routine) Resume(*entry.routine);   // a condition may have stopped it
    }
}

void RoutineScheduler::RunEndOfFrame() {
    // Waits noted earlier now differ from `pass`. One that begins during this loop has the new
    // number and is left for the next round, even if its entry is still ahead.
    ++pass;
    for (size_t place = 0, end = entries.size(); place < end; ++place) {
        const Entry entry = entries[place];
        if (entry.routine && entry.kind == WaitKind::EndOfFrame && entry.pass != pass) Resume(*entry.routine);
    }
}

// --- Scheduled calls.

void RoutineScheduler::Schedule(Component& owner, Delegate<> call, float delay, float period) {
    // A negative delay counts as 0. A period of 0 or less makes a single call.
    calls.push_back({owner, std::move(call), Clock::GameTime() + std::max(delay, 0.0f), period, false});
}

// Only marks the calls, because it may be called from within the loop of `RunCalls`; the next
// `RunCalls` erases them.
void RoutineScheduler::Cancel(const Component& owner, const Delegate<>* call) {
    for (Call& scheduled : calls)
        if (scheduled.owner == &owner && (!call || scheduled.call == *call)) scheduled.over = true;
}

// A single call is over before it is made, so from inside it the answer is already false.
bool RoutineScheduler::Has(const Component& owner, const Delegate<>& call) const {
    return std::any_of(calls.begin(), calls.end(), [&](const Call& scheduled) {
        return !scheduled.over && scheduled.owner == &owner && scheduled.call == call;
    });
}

// A call due at 1.0 with period 0.5 but made at 1.1 is next due at 1.5, so delays do not add up.
// Made at 3.0, it is next due at 3.0: missed turns are not made up one by one.
void RoutineScheduler::RunCalls() {
    const double now = Clock::GameTime();
    std::erase_if(calls, [](const Call& scheduled) { return scheduled.over || !scheduled.owner; });
    for (size_t place = 0, end = calls.size(); place < end; ++place) {
        Call& scheduled = calls[place];
        if (scheduled.over || now + slack < scheduled.due) continue;
        Component* owner = scheduled.owner.Get();
        // An earlier call in this loop may have ended the owner.
        if (!owner) continue;
        // One call a frame, also for a shorter period.
        scheduled.due = std::max(scheduled.due + double(scheduled.period), now);
        // All changes to `scheduled` come before the call, which may move the list and leave the
        // reference dangling.
        scheduled.over = !(scheduled.period > 0);
        const Delegate<> call = scheduled.call;   // the list may grow and move
        World::Guarded(*owner, [&] { call(); });
    }
}

// --- What routines and components call.

bool detail::MayPass() {
    RoutineFrame* routine = RoutineScheduler::Get().Current();
    if (!routine) return true;
    if (routine->stopped) return false;
    // The count starts anew with the first pass in another frame.
    if (std::exchange(routine->turnFrame, Clock::Frame()) != Clock::Frame()) routine->turns = 0;
    // The 10,001st pass in one frame throws, which breaks a loop whose waits are over at once and
    // would never let the frame end.
    if (++routine->turns > mostTurns)
        throw Error(Format("a routine waited {0} times in one frame", mostTurns));
    return true;
}

void detail::WaitForTime(RoutineFrame& routine, WaitKind kind, float seconds) {
    const double start = kind == WaitKind::RealTime ? Clock::RealTime() : Clock::GameTime();
    // Even 0 seconds last until the next frame, as `RunRoutines` skips entries of the current one.
    RoutineScheduler::Get().Wait(routine, kind, start + double(seconds));
}

bool WaitForRoutine::await_suspend(std::coroutine_handle<Routine::promise_type> code) {
    RoutineFrame& waiter = FrameOf(code);
    if (fresh) return RoutineScheduler::Get().StartChild(*fresh, waiter);
    // A stopped waiter suspends without joining a list, so that `Resume` can end it. With an empty
    // handle there is nothing to wait for, and it goes on at once.
    return !waiter.stopped && handle ? RoutineScheduler::Get().WaitFor(*handle.frame, waiter)
                                     : waiter.stopped;
}

Routine::~Routine() {
    // Still set only if the routine was never started; otherwise the scheduler has taken the
    // frame.
    if (frame) frame->code.destroy();
}

void Routine::promise_type::unhandled_exception() {
    failed = true;
    LogFailure(owner);
}

void RoutineHandle::Stop() {
    if (detail::RoutineFrame* routine = frame.Get()) RoutineScheduler::Get().Stop(*routine);
}

RoutineHandle StartRoutine(Routine routine) {
    // Without an owner, no component's `StopAllCoroutines` reaches it.
    return RoutineScheduler::Get().Start(routine, nullptr);
}

RoutineHandle Component::StartCoroutine(Routine routine) {
    if (destroyed || !owner->IsActiveInScene()) {
        Log::Error("{0} on {1}: no routine starts on an inactive object", type->name, owner->Path());
        // The routine has not run; its frame goes with the parameter.
        return {};
    }
    return RoutineScheduler::Get().Start(routine, this);
}

void Component::StopCoroutine(const RoutineHandle& handle) {
    RoutineHandle(handle).Stop();
}

void Component::StopAllCoroutines() {
    if (routines) RoutineScheduler::Get().StopAll(*this);
}

void Component::ScheduleCall(Delegate<> call, float delay, float period) {
    // Means that there may be calls, and spares other components the search. It stays set when the
    // calls are over, until `CancelAllSchedules`.
    hasSchedules = true;
    RoutineScheduler::Get().Schedule(*this, std::move(call), delay, period);
}

void Component::CancelCall(const Delegate<>& call) {
    if (hasSchedules) RoutineScheduler::Get().Cancel(*this, &call);
}

void Component::CancelAllSchedules() {
    if (hasSchedules) RoutineScheduler::Get().Cancel(*this, nullptr);
    hasSchedules = false;
}

bool Component::HasCall(const Delegate<>& call) const {
    return hasSchedules && RoutineScheduler::Get().Has(*this, call);
}

// --- Memory of coroutine frames. Their sizes repeat, so freed ones are kept by size.

namespace {
constexpr size_t grain = 64;
constexpr size_t largestKept = 1024;
struct FreeFrame {
    FreeFrame* next;
};
// Indexed by size in grains, rounded up: 100 bytes belong to list 2, 1024 to list 16, the last;
// 1025 would be 17 and goes to the heap.
[[maybe_unused]] std::array<FreeFrame*, largestKept / grain + 1> freeFrames{};   // not under the sanitizers
}   // namespace

void* Routine::promise_type::operator new(size_t size) {
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
    const size_t kind = (size + grain - 1) / grain;
    if (kind < freeFrames.size()) {
        if (FreeFrame* kept = freeFrames[kind]) {
            freeFrames[kind] = kept->next;
            return kept;
        }
        // Allocates the full grains, not `size`, so that the block later fits every frame of its
        // kind.
        return ::operator new(kind* grain);
    }
#endif
    return ::operator new(size);
}

void Routine::promise_type::operator delete(void* memory, size_t size) {
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
    const size_t kind = (size + grain - 1) / grain;
    if (kind < freeFrames.size()) {
        // The link is written into the freed block itself. The size has to be rounded as in
        // `operator new`, or the block would land in a list for larger frames.
        freeFrames[kind] = new (memory) FreeFrame{freeFrames[kind]};
        return;
    }
#endif
    (void)size;
    ::operator delete(memory);
}

}   // namespace rt
