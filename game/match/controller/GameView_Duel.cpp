// Where a duel differs: its clock, its recorded opponent, and levels that are lost without a rewind.
#include "game/foundation/Later.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/hud/DuelPanel.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchEnding.h"
#include "runtime/core/Clock.h"

namespace PZ {
namespace {

/// The recorded opponent of the step duel makes each of his moves when its second has come.
void FollowRecordedOpponent(GameDataEffective& context) {
    for (const auto& [second, stepsAndScore] : context.PvPAIStepsScores) {
        if (context.PvPTimeLimit + static_cast<float>(second) > rt::Clock::RealTime()) break;
        std::tie(context.PvPAIRealtimeSteps, context.PvPAIRealtimeScores) = stepsAndScore;
    }
}

}   // namespace

void GameView::ResetDuel() {
    realPvPTimeUp = realPvPGameFinished = realPvPFirstLevelPrepared = false;
    realPvPReportTimer = 0;
    Common::Later("UI_PvP::ConfirmPendingMatchTicket");
}

void GameView::UpdateDuel() {
    auto& context = GameDataEffective::Now();
    const bool isOverTime =
        context.PvPMode == 1 && realPvPFirstLevelPrepared && rt::Clock::RealTime() >= context.PvPTimeLimit;
    if (context.RealPvP) {
        Common::Later("GameView::UpdateRealPvPLoadingNetwork, UpdateRealPvPNetworkState");
        realPvPReportTimer += rt::Clock::DeltaTime();
        if (realPvPReportTimer >= 0.5f) {
            realPvPReportTimer = 0;
            if (!realPvPGameFinished && !match->freezeSimulation())
                Common::Later("PvpNet::ReportScore", TotalScore);
        }
        if (isOverTime && !realPvPGameFinished && !match->freezeSimulation() &&
            !std::exchange(realPvPTimeUp, true))
            Common::Later(
                "GameView::ShouldWaitRealPvPFinalAction, CoWaitRealPvPFinalAction, ReportRealPvPFinalLevel");
        Common::Later("GameView::EnsureSettlementDisconnectDialog");
    }
    const bool countsSteps = context.PvPMode == 2;
    if (countsSteps && context.PvPRemainSteps() > 0) FollowRecordedOpponent(context);
    pvpInfo->Follow(*this, *match);

    if (!isOverTime && !(countsSteps && context.PvPRemainSteps() < 1)) return;
    match->Pause();
    match->ballDestInput->HideSlideRange();
    HideButtons(false, false);
}

void GameView::FailDuelLevel() {
    match->remoteMatch->ending->ClearStage();
    if (CurrentUsedSteps > 1 || realPvPTimeUp)
        NextLevel();
    else
        RestartRealPvPLevel();
}

void GameView::RestartRealPvPLevel() {
    rt::Log::Warning("RealPvP: first-kick fail, restart level index={0} levelId={1}", LevelIndex(),
                     CurrentLevelId());
    CurrentUsedSteps = 0;
    restartCurrentLevel = true;
    PlayNextLevelTransition();
}

}   // namespace PZ
