#pragma once

#include <coroutine>
#include <cstdint>
#include <string_view>
#include <type_traits>

#include "runtime/scene/Ref.h"

namespace rt {

class Component;
class Routine;

namespace detail {

enum class WaitKind : uint8_t { None, Frame, GameTime, RealTime, EndOfFrame, Condition, Routine };

/// The state of one routine, inside its coroutine frame.
struct RoutineFrame : Referable {
    std::coroutine_handle<> code;
    Component* owner = nullptr;   // none: the persistent runner
    RoutineFrame* nextOfOwner = nullptr;
    RoutineFrame* previousOfOwner = nullptr;

    RoutineFrame* firstWaiter = nullptr;   // these go on when it ends
    RoutineFrame* nextWaiter = nullptr;
    RoutineFrame* awaited = nullptr;   // it is itself a waiter of this one
    RoutineFrame* nextReady = nullptr;
    bool ownsAwaited = false;   // started by the wait, so it ends with this one

    bool running = false;   // its code is below us on the stack, or about to be called
    bool stopped = false;
    bool failed = false;
    bool finished = false;
    int place = -1;   // in the scheduler's list
    int turns = 0;    // waits of one frame that were over at once
    int64_t turnFrame = 0;
    bool (*condition)(void*) = nullptr;
    void* context = nullptr;
};

/// For waits that may be over at once. False when the running routine was stopped meanwhile: then it must
/// wait. Throws after 10,000 such waits in one frame, since they would never end.
bool MayPass();
void WaitForTime(RoutineFrame& routine, WaitKind kind, float seconds);

template <class T>
constexpr bool looksLikeLambda() {
    return std::string_view(__PRETTY_FUNCTION__).find("<lambda") != std::string_view::npos;
}

}   // namespace detail

/// Code that waits across frames. Start it with `Component::StartCoroutine` or `MonoHelper::StartCoroutine`.
///
///     rt::Routine Lamp::Flash(float seconds) {
///         glow->SetActive(true);
///         co_await rt::Seconds(seconds);
///         if (glow) glow->SetActive(false);   // asked again: it may be gone by now
///     }
///
/// Parameters are values, never references. A wait is a statement of its own: not part of a condition, and
/// without `new`, braces or `?:` on classes beside it; the compiler gets those wrong.
class [[nodiscard]] Routine {
public:
    struct promise_type;

    Routine(Routine&& other) noexcept : frame(other.frame) { other.frame = nullptr; }
    Routine& operator=(Routine&&) = delete;
    ~Routine();   // one that was never started just goes

private:
    friend class RoutineScheduler;
    explicit Routine(detail::RoutineFrame* frame) : frame(frame) {}
    detail::RoutineFrame* frame;
};

struct Routine::promise_type : detail::RoutineFrame {
    promise_type() = default;
    /// A lambda with captures dies before its routine does.
    template <class First, class... Others>
    promise_type(First&, Others&...) {
        static_assert(!detail::looksLikeLambda<First>() || sizeof(First) == 1,
                      "a routine that is a lambda must not capture: pass values as parameters");
    }
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

    Routine get_return_object() {
        code = std::coroutine_handle<promise_type>::from_promise(*this);
        return Routine(this);
    }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept {
        finished = true;
        return {};
    }
    void return_void() {}
    void unhandled_exception();
};

/// A started routine. Empty, or of one that has ended: every call is ignored.
class RoutineHandle {
public:
    RoutineHandle() = default;
    bool IsRunning() const { return static_cast<bool>(frame); }
    explicit operator bool() const { return IsRunning(); }
    /// Ends it where it waits. Nothing behind the wait runs; neither does who waits for it.
    void Stop();

private:
    friend class RoutineScheduler;
    friend class WaitForRoutine;
    explicit RoutineHandle(detail::RoutineFrame* frame) : frame(frame) {}
    Ref<detail::RoutineFrame> frame;
};

/// Starts one on the persistent runner: it ends only by itself or by `Stop`, so it must ask after every wait
/// whether its screen is still there.
RoutineHandle StartRoutine(Routine routine);

/// Common part of everything a routine can wait for.
class Wait {
public:
    void await_resume() const {}

protected:
    template <class Promise>
    static detail::RoutineFrame& FrameOf(std::coroutine_handle<Promise> code) {
        return code.promise();
    }
};

class NextFrame : public Wait {
public:
    NextFrame() {}
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> code) const {
        detail::WaitForTime(FrameOf(code), detail::WaitKind::Frame, 0);
    }
};

