// What keeps a duel alive: the hint of a slow link, the heartbeat, the way back in, the check after an
// absence.
#include "game/duel/PvpNet.h"
#include "game/duel/PvpNetManager.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/WaitUpTo.h"
#include "game/duel/Win_CheckConnection.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/net/link/ServerLink.h"
#include "game/protocol/DuelLimits.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"

// ---- The hint ----

void PvpNetManager::Update() {
    // Once set, the flag stays set when messages come again; a newly paired duel or a reset of the
    // session clears it.
    session.WasCutOff |=
        session.IsOpen() && rt::Clock::RealTime() - session.HeardAt >= DuelLimits::LostSilence;
    rt::AppLife::KeepAwake(PvpTickets::IsPending() || session.IsOpen());   // for 20 s away lose a duel
    UpdateMatchingWeakProbe();
    // Forced, so that even a held hint gives way. The request's age is not looked at until the
    // server is reachable again.
    if (!ServerLink::IsServerReachable()) return SetWeakNetwork(false, true);   // that is the dialog's case
    const double unanswered = lastRequestRealtime ? rt::Clock::RealTime() - *lastRequestRealtime : 0;
    // Must come before the test below, which then finds no request. One sent at 100 s and never
    // answered gives the hint from 102.5 s until shortly after 110 s, unless the hint is held or
    // the probe asks for it.
    if (unanswered > WeakRequestStaleSeconds) TrackResponse();
    SetWeakNetwork(matchingWeak || (lastRequestRealtime && unanswered >= WeakRequestSeconds), false);
}

// Update calls this every frame, so an unchanged value must end here, or the window and the
// listeners would be told each time. A hold blocks only the way from shown to hidden, and `force`
// overrides it.
void PvpNetManager::SetWeakNetwork(bool weak, bool force) {
    if (weak == weakNetwork || (!weak && !force && weakHintHold)) return;
    weakNetwork = weak;
    rt::Log::Info("PvP weak network: {0}", weak);
    weak ? Win_WeakConnection::Show() : Win_WeakConnection::Hide();
    WeakNetworkChanged.Invoke(weak);
}

// A newer request replaces the older one, so the age counts from the last request sent.
void PvpNetManager::TrackRequest() {
    lastRequestRealtime = rt::Clock::RealTime();
}

void PvpNetManager::ResetRequestTracking() {
    TrackResponse();
    SetWeakNetwork(false, false);
}

// The hold must go first, or the unforced call inside ResetRequestTracking would leave the hint on
// the screen.
void PvpNetManager::ClearWeakNetwork() {
    weakHintHold = false;
    ResetRequestTracking();
}

// Switching on and off both begin from nothing: no probe is pending, and a next time of 0 lets the
// first one go out at the next Update with a reachable server.
void PvpNetManager::SetMatchingWeakProbe(bool active) {
    matchingWeakProbeActive = active;
    matchingWeak = false;
    matchingProbePendingSince.reset();
    matchingProbeNextAt = 0;
}

/// Before the pairing there is no duel to send a heartbeat for, so the cheapest request tests the link.
void PvpNetManager::UpdateMatchingWeakProbe() {
    matchingWeak = false;
    if (!matchingWeakProbeActive || !ServerLink::IsServerReachable()) return;
    const double now = rt::Clock::RealTime();
    if (now >= matchingProbeNextAt) {
        matchingProbeNextAt = now + 3;
        // Later probes keep the time of the first unanswered one. With probes at 0 s and 3 s and
        // no answer, the link is weak from 2.5 s on, and the second probe does not start the count
        // again.
        if (!matchingProbePendingSince) matchingProbePendingSince = now;
        Srv::PvpHistoryRequest probe;
        probe.set_count(1);
        SendIgnoreFail(PvpOpCode::HistoryRequest, probe);
    }
    matchingWeak = matchingProbePendingSince && now - *matchingProbePendingSince >= WeakRequestSeconds;
}

// ---- The heartbeat ----

void PvpNetManager::StartHeartbeat() {
    // A second start replaces the first loop, so two of them never beat side by side.
    StopHeartbeat();
    heartbeatRoutine = StartCoroutine(CoHeartbeat());
}

rt::Routine PvpNetManager::CoHeartbeat() {
    for (;;) {
        // The wait comes before the test, so a duel that ended during these two seconds gets no
        // further heartbeat.
        co_await rt::RealSeconds(2);
        if (!IsInMatch()) co_return;
        PvpNet::Heartbeat();
    }
}

// ---- Back into the duel ----

void PvpNetManager::EnsureReconnecting() {
    // Leaves a running attempt alone, whereas ReconnectNow drops it and begins again with a fresh
    // link.
    if (!reconnectRoutine) ReconnectNow();
}

