/*
 * Turns the bought item into a display: a medal pack uses the centre image alone, while a package
 * uses its own medal image and a slot for each thing inside. The type of the item, found by casts,
 * decides between them.
 */
#include "game/shop/medals/Win_BuySucess.h"

#include "game/shop/medals/ShopView.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/scene/Fields.h"

// Relies on a text below the image; the amount is written there.
static void ShowBoughtAmount(rt::UiImage& image, const std::string& amount) {
    image.Owner().GetBelow<rt::UiText>(true)->SetText(amount);
}

void Win_BuySucess::Describe(rt::Fields<Win_BuySucess>& saved) {
    saved("items", &Win_BuySucess::items);
    saved("coinCenterImage", &Win_BuySucess::coinCenterImage);
    saved("packagetCoinImage", &Win_BuySucess::packagetCoinImage);
    saved("confirmBtn", &Win_BuySucess::confirmBtn);
}

void Win_BuySucess::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto item = ParameterAs<IAPItem::Item>(parameter);
    const auto* coins = dynamic_cast<const IAPCoinItem*>(item.get());
    const auto* package = dynamic_cast<const IAPPackageItem*>(item.get());
    ui::OnClick(confirmBtn, this, &Win_BuySucess::OnConfirm);
    // Hidden for both kinds; ShowIcon switches on those that a package fills.
    ui::Show(items, false);
    ui::Show(coinCenterImage, coins != nullptr);
    ui::Show(packagetCoinImage, package != nullptr);
    if (item)
        for (const auto& picture : {coinCenterImage, packagetCoinImage})
            ShopView::ShowPicture(*picture, *item);
    if (coins) return ShowBoughtAmount(*coinCenterImage, std::to_string(coins->counts));
    // An absent item and one of an unknown type both end here, with the confirm button already
    // working.
    if (!package)
        return rt::Log::Error("buy success type:{0} not implement", item ? rt::NameOf(typeid(*item)) : "");
    ShowBoughtAmount(*packagetCoinImage, std::to_string(package->CoinCount));
    size_t slot = 0;
    for (const auto& [type, amount] : package->Items) {
        // Skips what OnIapChargeSuccess did not grant, so the window shows the same goods that
        // were delivered.
        if (amount <= 0) continue;
        ShopView::ShowIcon(*items.at(slot), type);
        ShowBoughtAmount(*items[slot++], ShopView::AmountOf(type, amount));
    }
}
