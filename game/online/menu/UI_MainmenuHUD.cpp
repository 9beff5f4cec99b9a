/*
 * Turns taps on the energy and medal displays into actions of UI_Start: energy brings up its
 * offer, medals switch its shop toggle on.
 */
#include "game/online/menu/UI_MainmenuHUD.h"

#include "game/online/menu/UI_Start.h"
#include "game/shop/ShopData.h"

void UI_MainmenuHUD::Describe(rt::Fields<UI_MainmenuHUD>& saved) {
    saved("_start", &UI_MainmenuHUD::_start);
    saved("energyUI", &UI_MainmenuHUD::energyUI);
    saved("medalUI", &UI_MainmenuHUD::medalUI);
}

void UI_MainmenuHUD::Created() {
    energyUI->Clicked.Add(this, &UI_MainmenuHUD::OnEnergy);
    medalUI->Clicked.Add(this, [this] { _start->ShopToggle().SetOn(true); });
}

void UI_MainmenuHUD::OnEnergy() {
    // With no need for energy the tap does nothing.
    if (ShopData::Instance().NeedsEnergy()) _start->OfferEnergy(false);
}
