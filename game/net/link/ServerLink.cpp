// The life of the link: connecting, logging in, keeping alive, coming back.

#include "game/net/link/ServerLink.h"

#include <deque>

#include "game/foundation/Const.h"
#include "game/foundation/Util.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/net/link/Client.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerTrouble.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Uptime.h"
#include "runtime/device/Profile.h"

namespace {

constexpr float KeepAliveIntervalSeconds = 60;
constexpr float longestLoginWait = 30;   // s
constexpr double longestAbsence = 60;    // s in the background that a link is trusted to survive
constexpr float graceAfterResume = 2;    // s in which a loss is not told
constexpr size_t mostHeld = 150;         // then the oldest go: a server closes a link that sends 200 at once

// The state that all functions of the link share. `loggedin` is not reset by a drop, only at the
// start of the next attempt, so it means a usable link only together with `client.Connected()`.
struct LinkState {
    struct Held {
        Srv::OpCode op;
        std::string body;
    };

    Common::Client client;
    bool loggedin = false;
    std::deque<Held> held;        // until the login is answered
    double connectingSince = 0;   // real time
    rt::RoutineHandle loggingIn, keepAliveRoutine, notifyRestored;

    bool appPaused = false;
    // -100 lets the game start outside the grace time after a resume; -1 means not in the
    // background.
    double lastResumeRealtime = -100, backgroundSince = -1;
    rt::Callbacks<> loggedIn;
    Common::Event<> disconnected, restored;
};
rt::Static<LinkState> serverLink;

// To be called only for a login that is sent right away, because `NameForLogin` records the name
// as told.
Srv::LoginInfo MakeLogin() {
    constexpr const char* channels[] = {"Google", "Bytedance", "Direct"};
    const rt::Profile& device = rt::Profile::Current();
    Srv::LoginInfo login;
    login.set_device_id(ServerAddress::LoginId());
    login.set_hero_name(PlayerCenter::NameForLogin());
    login.set_channel(channels[static_cast<int>(PZ::Const::Channel)] + device.platform);
    login.set_version(Common::Util::VersionStrToNum(device.appVersion));
    return login;
}

// A wrong certificate and missing TLS have kinds of their own; any other fault counts as silence.
void NoteFailedConnection() {
    using Fault = rt::Socket::Fault;
    using Kind = ServerTrouble::Kind;
    const auto& [fault, reason] = serverLink->client.LastFailure();
    ServerTrouble::Note(fault == Fault::OtherCertificate ? Kind::OtherKey
                        : fault == Fault::NoTls          ? Kind::OtherProgram
                                                         : Kind::Silent,
                        reason);
}

void DropLink() {
    serverLink->client.DropConnectionForReconnect();
}

}   // namespace

// --- State

bool ServerLink::LoginIn() {
    return serverLink->loggedin;
}
bool ServerLink::Connected() {
    return serverLink->client.Connected();
}
bool ServerLink::Connecting() {
    return serverLink->client.Connecting();
}
bool ServerLink::IsServerReachable() {
    // Both are needed: after a loss `loggedin` may still be true, and after connecting the login
    // is still open.
    return Connected() && LoginIn();
}
bool ServerLink::IsConnectionAlive() {
    return IsServerReachable() && serverLink->client.IsSocketAlive();
}
std::optional<double> ServerLink::SecondsConnecting() {
    // Counts from the start of the attempt through the wait for the login's answer; empty when the
    // link is ready or nothing is under way.
    if (IsServerReachable() || !(Connecting() || Connected())) return std::nullopt;
    return rt::Clock::RealTime() - serverLink->connectingSince;
}
bool ServerLink::IsAppSuspended() {
    return serverLink->appPaused;
}
float ServerLink::SecondsSinceResume() {
    return static_cast<float>(rt::Clock::RealTime() - serverLink->lastResumeRealtime);
}
rt::Callbacks<>& ServerLink::LoggedIn() {
    return serverLink->loggedIn;
}
Common::Event<>& ServerLink::GameServerDisconnected() {
    return serverLink->disconnected;
}
Common::Event<>& ServerLink::ConnectionRestoredAfterResume() {
    return serverLink->restored;
}

