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
    void Connect();
    void Disconnect() { Connect(); }

    void WriteMessage(OpCode opCode);
    void WriteMessage(OpCode opCode, const google::protobuf::MessageLite& message);

    /// Delivers what has come since the last frame.
    void OnUpdate();

    /// Call it with each request for a new match. Messages of the level before still arrive after that: they
    /// are dropped until the engine confirms the newest match.
    void IgnoreUntilNewMatch() { ++matchesToConfirm; }

    /// Engine's thread.
    void Receive(uint16_t opCode, const void* body, int size);

private:
    /// False for what belongs to an earlier match.
    bool IsOfThisMatch(const GameMessage& message);
    void Deliver(const GameMessage& message);

    std::vector<Listener> listeners;
    std::vector<Listener> removed;   // during a delivery
    int delivering = 0;
    int matchesToConfirm = 0;
    MessagePool messagePool;
};

}   // namespace Common
