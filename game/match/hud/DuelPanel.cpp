#include "game/match/hud/DuelPanel.h"

#include <algorithm>

#include "game/foundation/Later.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiText.h"

namespace PZ {

void DuelPanel::Describe(rt::Fields<DuelPanel>& saved) {
    saved("pvpMyScore", &DuelPanel::pvpMyScore);
    saved("pvpOppoScore", &DuelPanel::pvpOppoScore);
    saved("pvpCountdown", &DuelPanel::pvpCountdown);
    saved("currentStep", &DuelPanel::currentStep);
}

bool DuelPanel::IsDuel() {
    return CurrentMode().InPvP || CurrentMode().PvPMode != 0;
}

void DuelPanel::StartMatch() {
    if (!IsDuel()) return;
    Common::Later("PvpNet::Session");   // its opponent: refresh both portraits and the flags of both nations
    if (CurrentMode().PvPMode == 1) ShowScores(0, 0);
}

void DuelPanel::StartLevel(const GameView& view, const Match& match) {
    if (!IsDuel()) return;
    const std::pair<const char*, rt::Color> colors[] = {{"left/color00", match.MyTeamColor},
                                                        {"left/color01", match.MyTeam2ndColor},
                                                        {"right/color10", match.OppoTeamColor},
                                                        {"right/color11", match.OppoTeam2ndColor}};
    for (const auto& [path, color] : colors) Owner().Find(path)->Get<rt::UiGraphic>()->SetColor(color);
    if (!CurrentMode().RealPvP) ShowScores(view.MyGoalCount, view.AIGoalCount);
}

void DuelPanel::Follow(const GameView& view, const Match& match) {
    const auto& context = GameDataEffective::Now();
    if (context.RealPvP) {
        Common::Later("GameView::GetPvPScoreForDisplay, PvpNet::Session OpponentPublicScore");
        ShowScores(view.TotalScore, 0);
        ShowStep(view.CurrentScore);
    }
    if (context.PvPMode == 1)
        pvpCountdown->SetText(
            rt::Format("{0:F1}", std::max(context.PvPTimeLimit - rt::Clock::RealTime(), 0.0)));
    if (context.PvPMode == 2 && context.PvPRemainSteps() > 0 && match.remoteMatch) {
        ShowStep(context.PvPRemainSteps());
        ShowScores(match.remoteMatch->ScoreCount, context.PvPAIRealtimeScores);
    }
}

void DuelPanel::ShowStep(int step) {
    currentStep->SetText(std::to_string(step));
}

void DuelPanel::ShowScores(int own, int opponent) {
    pvpMyScore->SetText(std::to_string(own));
    pvpOppoScore->SetText(std::to_string(opponent));
}

}   // namespace PZ