void ServerLink::Created() {
    serverLink->client.OnReceiveMessage.Add(&ServerLink::ReceiveMessage);
    serverLink->client.OnDisconnectEvent.Add(&ServerLink::OnGameServerDisconnected);
    GameConnection::AddListener({this, &ServerLink::OnReceiveMsg});
}

void ServerLink::Update() {
    serverLink->client.DispatchMessage();
}

// --- Connecting

void ServerLink::Connect() {
    // One attempt at a time: a connection whose login is still unanswered also counts as under
    // way.
    if (Connecting() || Connected() || ServerTrouble::IsSentAway()) return;
    // The routine of an earlier attempt may still be in its 30 s wait for a login; left running,
    // it could drop the new connection.
    serverLink->loggingIn.Stop();
    serverLink->loggingIn = rt::StartRoutine(DoWriteAsync());
}

void ServerLink::EnsureConnection() {
    // The socket can be dead before `DispatchMessage` has noticed. It must be dropped here, since
    // `Connect` does nothing while `Connected()` holds. The drop raises no event.
    if (Connected() && !serverLink->client.IsSocketAlive()) {
        rt::Log::Info("[Net] EnsureConnection: socket dead, reconnect");
        DropLink();
    }
    Connect();
}

void ServerLink::ForceReconnect() {
    // An attempt that is still connecting is left to go on.
    if (Connected()) {
        rt::Log::Info("[Net] ForceReconnect: drop current connection");
        DropLink();
    }
    Connect();
}

void ServerLink::Disconnect() {
    serverLink->client.Disconnect();
    serverLink->client.OnDisconnectEvent.Clear();   // also when it had no connection to close
    serverLink->client.OnDisconnectEvent.Add(&ServerLink::OnGameServerDisconnected);   // for the next one
}

void ServerLink::WriteAsync(Srv::OpCode op, std::string body) {
    if (IsServerReachable()) return serverLink->client.WriteBody(static_cast<uint16_t>(op), body);
    // The 151st message pushes out the first, so the newest 150 remain.
    if (serverLink->held.size() == mostHeld) serverLink->held.pop_front();
    serverLink->held.push_back({op, std::move(body)});
    Connect();
}

/// One connect and one login for all that is held. Without an answer it stays held for the next login.
rt::Routine ServerLink::DoWriteAsync() {
    // Until the answer comes, writes are held, and a loss is taken for a refused login.
    serverLink->loggedin = false;
    serverLink->connectingSince = rt::Clock::RealTime();
    // Without an address nothing is opened, and the routine goes on into the branch for a failed
    // connection.
    if (const ServerAddress* server = ServerAddress::Current()) {
        rt::Log::Info("====================Start connect to server {0}", server->host);
        serverLink->client.ConnectAsync(
            {.host = server->host, .port = server->port, .usesTls = server->isNamed, .pin = server->pin});
    }
    co_await rt::Until([] { return !Connecting(); });
    if (!Connected()) {
        rt::Log::Warning("request failed! can not connect to server.");
        NoteFailedConnection();
        // A failed connection gives up what was held, unlike a login without an answer, which
        // leaves it for the next attempt.
        serverLink->held.clear();
        co_return;
    }
    rt::Log::Info("====================Connected then login.{0}", rt::Clock::Frame());
    co_await rt::Until([] { return Common::ResourcesManager::Instance().Initialized(); });
    // The handler has to be in place before the login goes out.
    WaitAccountInfo();
    serverLink->client.WriteMessage(Srv::LOGIN, MakeLogin());
    rt::Log::Info("====================Connecting, wait for loggedin");
    // Runs its full time even if the answer comes early; only then does the next line look at the
    // outcome.
    co_await rt::RealSeconds(longestLoginWait);
    if (LoginIn() || !Connected()) co_return;
    rt::Log::Warning("the server does not answer the login");
    ServerTrouble::Note(ServerTrouble::Kind::OtherProgram, "it does not answer the login");
    DropLink();
}

