// Requests that keep state, and every message that comes.
#include "game/duel/PvpNetManager.h"

#include "game/duel/PvpEventLog.h"
#include "game/duel/PvpFallbackLevels.h"
#include "game/duel/PvpLobbyLink.h"
#include "game/duel/PvpLocalResume.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpProtoUtil.h"
#include "game/duel/PvpTickets.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/MessagePool.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/DuelLimits.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"

// Send casts a PvpOpCode straight to the protocol's number, without a table between them. These
// checks stop the build if either of the two values drifts from the protocol.
static_assert(static_cast<int>(PvpOpCode::MatchRequest) == Srv::PVP_MATCH_REQUEST &&
              static_cast<int>(PvpOpCode::GameStarted) == Srv::PVP_GAME_STARTED);

namespace {

constexpr int mostLevelsOfADuel = 10'000;
constexpr double patience = 10;   // s, of somebody who is ready; then leaving before the kick-off is no fault

bool IsUsableLevel(const Srv::PvpLevelInfo& level) {
    // Valid indexes run from 0 to 9999. The range is checked first, so a level with a bad index is
    // not even loaded.
    return level.index() >= 0 && level.index() < mostLevelsOfADuel &&
           PvpFallbackLevels::IsPlayable(level.level_id());
}

Srv::PvpLoadInfoRequest BuildLoadInfoRequest() {
    Srv::PvpLoadInfoRequest request;
    request.set_level(GameProgress::Progress());
    return request;
}

}   // namespace

void PvpNetManager::Initial() {
    Owner().Persist();
    // Has to run before the listener is added: a state that arrives could mark a new duel, and the
    // check would then record that one as lost.
    PvpLocalResume::CheckOnLaunch();
    GameConnection::AddListener({this, &PvpNetManager::OnMessage});
}

/// Closing the game is no cheaper way out than any other.
void PvpNetManager::Quitting() {
    if (session.IsOpen() && session.IsWaiting()) {
        // Withdraw settles the ticket, which changes what has to be saved, so the save follows it.
        Withdraw();
        PlayerSetting::SaveBeforeLeaving();   // the save may have heard of the end already
    }
    MonoSingleton::Quitting();
}

void PvpNetManager::Destroyed() {
    // The pair of object and method has to be the one that Initial registered.
    GameConnection::RemoveListener({this, &PvpNetManager::OnMessage});
}

// ---- Requests ----

void PvpNetManager::Send(PvpOpCode op, const google::protobuf::Message& message) {
    GameConnection::Default().Send(static_cast<Srv::OpCode>(op), message);
}

void PvpNetManager::SendIgnoreFail(PvpOpCode op, const google::protobuf::Message& message) {
    GameConnection::IgnoreFail().Send(static_cast<Srv::OpCode>(op), message);
}

void PvpNetManager::StartMatch(int ruleVersion, int levelPoolVersion, std::span<const int> recentLevelIds) {
    PvpLobbyLink::ResetClaim();
    // The old duel's routines and session go first, and only then is leftMatch lowered. Left
    // raised, it would make OnMatchFound and the state and result handlers drop everything about
    // the new duel.
    ForgetMatch();
    leftMatch = false;

    Srv::PvpMatchRequest request;
    request.set_rule_version(ruleVersion);
    request.set_level_pool_version(levelPoolVersion);
    *request.mutable_profile() = PvpProtoUtil::BuildMyProfilePic();
    request.set_hero_name(PlayerSetting::HeroName());
    for (const int id : recentLevelIds) request.add_recent_level_ids(id);
    TrackRequest();
    GameConnection::SendWithErrorHandler(Srv::PVP_MATCH_REQUEST, request,
                                         {this, [this] {
                                              // The tracking ends before the listeners hear of the
                                              // failure, so that a listener who starts a new
                                              // request from there does not have its tracking
                                              // wiped.
                                              ResetRequestTracking();
                                              MatchRequestSendFailed.Invoke();
                                          }});
}

