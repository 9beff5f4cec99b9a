/*
 * Builds the list of packages and medal packs, sells from it and hands out what was paid for. A
 * row's button calls ChargeForCommodity, which starts a Purchase; its success runs
 * OnIapChargeSuccess and opens the window that shows the goods. Paid orders that were not
 * delivered take another way: they wait in a static list until the tab is shown, and then reach
 * the same OnIapChargeSuccess. The list has a short and a whole form, and ShowMoreBtn switches
 * between them.
 */
#include "game/shop/medals/ShopView.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "game/shop/WindowID.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/medals/UI_ShopCoinItem.h"
#include "game/shop/medals/UI_ShopPackageItem.h"
#include "game/shop/store/IAPManager.h"
#include "game/shop/store/Purchase.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/LayoutParts.h"

// Shared by all shops and not owned by one, because orders can be reported while no ShopView
// exists.
static rt::Static<std::vector<ShopView::UnConsumedInfo>> unConsumed;

void ShopView::Describe(rt::Fields<ShopView>& saved) {
    saved("content", &ShopView::content);
    saved("packageOrign", &ShopView::packageOrign);
    saved("coinOrign", &ShopView::coinOrign);
    saved("adItem", &ShopView::adItem);
    saved("moreBtn", &ShopView::moreBtn);
    saved("scrollRect", &ShopView::scrollRect);
    saved("myCoin", &ShopView::myCoin);
    saved.Method("ShowAll", &ShopView::ShowAll);
}

void ShopView::Start() {
    // The copy is switched on explicitly, so the template itself can stay hidden.
    const auto addRow = [this](const rt::Object& origin) -> rt::Object& {
        rt::Object& row = origin.Copy(content->Owner());
        row.SetActive(true);
        return row;
    };
    const auto packages = IAPItem::GetAllPackages();
    const auto medals = IAPItem::GetAllCoinItems();
    // Prices are compared as the texts that the player sees. A package with 500 medals at "$4.99"
    // beats a pack of 500 or fewer at "$4.99", but not one of 600, nor one at "$3.99".
    const auto beats = [](const IAPPackageItem& package, const IAPCoinItem& coins) {
        return package.CoinCount >= coins.counts && PriceOf(package) == PriceOf(coins);
    };
    for (const auto& package : packages) {
        rt::Object& row = addRow(*packageOrign);
        row.Get<UI_ShopPackageItem>()->Refresh(package, *this);
        // A package that beats a pack replaces it, so it must stay in the short list too. The
        // others are remembered here to be hidden.
        if (std::ranges::none_of(medals, [&](const auto& coins) { return beats(*package, *coins); }))
            _packageObj.emplace_back(row);
    }
    // Moved to the front after the packages were added, so it stands above them. As a child of the
    // content it also counts as one of the three rows of the short list.
    adItem->SetParent(content->Owner(), false);
    adItem->SetAsFirstSibling();
    for (const auto& coins : medals)
        if (std::ranges::none_of(packages, [&](const auto& package) { return beats(*package, *coins); }))
            addRow(*coinOrign).Get<UI_ShopCoinItem>()->Refresh(coins, *this);
    // Needs the finished rows, since it hides some of them and measures the rest.
    ShowMoreBtn(true);
    RefreshMyCoin();
    ShopData::Instance().OnMedalChange.Add({this, [this](int) { RefreshMyCoin(); }});
}

void ShopView::RefreshMyCoin() {
    ui::SetText(myCoin, std::to_string(ShopData::Instance().Medal));
}
void ShopView::ShowMyCoin(bool show) {
    ui::Show(ui::ParentOf(myCoin), show);
}

RewardWithVideo* ShopView::ShowRetryAdItem(bool show) {
    adItem->SetActive(show);
    return adItem->GetBelow<RewardWithVideo>(true);
}

void ShopView::ShowMoreBtn(bool show) {
    rt::UiBox& view = rt::UiBox::Of(scrollRect->Owner());
    // Taken once, before the first fit shortens the box. Read later, it would hold the short size
    // and the whole list could not be restored.
    if (!wholeList) wholeList = view.SizeDelta();
    ui::Show(_packageObj, !show);
    ui::Show(moreBtn, show);
    scrollRect->movesUp = !show;
    // A FitAgain that still waits would shrink the box again just after the whole list was opened.
    StopAllCoroutines();
    if (!show) return view.SetSizeDelta(*wholeList);
    FitToThreeRows();
    StartCoroutine(FitAgain());
}

void ShopView::FitToThreeRows() {
    // Row sizes are read below, so the layout must first take in the rows just shown or hidden.
    rt::Layout::RebuildNow(content->Owner());
    const auto& column = *content->Get<rt::ColumnLayout>();
    float height = column.padding.height;   // above them
    int rows = 0;
    // Hidden rows neither add height nor use up one of the three places. With a padding of 20, a
    // spacing of 10 and rows of 100, the height is 20 + 3 * 110 = 350.
    for (const rt::Object* row : content->Owner().Children())
        if (row->IsActive() && rows++ < 3) height += rt::UiBox::Of(*row).Size().y + column.spacing;
    rt::UiBox& view = rt::UiBox::Of(scrollRect->Owner());
    view.SetHeight(height);
    rt::UiBox& more = rt::UiBox::Of(moreBtn->Owner());
    // The button follows the lower edge of the list with a gap of 30: for a view at y 0 and a
    // height of 350 it sits at -380.
    more.SetAnchoredPosition({more.AnchoredPosition().x, view.AnchoredPosition().y - height - 30});
}

