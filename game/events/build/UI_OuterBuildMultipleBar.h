#pragma once

#include <span>

#include "game/level/events/OuterBuildManager.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// The factors of the wins in a row, side by side. Each cell has a label; the highest factor has the last
/// cell.
class UI_OuterBuildMultipleBar : public rt::Component {
public:
    static void Describe(rt::Fields<UI_OuterBuildMultipleBar>& saved);

    /// Marks the highest tier that `curCombo` wins reach.
    void SetMultipliers(std::span<const OuterBuildMultiplier> tiers, int curCombo);

private:
    std::vector<rt::Ref<rt::Object>> commonMultipleCells;
    rt::Ref<rt::Object> lastMultipleCell;
    rt::Ref<rt::Object> marker;
};
