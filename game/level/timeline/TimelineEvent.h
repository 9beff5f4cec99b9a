#pragma once

#include <utility>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/core/Locked.h"

/// A moment in the life of a cutscene. Any thread may add and remove handlers.
class TimelineEvent {
public:
    using Handler = rt::Delegate<>;

    void Add(Handler handler) { handlers.Lock()->push_back(std::move(handler)); }
    void Remove(const Handler& handler) { std::erase(*handlers.Lock(), handler); }
    template <class T, class Method>
    void Add(T* target, Method method) {
        Add(Handler(target, method));
    }
    template <class T, class Method>
    void Remove(T* target, Method method) {
        Remove(Handler(target, method));
    }

private:
    friend class LevelTimelineLoader;

    void Clear() { handlers.Lock()->clear(); }
    void Raise() {
        const std::vector<Handler> kept = *handlers.Lock();
        Call(kept);
    }
    /// Drops them first: what they add belongs to the next cutscene.
    void RaiseOnce() {
        const std::vector<Handler> taken = handlers.Take();
        Call(taken);
    }
    /// The match waits for these calls, so one that fails must not cost the others.
    static void Call(const std::vector<Handler>& called) {
        for (const Handler& handler : called) {
            try {
                handler();
            } catch (...) {
                rt::detail::LogListenerError();
            }
        }
    }

    rt::Locked<std::vector<Handler>> handlers;
};
