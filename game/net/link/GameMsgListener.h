#pragma once

#include "game/net/link/MessagePool.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// For components that want the game server's messages. A `GameMsgListener` on the same object brings them.
struct IReceiveGameMessage {
    virtual ~IReceiveGameMessage() = default;
    virtual void ReceiveGameMessage(const Common::GameMessage& message) = 0;
};

/// Hands the game server's messages to the other components of its object.
class GameMsgListener : public rt::Component {
public:
    static void Describe(rt::Fields<GameMsgListener>& saved);

private:
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void Receive(const Common::GameMessage& message);

    bool OnlyListenWhenEnable = false;   // else it goes on while it is disabled
};
