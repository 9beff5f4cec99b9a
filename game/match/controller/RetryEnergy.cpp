#include "game/match/controller/RetryEnergy.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopData.h"
#include "game/shop/wallet/Win_BuyEnergy.h"
#include "runtime/assets/Settings.h"

namespace PZ {

bool PayEnergyForRetry(GameView& view) {
    if (ABTest::SimpleStyle()) return true;
    ShopData& wallet = ShopData::Instance();
    if (!wallet.InfiniteEnergy()) wallet.RecoverEnergy();   // no widget does it during a match
    if (wallet.UseEnergy() && (wallet.InfiniteEnergy() || wallet.Energy() >= 1)) return true;

    auto* offer = Common::ViewManager::Instance().OpenWindow<Win_BuyEnergy>(Common::WindowID::Win_BuyEnergy);
    if (!offer) return true;
    offer->OnNoMedal.Add(offer, [] { rt::Settings::SetInt("flag_buymedal", 1); });
    offer->OnFreeEnergy.Add(offer, [] { rt::Settings::SetInt("flag_getfreeenergy", 1); });
    offer->OnWindowClose.Add(&view, [&view, &wallet] {
        const bool goesToShop = rt::Settings::Has("flag_buymedal");
        wallet.Energy() >= 1 && !goesToShop ? view.RestartGame(false) : view.ExitGame();
    });
    return false;
}

}   // namespace PZ
