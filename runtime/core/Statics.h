#pragma once

#include <atomic>
#include <functional>
#include <typeinfo>
#include <utility>

namespace rt {

/// The global state of the whole program, so that a test can end a game and begin a new one.
/// Nothing that changes may live in a plain `static`: use `rt::Static`.
class Statics {
public:
    /// Any thread. `destroy` runs once, at the end of the game, in reverse order of these calls.
    static void AtEnd(std::function<void()> destroy);
    /// Ends the game's state. Destroying one may add others; they go too.
    static void DestroyAll();
};

/// One global value: made at first use, destroyed with the game, made anew by the next one.
///
///     static rt::Static<TimerTable> timers;
///     timers->Add(...);
///
/// A constructor may use other statics; those then outlive this one.
template <class T>
class Static {
public:
    constexpr Static() = default;
    Static(const Static&) = delete;
    Static& operator=(const Static&) = delete;

    T& operator*() { return *Get(); }
    T* operator->() { return Get(); }
    T* Get() {
        T* current = value.load(std::memory_order_acquire);
        return current ? current : Make();
    }
    /// None before the first use.
    T* Existing() const { return value.load(std::memory_order_acquire); }

private:
    T* Make();

    std::atomic<T*> value{nullptr};
};

/// Held while a static is made, so that two threads never make two.
class StaticsLock {
public:
    StaticsLock();
    ~StaticsLock();
};

/// Marks a static as being made. Throws `rt::Error` when it is already: then it needs itself.
class StaticInMaking {
public:
    StaticInMaking(const void* which, const std::type_info& type);
    ~StaticInMaking();
};

template <class T>
T* Static<T>::Make() {
    const StaticsLock lock;
    if (T* other = value.load(std::memory_order_acquire)) return other;
    const StaticInMaking making(this, typeid(T));
    T* made = new T();   // numbers begin at 0
    value.store(made, std::memory_order_release);
    Statics::AtEnd([this] {
        delete value.load(std::memory_order_acquire);   // its destructor may still use the value
        value.store(nullptr, std::memory_order_release);
    });
    return made;
}

}   // namespace rt
