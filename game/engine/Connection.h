#pragma once

#include "game/foundation/Singleton.h"
#include "game/net/link/MessageListeners.h"
#include "game/net/link/MessagePool.h"
#include "game/protocol/OpCode.h"

namespace google::protobuf {
class MessageLite;
}

namespace Common {

/// The way of all messages between the game and its match engine. Main thread, except where marked.
class Connection : public Singleton<Connection> {
public:
    using Listener = MessageListeners::Listener;

    void AddListener(Listener listener) { listeners.Add(std::move(listener)); }
    void RemoveListener(const Listener& listener) { listeners.Remove(listener); }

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

    /// Engine's thread. Drops a frame that is not whole.
    void Receive(uint16_t opCode, const void* body, int size);

private:
    /// False for what belongs to an earlier match.
    bool IsOfThisMatch(const GameMessage& message);

    MessageListeners listeners;
    int matchesToConfirm = 0;
    MessagePool messagePool;
};

}   // namespace Common
