// A level is lost: the offer to rewind, and what it costs to decline it.
#include "game/engine/Connection.h"
#include "game/foundation/AppState.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/gamedata/match/RewindTables.h"
#include "game/gamedata/match/Timeline.h"
#include "game/level/Court.h"
#include "game/match/WindowID.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchReports.h"
#include "game/match/controller/RetryEnergy.h"
#include "game/match/controller/RewindOffer.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/hud/LastDitchBar.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/KickEffects.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/reports/MatchEventLog.h"
#include "game/match/road/Win_Instance2ndConfirm.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchCutscene.h"
#include "game/match/show/MatchEnding.h"
#include "game/match/windows/rewind/RewindWithMedal.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/medals/Win_InGameShop.h"
#include "game/shop/store/Win_Store.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Statics.h"
#include "runtime/ui/Controls.h"

namespace PZ {

void GameView::OnGameFail(bool isOffside) {
    rt::Log::Warning("OnGameFail");
    if (duel) return FailDuelLevel();
    isDecided = false;
    lastDitch->End();
    ShowPlot(false);
    if (ABTest::MarkMainCharacterNamePlan() == 2) match->HideHeroName();
    if (isOffside)
        StartOffsideTimeline();
    else
        DialogWarningEnergy();
    KickEffects::StopCharges();
    failed = true;
}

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
    const bool hasRewindsLeft = !context.DailyChallenge || context.DailyChallengeRewindCount > 0;
    if (NoRewind() || !hasRewindsLeft || context.PvPMode != 0) {
        ++NoRewindFailCount;
        const bool isCareer = RunningEvents::IsCareerMatch() && context.PvPMode == 0;
        const bool isMatch =
            isCareer && GameData::NeedOfficial(context.MatchSceneId);   // others have no score
        const StringLoader& texts = StringLoader::Instance();
        const GameData::Level* level = CurrentLevel();   // none outside the career's table
        afterLoss = isCareer ? texts.GetWritten(isMatch ? "Lesson_StartOver" : "Lesson_Again") + "\n" : "";
        if (HasShotFromAfar())
            afterLoss += texts.GetWritten("Lesson_PassFirst");
        else if (isCareer && level && !level->PlotStr.empty())   // what it teaches, once more
            afterLoss += context.FormatStringById(level->PlotStr);
        if (afterLoss.ends_with('\n')) afterLoss.pop_back();
        return LoseSomethingAndRetry();
    }
    NoRewindFailCount = 0;
    if (BuffManager::Instance().BonusItemBuff == BuffID::AutoRewind)
        itemBoard->SpendBuff({this, &GameView::RetryByConsume});
    else
        OpenRewindOffer();
}

bool GameView::HasShotFromAfar() const {
    constexpr float afar = 20;   // m
    const BallDestInput& input = *match->ballDestInput;
    return input.CurrentInput && input.CurrentInput->func() != EngineMessages::SHOT &&
           input.LastInput->func() == EngineMessages::SHOT &&
           Length(Court::GoalCenter - input.LastHitBallPos) > afar;
}

void GameView::OpenRewindOffer() {
    const RewindOffer offer = RewindOffer::GetRewindDialog(*this, *match);
    RewindNewS = offer.value;
    auto* window = Common::ViewManager::Instance().OpenWindow<Win_UseEnergy>(offer.window);
    if (!window) return LoseSomethingAndRetry();
    rewindOffer = window;
    awaitsRewindAnswer = true;
    if (GameDataEffective::Now().SavePenalty) match->ballDestInput->ResetInputStep();
    window->InitWindow(offer.isFree, {this, &GameView::OnRewindDeclined},
                       {this, [this](Win_UseEnergy::RewindType) { OnRewindChosen(); }}, offer.type);
    if (auto* ticket = window->Get<RewindWithMedal>())
        ticket->MedalNotEnough.Add(this, &GameView::SellTickets);
    if (auto* video = window->Get<RewardWithVideo>())
        video->OnVideoSucceed.Add({this, [this](bool) { ++_videoCount; }});
}