void ShopView::Resized() {
    // Before the first ShowMoreBtn there is nothing to fit, and the whole list keeps its size.
    if (wholeList && ui::IsShown(moreBtn)) FitToThreeRows();
}

rt::Routine ShopView::FitAgain() {
    co_await rt::NextFrame();   // the layout has settled
    FitToThreeRows();
}

std::string ShopView::PriceOf(const BaseIAPItemInfo& item) {
    const std::string price = IAPManager::Instance().GetLocalPriceByProductID(item.productID);
    // Without a local price from the store, the catalogue price is shown in dollars, such as
    // "$4.99".
    return price.empty() ? rt::Format("${0}", item.price) : price;
}

std::string ShopView::AmountOf(ShopItemType type, int amount) {
    if (type != ShopItemType::InfiniteEnergy) return std::to_string(amount);
    // The amount is in seconds here; of the formatted time just the part before the first space is
    // kept.
    return std::string(rt::Split(PZ::Utils::FormatRemainSeconds(amount, false, false), ' ')[0]);
}

void ShopView::ShowIcon(rt::UiImage& image, ShopItemType type) {
    // Indexed by ShopItemType, so the paths must keep the order of that enum, and a new type needs
    // a path here.
    constexpr const char* itemIconPath[] = {
        "Assets/UI/GiftBag/icon_feint.png", "Assets/UI/GiftBag/icon_forceshoot.png",
        "Assets/UI/GiftBag/icon_targetmate.png", "Assets/UI/GiftBag/icon_infinateEnergy.png"};
    image.Owner().SetActive(true);
    image.SetSprite(
        Common::ResourcesManager::Instance().Load<rt::Sprite>(itemIconPath[static_cast<size_t>(type)]));
}

void ShopView::ShowPicture(rt::UiImage& image, const BaseIAPItemInfo& item) {
    if (auto sprite = FlagHelper::GetSprite("MedalShop", item.productID)) image.SetSprite(std::move(sprite));
}

// --- Buying

void ShopView::ChargeForCommodity(const IAPItem::Item& item) {
    if (!item) return;
    // Holds the item by value, since the answer of the store comes after this call has returned.
    // The window receives the same IAPItem::Item type that it reads back from the std::any.
    const auto deliver = [item] {
        OnIapChargeSuccess(*item);
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_BuySucess, std::any(item));
    };
    const auto failed = [](const std::string& error) {
        if (error.empty()) return;   // he has cancelled
        Common::ViewManager::Instance().OpenWindow(
            Common::WindowID::Win_AlertBox,
            std::any(Win_AlertBox::AlertBoxParameter{"outOfCoin", "buyFailTip"}));
    };
    Purchase{.productId = item->productID, .window = Owner(), .deliver = deliver, .failed = failed}.Begin();
}

void ShopView::OnIapChargeSuccess(const BaseIAPItemInfo& item) {
    const auto* package = dynamic_cast<const IAPPackageItem*>(&item);
    // An item that is neither a package nor a medal pack makes the reference cast throw
    // std::bad_cast.
    if (const int medals = package ? package->CoinCount : dynamic_cast<const IAPCoinItem&>(item).counts;
        medals > 0) {
        EventLog::LogEvent("iap", "buymedal", medals);
        GotMedal(medals);
    }
    if (!package) return;
    using ItemID = ItemManager::ItemID;
    // Indexed by ShopItemType as well. InfiniteEnergy has no entry, so it must be handled before
    // the lookup.
    constexpr ItemID items[] = {ItemID::Feint, ItemID::ForceShoot, ItemID::TargetMate};
    for (const auto& [type, amount] : package->Items) {
        // A negative amount would turn into a huge count in the cast to unsigned below.
        if (amount <= 0) continue;
        if (type == ShopItemType::InfiniteEnergy)
            ShopData::Instance().GainInfinitEnergy(amount, "iap_package");
        else
            ItemManager::Instance().AddItem(items[static_cast<size_t>(type)], static_cast<unsigned>(amount));
    }
}

void ShopView::GotMedal(int cc) {
    ShopData::Instance().BuyMedal(cc, "shop");
    SoundEffect::Instance().Play(SoundID::buy_medal);
}

// --- Orders that were paid and never delivered

void ShopView::UnConsumedOrder(const std::string& productId, const std::string& order) {
    unConsumed->push_back({productId, order});
}

void ShopView::OnUnconsumedOrder(const std::string& productId, const std::string& order) {
    const IAPItem::Item item = IAPItem::GetItem(productId);
    if (!item) return rt::Log::Warning("the order of the unknown product {0} stays owned", productId);
    // The goods come before the consumption, so an order is not used up without having been handed
    // over. DeliverOnce is given the order as the key to its delivery.
    if (Purchase::DeliverOnce(order, [&] { OnIapChargeSuccess(*item); }))
        IAPManager::Instance().ConsumeOrder(order, false);
}

void ShopView::OnSwitchOn() {
    AdsManager::Instance().Init();   // before match 3 nothing else has
    IAPManager::Instance().CheckUnconsumedOrder();
    // Runs on MonoHelper and not on this component, so the StopAllCoroutines of ShowMoreBtn does
    // not end it.
    Common::MonoHelper::StartCoroutine(DeliverWaiting());
}

rt::Routine ShopView::DeliverWaiting() {
    co_await rt::Seconds(1);
    // The list is emptied before the first delivery, so orders added meanwhile do not disturb the
    // loop. One that arrives after this waits for the next time the tab is shown.
    for (const auto& [productId, order] : std::exchange(*unConsumed, {})) OnUnconsumedOrder(productId, order);
}