void PvpNetManager::LeaveMatch() {
    // Stays raised until the next StartMatch. Messages still under way for this duel would
    // otherwise fill the emptied session again.
    leftMatch = true;
    ResetRequestTracking();
    // A duel left on purpose must not be found as an abnormal exit at the next start.
    PvpLocalResume::MarkFinished();
    ForgetMatch();
}

bool PvpNetManager::WithdrawingCosts() const {
    // IsOpen is tested first because MatchInfo is read through a pointer.
    const bool isAgainstPerson = session.IsOpen() && !session.MatchInfo->opponent_is_bot();
    // A connection that looks alive is not enough: the last state must also be younger than
    // LostSilence. Without a link the player pays nothing for leaving.
    const bool isLinked =
        ServerLink::IsConnectionAlive() && session.SecondsSinceStateRealtime() < DuelLimits::LostSilence;
    // Ready at 100 s, leaving at 109 s still costs the ticket, and from 110 s on it does not.
    // Before Ready there is no such limit.
    const bool isPatient = session.ReadyAt && rt::Clock::RealTime() - *session.ReadyAt >= patience;
    return isAgainstPerson && isLinked && !isPatient;
}

void PvpNetManager::Withdraw() {
    // The cost is worked out from the session and CancelMatch takes its id from there, so both
    // come before LeaveMatch, which empties it.
    WithdrawingCosts() ? PvpTickets::ConfirmPendingMatchTicket() : PvpTickets::RefundPendingMatchTicket();
    PvpNet::CancelMatch();
    LeaveMatch();
}

void PvpNetManager::ForgetMatch() {
    StopHeartbeat();
    StopReconnect();
    // A retry left running could outlive its duel and ask for a level in the name of the next one,
    // since it only checks that some match is on.
    for (auto& [index, retry] : levelRetries) retry.Stop();
    levelRetries.clear();
    session.Reset();
}

void PvpNetManager::LoadInfo() {
    if (ServerLink::IsServerReachable()) return SendLoadInfo();
    // Further calls while one is waiting join that wait instead of starting another.
    if (!loadInfoPending) loadInfoPending = StartCoroutine(CoLoadInfoWhenConnected());
}

void PvpNetManager::SendLoadInfo() {
    TrackRequest();
    SendIgnoreFail(PvpOpCode::LoadInfoRequest, BuildLoadInfoRequest());
}

rt::Routine PvpNetManager::CoLoadInfoWhenConnected() {
    ServerLink::Connect();
    // Counts unscaled time, so a paused game still reaches the limit of ten seconds.
    for (float waited = 0; waited < 10 && !ServerLink::IsServerReachable();) {
        // The first attempt gets a second to itself; after that the connection is asked for again
        // in each frame.
        if (waited > 1) ServerLink::Connect();
        co_await rt::NextFrame();
        waited += rt::Clock::UnscaledDeltaTime();
    }
    if (ServerLink::IsServerReachable())
        SendLoadInfo();
    else
        rt::Log::Warning("PvP LoadInfo skipped: server not reachable");
}

rt::Routine PvpNetManager::CoRetryNextLevel(int index) {
    co_await rt::RealSeconds(0.5f);
    // Asks at about 0.5, 1.5, 2.5, 3.5 and 4.5 s after the failure and gives up a second later. It
    // stops sooner when the session has the level or the match is over. While it runs, its entry
    // in levelRetries keeps OnNextLevel from starting a second one for the same index.
    for (int request = 0; request < 5 && IsInMatch() && !session.GetLevel(index); ++request) {
        PvpNet::RequestNextLevel(index);
        co_await rt::RealSeconds(1);   // also for the last answer, which begins no new round
    }
}

// ---- Messages ----