/// The offer waits while he is in the store.
void GameView::SellTickets() {
    auto* store = Common::ViewManager::Instance().OpenWindow<Win_Store>(Common::WindowID::Win_InGameStore,
                                                                        {.parameter = false});
    if (!store) return;
    store->CloseOnSuccess = true;
    const rt::Ref<RestartCountdown> countdown = rewindOffer->Get<RestartCountdown>();
    if (countdown) countdown->Pause();
    store->OnWindowClose.Add({this, [this, countdown] {
                                  if (rewindOffer && RewindWithMedal::RewindMedalEnough())
                                      rewindOffer->Get<RewindWithMedal>()->OnRetryButton();
                                  else if (countdown)
                                      countdown->Resume();
                                  ShowTicketCount();
                              }});
}

void GameView::OnRewindChosen() {
    if (std::exchange(awaitsRewindAnswer, false)) TakeMissBack();
}

void GameView::TakeMissBack() {
    RewindGame(PrepareRetry());
    UseFreeRewind();
    if (GameDataEffective::Now().SavePenalty) DrawNewPenalty();
    --UsedSteps;
    --CurrentUsedSteps;
    pvpInfo->ShowStep(UsedSteps);
    EasySave::SetInt(saveKey::rewindCount, EasySave::GetInt(saveKey::rewindCount, 0) + 1);
}

void GameView::DrawNewPenalty() {
    const auto shot = GameData::GetPenaltyLevelConfig(CurrentLevelId());
    EngineMessages::FloatValues values;
    for (const float value : {shot.aim.x, shot.aim.y, shot.curve, shot.power}) values.add_values(value);
    Common::Connection::Instance().WriteMessage(OpCode::CsUpdateShootParams, values);
}

/// Also when the window has gone without an answer.
void GameView::OnRewindDeclined() {
    if (!std::exchange(awaitsRewindAnswer, false)) return;
    if (rewindOffer && rewindOffer->IsOpen()) rewindOffer->Close();
    if (!CurrentMode().InInstance) return LoseSomethingAndRetry();
    const rt::Delegate<> rewind(this, &GameView::TakeMissBack);
    if (auto* lastQuestion = Common::ViewManager::Instance().OpenWindow<Win_Instance2ndConfirm>(
            Common::WindowID::Win_Instance2ndConfirm, {.parameter = rewind}))
        lastQuestion->OnExitGame = {this, &GameView::ExitGame};
    else
        ExitGame();
}

void GameView::LoseSomethingAndRetry() {
    auto* question = AppState::Instance().ShowDebugInfo && CurrentMode().PvPMode == 0
                         ? Common::ViewManager::Instance().OpenWindow<Win_MessageBox>(
                               Common::WindowID::Win_MessageBox,
                               {.parameter = Win_MessageBox::Parameter{"[Debug Breakpoint]", "Debug retry?"}})
                         : nullptr;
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
    if (++retries < frequency || ads.InterstitialInputAccumulator < ABTest::SimpleInterstitialRetryStep())
        return;
    ads.InterstitialInputAccumulator = 0;
    retries -= frequency;
    ads.ShowInterstitialAd(mode.Minigame ? "minigame_retry" : "level_retry", frequency);
}

void GameView::_LoseSomethingAndRetry() {
    if (isLeaving) return;
    if (DuelPanel::IsDuel()) {
        MatchEventLog::AddMatchFailedLog();
        LoseSomethingOnFail();
        ReplayManager::Instance().SaveClip(match->matchConfig, CurrentLevelData(), LevelIndex());
        CurrentUsedSteps = 0;
        return match->remoteMatch->ending->OnCelebrateTimelineOver();
    }
    asksForEnergy = true;
    PayEnergyForRetry(*this, {this, &GameView::BeginAgain}, {this, [this] {
                                                                 asksForEnergy = startsOver = false;
                                                                 OpenPause();
                                                             }});
}

void GameView::BeginAgain() {
    asksForEnergy = false;
    hasPaidEnergy = DoesAttemptCostEnergy();
    MatchEventLog::AddMatchFailedLog();
    LoseSomethingOnFail();
    OfferRetryInterstitial();
    RestartGame(false);
    if (std::exchange(startsOver, false)) RunningEvents::GiveUpStreaks();
}

void GameView::LoseSomethingOnFail() {
    if (!NoRewind()) {
        BuffManager::Instance().SetWinCombo(0);
        RunningEvents::CountCombo(false);
    }
    ClearCollections();
}

