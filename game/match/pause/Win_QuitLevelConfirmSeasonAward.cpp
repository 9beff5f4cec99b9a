/*
 * Shows what a lost first try costs, with the buffs when there are some to lose, and on
 * confirmation voids the attempt and clears the season's streak before the base class leaves.
 */
#include "game/match/pause/Win_QuitLevelConfirmSeasonAward.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/match/controller/Rewind.h"
#include "game/match/windows/rewind/LostBuffs.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"

void Win_QuitLevelConfirmSeasonAward::Describe(rt::Fields<Win_QuitLevelConfirmSeasonAward>& saved) {
    saved.Inherit<QuitConfirm>();
    saved("lostText", &Win_QuitLevelConfirmSeasonAward::lostText);
    saved("buffLostText", &Win_QuitLevelConfirmSeasonAward::buffLostText);
    saved("buffsRoom", &Win_QuitLevelConfirmSeasonAward::buffsRoom);
}

void Win_QuitLevelConfirmSeasonAward::ShowStakes() {
    ui::Show(lostText, PZ::ABTest::NoticeText() == 0);
    ShowLostBuffs(buffLostText);
    rt::Object& buffs = *buffLostText->Parent();
    buffs.SetActive(PZ::Rewind::ShowBuffLost());
    // Without lost buffs the sheet keeps its height. Otherwise it grows by `buffsRoom`: 700 with a
    // room of 160 becomes 860.
    if (!buffs.IsActive()) return;
    rt::UiBox& sheet = rt::UiBox::Of(*buffs.Parent());
    sheet.SetHeight(sheet.Size().y + buffsRoom);
}

void Win_QuitLevelConfirmSeasonAward::LoseStakes() {
    PZ::SeasonAwardManager::InvalidateAttempt();
    PZ::GameDataEffective::Now().SetSeasonWinningStreakCount(0);
}
