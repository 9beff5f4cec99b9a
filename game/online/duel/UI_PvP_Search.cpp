// From the search to the match, and whatever ends a duel while the lobby is still there.
#include <cmath>

#include "game/avatar/light/CastPlaneShadow.h"
#include "game/duel/PvpLobbyLink.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/level/SceneSetting.h"
#include "game/net/link/ServerLink.h"
#include "game/online/duel/PvPMatchTimelinePlayer.h"
#include "game/online/duel/UI_PvP.h"
#include "game/online/duel/Win_PvPMatching.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Clock.h"
#include "runtime/ui/Canvas.h"

// --- Searching

void UI_PvP::StartMatch() {
    if (matching) return;
    // Checked before the ticket is touched, so a start without a link costs nothing. The
    // remembered action brings CompleteLobbyRetry back here.
    if (!ServerLink::IsConnectionAlive()) {
        pendingLobbyAction = LobbyPendingAction::Match;
        return EnsureLobbyCheckConnection();
    }
    // The order matters for a restarted search: its old ticket comes back before the new one is
    // taken, so it pays once and not twice.
    PvpTickets::RefundPendingMatchTicket();   // of a search that came to nothing
    PvpTickets::ConsumeMatchTicket();
    localMatchCancel = false;
    matching = true;
    // The lobby stays locked through search and splash; ReturnToIdle unlocks it.
    canvasGroup->isInteractable = false;
    UpdateChildWindowVisibility();
    SetMatchingWeakUi(true);
    OpenMatchingWindow();
    SendMatchRequest();
    EventLog::LogEvent("pvp_match_start");
    // LogSearchEnd measures from here, so a restarted search counts only its latest run.
    startTime = rt::Clock::RealTime();
}

// Used for the first request and for each resend. The old timer is stopped before a new one
// starts, so one timer at most is waiting for an answer.
void UI_PvP::SendMatchRequest() {
    matchAckTimeout.Stop();
    matchAckTimeout = StartCoroutine(CoMatchAckTimeout());
    PvpNet::StartMatch(PvpRuleVersion, PvpLevelPoolVersion);
}

rt::Routine UI_PvP::CoMatchAckTimeout() {
    co_await rt::RealSeconds(MatchAckTimeoutSeconds);
    // Emptied before the resend, because SendMatchRequest stops whatever this handle holds, and
    // that would be the routine now running.
    matchAckTimeout = {};
    const bool isReachable = ServerLink::IsServerReachable();
    rt::Log::Warning("PvP match request no ack in {0}s, {1}", int(MatchAckTimeoutSeconds),
                     isReachable ? "resend" : "waiting for reconnect");
    // A resend starts the timer anew, so requests repeat at this interval until something answers.
    // Without a reachable server no timer runs; the dialog's retry then restarts the search.
    isReachable ? SendMatchRequest() : EnsureLobbyCheckConnection();
}

/// A search that begins anew keeps its window.
void UI_PvP::OpenMatchingWindow() {
    // Returning here also keeps the two handlers below from being added twice to the same window.
    if (matchingWindow && matchingWindow->IsOpen()) return;
    matchingWindow = Common::ViewManager::Instance().OpenWindow<Win_PvPMatching>(
        Common::WindowID::Win_PvPMatching, {.alwaysMatchWidth = true});
    if (!matchingWindow) return;
    matchingWindow->OnCancel.Add(this, &UI_PvP::OnMatchingCancelledByPlayer);
    matchingWindow->OnMatchOver.Add(this, &UI_PvP::OnMatchSplashOver);
}

void UI_PvP::SetMatchingWeakUi(bool isOn) {
    Win_WeakConnection::SetMatchRoot(isOn);
    PvpNet::SetMatchingWeakProbe(isOn);
}

/// `type`: 0 given up, 1 a person is found, 2 the computer.
void UI_PvP::LogSearchEnd(int type) const {
    // Rounded up to whole seconds: a search of 12.2 s is logged as 13.
    const int seconds = static_cast<int>(std::ceil(rt::Clock::RealTime() - startTime));
    EventLog::LogEvent("pvp_match_finish", {{"time", seconds}, {"type", type}});
}

