/*
 * Fills one row from a medal pack and connects its button to the shop's purchase.
 */
#include "game/shop/medals/UI_ShopCoinItem.h"

#include "runtime/scene/Fields.h"

void UI_ShopCoinItem::Describe(rt::Fields<UI_ShopCoinItem>& saved) {
    saved("picture", &UI_ShopCoinItem::picture);
    saved("coinCount", &UI_ShopCoinItem::coinCount);
    saved("priceText", &UI_ShopCoinItem::priceText);
    saved("buyBtn", &UI_ShopCoinItem::buyBtn);
}

void UI_ShopCoinItem::Refresh(const std::shared_ptr<const IAPCoinItem>& iapCoinItem, ShopView& shopView) {
    ShopView::ShowPicture(*picture, *iapCoinItem);
    coinCount->SetText(std::to_string(iapCoinItem->counts));
    priceText->SetText(ShopView::PriceOf(*iapCoinItem));
    // Without this, a second Refresh would leave the old handler in place, and one click would
    // start two purchases.
    buyBtn->Clicked.Clear();
    buyBtn->Clicked.Add({&shopView, [&shopView, iapCoinItem] { shopView.ChargeForCommodity(iapCoinItem); }});
}
