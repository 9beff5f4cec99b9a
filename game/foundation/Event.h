#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/core/Log.h"

namespace Common {

/// An event with typed values. Listeners run in the order of adding; whoever is added or removed during a
/// raise counts from the next one. An error in a listener ends the raise and reaches the raiser.
///
/// Main thread. Keep a `Listening` as a member and the subscription ends by itself.
template <class... Args>
class Event {
public:
    using Listener = rt::Delegate<Args...>;

    void AddListener(Listener listener) {
        auto& writable = Writable();
        for (const Listener& known : writable)
            if (known.HasSameMethod(listener)) {
                rt::Log::Error("class :{0} method: {1} register event muti times", listener.ClassName(),
                               listener.MethodName());   // sic
                break;
            }
        writable.push_back(std::move(listener));
    }
    template <class T, class Method>
    void AddListener(T* target, Method method) {
        AddListener(Listener(target, method));
    }
    /// Takes the first equal one; an absent one is ignored.
    void RemoveListener(const Listener& listener) {
        if (!listeners) return;
        for (size_t place = 0; place < listeners->size(); ++place) {
            if (!((*listeners)[place] == listener)) continue;
            auto& writable = Writable();
            writable.erase(writable.begin() + static_cast<std::ptrdiff_t>(place));
            return;
        }
    }
    template <class T, class Method>
    void RemoveListener(T* target, Method method) {
        RemoveListener(Listener(target, method));
    }
    void Clear() { listeners.reset(); }
    bool HaveListener() const { return listeners && !listeners->empty(); }

    void Invoke(const Args&... values) const {
        const std::shared_ptr<const List> raised = listeners;   // a change meanwhile makes a new list
        if (!raised) return;
        for (const Listener& listener : *raised) listener(values...);
    }

private:
    using List = std::vector<Listener>;

    List& Writable() {
        if (!listeners)
            listeners = std::make_shared<List>();
        else if (listeners.use_count() > 1)
            listeners = std::make_shared<List>(*listeners);
        return *listeners;
    }

    std::shared_ptr<List> listeners;
};

/// A subscription that ends with its owner. The event must outlive it or belong to an object that the owner
/// keeps.
class Listening {
public:
    Listening() = default;
    template <class T, class Method, class... Args>
    Listening(Event<Args...>& event, T* target, Method method) {
        const rt::Delegate<Args...> listener(target, method);
        event.AddListener(listener);
        end = [&event, listener] { event.RemoveListener(listener); };
    }
    Listening(Listening&& other) noexcept : end(std::exchange(other.end, {})) {}
    Listening& operator=(Listening&& other) noexcept {
        Stop();
        end = std::exchange(other.end, {});
        return *this;
    }
    ~Listening() { Stop(); }

    void Stop() {
        if (end) std::exchange(end, {})();
    }

private:
    std::function<void()> end;
};

}   // namespace Common
