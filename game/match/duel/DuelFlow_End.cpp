// The result of a duel, and every other way out of it.
#include <algorithm>

#include "game/duel/PvpEventLog.h"
#include "game/duel/PvpLobbyLink.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/WaitUpTo.h"
#include "game/duel/Win_CheckConnection.h"
#include "game/duel/Win_QuitPvPConfirm.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/OfferTables.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/duel/DuelFlow.h"
#include "game/match/reports/MatchEventLog.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchEnding.h"
#include "game/net/link/ServerLink.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"

namespace PZ {
namespace {

// The first bounds the wait for a late result after time-up, the second the wait for an advert to
// call back.
constexpr float settlementWait = 6, longestAdvert = 30;   // s

/// The duel may have gone on since he was asked first.
Win_QuitPvPConfirm* AskAnew(Common::OpenOptions options) {
    Common::ViewManager& windows = Common::ViewManager::Instance();
    const auto* before = Win_QuitPvPConfirm::Current();
    // Read before the old window closes, so that a question marked by NameTheLoss keeps its mark
    // when it is asked again. With no question open the mark starts as false.
    const bool endsGame = before && before->endsGame;
    windows.CloseWindow(Common::WindowID::Win_QuitPvPConfirm, false);
    auto* question =
        windows.OpenWindow<Win_QuitPvPConfirm>(Common::WindowID::Win_QuitPvPConfirm, std::move(options));
    // The window may fail to open. The callers then get null and must do without it.
    if (question) question->endsGame = endsGame;
    return question;
}

bool IsDebriefingOpen() {
    return Common::ViewManager::Instance().IsWindowOpen(Common::WindowID::Win_PvPDebriefing);
}

// Without a start time the plain frequency from the A/B test counts. Otherwise it depends on the
// seconds since the start, held at 1 or more: a start at 100 and a clock at 280 give 180.
float AdvertFrequencyAfterDuel() {
    const float start = MatchEventLog::StartTime();
    if (start <= 0) return ABTest::SimpleInterstitialFrequency();
    const float played = std::max(static_cast<float>(rt::Clock::RealTime()) - start, 1.f);
    return static_cast<float>(GameData::GetIVFrequencyFactor(played));
}

}   // namespace

// ---- The result ----

rt::Routine DuelFlow::CoWaitPvPSettlementAfterTimeout() {
    PvpNet::VerifyAfterResume();   // a result that was missed comes again with the answer
    co_await WaitUpTo(settlementWait, [this] { return IsOver(); });
    if (IsOver()) co_return;
    const bool isOnline = !Win_CheckConnection::IsShowing() && ServerLink::IsServerReachable();
    // With the server in reach, or the session settled, more waiting brings nothing, so the loss
    // is handled here. In the other case the duel stays open and the reconnect may still bring the
    // result.
    if (isOnline || PvpNet::Session().IsSettled()) co_return HandleRealPvPTimeoutLoss();
    rt::Log::Warning("RealPvP: settlement pending while offline, keep reconnecting");
    PvpNet::EnsureReconnecting();
}

// A voided match gives the ticket back and goes straight to the lobby. Any other result uses the
// ticket up and leads through the end timeline to the debriefing. Once the duel is over, a further
// result is dropped.
void DuelFlow::OnPvpMatchResultReceived(const Srv::PvpMatchResult& result) {
    if (IsOver()) return;
    const bool hasSomebodyLeft =
        result.reason() == Srv::PVP_END_ESCAPE || result.reason() == Srv::PVP_END_DISCONNECT;
    if (result.result() == Srv::PVP_RESULT_NONE) {
        rt::Log::Info("RealPvP match voided: matchId={0} reason={1}", result.match_id(), result.reason());
        PvpTickets::RefundPendingMatchTicket();
        if (hasSomebodyLeft) PvpLobbyLink::Now().PendingToast = PvpNet::Session().WhoWasGone();
        PvpLobbyLink::Now().HasServerFailed = result.reason() == Srv::PVP_END_VOID;
        return ReturnToPvpLobby();
    }
    if (result.result() == Srv::PVP_RESULT_LOSS && result.reason() == Srv::PVP_END_DISCONNECT)
        rt::Log::Info("RealPvP: match judged as disconnect loss, show settlement");

    // Set before the clean-up, because PlayOn, the resume check and the state handler all look at
    // realPvPGameFinished and must not set play going again.
    realPvPEndSequenceStarted = realPvPGameFinished = true;
    // Must come before OpenPvpDebriefing, which may start the advert timeout on this same object.
    // The other way round that timeout would be stopped too.
    StopAllCoroutines();
    StopWatching();
    // After StopWatching, which lifts the freeze of the simulation.
    HoldPlay();
    view->SetPvPInfoVisible(false);
    PvpTickets::ConfirmPendingMatchTicket();   // also when its kick-off was never heard of
    GameView::CloseLoadingWindows();
    PvpLobbyLink::Now().UnloadTimeline();
    if (result.result() == Srv::PVP_RESULT_WIN && hasSomebodyLeft) Win_NoConnection::Show("oppo_left", true);
    // A result can come while the first level is still being prepared. The end timeline is then
    // left out and the debriefing opens at once.
    if (realPvPFirstLevelPrepared)
        view->ending->TriggerRealPvPEndTimeline({this, &DuelFlow::OpenPvpDebriefing});
    else
        OpenPvpDebriefing();
}

void DuelFlow::OpenPvpDebriefing() {
    const PvpSessionData& session = PvpNet::Session();
    // The claim comes last, so it is not asked for while the window is open or the result is
    // absent.
    if (IsDebriefingOpen() || !session.Result || !PvpLobbyLink::ClaimOpen(session.MatchId)) return;
    const rt::Delegate<> open(this, &DuelFlow::OpenPvpDebriefingWindow);
    // Both callbacks lead to the same opening, and OpenPvpDebriefingWindow ignores a second call
    // while the window is up. If no advert is shown, the debriefing opens right away.
    if (AdsManager::Instance().ShowInterstitialAd("pvp_end", AdvertFrequencyAfterDuel(), open, open))
        StartCoroutine(CoOpenPvpDebriefingAfterAdTimeout());
    else
        open();
}

// Covers an advert that never calls back: after 30 s the debriefing opens anyway. If it is open
// sooner, the wait ends and nothing more happens.
rt::Routine DuelFlow::CoOpenPvpDebriefingAfterAdTimeout() {
    co_await WaitUpTo(longestAdvert, IsDebriefingOpen);
    if (IsDebriefingOpen()) co_return;
    rt::Log::Warning("RealPvP: pvp_end interstitial callback timeout, open debriefing anyway");
    OpenPvpDebriefingWindow();
}

void DuelFlow::OpenPvpDebriefingWindow() {
    // The lobby link gets the first try. The window is opened from here only if that returns
    // false.
    if (IsDebriefingOpen() || !PvpNet::Session().Result || PvpLobbyLink::Now().TryOpenPvpDebriefing()) return;
    // If the debriefing cannot open, the lobby is the way out, or he would be left on a finished
    // pitch.
    if (!Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_PvPDebriefing,
                                                    {.alwaysMatchWidth = true}))
        ReturnToPvpLobby();
}

