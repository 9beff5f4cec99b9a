#include "game/match/windows/rewind/WinningStreakLostPanel.h"

#include "game/level/events/OuterBuildManager.h"
#include "game/match/controller/RunningEvents.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"

void WinningStreakLostPanel::Describe(rt::Fields<WinningStreakLostPanel>& saved) {
    saved("txtMultiple", &WinningStreakLostPanel::txtMultiple);
    saved("imgOuterBuild", &WinningStreakLostPanel::imgOuterBuild);
    saved("imgSeasonAward", &WinningStreakLostPanel::imgSeasonAward);
    saved("textOuterBuild", &WinningStreakLostPanel::textOuterBuild);
    saved("textSeasonAward", &WinningStreakLostPanel::textSeasonAward);
    saved("seasonAwardLift", &WinningStreakLostPanel::seasonAwardLift);
}

void WinningStreakLostPanel::Created() {
    if (imgOuterBuild) _imgOuterBuildHome = imgOuterBuild->AnchoredPosition();
    if (imgSeasonAward) _imgSeasonAwardHome = imgSeasonAward->AnchoredPosition();
}

void WinningStreakLostPanel::Enabled() {
    const bool withWords = PZ::ABTest::NoticeText() == 0;
    const auto [streak, firstTry] = PZ::RunningEvents::AtStake();
    const bool both = streak && firstTry;
    ui::SetText(txtMultiple, rt::Format("×{0}", OuterBuildManager::Instance().NextMultiplier()));
    ui::Show(ui::ParentOf(txtMultiple), PZ::RunningEvents::HasBuildingStreak());
    ui::Show(textOuterBuild, withWords && !both);
    ui::Show(textSeasonAward, withWords && both);
    ui::Show(imgOuterBuild, streak);
    ui::Show(imgSeasonAward, firstTry);
    const rt::Vec2 lift{0, firstTry ? seasonAwardLift : 0};
    if (imgOuterBuild) imgOuterBuild->SetAnchoredPosition(_imgOuterBuildHome + lift);
    if (imgSeasonAward)
        imgSeasonAward->SetAnchoredPosition((streak ? _imgSeasonAwardHome : _imgOuterBuildHome) + lift);
}
