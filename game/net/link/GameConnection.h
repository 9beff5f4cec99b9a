#pragma once

#include <string>

#include "game/net/link/ServerLink.h"

/// How a message to the game server bridges a short gap in the link, and who hears when it cannot.
///
///     GameConnection::Default().Send(Srv::JOIN_GUILD, request);
class GameConnection {
public:
    static constexpr float MAXSENDTIME = 3;   // s

    GameConnection(rt::Delegate<Srv::OpCode> onSendFail, float maxSendTime)
        : OnSendFail(std::move(onSendFail)), MaxSendTime(maxSendTime) {}
    static GameConnection Create(rt::Delegate<Srv::OpCode> onSendFail, float maxSendTime = MAXSENDTIME) {
        return {std::move(onSendFail), maxSendTime};
    }
    /// Tells the player of a failure, in the other style only.
    static GameConnection Default();
    static GameConnection IgnoreFail() { return Create({}); }

    void Send(Srv::OpCode op) const { SendBody(op, {}); }
    void Send(Srv::OpCode op, const Record::Message& message) const { SendBody(op, Record::Encode(message)); }
    static void SendWithErrorHandler(Srv::OpCode op, rt::Delegate<> errorHandler,
                                     float maxSendTime = MAXSENDTIME);
    static void SendWithErrorHandler(Srv::OpCode op, const Record::Message& message,
                                     rt::Delegate<> errorHandler, float maxSendTime = MAXSENDTIME);

    static void AddListener(ServerLink::MessageHandler handler) {
        ServerLink::AddMsgListener(std::move(handler));
    }
    static void RemoveListener(const ServerLink::MessageHandler& handler) {
        ServerLink::RemoveMsgListener(handler);
    }

    rt::Delegate<Srv::OpCode> OnSendFail;   // may be empty
    float MaxSendTime;                      // unscaled seconds; 0: does not wait

private:
    void SendBody(Srv::OpCode op, std::string body) const;
    static rt::Routine DelaySendMsg(GameConnection policy, Srv::OpCode op, std::string body);
};
