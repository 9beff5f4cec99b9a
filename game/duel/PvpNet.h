#pragma once

#include "game/duel/PvpNetManager.h"

/// The door to the duel's server, for the lobby, the match and the developer's panel.
///
///     Common::Listening found(PvpNet::OnMatchFound(), this, &Lobby::ShowOpponent);
///     PvpNet::StartMatch(0, 0);
///
/// A request waits up to 3 s for the link and is then dropped. A match id of 0 means the session's.
class PvpNet {
public:
    static void Init() { Manager(); }
    static PvpSessionData& Session() { return Manager().session; }
    /// None until the server has told them once.
    static const Srv::PvpPlayerStats* MyStats() { return Manager().MyStats.get(); }

    static auto& OnMatchResponse() { return Manager().MatchResponseReceived; }
    static auto& OnMatchFound() { return Manager().MatchFoundReceived; }
    static auto& OnNextLevel() { return Manager().NextLevelReceived; }
    static auto& OnGameState() { return Manager().GameStateReceived; }
    static auto& OnMatchResult() { return Manager().MatchResultReceived; }   // once a duel
    static auto& OnReconnect() { return Manager().ReconnectReceived; }
    static auto& OnLoadInfo() { return Manager().LoadInfoReceived; }
    static auto& OnHistory() { return Manager().HistoryReceived; }   // the probe's answers too
    static auto& OnCheat() { return Manager().CheatReceived; }
    /// The server knows the duel no more. Whoever listens leaves it.
    static auto& OnReconnectTimedOut() { return Manager().ReconnectTimedOut; }
    static auto& OnMatchTimeoutLost() { return Manager().MatchTimeoutLost; }
    static auto& OnMatchSendFailed() { return Manager().MatchRequestSendFailed; }

    // ---- The lobby ----

    /// Forgets the duel before.
    static void StartMatch(int ruleVersion, int levelPoolVersion, std::span<const int> recentLevelIds = {}) {
        Manager().StartMatch(ruleVersion, levelPoolVersion, recentLevelIds);
    }
    static void CancelMatch(int64_t matchId = 0);
    /// Leaves a duel before its kick-off, and settles the ticket.
    static void Withdraw() { Manager().Withdraw(); }
    /// Somebody waits for him. Never true for long, nor without a link.
    static bool WithdrawingCosts() { return Manager().WithdrawingCosts(); }
    /// Waits up to 10 s for the link.
    static void LoadInfo() { Manager().LoadInfo(); }
    static void History(int count);
    static void CheatSetTier(int tier, int subTier, int stars);
    static void CheatResetData();

    // ---- The match ----

    static void Ready(int64_t matchId = 0);
    static void GameStarted();
    static void RequestNextLevel(int index);
    static void RequestNextLevel() { RequestNextLevel(Session().CachedLevelCount()); }
    static void SubLevelStart(int index, int levelId);
    static void SubLevelFinish(int index, int levelId, int levelScore, bool success, int heroGoals,
                               int heroAssists);
    static void ReportScore(int rawScore) { ReportScore(Session().TakeNextSeq(), rawScore); }
    static void ReportScore(int seq, int rawScore);
    static void GameFinish(int heroGoals, int heroAssists);
    static void Heartbeat();
    static void Escape();
    static void Reconnect(int64_t matchId = 0);
    /// Sends nothing. The session is emptied, and the duel's messages are ignored from now on.
    static void LeaveMatch() { Manager().LeaveMatch(); }

    // ---- The watch on the link ----

    /// Asks whether the duel still runs. False: there is nothing to ask, or it was asked just now.
    static bool VerifyAfterResume() { return Manager().VerifyAfterResume(); }
    /// Both open a new link and ask for the duel until it is answered; the first not while that is under way.
    static void EnsureReconnecting() { Manager().EnsureReconnecting(); }
    static void ReconnectNow() { Manager().ReconnectNow(); }
    static void ClearWeakNetwork() { Manager().ClearWeakNetwork(); }
    // Switching these two off is safe while the game ends.
    /// While held, a hint that shows stays.
    static void SetWeakHintHold(bool held) {
        if (held || PvpNetManager::Exists()) Manager().SetWeakHintHold(held);
    }
    static void SetMatchingWeakProbe(bool active) {
        if (active || PvpNetManager::Exists()) Manager().SetMatchingWeakProbe(active);
    }

private:
    static PvpNetManager& Manager() { return PvpNetManager::Instance(); }
};
