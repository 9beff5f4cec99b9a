#pragma once

#include <vector>

#include "game/net/link/MessagePool.h"
#include "runtime/core/Delegate.h"

namespace Common {

/// Who hears the messages of one sender. Every listener gets every message, in the order of adding; one that
/// fails is logged and costs nobody else a message.
///
/// One added during a delivery still gets the message that is being delivered; one removed goes when all have
/// had it. Main thread.
class MessageListeners {
public:
    using Listener = rt::Delegate<const GameMessage&>;

    void Add(Listener listener);
    void Remove(const Listener& listener);   // the first equal one
    void Deliver(const GameMessage& message);

private:
    std::vector<Listener> listeners;
    std::vector<Listener> removed;   // during a delivery
    int delivering = 0;
};

}   // namespace Common
