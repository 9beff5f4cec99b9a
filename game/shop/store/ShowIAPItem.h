#pragma once

#include <vector>

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

/// The store's buttons on the career map. Each time it shows, it chooses the offer to remove the adverts; the
/// store and the map read that choice from the static members.
class ShowIAPItem : public rt::Component {
public:
    static void Describe(rt::Fields<ShowIAPItem>& saved);

    // What is on sale
    static bool IAPReady();
    static bool EnableRemovead();
    static bool EnableVIP();
    static bool EnableNewbie();

    static int ButtonId();      // the offer that runs, from 1; 0: none
    static bool CheckLimit();   // its time runs out
    static bool ForcePopup();
    /// Its window is to open by itself.
    static bool IsRemoveAdOfferDue();

    static void subSuccess();     // he has subscribed: its button and the offer go
    static void enableVIPBtn();   // the map's announcements are over

    void RefreshNotification();

private:
    void Created() override;
    void Enabled() override;
    void Update() override;
    void ChooseOffer();
    void OpenStore();

    std::vector<rt::Ref<rt::Button>> _removeads;   // by offer
    rt::Ref<rt::Button> _vip, _store;
    int storeClickTime = 0;   // seconds since 1970
    float timer = 0;
};
