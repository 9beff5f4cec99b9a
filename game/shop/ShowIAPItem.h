#pragma once

#include <functional>

#include "runtime/scene/Component.h"

/// The store's buttons on the career map, and what the map's flow asks about them.
class ShowIAPItem : public rt::Component {
public:
    static void Describe(rt::Fields<ShowIAPItem>& saved);

    /// The store wants its offer to remove the adverts to open by itself.
    bool IsRemoveAdOfferDue() const;

    bool ForcePopup = false;
    int ButtonId = 0;                     // which offer the button stands for; above 1 it has a window
    std::function<void()> enableVIPBtn;   // may be empty

private:
    void Enabled() override;

    rt::Ref<rt::Object> store, removead;
};
