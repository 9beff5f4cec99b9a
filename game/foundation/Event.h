#pragma once

#include <algorithm>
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

    Event() = default;
    /// The copy has the same listeners; subscriptions that end by themselves do so in the original only.
    Event(const Event& other) : listeners(other.listeners) {}
    Event& operator=(const Event& other) {
        listeners = other.listeners;
        return *this;
    }

    void AddListener(Listener listener) {
        auto& writable = Writable();
        std::erase_if(writable, [](const Listener& known) { return !known.IsAlive(); });
        for (const Listener& known : writable)
            if (known.HasSameTarget(listener) && known.HasSameMethod(listener)) {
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
    bool HaveListener() const { return listeners && std::ranges::any_of(*listeners, &Listener::IsAlive); }

    Event& operator+=(Listener listener) {
        AddListener(std::move(listener));
        return *this;
    }
    Event& operator-=(const Listener& listener) {
        RemoveListener(listener);
        return *this;
    }

    void Invoke(const Args&... values) const {
        const std::shared_ptr<const List> raised = listeners;   // a change meanwhile makes a new list
        if (!raised) return;
        for (const Listener& listener : *raised) listener(values...);
    }

private:
    friend class Listening;
    using List = std::vector<Listener>;

    const std::shared_ptr<Event*>& Life() {
        if (!life) life = std::make_shared<Event*>(this);
        return life;
    }
    List& Writable() {
        if (!listeners)
            listeners = std::make_shared<List>();
        else if (listeners.use_count() > 1)
            listeners = std::make_shared<List>(*listeners);
        return *listeners;
    }

    std::shared_ptr<List> listeners;
    std::shared_ptr<Event*> life;   // whoever holds it weakly learns when the event ends
};

/// A subscription that ends with its owner, a member of it. Either side may go first, also during a raise.
class Listening {
public:
    Listening() = default;
    template <class T, class Method, class... Args>
    Listening(Event<Args...>& event, T* target, Method method) : owner(std::make_unique<rt::Referable>()) {
        const auto listener = rt::Delegate<Args...>(target, method).WithLife(*owner);
        event.AddListener(listener);
        end = [life = std::weak_ptr(event.Life()), listener] {
            if (const auto living = life.lock()) (*living)->RemoveListener(listener);
        };
    }
    Listening(Listening&& other) noexcept = default;
    Listening& operator=(Listening&& other) noexcept {
        Stop();
        end = std::exchange(other.end, {});
        owner = std::move(other.owner);
        return *this;
    }
    ~Listening() { Stop(); }

    void Stop() {
        if (end) std::exchange(end, {})();
        owner.reset();   // a raise that is under way leaves the target out
    }

private:
    std::function<void()> end;
    std::unique_ptr<rt::Referable> owner;
};

}   // namespace Common
