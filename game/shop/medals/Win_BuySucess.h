#pragma once

#include <vector>

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/UiImage.h"

/// Shows what a purchase in the medal shop has brought. Its parameter is the `IAPItem::Item`.
class Win_BuySucess : public Common::WindowBase {   // sic
public:
    static void Describe(rt::Fields<Win_BuySucess>& saved);

    void OnOpen(const std::any& parameter) override;
    void OnConfirm() { Close(); }

private:
    // Each has its label below it.
    std::vector<rt::Ref<rt::UiImage>> items;
    rt::Ref<rt::UiImage> coinCenterImage, packagetCoinImage;   // sic
    rt::Ref<rt::Button> confirmBtn;
};