// ---- Other ways out ----

void DuelFlow::HandleRealPvPDisconnected() {
    if (IsOver()) return;
    // Before play begins, the first call shows the loading dialog. A later one, with the dialog up
    // and the server in reach, gives this duel up and goes to the lobby.
    if (!realPvPGameplayStarted)
        return realPvPLoadingDisconnectShown && ServerLink::IsServerReachable()
                   ? LeaveForAnotherDuel()
                   : ShowLoadingDisconnectDialog();
    // Taken before LeaveMatch, since it describes the session as it was and chooses between lobby
    // and main menu at the end.
    const bool hasBegun = !PvpNet::Session().IsWaiting();
    rt::Log::Warning("RealPvP: match no longer exists ({0}), return to {1}",
                     hasBegun ? "in match" : "before start", hasBegun ? "pvp lobby" : "main menu");
    PvpTickets::RefundPendingMatchTicket();
    PvpNet::LeaveMatch();   // there is nothing to give up
    hasBegun ? ReturnToPvpLobby() : LeaveRealPvPLocally();
}

void DuelFlow::AskToQuit() {
    if (realPvPTimeUp || IsOver()) return;
    Common::WindowBase* question =
        AskAnew({.parameter = rt::Delegate<>(this, &DuelFlow::ExitRealPvPBySettlement)});
    match->Pause();   // only now: the end of an older question lets play go on
    // Runs however the question is closed. PlayOn then decides whether anything else still holds
    // the match.
    const rt::Delegate<> playOn(this, [this] {
        GameDataEffective::Now().PvPQuit = false;
        PlayOn();
    });
    // Without a window no close event would come and the match would stay paused, so play goes on
    // at once.
    question ? question->OnWindowClose.Add(playOn) : playOn();
}