void UI_PvP::HandleMatchResponse(const Srv::PvpMatchResponse& answer) {
    matchAckTimeout.Stop();
    const int code = answer.code();
    // Neither of these two codes ends the search. ALREADY_QUEUED can follow a resend when the
    // first request did arrive.
    if (!matching || code == Srv::PVP_ERR_NONE || code == Srv::PVP_ERR_ALREADY_QUEUED) return;
    ReturnToIdle();
    // A code outside the enum is replaced by PVP_ERR_SERVER, so the text id is built from a known
    // number.
    Alert("pvp_match_failed",
          rt::Format("pvp_match_failed_{0}", Srv::PvpErrorCode_IsValid(code) ? code : Srv::PVP_ERR_SERVER));
}

void UI_PvP::HandleMatchSendFailed() {
    if (!matching) return;
    rt::Log::Warning("PvP start match send failed: not connected");
    matchAckTimeout.Stop();
    // matching is left on, so a successful retry leads to RestartSearch.
    EnsureLobbyCheckConnection();
}

void UI_PvP::OnMatchingCancelledByPlayer() {
    localMatchCancel = true;
    PvpNet::CancelMatch(0);
    ReturnToIdle();
}

/// Gives back a ticket that is still pending.
void UI_PvP::ReturnToIdle() {
    // The common way back from search, splash or found duel. Zeroing foundMatchId and splashActive
    // also turns away late callbacks: OnMatchSplashOver then loads nothing, and
    // OnRealPvPScenesLoaded refuses the scenes.
    matchAckTimeout.Stop();
    SetMatchingWeakUi(false);
    matching = splashActive = false;
    foundMatchId = 0;
    PvpTickets::RefundPendingMatchTicket();
    // The member is emptied before Close(), so code that runs during the closing finds no window
    // here.
    if (const auto window = std::exchange(matchingWindow, {})) window->Close();
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_QuitPvPConfirm);
    PvPMatchTimelinePlayer::UnloadIfAny();
    canvasGroup->isInteractable = !returningToMainMenu;
    UpdateChildWindowVisibility();
    Refresh();
}

void UI_PvP::Withdraw() {
    PvpNet::Withdraw();
    DropDuel();
}

/// For a duel that will never be played.
void UI_PvP::DropDuel() {
    // The dialog and the lobby's own state go first; LeaveMatch comes last, so whoever needs
    // something from the session must read it before calling this.
    ResolveCheckConnection();
    ReturnToIdle();
    PvpNet::LeaveMatch();
}

// --- Found

void UI_PvP::HandleMatchFound(const Srv::PvpMatchFound& match) {
    matchAckTimeout.Stop();
    if (match.match_id() == foundMatchId) return;   // the answer to a request that was sent twice
    // matching is also false once a duel has been found, so a second match with another id is
    // turned down here as well.
    if (!matching) {
        rt::Log::Warning("PvP ignore match found: matching already cancelled, match {0}", match.match_id());
        return PvpNet::CancelMatch(match.match_id());
    }
    matching = false;
    foundMatchId = match.match_id();
    SetMatchingWeakUi(false);
    ResolveCheckConnection();
    if (!PZ::GameDataEffective::SetupForRealPvP(&match, match.time_limit())) {   // the player has been told
        // The id must be sent before DropDuel, which sets foundMatchId back to 0.
        PvpNet::CancelMatch(foundMatchId);
        return DropDuel();
    }
    // Must come before ShowFound, which reads the opponent's name from GameDataEffective.
    if (match.opponent_is_bot())
        PZ::GameDataEffective::Now().PvPAIName = StringLoader::Instance().GetString("pvp_computer");
    // Set before the splash, as OnMatchSplashOver does nothing without it. If no window could be
    // opened, loading begins straight away.
    splashActive = true;
    OpenMatchingWindow();
    matchingWindow ? matchingWindow->ShowFound() : OnMatchSplashOver();
    LogSearchEnd(match.opponent_is_bot() ? 2 : 1);
}

void UI_PvP::OnMatchSplashOver() {
    // Reading and clearing in one step means one load for each splash, and none when ReturnToIdle
    // came first.
    if (!std::exchange(splashActive, false))
        return rt::Log::Warning("PvP splash over but match no longer active, skip scene load");
    const SceneHelper::Paths scenes{SceneSetting::GetStadiumbyLevel(PZ::CurrentMode().MatchSceneId),
                                    ScenePath::InGame};
    CastPlaneShadow::SetStatus(StadiumStatus::TargetStatus());
    const rt::Delegate<> giveUp(this, [this] {
        PvpNet::CancelMatch(0);
        DropDuel();
        Alert("pvp_match_failed", "pvp_match_failed_8");
    });
    // The callback keeps the match id of this load. If the lobby is gone or refuses the scenes,
    // their roots are switched off and the InGame scene is unloaded.
    SceneHelper::LoadScenesAsync(
        scenes,
        [lobby = rt::Ref<UI_PvP>(this), scenes, matchId = foundMatchId] {
            if (lobby && lobby->OnRealPvPScenesLoaded(scenes, matchId)) return;
            for (const std::string& path : scenes) SceneHelper::SetSceneRootActive(path, false);
            SceneHelper::UnLoadScene(ScenePath::InGame);
        },
        false, giveUp);
}

