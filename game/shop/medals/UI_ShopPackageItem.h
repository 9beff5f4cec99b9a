#pragma once

#include "game/shop/medals/ShopView.h"

/// A package in the list of a `ShopView`: its medals, and a slot for each thing that it holds.
class UI_ShopPackageItem : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ShopPackageItem>& saved);

    void Refresh(const std::shared_ptr<const IAPPackageItem>& packageInfo, ShopView& shopView);

private:
    rt::Ref<rt::UiImage> picture;
    rt::Ref<rt::UiText> coinText, priceText;
    rt::Ref<rt::Button> buyButton;
    std::vector<rt::Ref<rt::UiImage>> itemIcons;
    std::vector<rt::Ref<rt::UiText>> itemTexts;
};
