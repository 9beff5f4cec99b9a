/*
 * Arranges the signs for a streak and a first-try bonus each time the panel is enabled, by what
 * RunningEvents says is at stake. Created notes where the template has put both signs, and Enabled
 * places them from these homes and not from where they are, so showing the panel again doesn't
 * make them drift.
 */
#include "game/match/windows/rewind/WinningStreakLostPanel.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/controller/RunningEvents.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"

void WinningStreakLostPanel::Describe(rt::Fields<WinningStreakLostPanel>& saved) {
    saved("txtMultiple", &WinningStreakLostPanel::txtMultiple);
    saved("jigsawMultiple", &WinningStreakLostPanel::jigsawMultiple);
    saved("imgOuterBuild", &WinningStreakLostPanel::imgOuterBuild);
    saved("imgSeasonAward", &WinningStreakLostPanel::imgSeasonAward);
    saved("textOuterBuild", &WinningStreakLostPanel::textOuterBuild);
    saved("textSeasonAward", &WinningStreakLostPanel::textSeasonAward);
    saved("seasonAwardLift", &WinningStreakLostPanel::seasonAwardLift);
}

/// On the sign of its event.
static void ShowFactor(const rt::Ref<rt::UiText>& factor, bool isAtStake, int value) {
    ui::SetText(factor, rt::Format("×{0}", value));
    // The sign is two levels above its number, so a template must keep that nesting.
    ui::Show(ui::ParentOf(ui::ParentOf(factor)), isAtStake);
}

void WinningStreakLostPanel::Created() {
    if (imgOuterBuild) _imgOuterBuildHome = imgOuterBuild->AnchoredPosition();
    if (imgSeasonAward) _imgSeasonAwardHome = imgSeasonAward->AnchoredPosition();
}

void WinningStreakLostPanel::Enabled() {
    const bool withWords = PZ::ABTest::NoticeText() == 0;
    const auto stakes = PZ::RunningEvents::AtStake();
    // This only picks the words. With boosts at stake too, both signs may be shown while the text
    // is textOuterBuild.
    const bool streak = stakes.Streak(), firstTry = stakes.firstTry,
               both = streak && firstTry && !stakes.boosts;
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    ShowFactor(txtMultiple, stakes.building, OuterBuildManager::Instance().NextMultiplier());
    ShowFactor(jigsawMultiple, stakes.jigsaw,
               match.WinningStreakMulitples.at(match.WinningStreakMulitpleNextIndex()));
    ui::Show(textOuterBuild, withWords && !both);
    ui::Show(textSeasonAward, withWords && both);
    ui::Show(imgOuterBuild, streak);
    ui::Show(imgSeasonAward, firstTry);
    // A first try lifts whichever signs are shown, by 20 unless the template says otherwise.
    const rt::Vec2 lift{0, firstTry ? seasonAwardLift : 0};
    if (imgOuterBuild) imgOuterBuild->SetAnchoredPosition(_imgOuterBuildHome + lift);
    // Without a streak the other sign is hidden, and this one moves into its place.
    if (imgSeasonAward)
        imgSeasonAward->SetAnchoredPosition((streak ? _imgSeasonAwardHome : _imgOuterBuildHome) + lift);
}
