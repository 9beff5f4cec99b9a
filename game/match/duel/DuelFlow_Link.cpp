// What a duel does when its server falls silent: before the kick-off, in play, and after an absence.
#include "game/duel/PvpLobbyLink.h"
#include "game/duel/PvpNet.h"
#include "game/duel/Win_CheckConnection.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/duel/DuelFlow.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/net/link/ServerLink.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Profile.h"

namespace PZ {
namespace {

// Seconds
constexpr double freshState = PvpSessionData::FreshState;
constexpr float freezeConfirmation = 0.6f;   // for the states that wait behind a long frame
// The first counts from the start of a freeze, the second from the moment the link was found down
// during loading.
constexpr float forcedReconnectAfter = 1, loadingDownLimit = 5;

/// Right after an absence every link looks dead.
bool CanJudgeLink() {
    // For the first two seconds after a resume no verdict is given, so the link has time to come
    // back.
    return !ServerLink::IsAppSuspended() && ServerLink::SecondsSinceResume() >= 2;
}

bool IsLinkDown() {
    // Either sign is enough: the device has no network, or the connection itself is dead.
    return rt::Profile::NetworkNow() == rt::Profile::Network::None || !ServerLink::IsConnectionAlive();
}

double SilenceOfServer() {
    return PvpNet::Session().SecondsSinceStateRealtime();
}

}   // namespace

// ---- What the server says ----

void DuelFlow::OnPvpGameStateReceived(const Srv::PvpGameState& state) {
    // States of another match, or of a session that is not in play, must not move the deadline or
    // end a freeze.
    if (realPvPGameFinished || state.match_id() != PvpNet::Session().MatchId ||
        !PvpNet::Session().IsPlaying())
        return;
    // The count must reach 2, so one late state does not end the freeze. While his retry is
    // awaited nothing is counted, because the test before the increment fails.
    if (freeze && !freeze->realPvPAwaitingRetry && ++freeze->realPvPRecoverStateCount == 2)
        ExitRealPvPFreeze();
    ResyncDeadline();
}

void DuelFlow::OnPvpReconnectReceived(const Srv::PvpReconnectResponse& answer) {
    const PvpSessionData& session = PvpNet::Session();
    if (IsOver() || answer.code() != Srv::PVP_ERR_NONE || !session.IsOpen()) return;
    // The dialog was up and the duel has still not begun, so the answer is used to leave for the
    // lobby and not to go on loading.
    if (realPvPLoadingDisconnectShown && session.IsWaiting()) return LeaveForAnotherDuel();
    // If a freeze is on as well, PlayOn refuses here, and the resume comes from ExitRealPvPFreeze
    // on the next line.
    EndVerifying();
    if (freeze && !freeze->realPvPAwaitingRetry) ExitRealPvPFreeze();
    // With no level prepared there is no level start to repeat.
    if (!realPvPFirstLevelPrepared) return;
    if (answer.has_state() && session.IsRunning()) ResyncDeadline();
    rt::Log::Info("RealPvP reconnect, resend SubLevelStart index={0} levelId={1}", MatchLevels::LevelIndex(),
                  MatchLevels::CurrentLevelId());
    // The server may have missed what was sent while the link was down. The level start goes
    // first, then the final reports that belong to it.
    PvpNet::SubLevelStart(MatchLevels::LevelIndex(), MatchLevels::CurrentLevelId());
    ResendRealPvPFinalReports();
}

// ---- After an absence ----

void DuelFlow::Paused(bool paused) {
    if (!paused) VerifyRealPvPOnResume();
}

void DuelFlow::Focused(bool focused) {
    if (focused) VerifyRealPvPOnResume();
}

void DuelFlow::VerifyRealPvPOnResume() {
    if (realPvPGameFinished || !realPvPGameplayStarted) return;
    // No check is needed if the last state is fresh by UTC and the server is in reach. One of the
    // two alone is not enough.
    if (PvpNet::Session().SecondsSinceStateUtc() <= freshState && ServerLink::IsServerReachable()) return;
    // Play is paused only if a check was really started. Otherwise no answer would come to end the
    // pause through EndVerifying.
    if (!PvpNet::VerifyAfterResume()) return;
    realPvPVerifyingResume = true;
    match->Pause();
}

void DuelFlow::EndVerifying() {
    // The flag is cleared before PlayOn, which refuses while it is set. Without a running check
    // nothing happens.
    if (std::exchange(realPvPVerifyingResume, false)) PlayOn();
}

// ---- Before the kick-off ----

void DuelFlow::UpdateRealPvPLoadingNetwork() {
    const double now = rt::Clock::RealTime();
    // Any break starts the count anew. Down at 10 s, up at 14 s and down again at 15 s brings the
    // dialog at 20 s, not at 15 s.
    if (realPvPGameplayStarted || realPvPLoadingDisconnectShown || !CanJudgeLink() || !IsLinkDown())
        return realPvPLoadingDownSince.reset();
    if (!realPvPLoadingDownSince) realPvPLoadingDownSince = now;
    if (now - *realPvPLoadingDownSince < loadingDownLimit) return;
    rt::Log::Warning("RealPvP: loading disconnected for 5s, show dialog");
    ShowLoadingDisconnectDialog();
}

void DuelFlow::ShowLoadingDisconnectDialog() {
    // The order matters: once the duel is over the flag is left alone. Otherwise the exchange lets
    // just the first call through.
    if (IsOver() || std::exchange(realPvPLoadingDisconnectShown, true)) return;
    rt::Log::Warning("RealPvP: loading disconnect, show dialog");
    Win_CheckConnection::SetMatchRoot(true);   // above the search's window, which still covers the pitch
    Win_CheckConnection::Show({this, &DuelFlow::OnLoadingDisconnectBackHome},
                              {this, &DuelFlow::OnLoadingDisconnectRetry});
    // Reconnecting starts at once and does not wait for a button.
    PvpNet::EnsureReconnecting();
}

void DuelFlow::HideLoadingDisconnectDialog() {
    // Hides the dialog only if loading put it up, so a dialog of the freeze is not touched from
    // here.
    if (std::exchange(realPvPLoadingDisconnectShown, false)) Win_CheckConnection::Hide();
}

/// The server's answer leads to the lobby, also without him.
void DuelFlow::OnLoadingDisconnectRetry() {
    rt::Log::Info("RealPvP: loading disconnect retry -> wait online, then pvp lobby");
    PvpNet::ReconnectNow();
}

void DuelFlow::LeaveForAnotherDuel() {
    // Chosen before leaving, while the session can still tell whose line was lost. Both calls to
    // this method come with the loading dialog up, so CancelBeforeKickOff also gives the ticket
    // back.
    PvpLobbyLink::Now().PendingToast = PvpNet::Session().WasCutOff ? "own_line_gone" : "pvp_match_failed_8";
    LeaveBeforeKickOff();
}

void DuelFlow::OnLoadingDisconnectBackHome() {
    rt::Log::Info("RealPvP: loading disconnect -> main menu");
    CancelBeforeKickOff();
    LeaveRealPvPLocally();
}

// ---- In play ----

void DuelFlow::UpdateRealPvPNetworkState() {
    const double now = rt::Clock::RealTime();
    if (freeze) {
        // One forced reconnect for each freeze. Entered at 50.0 s, a call at 50.9 s returns
        // without touching the flag, the first call from 51.0 s on sets it and reconnects, and
        // later ones find it set.
        if (now - freeze->realPvPFreezeEnteredAt < forcedReconnectAfter ||
            std::exchange(freeze->realPvPForceReconnectTried, true))
            return;
        rt::Log::Warning(
            "RealPvP: still no state after freeze, force reconnect (silence {0:F1}s reachable {1})",
            SilenceOfServer(), ServerLink::IsServerReachable());
        return PvpNet::EnsureReconnecting();
    }
    const PvpSessionData& session = PvpNet::Session();
    // Before the first state there is nothing to measure silence from.
    if (!realPvPGameplayStarted || realPvPGameFinished || !session.IsPlaying() || !session.StateReceivedAt ||
        !CanJudgeLink())
        return;
    SilenceOfServer() >= PvPWeakSilenceSeconds ? Win_WeakConnection::Show() : Win_WeakConnection::Hide();
    if (SilenceOfServer() < PvPDisconnectSilenceSeconds) return realPvPFreezeCandidateAt.reset();
    if (!realPvPFreezeCandidateAt) realPvPFreezeCandidateAt = now;
    // Silence past the limit must last 0.6 s more. If the limit is passed at 20.0 s, the freeze
    // comes at 20.6 s at the earliest, and a state handled in between calls it off.
    if (now - *realPvPFreezeCandidateAt >= freezeConfirmation) EnterRealPvPFreeze();
}

/// When the time is up nothing else would notice a dead link.
void DuelFlow::EnsureSettlementDisconnectDialog() {
    const PvpSessionData& session = PvpNet::Session();
    // A final action that is still awaited goes first, and a dialog or freeze already on is not
    // doubled.
    if (IsOver() || freeze || realPvPWaitingFinalAction || Win_CheckConnection::IsShowing()) return;
    if (!session.IsOpen() || !(session.IsFinishing() || realPvPTimeUp || IsPastDeadline()) || !CanJudgeLink())
        return;
    // A dead link is enough by itself. With a link that seems alive, the silence must reach the
    // limit, but here without the extra 0.6 s.
    if (!IsLinkDown() && SilenceOfServer() < PvPDisconnectSilenceSeconds) return;
    rt::Log::Warning("RealPvP: ended with network down, show dialog (silence {0:F1}s)", SilenceOfServer());
    EnterRealPvPFreeze();
}

void DuelFlow::EnterRealPvPFreeze() {
    // Set before the windows change, so that a PlayOn on the way finds the freeze and does not
    // resume.
    freeze = Freeze{.realPvPFreezeEnteredAt = rt::Clock::RealTime()};
    realPvPFreezeCandidateAt.reset();
    rt::Log::Warning("RealPvP: enter disconnect state (silence {0:F1}s reachable {1} alive {2})",
                     SilenceOfServer(), ServerLink::IsServerReachable(), ServerLink::IsConnectionAlive());
    Win_WeakConnection::Hide();
    Win_CheckConnection::Show({this, &DuelFlow::OnDisconnectBackHome}, {this, &DuelFlow::OnDisconnectRetry});
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_InGameSettingSimple, false);
    // A swipe begun before the freeze must not turn into a kick.
    match->ballDestInput->CancelSwipe();
    match->SetFreezeSimulation(true);
    view->HideButtons(false, false);
    view->SetPvPInfoVisible(true);
}

