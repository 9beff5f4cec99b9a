/*
 * Shows the player's energy with a countdown, and drives its recovery as it does so. Every half
 * second Step looks at ShopData and draws either the endless state or the recovering one, asking
 * for the recovery first in the latter case. `_energyFullUI` remembers that a full tank is already
 * on screen, which spares drawing it again.
 */
#include "game/shop/wallet/EnergyData.h"

#include "game/foundation/GameTime.h"
#include "game/shop/ShopData.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/texts/StringLoader.h"

static std::string TimeLeftUntil(int utcSeconds) {
    return PZ::Utils::FormatRemainingTime(PZ::Utils::GetUtcTime(static_cast<uint32_t>(utcSeconds)), true,
                                          false);
}

void EnergyData::Describe(rt::Fields<EnergyData>& saved) {
    saved("currentEnergy", &EnergyData::currentEnergy);
    saved("fractionalDisplay", &EnergyData::fractionalDisplay);
    saved("energyCountdown", &EnergyData::energyCountdown);
    saved("energyHint", &EnergyData::energyHint);
    saved("plusIcon", &EnergyData::plusIcon);
}

void EnergyData::Start() {
    ShopData::Instance().InfiniteEnergy() ? ShowEndless() : ShowRecovery();
    Schedule(&EnergyData::Step, 0, 0.5f);
}

void EnergyData::Step() {
    ShopData& wallet = ShopData::Instance();
    if (wallet.InfiniteEnergy()) return ShowEndless();
    // Both are needed: a tank that has just filled must be drawn once as full before steps can be
    // skipped. ShowRecovery turns the plus on, so it is the step after that hides it.
    if (wallet.Energy() >= ShopData::maxEnergy() && _energyFullUI) return ui::Show(plusIcon, false);
    // Comes before the drawing, so that number and countdown already include what has grown back.
    wallet.RecoverEnergy();
    ShowRecovery();
}

void EnergyData::ShowEndless() {
    // Shown for the fractional display too, which otherwise has no countdown: here it runs to the
    // end of the endless time.
    ui::Show(energyCountdown, true);
    energyCountdown->SetText(TimeLeftUntil(ShopData::Instance().InfinitEnergyTime()));
    currentEnergy->SetText("∞");
    if (!fractionalDisplay && energyHint) energyHint->SetString("energy_infinite_hint");
    // Makes Step draw again when the endless time runs out, even if the tank is full by then.
    _energyFullUI = false;
    ui::Show(plusIcon, false);
}

void EnergyData::ShowRecovery() {
    const ShopData& wallet = ShopData::Instance();
    const int energy = wallet.Energy(), most = ShopData::maxEnergy();
    ui::Show(plusIcon, true);
    ui::Show(energyCountdown, !fractionalDisplay);
    currentEnergy->SetText(fractionalDisplay ? rt::Format("{0}/{1}", energy, most) : std::to_string(energy));
    if (!fractionalDisplay && energyHint) energyHint->SetString("energy_recover_hint");
    _energyFullUI = energy >= most;
    energyCountdown->SetText(_energyFullUI ? StringLoader::Instance().GetString("full")
                                           : TimeLeftUntil(wallet.NextAddenergyTime()));
}
