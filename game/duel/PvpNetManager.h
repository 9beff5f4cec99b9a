#pragma once

#include <map>
#include <optional>
#include <span>

#include "game/duel/PvpOpCode.h"
#include "game/duel/PvpSessionData.h"
#include "game/foundation/Event.h"
#include "game/foundation/Singleton.h"

namespace google::protobuf {
class Message;
}
namespace Common {
class GameMessage;
}
namespace Srv {
class PvpCheatResponse;
class PvpHistoryResponse;
class PvpLoadInfoResponse;
class PvpMatchResponse;
class PvpNextLevelResponse;
class PvpPlayerStats;
class PvpReconnectResponse;
}   // namespace Srv

/// The game's end of the duel protocol: hears every duel message, keeps the session up to date, tells the
/// listeners, and watches the link while a duel needs it. Made at first use; lives until the game ends.
///
/// Call it through `PvpNet`. See docs/duels.md.
class PvpNetManager : public MonoSingleton<PvpNetManager> {
public:
    static constexpr float WeakRequestSeconds = 2.5f;      // without an answer: the hint shows
    static constexpr float WeakRequestStaleSeconds = 10;   // the request is forgotten

    PvpSessionData session;
    std::shared_ptr<const Srv::PvpPlayerStats> MyStats;

    Common::Event<Srv::PvpMatchResponse> MatchResponseReceived;
    Common::Event<Srv::PvpMatchFound> MatchFoundReceived;
    Common::Event<Srv::PvpNextLevelResponse> NextLevelReceived;
    Common::Event<Srv::PvpGameState> GameStateReceived;
    Common::Event<Srv::PvpMatchResult> MatchResultReceived;
    Common::Event<Srv::PvpReconnectResponse> ReconnectReceived;
    Common::Event<Srv::PvpLoadInfoResponse> LoadInfoReceived;
    Common::Event<Srv::PvpHistoryResponse> HistoryReceived;
    Common::Event<Srv::PvpCheatResponse> CheatReceived;
    Common::Event<> ReconnectTimedOut, MatchTimeoutLost, MatchRequestSendFailed;
    Common::Event<bool> WeakNetworkChanged;

    // ---- PvpNetManager.cpp ----

    static void Send(PvpOpCode op, const google::protobuf::Message& message);
    static void SendIgnoreFail(PvpOpCode op, const google::protobuf::Message& message);
    void StartMatch(int ruleVersion, int levelPoolVersion, std::span<const int> recentLevelIds);
    void LoadInfo();
    void LeaveMatch();
    void Withdraw();
    bool WithdrawingCosts() const;

    // ---- PvpNetManager_Watch.cpp ----

    bool VerifyAfterResume();
    void EnsureReconnecting();
    void ReconnectNow();
    void ClearWeakNetwork();
    void SetWeakHintHold(bool held) { weakHintHold = held; }
    void SetMatchingWeakProbe(bool active);

private:
    void Initial() override;
    void Update() override;
    void Paused(bool paused) override;
    void Focused(bool focused) override;
    void Quitting() override;
    void Destroyed() override;

    void OnMessage(const Common::GameMessage& message);
    void OnMatchResponse(const Srv::PvpMatchResponse& answer);
    void OnMatchFound(const Srv::PvpMatchFound& found);
    void OnNextLevel(const Srv::PvpNextLevelResponse& answer);
    void OnGameState(const Srv::PvpGameState& state);
    void OnMatchResult(const Srv::PvpMatchResult& result);
    void OnReconnect(const Srv::PvpReconnectResponse& answer);
    void OnLoadInfo(const Srv::PvpLoadInfoResponse& answer);
    void OnHistory(const Srv::PvpHistoryResponse& answer);
    void TakeState(const Srv::PvpGameState& state);
    void ForgetMatch();
    void SendLoadInfo();
    rt::Routine CoLoadInfoWhenConnected();
    rt::Routine CoRetryNextLevel(int index);

    void TrackRequest();
    void TrackResponse() { lastRequestRealtime.reset(); }
    void ResetRequestTracking();
    void SetWeakNetwork(bool weak, bool force);
    void UpdateMatchingWeakProbe();

    /// The duel goes on at the server, and the player is still in it.
    bool IsInMatch() const { return !leftMatch && session.Active() && !session.IsSettled(); }
    void StartHeartbeat();
    void StopHeartbeat() { heartbeatRoutine.Stop(); }
    void StopReconnect() { reconnectRoutine.Stop(); }
    rt::Routine CoHeartbeat();
    rt::Routine CoReconnect();
    rt::Routine CoAskForMatch(int64_t matchId);
    rt::Routine CoVerify();
    void NotifyMatchTimeoutLost();

    bool leftMatch = false;   // until the next match request: messages of the duel are ignored
    rt::RoutineHandle heartbeatRoutine, reconnectRoutine;
    rt::RoutineHandle verifyingAlive, loadInfoPending;
    std::map<int, rt::RoutineHandle> levelRetries;   // by index in this duel
    bool reconnectAnswered = false, reconnectSucceeded = false;
    double reconnectStartedAt = 0, lastVerifyRealtime = -100;

    std::optional<double> lastRequestRealtime;   // of the request that waits for its answer
    bool weakNetwork = false, weakHintHold = false;
    bool matchingWeakProbeActive = false, matchingWeak = false;
    double matchingProbeNextAt = 0;
    std::optional<double> matchingProbePendingSince;
};
