#pragma once

#include <optional>
#include <string>

#include "game/foundation/Event.h"
#include "game/net/link/MessagePool.h"
#include "game/protocol/Record.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

namespace Srv {
class GuildRanking;
class LoadConfig;
class Ranking;
enum OpCode : int;
}   // namespace Srv

/// The link to the game server: `docs/server.md`. It is opened by the first message, and after a loss by the
/// next one.
///
/// The component lives beside the save and brings what has arrived. Main thread only.
class ServerLink : public rt::Component {
public:
    static void Describe(rt::Fields<ServerLink>& saved) { saved.Order(rt::UpdateOrder::ServerLink); }

    static bool Connecting();
    static bool Connected();
    static bool LoginIn();             // stays true after a loss, until the next connect
    static bool IsServerReachable();   // connected and logged in
    static bool IsConnectionAlive();   // and the socket knows of no loss
    /// Of an attempt that is under way, the login included.
    static std::optional<double> SecondsConnecting();
    static bool IsAppSuspended();
    static float SecondsSinceResume();

    static void Connect();
    static void EnsureConnection();   // replaces a dead one
    static void ForceReconnect();     // replaces any
    static void Disconnect();

    /// The server has answered the login, and what waited for it is on its way.
    static rt::Callbacks<>& LoggedIn();
    /// A link that was logged in is lost; not while the app is away, or just back.
    static Common::Event<>& GameServerDisconnected();
    /// A new link was made within 8 s of coming back.
    static Common::Event<>& ConnectionRestoredAfterResume();

    // Messages. They wait for the login, in order, and are dropped unseen when the connect fails:
    // `GameConnection` tells of that.

    using MessageHandler = rt::Delegate<const Common::GameMessage&>;

    static void SendMessage(Srv::OpCode op) { WriteAsync(op, {}); }
    static void SendMessage(Srv::OpCode op, const Record::Message& message) {
        WriteAsync(op, Record::Encode(message));
    }
    static void WriteAsync(Srv::OpCode op, std::string body);

    /// `onAnswer` gets the next message of this op, once or never; there is no time limit.
    ///
    ///     ServerLink::Request<Srv::Ranking>(Srv::RANKING_LOAD, {this, &Win_Ranking::Show});
    template <class TResponse>
    static void Request(Srv::OpCode op, rt::Delegate<TResponse> onAnswer) {
        AwaitAnswer(op, std::move(onAnswer));
        SendMessage(op);
    }
    template <class TResponse>
    static void Request(Srv::OpCode op, const Record::Message& request, rt::Delegate<TResponse> onAnswer) {
        AwaitAnswer(op, std::move(onAnswer));
        SendMessage(op, request);
    }
    static void RegisterHandler(Srv::OpCode op, MessageHandler handler);

    /// Listeners get every message, behind the handlers that wait for it.
    static void AddMsgListener(MessageHandler listener);
    static void RemoveMsgListener(const MessageHandler& listener);
    static void ReceiveMessage(const Common::GameMessage& message);

    static void RankingLoadAsync(rt::Delegate<Srv::Ranking> onAnswer, bool global);
    static void GuildRankingLoadAsync(rt::Delegate<Srv::GuildRanking> onAnswer, bool global);
    static void RemoteConfigLoadAsync(const Srv::LoadConfig& request, rt::Delegate<Srv::LoadConfig> onAnswer);

private:
    void Created() override;
    void Update() override;
    void Paused(bool paused) override;
    void Destroyed() override { Disconnect(); }

    static rt::Routine DoWriteAsync();
    static void WaitAccountInfo();
    static void StartKeepAlive();
    static rt::Routine CoKeepAlive();
    static void OnGameServerDisconnected(const std::string& reason);
    static void HandleAppPaused();
    static void HandleAppResumed();
    static rt::Routine CoReconnectAfterResumeDelay();
    static rt::Routine CoNotifyConnectionRestored();

    template <class TResponse>
    static void AwaitAnswer(Srv::OpCode op, rt::Delegate<TResponse> onAnswer) {
        RegisterHandler(op, {nullptr, [onAnswer](const Common::GameMessage& answer) {
                                 if (onAnswer.IsAlive()) onAnswer(answer.Parse<TResponse>());
                             }});
    }
    static void OnMessage(const Common::GameMessage& message);
    void OnReceiveMsg(const Common::GameMessage& message);
    rt::Routine WaitForViewManager(uint32_t version);
};
