#pragma once

#include <cstring>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <type_traits>
#include <vector>

#include "runtime/core/Log.h"
#include "runtime/scene/Ref.h"

namespace rt {

namespace detail {
/// Names for logs: "Ball", "Kick". `code` is where the method begins.
std::string ClassNameOf(const void* code);
std::string MethodNameOf(const void* code);
/// Resolves the bytes of a member function pointer, virtual ones through their target.
const void* CodeOf(const void* target, const uintptr_t (&method)[2]);
void LogListenerError();   // inside a catch block
}   // namespace detail

/// A callback that can be compared: equal means same target and same method.
///
///     rt::Delegate<int> changed(this, &Scoreboard::Show);
///
/// When the target is an object, component or asset that has ended, the call does nothing.
/// A lambda needs an owner for the same reason; it equals only its own copies.
template <class... Args>
class Delegate {
public:
    Delegate() = default;

    template <class T, class C, class Result, class... Taken>
    requires(std::is_base_of_v<C, T>) Delegate(T* target, Result (C::*method)(Taken...)) {
        Bind(static_cast<C*>(target), target, method);
    }
    template <class T, class C, class Result, class... Taken>
    requires(std::is_base_of_v<C, T>) Delegate(T* target, Result (C::*method)(Taken...) const) {
        Bind(static_cast<const C*>(target), target, method);
    }
    /// A free or static function.
    template <class Result, class... Taken>
    Delegate(Result (*function)(Taken...)) {
        static_assert(sizeof function == sizeof method[0]);
        std::memcpy(&method[0], &function, sizeof function);
        call = [](const Delegate& self, const Args&... values) {
            Result (*function)(Taken...);
            std::memcpy(&function, &self.method[0], sizeof function);
            function(values...);
        };
    }
    /// A lambda that lives as long as its owner. A null owner means: for ever.
    template <class Function>
    requires(std::is_invocable_v<Function&, const Args&...>&& std::is_class_v<Function>)
        Delegate(const Referable* owner, Function function) {
        closure = std::make_shared<Function>(std::move(function));
        target = closure.get();
        if (owner) BindLife(*owner);
        call = [](const Delegate& self, const Args&... values) {
            (*static_cast<Function*>(self.closure.get()))(values...);
        };
    }

    explicit operator bool() const { return call; }
    /// False once the target has ended. Any thread.
    bool IsAlive() const { return detail::refPlaces[lifeIndex].IsStill(lifeGeneration); }
    void operator()(const Args&... values) const {
        if (call && IsAlive()) call(*this, values...);
    }

    friend bool operator==(const Delegate& a, const Delegate& b) {
        return a.target == b.target && a.HasSameMethod(b) && a.lifeGeneration == b.lifeGeneration;
    }
    bool HasSameTarget(const Delegate& other) const { return target == other.target; }
    /// Same method of the same class, whatever the target.
    bool HasSameMethod(const Delegate& other) const {
        return call == other.call && method[0] == other.method[0] && method[1] == other.method[1] &&
               closure == other.closure;
    }

    /// Names for logs.
    std::string ClassName() const {
        return closure ? "" : detail::ClassNameOf(detail::CodeOf(target, method));
    }
    std::string MethodName() const {
        return closure ? "lambda" : detail::MethodNameOf(detail::CodeOf(target, method));
    }

    /// Ties a plain target to something that tells when it ends.
    Delegate WithLife(const Referable& life) const {
        Delegate bound = *this;
        bound.BindLife(life);
        return bound;
    }

private:
    using Call = void (*)(const Delegate&, const Args&...);

    template <class C, class T, class Method>
    void Bind(C* object, T* whole, Method pointer) {
        static_assert(sizeof pointer == sizeof method);
        target = const_cast<std::remove_const_t<C>*>(object);
        std::memcpy(method, &pointer, sizeof method);
        if constexpr (std::is_base_of_v<Referable, T>) BindLife(*whole);
        call = [](const Delegate& self, const Args&... values) {
            Method pointer;
            std::memcpy(&pointer, self.method, sizeof pointer);
            (static_cast<C*>(self.target)->*pointer)(values...);
        };
    }
    void BindLife(const Referable& life) {
        lifeIndex = life.RefIndex();
        lifeGeneration = life.RefGeneration();
    }

    void* target = nullptr;
    uintptr_t method[2] = {};
    Call call = nullptr;   // one function per class and signature, so it also tells the class
    uint32_t lifeIndex = 0;
    uint32_t lifeGeneration = 0;
    std::shared_ptr<void> closure;
};

/// Ordered listeners. A raise calls those that were there when it began, in the order of adding; changes
/// meanwhile count from the next raise. Raising allocates nothing. Those that have ended go when a new one
/// comes.
///
/// Any thread may add and remove; raises happen on the main thread.
template <class... Args>
class Callbacks {
public:
    using Listener = Delegate<Args...>;

    void Add(Listener listener) {
        const std::lock_guard guard(lock);
        List& listeners = Writable();
        std::erase_if(listeners, [](const Listener& known) { return !known.IsAlive(); });
        listeners.push_back(std::move(listener));
    }
    template <class T, class Method>
    void Add(T* target, Method method) {
        Add(Listener(target, method));
    }
    /// Takes the last equal one; an absent one is ignored.
    void Remove(const Listener& listener) {
        const std::lock_guard guard(lock);
        if (!list) return;
        for (size_t place = list->size(); place-- > 0;) {
            if (!((*list)[place] == listener)) continue;
            auto& writable = Writable();
            writable.erase(writable.begin() + static_cast<std::ptrdiff_t>(place));
            return;
        }
    }
    template <class T, class Method>
    void Remove(T* target, Method method) {
        Remove(Listener(target, method));
    }
    void Clear() {
        const std::lock_guard guard(lock);
        list.reset();
    }
    size_t Count() const {
        const std::lock_guard guard(lock);
        return list ? list->size() : 0;
    }
    bool Empty() const { return Count() == 0; }

    /// An error in a listener ends the raise and reaches the caller.
    void Raise(const Args&... values) const {
        const auto raised = Snapshot();
        if (!raised) return;
        for (const Listener& listener : *raised) listener(values...);
    }
    /// An error in a listener is logged and ends only that listener.
    void RaiseGuarded(const Args&... values) const {
        const auto raised = Snapshot();
        if (!raised) return;
        for (const Listener& listener : *raised) {
            try {
                listener(values...);
            } catch (...) {
                detail::LogListenerError();
            }
        }
    }
    void operator()(const Args&... values) const { Raise(values...); }

private:
    using List = std::vector<Listener>;

    std::shared_ptr<const List> Snapshot() const {
        const std::lock_guard guard(lock);
        return list;
    }
    /// A raise that runs now keeps the old list.
    List& Writable() {
        if (!list) list = std::make_shared<List>();
        // One more holder: only a write to the counter sees all that a raise has read before it let go.
        const auto held = list;
        if (held.use_count() > 2) list = std::make_shared<List>(*held);
        return *list;
    }

    std::shared_ptr<List> list;
    mutable std::mutex lock;
};

}   // namespace rt
