/*
 * Shows how far a member's request has been met and sends him help on a press. `RefreshUI` serves
 * both the first fill and later updates, and the id it stores is used by `OnHelp` and by the chat
 * to find the row again. `OnHelp` changes nothing on screen; the new count shows with the next
 * `RefreshUI`.
 */
#include "game/online/guilds/chat/UI_RequestEnergy.h"

#include <algorithm>
#include <utility>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"

void UI_RequestEnergy::Describe(rt::Fields<UI_RequestEnergy>& saved) {
    saved("profilePic", &UI_RequestEnergy::profilePic);
    saved("slider", &UI_RequestEnergy::slider);
    saved("nowValueText", &UI_RequestEnergy::nowValueText);
    saved("tipText", &UI_RequestEnergy::tipText);
    saved("helpBtn", &UI_RequestEnergy::helpBtn);
    saved("displayScale", &UI_RequestEnergy::displayScale);
}

void UI_RequestEnergy::Created() {
    helpBtn->Clicked.Add(this, &UI_RequestEnergy::OnHelp);
}

void UI_RequestEnergy::RefreshUI(const Srv::ChatRequestEnergy& request) {
    targetPlayerId = request.userid();
    // A changed time means a new request; the initial 0 makes the first fill count as one. More
    // help for the same request keeps the time and so the place.
    if (std::exchange(askedAt, request.utctime()) != request.utctime()) Owner().SetAsLastSibling();
    // If the asker is not found, portrait and text stay as they were, and the counts below are
    // still updated.
    if (const Srv::GuildMemberInfo* asker = GuildManger::GetMemberInfo(targetPlayerId)) {
        guilds::ShowPortrait(*profilePic, targetPlayerId, asker->profilepic());
        tipText->SetString("send_energy_to", {rt::CleanText(asker->name(), GuildLimits::LongestName)});
    }
    const int helps = request.nowcount(), wanted = request.maxcount(), me = PlayerCenter::MyPlayerId();
    // 2 helps of 5 give 0.4; without the casts integer division would give 0. A request for
    // nothing counts as full, which also avoids dividing by zero.
    slider->SetValue(wanted > 0 ? static_cast<float>(helps) / static_cast<float>(wanted) : 1);
    // Shown as energy, not helps: at the default scale of 3, 2 of 5 reads 6 of 15. Widening before
    // the multiplication prevents an `int` overflow.
    guilds::ShowShare(nowValueText, int64_t(helps) * displayScale, int64_t(wanted) * displayScale);
    // The button vanishes on one's own request and on one that is met. For somebody who has
    // already helped it stays visible but cannot be pressed.
    helpBtn->Owner().SetActive(targetPlayerId != me && helps < wanted);
    helpBtn->SetInteractable(std::ranges::count(request.helplist(), me) == 0);
}

void UI_RequestEnergy::OnHelp() {
    Srv::GuildGiveEnergy gift;
    gift.set_targetuserid(targetPlayerId);
    GameConnection::Default().Send(Srv::GUILD_GIVE_ENERGY, gift);
}
