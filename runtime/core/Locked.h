#pragma once

#include <condition_variable>
#include <mutex>
#include <utility>

namespace rt {

/// A value shared between threads; reachable only while locked:
///
///     frames.Lock()->push_back(frame);
template <class T>
class Locked {
public:
    class Access {
    public:
        T& operator*() const { return *value; }
        T* operator->() const { return value; }
        /// Gives the lock back until somebody notifies and the condition holds.
        template <class Condition>
        void Wait(std::condition_variable& changed, Condition condition) {
            changed.wait(lock, condition);
        }

    private:
        friend class Locked;
        Access(std::mutex& mutex, T& value) : lock(mutex), value(&value) {}
        std::unique_lock<std::mutex> lock;
        T* value;
    };

    Locked() = default;
    template <class... Values>
    explicit Locked(std::in_place_t, Values&&... values) : value(std::forward<Values>(values)...) {}

    [[nodiscard]] Access Lock() { return {mutex, value}; }
    /// Takes the content and leaves an empty value.
    T Take() {
        const std::lock_guard lock(mutex);
        return std::exchange(value, T{});
    }

private:
    std::mutex mutex;
    T value{};
};

}   // namespace rt