void PvpNetManager::OnMessage(const Common::GameMessage& message) {
    switch (static_cast<PvpOpCode>(message.OpCode)) {
        using enum PvpOpCode;
        case MatchResponse:
            return OnMatchResponse(message.Parse<Srv::PvpMatchResponse>());
        case MatchFound:
            return OnMatchFound(message.Parse<Srv::PvpMatchFound>());
        case NextLevelResponse:
            return OnNextLevel(message.Parse<Srv::PvpNextLevelResponse>());
        case GameState:
            return OnGameState(message.Parse<Srv::PvpGameState>());
        case MatchResult:
            return OnMatchResult(message.Parse<Srv::PvpMatchResult>());
        case ReconnectResponse:
            return OnReconnect(message.Parse<Srv::PvpReconnectResponse>());
        case LoadInfoResponse:
            return OnLoadInfo(message.Parse<Srv::PvpLoadInfoResponse>());
        case HistoryResponse:
            return OnHistory(message.Parse<Srv::PvpHistoryResponse>());
        case CheatResponse:
            return CheatReceived.Invoke(message.Parse<Srv::PvpCheatResponse>());
        // The listener hears other messages of the connection too; those without a handler here
        // are passed over.
        default:
            return;
    }
}

void PvpNetManager::OnMatchResponse(const Srv::PvpMatchResponse& answer) {
    TrackResponse();
    MatchResponseReceived.Invoke(answer);
}

void PvpNetManager::OnMatchFound(const Srv::PvpMatchFound& found) {
    // The server may pair the player before it reads the cancellation. Taking that pairing would
    // open a session that nobody is playing.
    if (leftMatch) return rt::Log::Warning("PvP ignore match found after leaving: {0}", found.match_id());
    session.ApplyMatchFound(found);
    // Follows ApplyMatchFound because a heartbeat is sent only for an active session. The
    // listeners come last and can read the new opponent from the session.
    StartHeartbeat();
    const Srv::PvpPlayerBrief& opponent = found.opponent();
    rt::Log::Info("PvP MMR match: match={0} my={1} oppo={2} oppoBot={3} oppoTier={4}-{5} matchTier={6}",
                  found.match_id(), MyStats ? MyStats->mmr() : 0, opponent.mmr(), found.opponent_is_bot(),
                  opponent.tier_id(), opponent.sub_tier(), found.match_tier());
    MatchFoundReceived.Invoke(found);
}

/// A level that cannot be played here counts as a failed answer.
void PvpNetManager::OnNextLevel(const Srv::PvpNextLevelResponse& answer) {
    // Only an answer that claims success and brings a level can be unknown; a failed one is
    // already told by its code.
    const bool isUnknown = answer.code() == 0 && answer.has_level() && !IsUsableLevel(answer.level());
    if (answer.code() != 0)
        rt::Log::Warning("PvP next level failed: index={0} code={1}", answer.index(), answer.code());
    else
        rt::Log::Info("PvP next level resp: index={0} levelId={1}", answer.index(),
                      answer.has_level() ? answer.level().level_id() : -1);

    // Once raised, the mark stays for the rest of the session, even if a retry brings a level that
    // can be played.
    session.WasOfferedUnknownLevel |= isUnknown;
    if (answer.code() != 0 || isUnknown) {
        // The lookup creates an empty entry for a new index, which the next line fills. A negative
        // index is ruled out first, so it gets neither an entry nor a retry.
        if (answer.index() >= 0 && !levelRetries[answer.index()])
            levelRetries[answer.index()] = StartCoroutine(CoRetryNextLevel(answer.index()));
    } else if (answer.has_level()) {
        // Cached before the listeners are told, so they find the level in the session. This is
        // also what ends a running retry.
        session.CacheLevel(answer.level());
        PZ::GameDataEffective::Now().EnqueueRealPvPLevel(&answer.level());
    }
    // Failed answers are passed on as well, so a listener has to look at the code before it uses
    // the level.
    NextLevelReceived.Invoke(answer);
}

void PvpNetManager::OnGameState(const Srv::PvpGameState& state) {
    // A state that arrives after the result is dropped, so it cannot change the finished duel.
    if (leftMatch || session.Result) return;
    // Only a state that names another duel is stale. One with id 0 is taken as belonging to the
    // current duel.
    if (session.Active() && state.match_id() != 0 && state.match_id() != session.MatchId)
        return rt::Log::Warning("PvP ignore stale game state: {0}, current match {1}", state.match_id(),
                                session.MatchId);
    TakeState(state);
    GameStateReceived.Invoke(state);
}

