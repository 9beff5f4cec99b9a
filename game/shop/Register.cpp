#include "game/shop/Register.h"

#include "game/foundation/StartSteps.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/EnergyData.h"
#include "game/shop/ItemManager.h"
#include "game/shop/MedalData.h"
#include "game/shop/ShowIAPItem.h"
#include "game/shop/Win_BuyEnergy.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/BannerSwitch.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/shop/revenue/AdEarnedLog.h"
#include "game/shop/video/RewardWithVideo.h"
#include "runtime/scene/Registry.h"

void RegisterShop() {
    rt::Register<ShowIAPItem>("ShowIAPItem");
    rt::Register<EnergyData>("EnergyData");
    rt::Register<MedalData>("MedalData");
    rt::Register<Win_BuyEnergy>("Win_BuyEnergy");
    rt::Register<RewardWithVideo>("RewardWithVideo");
    rt::Register<BannerSwitch>("BannerSwitch");
    rt::Register<Win_HighlightBanner>("Win_HighlightBanner");
    PZ::ABTest::UseAds({.isNewUser = [] { return Assets::Scripts::Ads::AdEarnedLog::IsNewUser(false); },
                        .isRewardAdLoaded = [] { return AdsManager::Instance().IsRewardAdLoaded(); }});
    Common::StartSteps::Provide("ItemManager::Init", [] { ItemManager::Instance().Init(); });
}
