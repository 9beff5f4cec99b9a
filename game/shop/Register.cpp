/*
 * Connects the shop to the rest of the game at startup: it registers components by name, hands
 * over start steps and installs callbacks. The steps and callbacks are lambdas or functions, so
 * their bodies run when they are called and not while RegisterShop runs. The store's start step
 * passes two functions on to IAPManager: OnStoreReady, which asks for product details and then for
 * open orders, and TakeOwnedOrder, which sorts an order by the kind of its product.
 */
#include "game/shop/Register.h"

#include "game/foundation/start/StartSteps.h"
#include "game/foundation/windows/MenuMode.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/BackgroundThread.h"
#include "game/shop/ads/BannerSwitch.h"
#include "game/shop/ads/ShowInterstitial.h"
#include "game/shop/ads/StadiumAdsSwitch.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/shop/ads/Win_Interstitial.h"
#include "game/shop/medals/AddMedalFromVideo.h"
#include "game/shop/medals/ShopView.h"
#include "game/shop/medals/UI_ShopCoinItem.h"
#include "game/shop/medals/UI_ShopPackageItem.h"
#include "game/shop/medals/Win_BuySucess.h"
#include "game/shop/medals/Win_InGameShop.h"
#include "game/shop/revenue/AdEarnedLog.h"
#include "game/shop/store/IAPButton.h"
#include "game/shop/store/IAPManager.h"
#include "game/shop/store/IAPResult.h"
#include "game/shop/store/Purchase.h"
#include "game/shop/store/ShowIAPItem.h"
#include "game/shop/store/Win_NoAds.h"
#include "game/shop/store/Win_Promote.h"
#include "game/shop/store/Win_RemoveAD.h"
#include "game/shop/store/Win_RemoveADNew.h"
#include "game/shop/store/Win_Store.h"
#include "game/shop/store/Win_Subscription.h"
#include "game/shop/video/HideIfNoRewardAd.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/shop/video/ShowAdInMainmenu.h"
#include "game/shop/video/Win_VideoSkipTicket.h"
#include "game/shop/wallet/EnergyData.h"
#include "game/shop/wallet/MedalData.h"
#include "game/shop/wallet/Win_BuyEnergy.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "runtime/scene/Registry.h"

using Common::StartSteps;

static void RegisterWallet() {
    // The text is the name under which the registry knows the type. In these calls it equals the
    // class name, so renaming a class means deciding about its text too.
    rt::Register<EnergyData>("EnergyData");
    rt::Register<MedalData>("MedalData");
    rt::Register<Win_BuyEnergy>("Win_BuyEnergy");
    // Until this step has run, the counts in ItemManager are all 0, whatever the save holds.
    StartSteps::Provide("ItemManager::Init", [] { ItemManager::Instance().Init(); });
}

static void RegisterAdverts() {
    rt::Register<BannerSwitch>("BannerSwitch");
    rt::Register<StadiumAdsSwitch>("StadiumAdsSwitch");
    rt::Register<Win_HighlightBanner>("Win_HighlightBanner");
    rt::Register<Win_Interstitial>("Win_Interstitial");
    rt::Register<RewardWithVideo>("RewardWithVideo");
    rt::Register<ShowAdInMainmenu>("ShowAdInMainmenu");
    rt::Register<Win_VideoSkipTicket>("Win_VideoSkipTicket");

    // On no template that ships, and added by no code:
    rt::Register<BackgroundThread>("BackgroundThread");
    rt::Register<ShowInterstitial>("ShowInterstitial");
    rt::Register<HideIfNoRewardAd>("HideIfNoRewardAd");

    // Handed over as functions, so each answer is as fresh as the call that asks for it.
    PZ::ABTest::UseAds({.isNewUser = [] { return Assets::Scripts::Ads::AdEarnedLog::IsNewUser(false); },
                        .isRewardAdLoaded = [] { return AdsManager::Instance().IsRewardAdLoaded(); }});
    // Looks the switch up at each change of mode instead of keeping a pointer to it.
    Common::MenuModeChanged().Add(
        {nullptr, [](bool isOn) { StadiumAdsSwitch::Instance().SetMenuMode(isOn); }});
}

/// Paid in an earlier run, or answered to a window that had asked for something else.
static void TakeOwnedOrder(const std::string& product, const std::string& receipt) {
    // Consumables leave here with the whole receipt; what follows is for the other products and
    // needs only the token.
    if (GoogleIAPManager::Instance().IsConsumable(product)) return Win_Store::ConsumeOrder(product, receipt);
    const std::string token = Purchase::TokenOf(receipt);
    // Without a token nothing happens. Otherwise Win_Store::RestoreOffer gets the first chance,
    // and ShopView takes the order only when that returns false.
    if (!token.empty() && !Win_Store::RestoreOffer(product)) ShopView::UnConsumedOrder(product, token);
}

static void OnStoreReady() {
    IAPManager& store = IAPManager::Instance();
    // Set before the queries, so code that they call already finds the store marked as ready.
    store.Inited = true;
    // The four skip tickets stand here and again in the Init call of RegisterStore; a change to
    // one list concerns the other.
    store.QuerySkuDetail(IAPManager::Ids{"no_ads_1", "no_ads_2", "no_ads_3", "no_ads_4", "start_package_1",
                                         "skip_ticket_1", "skip_ticket_2", "skip_ticket_3", "skip_ticket_4"});
    store.QuerySkuDetail(IAPManager::Ids{"subscription_weekly"});
    store.CheckUnconsumedOrder();
}

static void RegisterStore() {
    rt::Register<IAPButton>("IAPButton");
    rt::Register<IAPResult>("IAPResult");
    rt::Register<ShowIAPItem>("ShowIAPItem");
    rt::Register<Win_NoAds>("Win_NoAds");
    rt::Register<Win_Promote>("Win_Promote");
    rt::Register<Win_RemoveAD>("Win_RemoveAD");
    rt::Register<Win_RemoveADNew>("Win_RemoveADNew");
    rt::Register<Win_Store>("Win_Store");
    rt::Register<Win_Subscription>("Win_Subscription");
    rt::Register<AddMedalFromVideo>("AddMedalFromVideo");
    rt::Register<ShopView>("ShopView");
    rt::Register<UI_ShopCoinItem>("UI_ShopCoinItem");
    rt::Register<UI_ShopPackageItem>("UI_ShopPackageItem");
    rt::Register<Win_BuySucess>("Win_BuySucess");
    rt::Register<Win_InGameShop>("Win_InGameShop");
    // Stores the function itself; no product name is looked up yet.
    StandInSheet::NameOfProduct() = Win_Store::NameOf;
    StartSteps::Provide("IAPItem::LoadAll", [] { IAPItem::LoadAll(); });
    StartSteps::Provide("IAPManager::Init", [] {
        // Both lists of skus are fetched when the step runs, not when it is handed over, so
        // IAPItem::LoadAll can run in between.
        IAPManager::Instance().Init(IAPItem::GetAllSkus(false), IAPItem::GetAllSkus(true),
                                    {"skip_ticket_1", "skip_ticket_2", "skip_ticket_3", "skip_ticket_4"},
                                    TakeOwnedOrder, OnStoreReady, {});
    });
}

void RegisterShop() {
    RegisterWallet();
    RegisterAdverts();
    RegisterStore();
}