/// False when the duel has ended while its scenes were on their way: then the lobby stays.
bool UI_PvP::OnRealPvPScenesLoaded(const std::vector<std::string>& scenes, int64_t matchId) {
    // Suppose match 41 was loading, was dropped, and 42 has been found since: 41 differs from 42,
    // so the old load is refused without disturbing the new duel.
    if (foundMatchId != matchId) return false;
    // The id still fits but the session has closed, so the lobby has yet to be cleared.
    if (!PvpNet::Session().IsOpen()) {
        DropDuel();
        return false;
    }
    subscriptions.clear();   // the match listens from here on
    SceneHelper::ChangeScenes(scenes, {ScenePath::LevelTour}, PvPMatchTimelinePlayer::ScenePaths());
    if (StadiumStatus* ground = StadiumStatus::Instance()) ground->Switch();
    return true;
}

void UI_PvP::HandleGameState(const Srv::PvpGameState& state) {
    // Play has resumed or begun, so the reconnect dialog has nothing left to wait for.
    if (state.state() == Srv::PVP_MATCH_STATE_PLAYING && foundMatchId != 0) ResolveCheckConnection();
}

void UI_PvP::HandleNextLevel(const Srv::PvpNextLevelResponse& answer) {
    if (answer.code() != 0) rt::Log::Error("PvP RequestNextLevel failed: code {0}", answer.code());
}

// --- A result before the match has begun here

void UI_PvP::HandleMatchResult(const Srv::PvpMatchResult& result) {
    const bool hasOneLeft =
        result.reason() == Srv::PVP_END_ESCAPE || result.reason() == Srv::PVP_END_DISCONNECT;
    // Read and cleared together, so one cancel silences one result and not the next.
    const bool wasCancelled = std::exchange(localMatchCancel, false);
    if (result.result() == Srv::PVP_RESULT_NONE) {
        rt::Log::Info("PvP match voided before start: matchId={0} reason={1}", result.match_id(),
                      result.reason());
        // Fetched before DropDuel leaves the match.
        const char* whoWasGone = PvpNet::Session().WhoWasGone();
        DropDuel();
        if (hasOneLeft && !wasCancelled) Win_NoConnection::Show(whoWasGone, true);
        if (result.reason() == Srv::PVP_END_VOID) Alert("pvp_title", "pvp_server_failed");
        return;
    }
    // Must precede ReturnToIdle, which refunds a ticket that is still pending.
    PvpTickets::ConfirmPendingMatchTicket();   // it has counted
    ResolveCheckConnection();
    ReturnToIdle();
    if (hasOneLeft && result.result() == Srv::PVP_RESULT_WIN) Win_NoConnection::Show("oppo_left", true);
    OpenDebriefing();
}

void UI_PvP::OpenDebriefing() {
    const PvpSessionData& session = PvpNet::Session();
    // ClaimOpen stands last so that the claim on this match is made only when there is a result
    // and no debriefing is open yet.
    if (Common::ViewManager::Instance().IsWindowOpen(Common::WindowID::Win_PvPDebriefing) ||
        !session.Result || !PvpLobbyLink::ClaimOpen(session.MatchId))
        return;
    const AdsManager::Action open(this, &UI_PvP::OpenDebriefingWindow);
    // The same action serves both of the ad's callbacks and the case where no ad is shown, so each
    // path leads to the debriefing.
    if (!AdsManager::Instance().ShowInterstitialAd("pvp_end", PZ::ABTest::SimpleInterstitialFrequency(), open,
                                                   open))
        open();
}

void UI_PvP::OpenDebriefingWindow() {
    const char* id = Common::WindowID::Win_PvPDebriefing;
    // Asked again, because an ad may have run since OpenDebriefing checked.
    if (PvpNet::Session().Result && !Common::ViewManager::Instance().IsWindowOpen(id))
        OpenChildWindow(id, {}, true);
}