// Shared by the regular states and the answer to a reconnect, so a duel that is first seen as
// playing after a lost link is marked and its ticket staked all the same.
void PvpNetManager::TakeState(const Srv::PvpGameState& state) {
    session.ApplyState(state);
    if (!session.IsPlaying()) return;
    PvpLocalResume::MarkStarted(session.MatchId);
    PvpTickets::StakePendingMatchTicket(session.MatchId);
}

void PvpNetManager::OnMatchResult(const Srv::PvpMatchResult& result) {
    if (leftMatch) return;
    // Stricter than for states: without an active session, or with any other id, 0 included, the
    // result is refused.
    if (!session.Active() || result.match_id() != session.MatchId)
        return rt::Log::Warning("PvP ignore match result for unknown match: {0}, current {1}",
                                result.match_id(), session.MatchId);
    // The first result stands. A repeat would settle the ticket and call the listeners a second
    // time.
    if (session.Result) return;
    StopHeartbeat();
    StopReconnect();
    // Has to precede the steps below: IsDecided and the event log both read the session as the
    // result leaves it. The listeners come last and find the marker, the ticket and the log
    // settled.
    session.ApplyResult(result);
    PvpLocalResume::MarkFinished();
    PvpTickets::SettleStakedTicket(result.match_id(), !session.IsDecided());
    PvpEventLog::LogGameEnd(result);
    rt::Log::Info("PvP MMR result: match={0} result={1} reason={2} my={3}->{4} delta={5}", result.match_id(),
                  result.result(), result.reason(), result.mmr_before(), result.mmr_after(),
                  result.mmr_delta());
    MatchResultReceived.Invoke(result);
}

void PvpNetManager::OnReconnect(const Srv::PvpReconnectResponse& answer) {
    if (leftMatch) return rt::Log::Warning("PvP ignore reconnect response after leaving match");
    // Set for a refusal too; reconnectSucceeded tells the two apart.
    reconnectAnswered = true;
    reconnectSucceeded = answer.code() == Srv::PVP_ERR_NONE;
    if (reconnectSucceeded) {
        // Logged before StopReconnect, while the routine that shows a retry loop was running is
        // still there to test. An answer without such a loop logs nothing.
        if (reconnectRoutine)
            rt::Log::Info("PvP reconnect success: match {0}, {1:F2}s after retry loop start", session.MatchId,
                          rt::Clock::RealTime() - reconnectStartedAt);
        StopReconnect();
        ResetRequestTracking();
        if (!session.Result) {   // the pairing would wipe it
            // The pairing goes first because it sets up the session that the state then fills; the
            // other way round it would wipe the state just taken.
            if (answer.has_match()) session.ApplyMatchFound(answer.match());
            if (answer.has_state()) TakeState(answer.state());
            StartHeartbeat();
        }
    }
    // Refusals reach the listeners as well, with the session left as it was.
    ReconnectReceived.Invoke(answer);
}

void PvpNetManager::OnLoadInfo(const Srv::PvpLoadInfoResponse& answer) {
    TrackResponse();
    // An answer without stats keeps the ones known before.
    if (answer.has_stats()) {
        const Srv::PvpPlayerStats& stats = answer.stats();
        // A new object replaces the old one instead of being written over it. The plain pointer
        // from PvpNet::MyStats may end with the old object, so it must not be kept across an
        // answer.
        MyStats = std::make_shared<Srv::PvpPlayerStats>(stats);
        rt::Log::Info(
            "PvP MMR load: my={0} tier={1}-{2} stars={3} win={4} lose={5} draw={6} streak={7} protect={8}",
            stats.mmr(), stats.tier_id(), stats.sub_tier(), stats.stars(), stats.total_wins(),
            stats.total_losses(), stats.total_draws(), stats.lose_streak(), stats.bot_protect_index());
    }
    LoadInfoReceived.Invoke(answer);
}

void PvpNetManager::OnHistory(const Srv::PvpHistoryResponse& answer) {
    // Any history answer proves that the link works, even one to a request the player made
    // himself, so the probe stops waiting and the weak mark is taken back.
    matchingProbePendingSince.reset();
    matchingWeak = false;
    HistoryReceived.Invoke(answer);
}