void PvpNetManager::ReconnectNow() {
    if (!IsInMatch()) return;
    StopReconnect();
    ServerLink::ForceReconnect();
    reconnectRoutine = StartCoroutine(CoReconnect());
}

rt::Routine PvpNetManager::CoAskForMatch(int64_t matchId) {
    // Cleared before the request goes out, so that an earlier answer cannot pass for this one. The
    // wait also ends without an answer, so callers must read `reconnectAnswered` before they trust
    // `reconnectSucceeded`.
    reconnectAnswered = reconnectSucceeded = false;
    PvpNet::Reconnect(matchId);
    co_await WaitUpTo(3, [this] { return reconnectAnswered; });
}

/// It never gives up by itself. A good answer stops it from outside.
rt::Routine PvpNetManager::CoReconnect() {
    const int64_t matchId = session.MatchId;
    reconnectStartedAt = rt::Clock::RealTime();
    while (IsInMatch()) {
        const bool canAsk = ServerLink::IsServerReachable();
        if (canAsk)
            co_await CoAskForMatch(matchId);
        else
            ServerLink::Connect();
        // Only a refusal ends the loop; silence leads to another round. Without `canAsk`, flags
        // left from an earlier question could be taken for a refusal in a round that asked
        // nothing.
        if (canAsk && reconnectAnswered && !reconnectSucceeded) {
            rt::Log::Warning("PvP reconnect rejected for match {0}", matchId);
            break;
        }
        // An unanswered question costs about four seconds a round, three of waiting and one of
        // pause. While the server is out of reach the link is looked at five times a second.
        const float pause = canAsk ? 1 : 0.2f;
        co_await WaitUpTo(pause, [this] { return !IsInMatch(); });
    }
    reconnectRoutine = {};   // a listener may start the next one
    // Nothing is announced when the player has left, the session was reset or a decided result has
    // come.
    if (!leftMatch && session.Active() && !session.IsDecided()) ReconnectTimedOut.Invoke();
}

// ---- After an absence ----

void PvpNetManager::Paused(bool paused) {
    if (!paused) VerifyAfterResume();
}

void PvpNetManager::Focused(bool focused) {
    if (focused) VerifyAfterResume();
}

// True means that a check is running, either an earlier one or the one just started. Pause and
// focus can both report the same return, so a new check within a second of the last start is
// turned down.
bool PvpNetManager::VerifyAfterResume() {
    if (!IsInMatch() || session.Result) return false;
    if (verifyingAlive) return true;
    if (rt::Clock::RealTime() - lastVerifyRealtime < 1) return false;
    lastVerifyRealtime = rt::Clock::RealTime();
    verifyingAlive = StartCoroutine(CoVerify());
    return true;
}

rt::Routine PvpNetManager::CoVerify() {
    const int64_t matchId = session.MatchId;
    // The session can change during each wait, even to another duel. The id is therefore kept from
    // the start, and this is asked again after the waits before anything is concluded.
    const auto isOver = [this, matchId] {
        return leftMatch || session.MatchId != matchId || session.IsDecided();
    };
    co_await WaitUpTo(3, [] { return ServerLink::IsServerReachable(); });
    if (isOver()) co_return;
    // A duel that was settled while the link came back needs no question, only its result.
    if (!session.IsSettled()) {
        if (!ServerLink::IsServerReachable()) co_return EnsureReconnecting();
        co_await CoAskForMatch(matchId);
        if (isOver()) co_return;
        if (!reconnectAnswered) {
            rt::Log::Warning("PvP verify: match {0} no response, keep reconnecting", matchId);
            co_return EnsureReconnecting();
        }
        if (!reconnectSucceeded) {
            rt::Log::Warning("PvP verify: match {0} gone, treat as timeout loss", matchId);
            co_return NotifyMatchTimeoutLost();
        }
        // The server took the player back and the duel is still open, so there is nothing to
        // report.
        if (!session.IsSettled()) co_return;
    }
    co_await WaitUpTo(2, isOver);   // settled: the result may still be on its way
    if (!isOver()) NotifyMatchTimeoutLost();
}

void PvpNetManager::NotifyMatchTimeoutLost() {
    // Set first, because it makes IsInMatch false: from here on neither a heartbeat nor a new
    // reconnect can begin. With a listener the session keeps its contents for it to read; without
    // one it is emptied here.
    leftMatch = true;
    StopHeartbeat();
    StopReconnect();
    rt::Log::Warning("PvP match settled as timeout loss while client was away");
    if (MatchTimeoutLost.HaveListener())
        MatchTimeoutLost.Invoke();
    else
        session.Reset();
}
