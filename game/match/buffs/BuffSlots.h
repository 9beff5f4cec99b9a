#pragma once

#include <vector>

#include "game/ui/texts/StringID.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiImage.h"

/// The flame of the wins in a row, and their number.
void ShowWinCombo(const rt::Ref<rt::UiImage>& buffIcon, const rt::Ref<StringID>& buffCombo);

/// The three buffs of the running event, as windows show them: won ones ticked, the next one marked, the rest
/// grey.
struct BuffSlots {
    std::vector<rt::Ref<rt::UiImage>> buffIcons;   // by slot
    std::vector<rt::Ref<rt::Object>> buffChecks, buffNext;
    rt::Ref<rt::UiImage> buffIcon;
    rt::Ref<StringID> buffCombo;

    static void Describe(rt::Fields<BuffSlots>& saved);
    void Refresh() const;
};
