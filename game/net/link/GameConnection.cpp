/*
 * Sends at once over a link that is logged in; otherwise it starts a connection and lets a routine
 * hold the message until the link is ready or `MaxSendTime` is over. Each waiting send has its own
 * routine and its own copy of the policy, and ends in either a write or `OnSendFail`.
 * `sendStatistics` counts the waiting ones by op.
 */
#include "game/net/link/GameConnection.h"

#include <map>

#include "game/net/link/ServerLink.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace {

rt::Static<std::map<Srv::OpCode, int>> sendStatistics;   // sends that wait

void TellOfFailedSend(Srv::OpCode op) {
    if (PZ::ABTest::SimpleStyle()) return;
    rt::Log::Error("SEND MESSSAGE:{0} ERROR", Record::EnumText(op));   // sic
    Win_NoConnection::Show("warning_can_not_connect");
}

// Wraps a handler without arguments into a policy for one send; the op is dropped on the way.
GameConnection TellingOnly(rt::Delegate<> errorHandler, float maxSendTime) {
    return {{nullptr, [errorHandler](Srv::OpCode) { errorHandler(); }}, maxSendTime};
}

}   // namespace

GameConnection GameConnection::Default() {
    return Create(TellOfFailedSend);
}

void GameConnection::SendWithErrorHandler(Srv::OpCode op, rt::Delegate<> errorHandler, float maxSendTime) {
    TellingOnly(std::move(errorHandler), maxSendTime).Send(op);
}

void GameConnection::SendWithErrorHandler(Srv::OpCode op, const Record::Message& message,
                                          rt::Delegate<> errorHandler, float maxSendTime) {
    TellingOnly(std::move(errorHandler), maxSendTime).Send(op, message);
}

void GameConnection::SendBody(Srv::OpCode op, std::string body) const {
    if (ServerLink::IsServerReachable()) return ServerLink::WriteAsync(op, std::move(body));
    // Connects even if this message fails in the next line, so that a later one may find the link
    // ready.
    ServerLink::Connect();
    if (MaxSendTime <= 0 || rt::Profile::NetworkNow() == rt::Profile::Network::None) return OnSendFail(op);
    // Only warns, from the 101st waiting send of one op on; the message still waits like the
    // others.
    if (++(*sendStatistics)[op] > 100)
        rt::Log::Warning("There are so many message:{0} in queue,may logic have some bug?? ",
                         Record::EnumText(op));
    rt::StartRoutine(DelaySendMsg(*this, op, std::move(body)));
}

// Takes everything by value, because the routine outlives the call and the policy is often a
// temporary.
rt::Routine GameConnection::DelaySendMsg(GameConnection policy, Srv::OpCode op, std::string body) {
    for (float elapsed = 0; elapsed < policy.MaxSendTime && !ServerLink::IsServerReachable();) {
        co_await rt::NextFrame();
        elapsed += rt::Clock::UnscaledDeltaTime();
    }
    // Undoes the increment made before the routine was started, whichever way the wait has ended.
    --(*sendStatistics)[op];
    if (ServerLink::IsServerReachable())
        ServerLink::WriteAsync(op, std::move(body));
    else
        policy.OnSendFail(op);
}
