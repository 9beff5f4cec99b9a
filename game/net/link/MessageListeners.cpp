/*
 * Keeps an ordered list that listeners may change while it is being delivered to. Additions go
 * straight to the end; removals are collected in `removed` and carried out when the outermost
 * `Deliver` is done, so the indices of running loops stay right.
 */
#include "game/net/link/MessageListeners.h"

#include <algorithm>

#include "runtime/core/Log.h"

namespace Common {

void MessageListeners::Add(Listener listener) {
    if (const auto leaving = std::ranges::find(removed, listener); leaving != removed.end())
        removed.erase(leaving);   // it stays where it is
    else
        listeners.push_back(std::move(listener));
}

void MessageListeners::Remove(const Listener& listener) {
    if (delivering > 0) {
        // Notes no more removals than there are entries: with one entry and one removal noted, 1 >
        // 1 fails and a second call changes nothing.
        if (std::ranges::count(listeners, listener) > std::ranges::count(removed, listener))
            removed.push_back(listener);
        return;
    }
    const auto found = std::find(listeners.begin(), listeners.end(), listener);
    if (found != listeners.end()) listeners.erase(found);
}

void MessageListeners::Deliver(const GameMessage& message) {
    ++delivering;
    for (size_t i = 0; i < listeners.size(); ++i) {
        const Listener listener = listeners[i];   // the list may grow meanwhile
        try {
            listener(message);
        } catch (const std::exception& error) {
            rt::Log::Error("{0} failed at message {1}: {2}", listener.MethodName(), message.OpCode,
                           error.what());
        }
    }
    // A listener may cause another delivery; only the outermost one, back at 0, may erase.
    if (--delivering > 0) return;
    for (const Listener& listener : removed) Remove(listener);
    removed.clear();
}

}   // namespace Common