void DuelFlow::ExitRealPvPFreeze() {
    rt::Log::Info("RealPvP: connection recovered, resume match (silence {0:F1}s)", SilenceOfServer());
    // Clears the freeze, which PlayOn would otherwise take as a reason to stay paused.
    StopWatching();
    PlayOn();
    // After time-up no further kick is to be chosen, so the buttons stay hidden.
    if (!realPvPTimeUp) view->ShowButtons(false);
}

void DuelFlow::OnDisconnectRetry() {
    rt::Log::Info("RealPvP: retry reconnect from disconnect dialog");
    if (!freeze) return;
    // From here on states and reconnect answers may end the freeze again.
    freeze->realPvPAwaitingRetry = false;
    // The link may have recovered while the dialog stood. With a fresh state he plays on at once,
    // without another reconnect.
    if (ServerLink::IsConnectionAlive() && PvpNet::Session().IsPlaying() && SilenceOfServer() < freshState)
        ExitRealPvPFreeze();
    else
        PvpNet::ReconnectNow();
}

void DuelFlow::OnDisconnectBackHome() {
    rt::Log::Warning("RealPvP: leave during disconnect state, server judges loss");
    // The match id is noted before leaving, because OnLeaving lets go of the session.
    PvpLobbyLink::Now().LeftCutOff = PvpNet::Session().MatchId;
    LeaveRealPvPLocally();
}

// Clears freeze, check and dialogs, but does not resume the match. The result and OnLeaving want
// it to stay still, and ExitRealPvPFreeze calls PlayOn itself.
void DuelFlow::StopWatching() {
    HideLoadingDisconnectDialog();
    freeze.reset();
    realPvPVerifyingResume = false;
    match->SetFreezeSimulation(false);
    Win_CheckConnection::Hide();
    Win_WeakConnection::Hide();
}

}   // namespace PZ
