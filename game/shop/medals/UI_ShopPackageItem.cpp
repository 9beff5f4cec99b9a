/*
 * Fills one row from a package: picture, medals, price and a slot for each thing with an amount.
 * The button hands the package to the shop's purchase.
 */
#include "game/shop/medals/UI_ShopPackageItem.h"

#include "game/ui/controls/Optional.h"
#include "runtime/scene/Fields.h"

void UI_ShopPackageItem::Describe(rt::Fields<UI_ShopPackageItem>& saved) {
    saved("picture", &UI_ShopPackageItem::picture);
    saved("coinText", &UI_ShopPackageItem::coinText);
    saved("priceText", &UI_ShopPackageItem::priceText);
    saved("buyButton", &UI_ShopPackageItem::buyButton);
    saved("itemIcons", &UI_ShopPackageItem::itemIcons);
    saved("itemTexts", &UI_ShopPackageItem::itemTexts);
}

void UI_ShopPackageItem::Refresh(const std::shared_ptr<const IAPPackageItem>& packageInfo,
                                 ShopView& shopView) {
    ShopView::ShowPicture(*picture, *packageInfo);
    coinText->SetText(std::to_string(packageInfo->CoinCount));
    // All slots start hidden, so those left from an earlier package do not remain.
    ui::Show(itemIcons, false);
    ui::Show(itemTexts, false);
    // Counts filled slots, not entries: with amounts 0, 2, 1 the second entry takes slot 0. More
    // filled entries than slots make at() throw.
    size_t slot = 0;
    for (const auto& [type, amount] : packageInfo->Items) {
        if (amount == 0) continue;
        ShopView::ShowIcon(*itemIcons.at(slot), type);
        ui::Show(itemTexts.at(slot), true);
        itemTexts[slot++]->SetText(ShopView::AmountOf(type, amount));
    }
    priceText->SetText(ShopView::PriceOf(*packageInfo));
    buyButton->Clicked.Clear();
    buyButton->Clicked.Add(
        {&shopView, [&shopView, packageInfo] { shopView.ChargeForCommodity(packageInfo); }});
}
