/*
 * Shows how a run on the champion road ended and carries out the end on confirmation. Open passes
 * the outcome in and stores what comes next; OnOpen fills the window and remembers `season`;
 * Confirm fails a lost run and then calls `AfterConfirm`.
 */
#include "game/match/road/Win_InstanceSettlement.h"

#include "game/avatar/portrait/ProfilePic.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/events/ChampionRoad.h"
#include "game/match/WindowID.h"
#include "game/match/state/MatchLevels.h"
#include "game/ui/controls/Optional.h"

void Win_InstanceSettlement::Describe(rt::Fields<Win_InstanceSettlement>& saved) {
    using Self = Win_InstanceSettlement;
    saved("title", &Self::title);
    saved("round", &Self::round);
    saved("goal", &Self::goal);
    saved("assist", &Self::assist);
    saved("confirmBtn", &Self::confirmBtn);
    saved("confirmIcon", &Self::confirmIcon);
    saved("myProfile", &Self::myProfile);
    saved("won", &Self::won);
    saved("lost", &Self::lost);
}

void Win_InstanceSettlement::Open(bool champion, const rt::Delegate<>& afterConfirm) {
    // If the window cannot open, the next step is taken at once, or the player would be stuck in
    // the match.
    if (auto* window = Common::ViewManager::Instance().OpenWindow<Win_InstanceSettlement>(
            Common::WindowID::Win_InstanceSettlement, {.parameter = champion}))
        window->AfterConfirm = afterConfirm;
    else
        afterConfirm();
}

void Win_InstanceSettlement::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    champion = ParameterAs<bool>(parameter);
    const PZ::GameData::Scene& scene = PZ::GameDataEffective::Now().Scene.value();
    // Kept for Confirm, so that the run failed there is the one shown here.
    season = scene.SeasonId;
    confirmBtn->Clicked.Add(this, &Win_InstanceSettlement::Confirm);
    // The back key counts as the button, so it passes through Confirm and its guard as well.
    ClickOnBack(confirmBtn);
    title->SetString("champion_road_chap" + std::to_string(season));
    ui::SetWritten(round, PZ::GameData::GetString(scene.InfoStr));
    ui::Show(won, champion);
    ui::Show(lost, !champion);
    if (champion && !ChampionRoad::IsCollected(season))
        confirmIcon->SetSprite(
            Common::ResourcesManager::Instance().GetSprite(PZ::Const::SpriteAtlasCommon(), "icon_bag"));
    // The stored totals count a match once it is won.
    goal->SetText(
        std::to_string(ChampionRoad::Goals(season) + (champion ? 0 : PZ::MatchLevels::HeroScores())));
    // On a loss this match's share is added by hand, as with the goals: 4 stored and 1 from the
    // lost match show 5.
    assist->SetText(
        std::to_string(ChampionRoad::Assists(season) + (champion ? 0 : PZ::MatchLevels::HeroAssists())));
    myProfile->Refresh(nullptr, true, nullptr, 1);
}

void Win_InstanceSettlement::Confirm() {
    if (std::exchange(isConfirmed, true)) return;   // a second tap would be a second failed run
    // Before `AfterConfirm`, which leaves the match.
    if (!champion) ChampionRoad::FailRun(season);
    AfterConfirm();
}