/// After everything of this frame has been drawn.
class EndOfFrame : public Wait {
public:
    EndOfFrame() {}
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> code) const {
        detail::WaitForTime(FrameOf(code), detail::WaitKind::EndOfFrame, 0);
    }
};

/// Game time: stands at time scale 0. The first frame whose clock has reached the moment goes on.
class Seconds : public Wait {
public:
    explicit Seconds(float seconds) : seconds(seconds) {}
    bool await_ready() const { return !(seconds > 0) && detail::MayPass(); }
    void await_suspend(std::coroutine_handle<Routine::promise_type> code) const {
        detail::WaitForTime(FrameOf(code), detail::WaitKind::GameTime, seconds);
    }

private:
    float seconds;
};

/// Real time: goes on while the game is paused.
class RealSeconds : public Wait {
public:
    explicit RealSeconds(float seconds) : seconds(seconds) {}
    bool await_ready() const { return !(seconds > 0) && detail::MayPass(); }
    void await_suspend(std::coroutine_handle<Routine::promise_type> code) const {
        detail::WaitForTime(FrameOf(code), detail::WaitKind::RealTime, seconds);
    }

private:
    float seconds;
};

/// Tested now and then once a frame. The condition may capture `this`, references and plain values.
template <class Condition>
class Until : public Wait {
public:
    static_assert(std::is_trivially_destructible_v<Condition>, "capture references or plain values");
    explicit Until(Condition condition) : condition(condition) {}
    bool await_ready() { return condition() && detail::MayPass(); }
    void await_suspend(std::coroutine_handle<Routine::promise_type> code) {
        detail::RoutineFrame& frame = FrameOf(code);
        frame.condition = [](void* self) -> bool { return static_cast<Until*>(self)->condition(); };
        frame.context = this;
        detail::WaitForTime(frame, detail::WaitKind::Condition, 0);
    }

private:
    Condition condition;
};

/// `co_await SomeRoutine(values);` runs it on the same owner and goes on inside the call that ends it. When
/// it is stopped or fails, the waiting routine ends too. Also takes the handle of a started one.
class WaitForRoutine : public Wait {
public:
    explicit WaitForRoutine(Routine& routine) : fresh(&routine) {}
    explicit WaitForRoutine(const RoutineHandle& handle) : handle(handle) {}
    bool await_ready() const { return !fresh && !handle && detail::MayPass(); }
    bool await_suspend(std::coroutine_handle<Routine::promise_type> code);

private:
    Routine* fresh = nullptr;
    RoutineHandle handle;
};
inline WaitForRoutine operator co_await(Routine&& routine) {
    return WaitForRoutine(routine);
}
inline WaitForRoutine operator co_await(const RoutineHandle& handle) {
    return WaitForRoutine(handle);
}

namespace detail {
template <class... Values>
constexpr bool anyReference = (std::is_reference_v<Values> || ...);
template <class First, class... Others>
constexpr bool routineParametersDangle = anyReference<Others...>;   // the first may be the object itself
}   // namespace detail

}   // namespace rt

template <class First, class... Values>
struct std::coroutine_traits<rt::Routine, First, Values...> {
    static_assert(!rt::detail::routineParametersDangle<First, Values...>,
                  "a routine takes values: a reference would dangle after the first wait");
    using promise_type = rt::Routine::promise_type;
};
