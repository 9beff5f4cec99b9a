/*
 * Fills the panel that stands for the score board in a duel. `StartMatch` sets faces and flags
 * once, `StartLevel` the teams' colours, and `Follow` then renews clock, kicks and scores. The
 * first two return at once outside a duel; `Follow` makes no such test and relies on its caller.
 * Scores go through `ShowScores`, which keeps the opponent's last number to notice a goal.
 */
#include "game/match/hud/DuelPanel.h"

#include <algorithm>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/duel/PvpNet.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/PitchTools.h"
#include "game/net/save/PlayerSetting.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

namespace PZ {

/// Nothing else tells of a goal that somebody shoots elsewhere.
static void Jump(rt::Object& score) {
    // Brings a jump still under way to its end first; otherwise two goals in quick succession
    // would have two tweens pulling at one scale.
    rt::Tweens::CompleteOf(score);
    rt::Sequence()
        .Append(rt::ScaleTo(score, 1.5f, 0.15f).SetEase(rt::Ease::OutQuad))
        .Append(rt::ScaleTo(score, 1, 0.4f).SetEase(rt::Ease::InOutQuad));
}

void DuelPanel::Describe(rt::Fields<DuelPanel>& saved) {
    saved("pvpMyPic", &DuelPanel::pvpMyPic);
    saved("pvpOppoPic", &DuelPanel::pvpOppoPic);
    saved("myNation", &DuelPanel::myNation);
    saved("oppoNation", &DuelPanel::oppoNation);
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
    const auto& context = GameDataEffective::Now();
    pvpMyPic->Refresh();
    pvpOppoPic->Refresh(nullptr, false, &context.PvPAIProfilePicInfo);
    for (const auto& [flag, nation] :
         {std::pair{myNation, PlayerSetting::Nationality()}, {oppoNation, context.PvPAICountry}}) {
        const auto sprite = FlagHelper::GetNationSprite(nation);
        flag->SetSprite(sprite);
        // A nation without a picture shows no flag instead of an empty image.
        flag->SetEnabled(sprite != nullptr);
    }
    if (CurrentMode().PvPMode == 1) ShowScores(0, 0);
}

void DuelPanel::StartLevel(int goals, const Match& match) {
    if (!IsDuel()) return;
    const std::pair<const char*, rt::Color> colors[] = {{"left/color00", match.MyTeamColor},
                                                        {"left/color01", match.MyTeam2ndColor},
                                                        {"right/color10", match.OppoTeamColor},
                                                        {"right/color11", match.OppoTeam2ndColor}};
    for (const auto& [path, color] : colors) Owner().Find(path)->Get<rt::UiGraphic>()->SetColor(color);
    // A server's duel waits for `Follow` to bring its scores: a 0 written here would make the
    // opponent's standing score look like a new goal and jump.
    if (!CurrentMode().RealPvP) ShowScores(goals, 0);
}

void DuelPanel::Follow(int score, const Match& match) {
    const auto& context = GameDataEffective::Now();
    if (context.RealPvP) {
        ShowScores(score, PvpNet::Session().OpponentPublicScore);
        currentStep->SetText(
            StringLoader::Instance().GetString("pvp_goal_worth", {match.tools->CurrentScore}));
    }
    // The limit is a moment on the same clock, not a duration: limit 100 at time 87.66 leaves
    // 12.34, shown as "12.3", or "12,3" where the comma is the decimal sign. It stops at zero.
    if (context.PvPMode == 1)
        pvpCountdown->SetText(
            rt::Replace(rt::Format("{0:F1}", std::max(context.PvPTimeLimit - rt::Clock::RealTime(), 0.0)),
                        ".", StringLoader::Instance().GetString("decimal_sign")));
    // With no kicks left the last numbers stay as they are.
    if (context.PvPMode == 2 && context.PvPRemainSteps() > 0 && match.remoteMatch) {
        ShowStep(context.PvPRemainSteps());
        ShowScores(match.remoteMatch->ScoreCount, context.PvPAIRealtimeScores);
    }
}

void DuelPanel::ShowStep(int step) {
    if (!CurrentMode().RealPvP) currentStep->SetText(std::to_string(step));   // there it tells a goal's worth
}

void DuelPanel::ShowScores(int own, int opponent) {
    pvpMyScore->SetText(std::to_string(own));
    pvpOppoScore->SetText(std::to_string(opponent));
    // The new number is stored before the old one is compared, so 1 to 2 jumps once, while the
    // same score in the next frame or a return to 0 does not.
    if (std::exchange(opponentsScore, opponent) < opponent) Jump(pvpOppoScore->Owner());
}

}   // namespace PZ