void ServerLink::WaitAccountInfo() {
    RegisterHandler(
        Srv::LOGIN, +[](const Common::GameMessage& answer) {
            // Parsed first: an answer that cannot be read throws here, and the link does not count
            // as logged in.
            AccountInfoSave::RefreshAccountInfo(answer.Parse<Srv::AccoutInfo>());
            // Must be set before the held messages are sent, or `WriteAsync` would hold them
            // again.
            serverLink->loggedin = true;
            ServerTrouble::HasAnswered();
            StartKeepAlive();
            rt::Log::Info("====================loggedin, send writer");
            // The list is taken out before the loop, so that a `WriteAsync` that has to hold a
            // message fills a new list and not the one being walked.
            for (auto& [op, body] : std::exchange(serverLink->held, {})) WriteAsync(op, std::move(body));
            // Raised last, so that what its listeners send follows the held messages.
            serverLink->loggedIn.Raise();
        });
}

void ServerLink::StartKeepAlive() {
    // A running routine outlasts a short gap: if the link is lost 70 s after its start and is back
    // at 100 s, the check at 120 s finds it ready and goes on. A second routine would double the
    // heartbeats.
    if (!serverLink->keepAliveRoutine) serverLink->keepAliveRoutine = rt::StartRoutine(CoKeepAlive());
}

rt::Routine ServerLink::CoKeepAlive() {
    for (;;) {
        co_await rt::RealSeconds(KeepAliveIntervalSeconds);
        if (!IsServerReachable()) co_return;
        GameConnection::IgnoreFail().Send(Srv::HEART_BEAT);
    }
}

void ServerLink::OnGameServerDisconnected(const std::string&) {
    // The client has dropped the connection by now, but `loggedin` still tells whether the login
    // had been answered. A loss before that is noted as a refusal and raises no event.
    if (!LoginIn()) return ServerTrouble::HasRefusedLogin();
    // A loss found 1.5 s after the resume is only logged, as `HandleAppResumed` and its routines
    // take care of reconnecting; one after 3 s is told.
    if (IsAppSuspended() || SecondsSinceResume() < graceAfterResume)
        return rt::Log::Info("[PvP] ignore disconnect while app suspended/resuming");
    serverLink->disconnected.Invoke();
}

// --- Away and back

void ServerLink::Paused(bool paused) {
    paused ? HandleAppPaused() : HandleAppResumed();
}

void ServerLink::HandleAppPaused() {
    serverLink->appPaused = true;
    // A second pause without a resume keeps the first time, so the absence is measured in full.
    if (serverLink->backgroundSince < 0) serverLink->backgroundSince = rt::UptimeSeconds();
}

void ServerLink::HandleAppResumed() {
    // Has to come before `Connect`, which does nothing while `IsSentAway` holds.
    ServerTrouble::TryAgain();
    // Resets the mark as it reads it; a resume without a pause counts as 0 s away.
    const double since = std::exchange(serverLink->backgroundSince, -1);
    const double away = since < 0 ? 0 : rt::UptimeSeconds() - since;
    serverLink->appPaused = false;
    serverLink->lastResumeRealtime = rt::Clock::RealTime();
    if (Connected()) {
        // After 45 s with an open socket the link is kept, and no event of a restored connection
        // follows. After 61 s it is replaced even if the socket still looks open.
        if (away <= longestAbsence && serverLink->client.IsSocketAlive()) return;
        rt::Log::Info("[Net] drop stale connection after resume (background {0:F1}s)", away);
        DropLink();
    }
    Connect();
    rt::StartRoutine(CoReconnectAfterResumeDelay());
    // One waiting routine is enough: several resumes within its time lead to one event.
    if (!serverLink->notifyRestored)
        serverLink->notifyRestored = rt::StartRoutine(CoNotifyConnectionRestored());
}

// A second look, for a socket that dies shortly after the resume or an attempt that has failed
// meanwhile; with a live connection it changes nothing.
rt::Routine ServerLink::CoReconnectAfterResumeDelay() {
    co_await rt::RealSeconds(1.5f);
    if (Connected() && !serverLink->client.IsSocketAlive()) {
        rt::Log::Info("[Net] socket still dead after resume, reconnect again");
        DropLink();
    }
    Connect();
}

rt::Routine ServerLink::CoNotifyConnectionRestored() {
    // Waits at most 8 s of unscaled time, so a slowed or halted game clock does not stretch it.
    for (float waited = 0; waited < 8 && !IsServerReachable(); waited += rt::Clock::UnscaledDeltaTime())
        co_await rt::NextFrame();
    // Asked again because the loop also ends when the time is over; then no event is raised, even
    // if the login succeeds later.
    if (IsServerReachable()) serverLink->restored.Invoke();
}
