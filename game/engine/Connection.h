#pragma once

#include <vector>

#include "game/foundation/Singleton.h"
#include "game/net/MessagePool.h"
#include "game/protocol/OpCode.h"
#include "runtime/core/Delegate.h"

namespace google::protobuf {
class MessageLite;
}

namespace Common {

/// The way of all messages between the game and its match engine. Main thread, except where marked.
class Connection : public Singleton<Connection> {
public:
    using Listener = rt::Delegate<const GameMessage&>;

    /// Every listener gets every message, in the order of adding. One added during a delivery still gets the
    /// message that is being delivered; one removed goes when all have had it.
    void AddListener(Listener listener);
    void RemoveListener(const Listener& listener);

    /// Drops what the engine has sent and nobody has seen yet.
    void Connect() { messagePool.Clear(); }
    void Disconnect() { messagePool.Clear(); }

    void WriteMessage(OpCode opCode);
    void WriteMessage(OpCode opCode, const google::protobuf::MessageLite& message);

    /// Delivers what has come since the last frame.
    void OnUpdate();

    /// Messages of the level before still arrive after a new one has been asked for. From now on all are
    /// dropped until the engine confirms the new match.
    void IgnoreUntilNewMatch() { waitsForMatch = true; }

    /// Engine's thread.
    void Receive(uint16_t opCode, const void* body, int size);

private:
    void Deliver(const GameMessage& message);

    std::vector<Listener> listeners;
    std::vector<Listener> removed;   // during a delivery
    int delivering = 0;
    bool waitsForMatch = false;
    MessagePool messagePool;
};

}   // namespace Common
