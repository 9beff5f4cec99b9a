#pragma once

#include <string>

#include "runtime/scene/Component.h"

/// The button of one offer to remove the adverts. Once the store is open it leads there. Its template binds
/// the press.
class IAPButton : public rt::Component {
public:
    static void Describe(rt::Fields<IAPButton>& saved);

    void ShowIAPDialog();   // buys at once
    void ShowWindow();
    void Hide() { Owner().SetActive(false); }

    std::string ProductId() const { return "no_ads_" + std::to_string(ButtonId); }

    int ButtonId = 1;

private:
    static bool OpenStoreInstead();

    rt::Ref<rt::Object> loading;   // may be none
    std::string log;               // event of a press on the first offer
};
