// A level is lost: what he may do about it, and what it costs to start over.
#include "game/engine/Connection.h"
#include "game/foundation/AppState.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/Timeline.h"
#include "game/match/WindowID.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchReports.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/controller/RetryEnergy.h"
#include "game/match/controller/Rewind.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/WinSettlement.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/hud/LastDitchBar.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/reports/MatchEventLog.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchEnding.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/medals/Win_InGameShop.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "runtime/ui/Controls.h"

namespace PZ {

// Takes a lost level through the offer of a rewind to a paid new attempt, and holds the steps that
// go round that offer. A failure leads to the offside film or to `DialogWarningEnergy`, which
// spends an automatic rewind, makes the offer or falls back to `LoseSomethingAndRetry`. From there
// energy is asked for, and the answer runs `BeginAgain` or reopens the pause. `asksForEnergy` and
// `startsOver` carry the state across that question. A match with a `DuelFlow` turns off at the
// top and does none of this.
void GameView::OnGameFail(bool isOffside) {
    rt::Log::Warning("OnGameFail");
    if (duel) return FailDuelLevel();
    // Has to fall here: if it stayed set, `Paused` and `Quitting` would book a win for a match
    // whose level has just been lost.
    isDecided = false;
    lastDitch->End();
    words->ShowPlot(false);
    words->EndCommentary();   // the offer has its own word, and its picture is no place for an earlier one
    if (ABTest::MarkMainCharacterNamePlan() == 2) match->HideHeroName();
    if (isOffside)
        StartOffsideTimeline();
    else
        DialogWarningEnergy();
    KickEffects::StopCharges();
    // Set last, so whatever runs directly within the calls above still reads the former value.
    failed = true;
}

// What follows the film is up to its `over` callback, so the caller must not go on to the dialog
// itself.
void GameView::StartOffsideTimeline() {
    HideButtons(false, false);
    EventLog::LogEvent("fail_offside", "level_id", CurrentLevelId());
    MatchCutscene{.path = GameData::TimelineConfigHelper::GetFullPathByName("offside"),
                  .takesCamera = true,
                  .over = {this, &GameView::OnTimelineOffsideOver}}
        .Play();
}

void GameView::DialogWarningEnergy() {
    Common::ViewManager::Instance().CloseAllWindow();
    MatchReports::Fail();
    const auto& context = GameDataEffective::Now();
    // The count limits only the daily challenge: there 0 left means no offer, while elsewhere the
    // count is not looked at.
    const bool hasRewindsLeft = !context.DailyChallenge || context.DailyChallengeRewindCount > 0;
    if (rewind->NoRewind() || !hasRewindsLeft || context.PvPMode != 0) return LoseSomethingAndRetry();
    // With this buff there is no question: spending it is given the rewind as its callback.
    if (BuffManager::Instance().BonusItemBuff == BuffID::AutoRewind)
        itemBoard->SpendBuff({rewind.get(), &Rewind::RewindGame});
    else if (!rewind->Offer())
        LoseSomethingAndRetry();
}

/// The kick that has missed was none.
void GameView::UncountStep() {
    // The two counters go down together: 7 kicks in the match and 2 in this entry become 6 and 1,
    // and the panel shows 6. Call it once for each kick that was counted.
    --UsedSteps;
    --CurrentUsedSteps;
    pvpInfo->ShowStep(UsedSteps);
}

void GameView::LoseSomethingAndRetry() {
    auto* question = AppState::Instance().ShowDebugInfo && CurrentMode().PvPMode == 0
                         ? Common::ViewManager::Instance().OpenWindow<Win_MessageBox>(
                               Common::WindowID::Win_MessageBox,
                               {.parameter = Win_MessageBox::Parameter{"[Debug Breakpoint]", "Debug retry?"}})
                         : nullptr;
    // No question also covers a message box that did not open, so the retry goes on either way. In
    // the box, yes repeats the step without any loss and no takes the usual path.
    if (!question) return _LoseSomethingAndRetry();
    question->OnCloseEvent.Add(
        {this, [this](bool retry) { retry ? RetryStep(true) : _LoseSomethingAndRetry(); }});
}

/// Paced by the kicks and the retries since the last one.
static void OfferRetryInterstitial() {
    AdsManager& ads = AdsManager::Instance();
    const auto& mode = CurrentMode();
    if (mode.DailyChallenge) {
        if (ads.InterstitialInputAccumulator < ABTest::DailyChallengeRetryStep()) return;
        ads.InterstitialInputAccumulator = 0;
        ads.ShowInterstitialAd("daily_challenge_level_retry", 1);
        return;
    }
    if (GameProgress::Progress() < ABTest::SimpleInterstitialRetryLevel()) return;
    const float frequency = ABTest::SimpleInterstitialFrequencyForRetry();
    float& retries = ads.InterstitialFrequencyAccumulatorForRetry;
    // The retry is counted even if the kicks then hold the ad back, so such retries add up for a
    // later one.
    if (++retries < frequency || ads.InterstitialInputAccumulator < ABTest::SimpleInterstitialRetryStep())
        return;
    ads.InterstitialInputAccumulator = 0;
    // Subtracted, not zeroed, to keep the remainder. With a frequency of 2.5 and enough kicks, an
    // ad comes on the third retry and leaves 0.5, and the next comes on the fifth.
    retries -= frequency;
    ads.ShowInterstitialAd(mode.Minigame ? "minigame_retry" : "level_retry", frequency);
}

void GameView::_LoseSomethingAndRetry() {
    // The call can arrive late, from the answer to a dialog, when he is already on his way out.
    if (isLeaving) return;
    // A duel costs no energy and has no new attempt: the loss is recorded, the clip saved and the
    // entry handed to `ending`.
    if (DuelPanel::IsDuel()) {
        MatchEventLog::AddMatchFailedLog();
        LoseSomethingOnFail();
        ReplayManager::Instance().SaveClip(match->matchConfig, CurrentLevelData(), LevelIndex());
        CurrentUsedSteps = 0;
        return ending->OnCelebrateTimelineOver();
    }
    // Keeps `CanPause` false while the question is open, so both callbacks have to clear it.
    // Declining clears `startsOver` too, or a later retry after a miss would pass for his own
    // wish.
    asksForEnergy = true;
    PayEnergyForRetry(*this, {this, &GameView::BeginAgain}, {this, [this] {
                                                                 asksForEnergy = startsOver = false;
                                                                 OpenPause();
                                                             }});
}

void GameView::BeginAgain() {
    asksForEnergy = false;
    words->hasPaidEnergy = DoesAttemptCostEnergy();
    if (!startsOver) words->HintAfterMiss();
    MatchEventLog::AddMatchFailedLog();
    LoseSomethingOnFail();
    OfferRetryInterstitial();
    RestartGame(false);
    // Read and cleared in one step, so the next retry after a miss gives its hint again and leaves
    // the streaks alone.
    if (std::exchange(startsOver, false)) RunningEvents::GiveUpStreaks();
}

// The combo is lost only where rewinds exist; what was collected is dropped in either case.
void GameView::LoseSomethingOnFail() {
    if (!rewind->NoRewind()) {
        BuffManager::Instance().SetWinCombo(0);
        RunningEvents::CountCombo(false);
    }
    WinSettlement::DropCollected();
}

void GameView::ShowShop(bool ShowRetryVideo, std::string_view tunnel, rt::Delegate<> close) {
    match->Pause();
    auto* shop = Common::ViewManager::Instance().OpenWindow<Win_InGameShop>(Common::WindowID::Win_Shop);
    // Without a window nothing would ever report a close, so `close` runs at once and the match is
    // not left paused.
    if (!shop) return close();
    shop->OnWindowClose.Add(std::move(close));
    shop->ShowRetryAdItem(ShowRetryVideo, tunnel);
}

// ---- Steps back and forth without an offer ----

void GameView::RetryStep(bool /*debug*/) {
    match->ballDestInput->TakeBackLastInput();
    InterruptPlay();
    // The driver hears of the retry before the engine is asked, and so before any answer can come.
    match->remoteMatch->DebugRetry();
    EngineMessages::IntValues steps;
    steps.add_values(1);
    Common::Connection::Instance().WriteMessage(OpCode::CsPzRetry, steps);
}

// Unlike `RetryStep`, it leaves the last input in place. It resumes the match, which may be
// paused, and empties the driver's buffer of what came before the replay.
void GameView::ReplayStep() {
    InterruptPlay();
    rt::Log::Info("[_Running] ReplayStep => Resume");
    match->Resume();
    Common::Connection::Instance().WriteMessage(OpCode::CsPzReplay);
    match->remoteMatch->ClearGameBuffer();
}

// Common to both steps. The step will be played again, so the match counts as undecided and can be
// lost once more.
void GameView::InterruptPlay() {
    rewind->Withdraw();
    isDecided = false;
    match->picture.SwitchToPzCamera();
    Common::ViewManager::Instance().CloseAllWindow();
    lastDitch->End();
}

// During a film the button only skips the film; winning takes another press afterwards. An input
// still in the making is finished before the engine is asked for the win.
void GameView::OnQuickWin() {
    if (match->IsCinematic()) {
        OnSkipCine();
    } else {
        if (match->ballDestInput->CurrentInput) match->ballDestInput->FinishInput(0);
        Common::Connection::Instance().WriteMessage(OpCode::CsPzQuickWin);
    }
    HideButtons(true, false);
}

// The film is not stopped here; the engine is asked to skip it. Hiding the button first keeps a
// second press from sending the message again.
void GameView::OnSkipCine() {
    skipCineBtn->Owner().SetActive(false);
    Common::Connection::Instance().WriteMessage(OpCode::CsSkipCinematics);
}

}   // namespace PZ