bool DuelFlow::IsAskingToQuit() const {
    return Win_QuitPvPConfirm::Current();
}

void DuelFlow::PlayOn() {
    // Several things can hold the match at the same time, and it resumes only when none is left.
    // Whoever lets go must therefore clear his own flag first, as EndVerifying and
    // ExitRealPvPFreeze do.
    const bool isPausedByPlayer = IsAskingToQuit() || Common::ViewManager::Instance().IsWindowOpen(
                                                          Common::WindowID::Win_InGameSettingSimple);
    if (!isPausedByPlayer && !realPvPVerifyingResume && !freeze && !realPvPGameFinished) match->Resume();
}

void DuelFlow::NameTheLoss() {
    const bool isRunning = PvpNet::Session().IsRunning();
    // Before the kick-off the question is asked only if withdrawing costs something. In a freeze,
    // or with a question already open, nothing is added.
    if (IsOver() || freeze || IsAskingToQuit() || !(isRunning || PvpNet::WithdrawingCosts())) return;
    isRunning ? AskToQuit() : AskToWithdraw();
    // The window may not have opened, and Current would then be null below.
    if (!IsAskingToQuit()) return;
    Win_QuitPvPConfirm::Current()->endsGame = true;
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_InGameSettingSimple, false);
    rt::AppLife::KeepOpen();
}

void DuelFlow::ExitRealPvPBySettlement() {
    if (IsOver()) return;
    rt::Log::Info("RealPvP: quit by escape, return to pvp lobby directly");
    // The surrender is not sent here. OnLeaving sends it if the session is still open and no
    // result has come.
    ReturnToPvpLobby();
    SoundEffect::Instance().Mute(false);
}

/// The duel goes on to its kick-off behind the question.
void DuelFlow::AskToWithdraw() {
    AskAnew({.parameter = rt::Delegate<>(this, &DuelFlow::LeaveBeforeKickOff), .alwaysMatchWidth = true});
}

void DuelFlow::CancelBeforeKickOff() {
    if (realPvPLoadingDisconnectShown)
        PvpTickets::RefundPendingMatchTicket();   // whatever the link is by now
    PvpNet::Withdraw();
}

void DuelFlow::LeaveBeforeKickOff() {
    CancelBeforeKickOff();
    ReturnToPvpLobby();
}

void DuelFlow::ReturnToPvpLobby() {
    GameDataEffective::Now().PvPQuit = false;
    // The second argument chooses the goal: true for the lobby, false for the main menu in
    // LeaveRealPvPLocally.
    view->Back2Levels(false, true);
}

void DuelFlow::LeaveRealPvPLocally() {
    GameDataEffective::Now().PvPQuit = false;
    view->Back2Levels(false, false);
}

void DuelFlow::OnLeaving() {
    // Must be checked before the flag is set below and before LeaveMatch. A duel that already has
    // its result is not given up again.
    if (PvpNet::Session().IsOpen() && !realPvPGameFinished) {
        PvpEventLog::LogGameEndQuit();
        PvpNet::Escape();
    }
    // Set before the question closes, since its close handler calls PlayOn, which must not resume
    // a match that is being left.
    realPvPGameFinished = realPvPDisconnected = true;
    StopAllCoroutines();
    StopWatching();
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_QuitPvPConfirm, false);
    PvpNet::LeaveMatch();
    PvpLobbyLink::Now().UnloadTimeline();
    SoundEffect::Instance().StopEnvironment();
}

}   // namespace PZ
