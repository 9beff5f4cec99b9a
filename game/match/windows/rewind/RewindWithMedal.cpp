/*
 * Handles the press on the retry button: with too few coins it raises MedalNotEnough, otherwise it
 * takes off the cost, raises OnSpendMedal and closes the window above it.
 */
#include "game/match/windows/rewind/RewindWithMedal.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/net/save/SyncDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopData.h"
#include "game/ui/controls/Optional.h"

void RewindWithMedal::Describe(rt::Fields<RewindWithMedal>& saved) {
    saved("price", &RewindWithMedal::price);             // on no template
    saved("_medalIcon", &RewindWithMedal::_medalIcon);   // on no template
    saved.Method("OnRetryButton", &RewindWithMedal::OnRetryButton);
}

void RewindWithMedal::Enabled() {
    ui::Show(_medalIcon, false);
}

void RewindWithMedal::Start() {
    ui::SetText(price, std::to_string(ShopData::RewindPrice()));
}

bool RewindWithMedal::RewindMedalEnough() {
    return RewindCoinData::Count() >= PZ::ABTest::RewindCoinCost();
}

void RewindWithMedal::OnRetryButton() {
    auto* window = Owner().GetAbove<Common::WindowBase>();
    // A press while the window is closing, or after paying, must not cost a second time.
    if (hasPaid || (window && !window->IsOpen())) return;
    // `hasPaid` stays false here, so the player can get more coins and press again.
    if (!RewindMedalEnough()) return MedalNotEnough.RaiseGuarded();
    // Set before the callbacks, which might lead back here.
    hasPaid = true;
    RewindCoinData::SetCount(RewindCoinData::Count() - PZ::ABTest::RewindCoinCost());
    OnSpendMedal.RaiseGuarded();
    Common::ViewManager::Instance().CloseWindow(window);
}
