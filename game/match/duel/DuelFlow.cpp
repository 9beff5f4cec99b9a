// The levels of a duel, its reports, and its clock.
#include "game/match/duel/DuelFlow.h"

#include <algorithm>
#include <cmath>

#include "game/duel/PvpFallbackLevels.h"
#include "game/duel/PvpNet.h"
#include "game/duel/PvpTickets.h"
#include "game/duel/WaitUpTo.h"
#include "game/duel/Win_WeakConnection.h"
#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"

namespace PZ {
namespace {

constexpr float firstLevelsWait = 5, scoreReportInterval = 0.5f, longestDrift = 0.3f;   // s

/// Asks for each index once.
void PrefetchRealPvPLevel(int index) {
    int& requested = GameDataEffective::Now().RealPvPRequestedIndex;
    // The stored value is the next index still to be asked for. At 2, a call for 1 does nothing,
    // while a call for 2 sends the request and makes it 3. Indexes must therefore be asked for in
    // rising order, as a skipped one would be refused later.
    if (index < requested) return;
    requested = index + 1;
    rt::Log::Info("RealPvP prefetch level: index={0}", index);
    PvpNet::RequestNextLevel(index);
}

// Picks a level from the local list by the tier of the match, at least 1 even if there is no match
// info. Returns nothing if the list has no playable level, and callers must cope with that.
std::optional<DuelLevel> BuildFallbackPvPLevel(int index) {
    const PvpSessionData& session = PvpNet::Session();
    const int tier = std::max(session.MatchInfo ? session.MatchInfo->match_tier() : 1, 1);
    const std::optional<int> id = PvpFallbackLevels::Pick(tier);
    if (!id || !PvpFallbackLevels::IsPlayable(*id)) {
        rt::Log::Error("RealPvP: fallback level not found, index={0} tier={1}", index, tier);
        return std::nullopt;
    }
    GameDataEffective::Now().MarkRealPvPLevelConsumed(index);
    rt::Log::Warning("RealPvP: use fallback level index={0} levelId={1} tier={2} remaining={3}ms", index, *id,
                     tier, session.RemainingMsNow());
    return DuelLevel{index, *id};
}

bool TakeQueuedLevel(std::optional<DuelLevel>& level) {
    // Dequeues only while nothing is held. The waits below poll this again and again, and without
    // the check they could swallow the level after the one wanted.
    if (!level) level = GameDataEffective::Now().TryDequeueRealPvPLevel();
    return level.has_value();
}

}   // namespace

int DuelFlow::GetPvPScoreForDisplay(int localTotal) {
    return std::max(localTotal, PvpNet::Session().MyTrustedScore);
}

void DuelFlow::Begin(GameView& controller, Match& scene) {
    view = controller;
    match = scene;
    // The subscriptions are in place before the coroutine starts. What came earlier is looked up
    // in the session there.
    listening.emplace_back(PvpNet::OnMatchResult(), this, &DuelFlow::OnPvpMatchResultReceived);
    listening.emplace_back(PvpNet::OnGameState(), this, &DuelFlow::OnPvpGameStateReceived);
    listening.emplace_back(PvpNet::OnReconnectTimedOut(), this, &DuelFlow::HandleRealPvPDisconnected);
    listening.emplace_back(PvpNet::OnMatchTimeoutLost(), this, &DuelFlow::HandleRealPvPTimeoutLoss);
    listening.emplace_back(PvpNet::OnReconnect(), this, &DuelFlow::OnPvpReconnectReceived);
    if (IsAskingToQuit()) AskToWithdraw();   // the lobby has asked, and is gone
    StartCoroutine(CoRealPvPPrepareFirstLevel());
}

// ---- Levels ----

rt::Routine DuelFlow::CoRealPvPPrepareFirstLevel() {
    co_await rt::NextFrame();
    // While the scenes loaded, the duel may have ended without anybody here to hear it.
    if (!PvpNet::Session().Active()) co_return ReturnToPvpLobby();
    // A result that arrived during loading is handled as if it had come just now.
    if (const auto result = PvpNet::Session().Result) co_return OnPvpMatchResultReceived(*result);

    std::optional<DuelLevel> first;
    // A level that is already queued is taken at once. Otherwise index 0 is requested, unless that
    // has been done before.
    if (!TakeQueuedLevel(first)) PrefetchRealPvPLevel(0);
    co_await WaitUpTo(firstLevelsWait, [&] { return TakeQueuedLevel(first); });
    // The local substitute is for a server that answered with a level this client does not know.
    // Plain silence leads to the disconnect dialog instead.
    if (!first && PvpNet::Session().WasOfferedUnknownLevel) first = BuildFallbackPvPLevel(0);
    if (!first) {
        rt::Log::Warning("RealPvP: wait first level timeout/failed");
        co_return ShowLoadingDisconnectDialog();
    }
    rt::Log::Info("RealPvP first level: index={0} levelId={1}", first->index, first->levelId);
    PrefetchRealPvPLevel(1);
    // Gives the second level a head start but does not insist on it: the match begins after five
    // seconds either way. The level stays in the queue for `CoRealPvPNextLevel`.
    co_await WaitUpTo(firstLevelsWait, [] { return !GameDataEffective::Now().RealPvPLevelQueue.empty(); });

    GameDataEffective::Now().Scene->Levels = {first->levelId};
    // Opens the deadline check: before this, `IsPastDeadline` is false whatever the clock says.
    realPvPFirstLevelPrepared = true;
    view->RestartGame(true);
}

void DuelFlow::SendRealPvPReady() {
    if (std::exchange(realPvPReadySent, true)) return;
    rt::Log::Info("RealPvP send ready after admission: matchId={0}", PvpNet::Session().MatchId);
    PvpNet::Ready();
}

void DuelFlow::MarkRealPvPGameplayStarted() {
    // Ends the phase in which the back key withdraws from the duel in `EachFrame`.
    realPvPGameplayStarted = true;
    PvpTickets::ConfirmPendingMatchTicket();
    PvpNet::GameStarted();
    HideLoadingDisconnectDialog();
    if (IsAskingToQuit()) AskToQuit();   // his answer counts, and the question says what it costs now
}

void DuelFlow::OnRealPvPLevelStarted() {
    // Goals and assists are running totals over the whole duel. `ReportLevel` needs these starting
    // values to tell what this level added.
    realPvPLevelStartScore = view->MyGoalCount;
    realPvPLevelStartHeroGoals = MatchLevels::HeroScores();
    realPvPLevelStartHeroAssists = MatchLevels::HeroAssists();
    rt::Log::Info("RealPvP start level: index={0} levelId={1}", MatchLevels::LevelIndex(),
                  MatchLevels::CurrentLevelId());
    PvpNet::SubLevelStart(MatchLevels::LevelIndex(), MatchLevels::CurrentLevelId());
    // The next level was asked for one level earlier, so this stays two ahead: the start of level
    // 0 requests level 2.
    PrefetchRealPvPLevel(MatchLevels::LevelIndex() + 2);
}

void DuelFlow::OnLevelOver() {
    // Once the time is up no further level begins, and the end of this one brings the final
    // report.
    if (realPvPTimeUp)
        ReportRealPvPFinalLevel();
    else if (!realPvPGameFinished)
        StartCoroutine(CoRealPvPNextLevel());
}

bool DuelFlow::IsLevelWon() const {
    return view->MyGoalCount > realPvPLevelStartScore;
}

void DuelFlow::ReportLevel() {
    PvpNet::Session().AddSubLevelResult(MatchLevels::LevelIndex(), IsLevelWon());
    // A lost level is worth 0, even if points had been gathered in it, and a negative score is
    // never sent.
    const int score = IsLevelWon() ? std::max(match->tools->CurrentScore, 0) : 0;
    if (score > 0) PvpNet::ReportScore(view->TotalScore);
    // Hero goals are sent as a difference: 4 now and 3 at the start make 1.
    PvpNet::SubLevelFinish(MatchLevels::LevelIndex(), MatchLevels::CurrentLevelId(), score, IsLevelWon(),
                           std::max(MatchLevels::HeroScores() - realPvPLevelStartHeroGoals, 0),
                           std::max(MatchLevels::HeroAssists() - realPvPLevelStartHeroAssists, 0));
}

rt::Routine DuelFlow::CoRealPvPNextLevel() {
    ReportLevel();
    const int index = MatchLevels::LevelIndex() + 1;
    int& requested = GameDataEffective::Now().RealPvPRequestedIndex;
    std::optional<DuelLevel> next;
    if (!TakeQueuedLevel(next)) {
        // Requests directly, because `PrefetchRealPvPLevel` would refuse an index that has been
        // asked for already. The maximum keeps the mark from moving back.
        requested = std::max(requested, index + 1);
        PvpNet::RequestNextLevel(index);
        co_await WaitUpTo(FallbackLevelWaitSeconds, [&] { return TakeQueuedLevel(next); });
    }
    if (!next && !realPvPTimeUp) next = BuildFallbackPvPLevel(index);
    if (!next && !realPvPTimeUp) rt::Log::Error("RealPvP: wait next level timeout/failed");
    // If there is no substitute either, this goes on waiting for a late level or the end of the
    // time. With a level in hand the condition holds at once and leaves the queue alone.
    co_await rt::Until([&] { return realPvPTimeUp || TakeQueuedLevel(next); });
    // The time may have run out during the waits; a level appended now would start after the end.
    if (realPvPTimeUp) co_return;

    requested = std::max(requested, next->index + 1);
    rt::Log::Info("RealPvP cached next level: index={0} levelId={1} currentIndex={2}", next->index,
                  next->levelId, MatchLevels::LevelIndex());
    // Both lists must grow together, before the transition goes to the new entry.
    GameDataEffective::Now().Scene->Levels.push_back(next->levelId);
    MatchLevels::AppendEntry(next->levelId);
    view->PlayNextLevelTransition();
}

// ---- The clock ----

void DuelFlow::EachFrame() {
    if (IsOver()) return;
    // Before kick-off the back key first opens the question. If the loading dialog is already up,
    // it leaves straight away. Either way the rest of this frame is skipped.
    if (!realPvPGameplayStarted && !IsAskingToQuit() && Common::TakeBackBelow())
        return realPvPLoadingDisconnectShown ? LeaveBeforeKickOff() : AskToWithdraw();
    UpdateRealPvPLoadingNetwork();
    UpdateRealPvPNetworkState();
    realPvPReportTimer += rt::Clock::DeltaTime();
    if (realPvPReportTimer >= scoreReportInterval) {
        realPvPReportTimer = 0;
        // The total is repeated at each interval even if it has not changed, but not during a
        // freeze or after the final report.
        if (!realPvPGameFinished && !freeze) PvpNet::ReportScore(view->TotalScore);
    }
    // After the time is up this branch is entered whatever the session or the clock says. A freeze
    // puts off the end of play until the first frame after it.
    if (realPvPTimeUp || (PvpNet::Session().IsRunning() && IsPastDeadline())) {
        if (!realPvPTimeUp && !freeze) EndPlayAtDeadline();
        if (realPvPGameFinished && match->Running()) HoldPlay();   // a window that closes resumes it
    }
    EnsureSettlementDisconnectDialog();
}

bool DuelFlow::IsPastDeadline() const {
    // The limit is a moment on the real-time clock, so pausing the match does not move it.
    return realPvPFirstLevelPrepared && rt::Clock::RealTime() >= GameDataEffective::Now().PvPTimeLimit;
}

void DuelFlow::ResyncDeadline() {
    const int remaining = std::max(PvpNet::Session().RemainingMsNow(), 0);
    const auto deadline = static_cast<float>(rt::Clock::RealTime() + remaining / 1000.0);
    float& known = GameDataEffective::Now().PvPTimeLimit;
    // With 42500 ms left at clock 100 the deadline is 142.5. A known value of 142.3 is 0.2 s off
    // and stays, so the display does not jitter; 141 is replaced. After the time is up nothing
    // moves it.
    if (realPvPTimeUp || std::abs(deadline - known) <= longestDrift) return;
    rt::Log::Info("RealPvP resync timer: server remaining {0}ms, drift {1:F2}s", remaining, deadline - known);
    known = deadline;
}

void DuelFlow::EndPlayAtDeadline() {
    // Set first, so that a level ending from now on goes to the final report. The match is not
    // paused yet, which lets a ball in flight finish.
    realPvPTimeUp = true;
    TakeControlsAway();
    view->words->AutoCommentary("time_up", Comment::Kind::Good);
    if (ShouldWaitRealPvPFinalAction())
        StartCoroutine(CoWaitRealPvPFinalAction());
    else
        ReportRealPvPFinalLevel();
}

/// The last kick of the level before does not count, however young it is.
bool DuelFlow::ShouldWaitRealPvPFinalAction() const {
    const RemoteMatch& driver = *match->remoteMatch;
    // A kick made 3 s ago is waited for, one made 6 s ago is not. If the engine has already
    // declared the level over, there is nothing to wait for.
    return !driver.GameOverReceived() && view->CurrentUsedSteps > 0 &&
           rt::Clock::RealTime() - driver.LastInputKickRealtime() <= kRealPvPFinalActionFlightSeconds;
}

/// Mostly the level's end makes the report, from `OnLevelOver`. A pass that has arrived asks for a kick that
/// nobody may play any more.
rt::Routine DuelFlow::CoWaitRealPvPFinalAction() {
    realPvPWaitingFinalAction = true;
    co_await WaitUpTo(kRealPvPFinalActionWaitSeconds,
                      [this] { return realPvPGameFinished || match->ballDestInput->Waitinput; });
    // Harmless if `OnLevelOver` was quicker, since the report is made only once.
    ReportRealPvPFinalLevel();
}

void DuelFlow::ReportRealPvPFinalLevel() {
    // The deadline, the wait for the last kick and the level's end can all lead here; the first
    // one makes the report.
    if (std::exchange(realPvPGameFinished, true)) return;
    realPvPWaitingFinalAction = false;
    HoldPlay();
    Win_WeakConnection::Hide();
    StartCoroutine(CoWaitPvPSettlementAfterTimeout());
    // The level's result goes out before the message that finishes the duel.
    ReportLevel();
    PvpNet::GameFinish(MatchLevels::HeroScores(), MatchLevels::HeroAssists());
}

void DuelFlow::ResendRealPvPFinalReports() {
    // Only for a duel whose final report was already made; play is held by then, so the same
    // figures go out again.
    if (!realPvPGameFinished || freeze) return;
    ReportLevel();
    PvpNet::GameFinish(MatchLevels::HeroScores(), MatchLevels::HeroAssists());
    rt::Log::Info("RealPvP resend final reports after reconnect: index={0} score={1}",
                  MatchLevels::LevelIndex(), view->TotalScore);
}

/// Only the scores stay.
void DuelFlow::TakeControlsAway() {
    for (const char* window :
         {Common::WindowID::Win_InGameSettingSimple, Common::WindowID::Win_QuitPvPConfirm})
        Common::ViewManager::Instance().CloseWindow(window, false);
    // Cancels a swipe in progress before input is disabled, so that no half-made kick is left
    // over.
    match->ballDestInput->CancelSwipe();
    match->ballDestInput->HideSlideRange();
    match->ballDestInput->HideTutorial();
    match->ballDestInput->SetEnabled(false);
    view->CancelTransition();
    view->HideButtons(false, false);
    view->itemBoard->Hide();
    view->words->ShowPlot(false);
    view->SetPvPInfoVisible(true);
}

void DuelFlow::HoldPlay() {
    // Repeats the removal of controls and adds the pause. `EachFrame` calls this whenever the
    // finished match is found running, so its steps must bear being repeated.
    TakeControlsAway();
    match->Pause();
}

}   // namespace PZ
