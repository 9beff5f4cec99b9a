/*
 * Keeps the saved references to the two buttons and asks for a refresh whenever the component is
 * enabled.
 */
#include "game/shop/ShowIAPItem.h"

#include "game/foundation/Later.h"
#include "runtime/scene/Fields.h"

void ShowIAPItem::Describe(rt::Fields<ShowIAPItem>& saved) {
    saved("store", &ShowIAPItem::store);
    saved("removead", &ShowIAPItem::removead);
}

void ShowIAPItem::Enabled() {
    Common::Later("ShowIAPItem::Refresh");   // shows and wires the buttons
}

bool ShowIAPItem::IsRemoveAdOfferDue() const {
    // removead may be unset, so it is tested before it is asked.
    return ForcePopup && ButtonId > 1 && removead && removead->IsActiveInScene();
}
