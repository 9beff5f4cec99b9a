/*
 * Takes the energy for an attempt that is given up, either on leaving or before a new start. Both
 * ways go through Pay; only the new start depends on its result and may open the shop window,
 * whose closing then decides between going on and staying.
 */
#include "game/match/controller/RetryEnergy.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopData.h"
#include "game/shop/wallet/Win_BuyEnergy.h"
#include "runtime/assets/Settings.h"

namespace PZ {

bool DoesAttemptCostEnergy() {
    return !ABTest::SimpleStyle() && !ShopData::Instance().InfiniteEnergy();
}

static bool Pay() {
    ShopData::Instance().RecoverEnergy();   // no widget does it during a match
    return ShopData::Instance().UseEnergy();
}

void PayEnergyForLeaving() {
    if (!ABTest::SimpleStyle()) Pay();
}

void PayEnergyForRetry(GameView& view, rt::Delegate<> goOn, rt::Delegate<> stay) {
    // In the simple style Pay is not reached, so nothing is taken.
    if (ABTest::SimpleStyle() || Pay()) return goOn();
    auto* offer = Common::ViewManager::Instance().OpenWindow<Win_BuyEnergy>(Common::WindowID::Win_BuyEnergy);
    if (!offer) return stay();
    offer->OnNoMedal.Add(offer, [] { rt::Settings::SetInt("flag_buymedal", 1); });
    offer->OnFreeEnergy.Add(offer, [] { rt::Settings::SetInt("flag_getfreeenergy", 1); });
    // Both delegates are captured by value, since the window closes long after this function has
    // returned.
    offer->OnWindowClose.Add(&view, [&view, goOn, stay] {
        // The menu takes him there.
        if (rt::Settings::Has("flag_buymedal") || rt::Settings::Has("flag_getfreeenergy"))
            return view.ExitGame();
        // Payment is tried afresh: closing the window without enough energy ends in `stay`.
        Pay() ? goOn() : stay();
    });
}

}   // namespace PZ
