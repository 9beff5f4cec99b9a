/*
 * Lays the multiplier tiers out over a fixed row of cells and moves one marker to the tier
 * reached. The tiers must come in rising order of Combo, since the last one that fits wins.
 */
#include "game/events/build/UI_OuterBuildMultipleBar.h"

#include "game/ui/controls/Optional.h"
#include "runtime/core/Log.h"

void UI_OuterBuildMultipleBar::Describe(rt::Fields<UI_OuterBuildMultipleBar>& saved) {
    saved("commonMultipleCells", &UI_OuterBuildMultipleBar::commonMultipleCells);
    saved("lastMultipleCell", &UI_OuterBuildMultipleBar::lastMultipleCell);
    saved("marker", &UI_OuterBuildMultipleBar::marker);
}

void UI_OuterBuildMultipleBar::SetMultipliers(std::span<const OuterBuildMultiplier> tiers, int curCombo) {
    if (tiers.size() > commonMultipleCells.size() + 1)
        rt::Log::Error(
            "[OuterBuild] UI_OuterBuildMultipleBar: 档位 {0} 超出普通格数量 {1} + 1,多余档位无法显示",
            tiers.size(), commonMultipleCells.size());
    // Cells left from an earlier call with more tiers would otherwise stay visible.
    ui::Show(commonMultipleCells, false);
    ui::Show(lastMultipleCell, false);
    rt::Object* reached = nullptr;
    for (size_t tier = 0; tier < tiers.size(); ++tier) {
        // The top tier takes the last cell however many there are. Three tiers over four common
        // cells fill common cells 0 and 1 and the last one; a single tier uses just the last.
        rt::Object* cell = tier + 1 == tiers.size()            ? lastMultipleCell.Get()
                           : tier < commonMultipleCells.size() ? commonMultipleCells[tier].Get()
                                                               : nullptr;
        // With combos 1, 3 and 5, a `curCombo` of 4 ends on the second tier. Below the first combo
        // nothing is reached and the marker hides.
        if (tiers[tier].Combo <= curCombo) reached = cell;
        if (!cell) continue;
        cell->SetActive(true);
        cell->GetBelow<rt::UiText>(true)->SetText(rt::Format("×{0}", tiers[tier].Multiplier));
    }
    marker->SetActive(reached);
    if (!reached) return;
    marker->SetParent(reached, false);
    // Must follow SetParent, because the order counts among the children of the new cell.
    marker->SetAsFirstSibling();
}
