#pragma once

#include "game/shop/medals/ShopView.h"

/// A pack of medals in the list of a `ShopView`.
class UI_ShopCoinItem : public rt::Component {
public:
    static void Describe(rt::Fields<UI_ShopCoinItem>& saved);

    void Refresh(const std::shared_ptr<const IAPCoinItem>& iapCoinItem, ShopView& shopView);

private:
    rt::Ref<rt::UiImage> picture;
    rt::Ref<rt::UiText> coinCount, priceText;
    rt::Ref<rt::Button> buyBtn;
};
