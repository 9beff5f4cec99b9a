#include "game/match/controller/RetryEnergy.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopData.h"
#include "game/shop/wallet/Win_BuyEnergy.h"
#include "runtime/assets/Settings.h"

namespace PZ {

/// False, and nothing is taken, when less than `rest` would be left.
static bool Pay(int rest) {
    ShopData& wallet = ShopData::Instance();
    if (wallet.InfiniteEnergy()) return true;
    wallet.RecoverEnergy();   // no widget does it during a match
    return wallet.Energy() > rest && wallet.UseEnergy();
}

void PayEnergyForLeaving() {
    if (!ABTest::SimpleStyle()) Pay(0);
}

void PayEnergyForRetry(GameView& view, rt::Delegate<> goOn, rt::Delegate<> stay) {
    if (ABTest::SimpleStyle() || Pay(1)) return goOn();
    auto* offer = Common::ViewManager::Instance().OpenWindow<Win_BuyEnergy>(Common::WindowID::Win_BuyEnergy);
    if (!offer) return stay();
    offer->OnNoMedal.Add(offer, [] { rt::Settings::SetInt("flag_buymedal", 1); });
    offer->OnFreeEnergy.Add(offer, [] { rt::Settings::SetInt("flag_getfreeenergy", 1); });
    offer->OnWindowClose.Add(&view, [&view, goOn, stay] {
        // The menu takes him there.
        if (rt::Settings::Has("flag_buymedal") || rt::Settings::Has("flag_getfreeenergy"))
            return view.ExitGame();
        Pay(1) ? goOn() : stay();
    });
}

}   // namespace PZ
