#include "game/match/windows/rewind/WinningStreakLostPanel.h"

#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/level/events/OuterBuildManager.h"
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
    Refresh(OuterBuildManager::Instance().NextMultiplier(),
            PZ::SeasonAwardManager::ShouldPromptFirstClearLoss());
}

void WinningStreakLostPanel::Refresh(int nextMultiplier, bool losesFirstClear) {
    const bool season = losesFirstClear && imgSeasonAward && textSeasonAward;
    const bool withWords = PZ::ABTest::NoticeText() == 0;
    ui::SetText(txtMultiple, rt::Format("×{0}", nextMultiplier));
    ui::Show(textOuterBuild, withWords && !season);
    ui::Show(textSeasonAward, withWords && season);
    ui::Show(imgSeasonAward, season);
    const rt::Vec2 lift{0, season ? seasonAwardLift : 0};
    if (imgOuterBuild) imgOuterBuild->SetAnchoredPosition(_imgOuterBuildHome + lift);
    if (imgSeasonAward) imgSeasonAward->SetAnchoredPosition(_imgSeasonAwardHome + lift);
}
