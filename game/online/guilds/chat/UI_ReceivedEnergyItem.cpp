/*
 * Shows one gift of energy and asks the server for it when the button is pressed. `RefreshUI`
 * stores the id that `OnGet` sends back. `OnGetEnergy` then tells its listeners that the gift was
 * asked for, not that it was granted.
 */
#include "game/online/guilds/chat/UI_ReceivedEnergyItem.h"

#include "game/avatar/portrait/ProfilePic.h"
#include "game/net/link/GameConnection.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"

void UI_ReceivedEnergyItem::Describe(rt::Fields<UI_ReceivedEnergyItem>& saved) {
    saved("profilePic", &UI_ReceivedEnergyItem::profilePic);
    saved("content", &UI_ReceivedEnergyItem::content);
    saved("getBtn", &UI_ReceivedEnergyItem::getBtn);
}

void UI_ReceivedEnergyItem::Created() {
    getBtn->Clicked.Add(this, &UI_ReceivedEnergyItem::OnGet);
}

void UI_ReceivedEnergyItem::RefreshUI(const Srv::ReceiveEnergyItem& item) {
    guilds::ShowPortrait(*profilePic, item.userid(), item.profilepic());
    content->SetString("info_sb_send_energy", {rt::CleanText(item.name(), GuildLimits::LongestName)});
    currentItemId = item.id();
}

void UI_ReceivedEnergyItem::OnGet() {
    // With full energy nothing is sent and `OnGetEnergy` is not called, so the gift can still be
    // taken later.
    if (ShopData::Instance().Energy() >= ShopData::maxEnergy())
        return guilds::Alert("info_energy_full", {.title = "warning", .closeOther = true});
    Srv::ConfirmReceiveEnergy gift;
    gift.set_id(currentItemId);
    GameConnection::Default().Send(Srv::CONFIRM_RECEIVE_ENERGY, gift);
    // Comes last, so nothing of this row is used after the listeners have run.
    OnGetEnergy();
}
