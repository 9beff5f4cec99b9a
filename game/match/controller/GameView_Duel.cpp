// Where a duel differs: a recorded opponent, and levels that are lost without a rewind. The rest is
// `DuelFlow`.
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchWords.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/duel/DuelFlow.h"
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

void GameView::UpdateDuel() {
    auto& context = GameDataEffective::Now();
    const bool countsSteps = context.PvPMode == 2;
    if (countsSteps && context.PvPRemainSteps() > 0) FollowRecordedOpponent(context);
    pvpInfo->Follow(DuelFlow::GetPvPScoreForDisplay(TotalScore), *match);
    if (duel) return duel->EachFrame();

    if (!countsSteps || context.PvPRemainSteps() > 0) return;
    match->Pause();
    match->ballDestInput->HideSlideRange();
    HideButtons(false, false);
}

void GameView::FailDuelLevel() {
    ending->ClearStage();
    if (CurrentUsedSteps > 1 || duel->IsTimeUp())
        NextLevel();
    else
        RestartRealPvPLevel();
}

void GameView::RestartRealPvPLevel() {
    rt::Log::Warning("RealPvP: first-kick fail, restart level index={0} levelId={1}", LevelIndex(),
                     CurrentLevelId());
    CurrentUsedSteps = 0;
    restartCurrentLevel = true;
    words->HintAfterFirstKick();
    PlayNextLevelTransition();
}

}   // namespace PZ