bool GameView::NoRewind() const {
    const auto& context = GameDataEffective::Now();
    if (OuterBuildRewindEligible() || SeasonAwardManager::CanPreserveFirstClear() || ShowBuffLost() ||
        context.InPvP)
        return false;
    if (const auto& input = match->ballDestInput->CurrentInput) {
        if (input->sequenceid() > 1) return false;
        if (context.InInstance && !(context.IsFirstInstance() && input->sequenceid() == 0)) return false;
    }
    return LevelIndex() == FirstPlayableLevelIndex();
}

bool GameView::OuterBuildRewindEligible() const {
    const auto& mode = CurrentMode();
    if (mode.PvPMode != 0 || mode.DailyChallenge || mode.Minigame) return false;
    return RunningEvents::HasBuildingStreak() && RunningEvents::CountsForStreaks();
}

bool GameView::ShowBuffLost() const {
    const BallDestInput& input = *match->ballDestInput;
    return ABTest::VideoBuff() != 0 && (input.AngleExpansion || BallDestInput::EnableCapabilityUp() ||
                                        input.BuffType == BallCharge::PowerByVideo);
}

bool& GameView::HasFreeRewind() {
    struct Rule {
        bool isFree = true;
    };
    static rt::Static<Rule> rule;
    return rule->isFree;
}

bool GameView::UseFreeRewind() {
    if (CurrentMode().DailyChallenge || CurrentMode().InInstance) return true;   // today's are for the career
    if (const int keys = SyncIntData::GetInt(Srv::key_count); keys >= 1) {
        SyncIntData::SetInt(Srv::key_count, keys - 1);
        return true;
    }
    const bool usedNewbie = UseNewbieRewind();
    return UseFirstKickRewind() || usedNewbie;   // one rewind may spend both
}

int GameView::GetNewbieRewindCount() {
    if (SyncIntData::GetInt(Srv::free_rewind_newbie) == -1)
        SyncIntData::SetInt(Srv::free_rewind_newbie,
                            ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::FreeRewindNewbie));
    return SyncIntData::GetInt(Srv::free_rewind_newbie);
}

bool GameView::UseNewbieRewind() {
    const int left = GetNewbieRewindCount();
    if (left >= 1) SyncIntData::SetInt(Srv::free_rewind_newbie, left - 1);
    return left >= 1;
}

bool GameView::HasFirstKickRewind() const {
    return _rewindCount < ABTest::ReadIntFromPrefs(ABTest::CONFIG_NAME::FreeRewindFirstKick);
}

bool GameView::UseFirstKickRewind() {
    if (!HasFirstKickRewind()) return false;
    ++_rewindCount;
    return true;
}

void GameView::ShowShop(bool ShowRetryVideo, std::string_view tunnel, rt::Delegate<> close) {
    match->Pause();
    auto* shop = Common::ViewManager::Instance().OpenWindow<Win_InGameShop>(Common::WindowID::Win_Shop);
    if (!shop) return close();
    shop->OnWindowClose.Add(std::move(close));
    shop->ShowRetryAdItem(ShowRetryVideo, tunnel);
}

// ---- Steps back and forth without an offer ----

void GameView::RetryStep(bool /*debug*/) {
    TakeBackLastInput();
    InterruptPlay();
    PrepareRetry().DebugRetry();
    EngineMessages::IntValues steps;
    steps.add_values(1);
    Common::Connection::Instance().WriteMessage(OpCode::CsPzRetry, steps);
}

void GameView::ReplayStep() {
    InterruptPlay();
    rt::Log::Info("[_Running] ReplayStep => Resume");
    match->Resume();
    Common::Connection::Instance().WriteMessage(OpCode::CsPzReplay);
    match->remoteMatch->ClearGameBuffer();
}

void GameView::InterruptPlay() {
    awaitsRewindAnswer = isDecided = false;
    match->picture.SwitchToPzCamera();
    Common::ViewManager::Instance().CloseAllWindow();
    lastDitch->End();
}

void GameView::OnQuickWin() {
    if (match->IsCinematic()) {
        OnSkipCine();
    } else {
        if (match->ballDestInput->CurrentInput) match->ballDestInput->FinishInput(0);
        Common::Connection::Instance().WriteMessage(OpCode::CsPzQuickWin);
    }
    HideButtons(true, false);
}

void GameView::OnSkipCine() {
    skipCineBtn->Owner().SetActive(false);
    Common::Connection::Instance().WriteMessage(OpCode::CsSkipCinematics);
}

}   // namespace PZ
