#pragma once

#include <optional>
#include <vector>

#include "game/foundation/Event.h"
#include "game/protocol/DuelLimits.h"
#include "runtime/scene/Component.h"

namespace Srv {
class PvpGameState;
class PvpMatchResult;
class PvpReconnectResponse;
}   // namespace Srv

namespace PZ {

struct DuelLevel;
class GameView;
class Match;

/// The controller's side of a duel: fetches its levels, reports to its server, ends the play when the time is
/// up, watches the link, and leads to the result or out. `GameView` adds one to its object for a duel.
///
///     loading > playing > time up > [last kick] > finished > end sequence > result window
///     from each of them: left.   While playing or finished it may be frozen.
///
/// All waits are in real time, since the server's clock never stops. See docs/duels.md.
class DuelFlow : public rt::Component {
public:
    // Seconds
    static constexpr float PvPWeakSilenceSeconds = 2.5f;
    static constexpr float PvPDisconnectSilenceSeconds = DuelLimits::LostSilence;
    static constexpr float kRealPvPFinalActionFlightSeconds = 5;   // a kick this old may still score
    static constexpr float kRealPvPFinalActionWaitSeconds = 6;
    static constexpr float FallbackLevelWaitSeconds = 0.5f;

    /// The server may know of points that were made before a reconnect.
    static int GetPvPScoreForDisplay(int localTotal);

    // ---- Levels and time: DuelFlow.cpp ----

    /// Starts the match as soon as its first level is there.
    void Begin(GameView& controller, Match& scene);
    void EachFrame();
    void SendRealPvPReady();   // once
    void MarkRealPvPGameplayStarted();
    void OnRealPvPLevelStarted();
    /// Won or lost: on to the next one, or the final report.
    void OnLevelOver();
    bool IsTimeUp() const { return realPvPTimeUp; }

    // ---- The ways out: DuelFlow_End.cpp ----

    /// The server knows the duel no more, or it never began.
    void HandleRealPvPDisconnected();
    /// Pauses the match and asks whether he gives up.
    void AskToQuit();
    bool IsAskingToQuit() const;
    /// Resumes the match, unless another window or the server still holds it.
    void PlayOn();
    /// Closing the window costs what leaving does. So at first it asks.
    void NameTheLoss();
    /// The controller leaves, for whatever reason. A duel that he has not played to its end is given up.
    void OnLeaving();

private:
    rt::Routine CoRealPvPPrepareFirstLevel();
    rt::Routine CoRealPvPNextLevel();
    void ReportLevel();
    bool IsLevelWon() const;
    bool IsPastDeadline() const;
    void ResyncDeadline();
    void EndPlayAtDeadline();
    bool ShouldWaitRealPvPFinalAction() const;
    rt::Routine CoWaitRealPvPFinalAction();
    void ReportRealPvPFinalLevel();
    void ResendRealPvPFinalReports();
    void TakeControlsAway();
    void HoldPlay();
    /// The result has come, or the duel was left: nothing is watched or reported any more.
    bool IsOver() const { return realPvPDisconnected || realPvPEndSequenceStarted; }

    // The link: DuelFlow_Link.cpp
    void Paused(bool paused) override;
    void Focused(bool focused) override;
    void VerifyRealPvPOnResume();
    void EndVerifying();
    void OnPvpGameStateReceived(const Srv::PvpGameState& state);
    void OnPvpReconnectReceived(const Srv::PvpReconnectResponse& answer);
    void UpdateRealPvPLoadingNetwork();
    void ShowLoadingDisconnectDialog();
    void HideLoadingDisconnectDialog();
    void OnLoadingDisconnectRetry();
    void LeaveForAnotherDuel();
    void OnLoadingDisconnectBackHome();
    void UpdateRealPvPNetworkState();
    void EnsureSettlementDisconnectDialog();
    void EnterRealPvPFreeze();
    void ExitRealPvPFreeze();
    void OnDisconnectRetry();
    void OnDisconnectBackHome();
    /// No dialog, no freeze, nothing that waits for the link.
    void StopWatching();

    rt::Routine CoWaitPvPSettlementAfterTimeout();
    void HandleRealPvPTimeoutLoss() { HandleRealPvPDisconnected(); }
    void OnPvpMatchResultReceived(const Srv::PvpMatchResult& result);
    void OpenPvpDebriefing();
    void OpenPvpDebriefingWindow();
    rt::Routine CoOpenPvpDebriefingAfterAdTimeout();
    void ExitRealPvPBySettlement();
    void AskToWithdraw();
    void CancelBeforeKickOff();
    void LeaveBeforeKickOff();   // to the lobby
    void ReturnToPvpLobby();
    void LeaveRealPvPLocally();

    rt::Ref<GameView> view;
    rt::Ref<Match> match;
    std::vector<Common::Listening> listening;

    bool realPvPFirstLevelPrepared = false, realPvPReadySent = false, realPvPGameplayStarted = false;
    bool realPvPTimeUp = false, realPvPWaitingFinalAction = false;
    bool realPvPGameFinished = false;   // the final report is out, or there will be none
    bool realPvPEndSequenceStarted = false;
    bool realPvPDisconnected = false;   // left
    // The controller's counts when the level began
    int realPvPLevelStartScore = 0, realPvPLevelStartHeroGoals = 0, realPvPLevelStartHeroAssists = 0;
    float realPvPReportTimer = 0;   // game time

    bool realPvPLoadingDisconnectShown = false;
    std::optional<double> realPvPLoadingDownSince;
    bool realPvPVerifyingResume = false;              // paused until the server says that the duel goes on
    std::optional<double> realPvPFreezeCandidateAt;   // when the silence had become too long

    struct Freeze {
        double realPvPFreezeEnteredAt = 0;
        bool realPvPForceReconnectTried = false;
        bool realPvPAwaitingRetry = true;   // play never goes on before the player has asked for it
        int realPvPRecoverStateCount = 0;
    };
    std::optional<Freeze> freeze;
};

}   // namespace PZ
