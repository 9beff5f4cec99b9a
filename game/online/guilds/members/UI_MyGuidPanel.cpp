/*
 * Shows the player's own guild from the snapshot that GuildManger holds. Switching on draws that
 * snapshot at once and then asks the server for a newer one; the messages that follow only trigger
 * RefreshUI, which reads GuildManger again. The manager must therefore have taken a message in
 * before this panel gets it, or the old state is drawn. LateUpdate uses the row that RefreshUI
 * remembered to decide whether myInfo is needed.
 */
#include "game/online/guilds/members/UI_MyGuidPanel.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/online/WindowID.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/online/guilds/members/UI_GuildMemberItem.h"
#include "game/online/guilds/members/Win_GuildDetailInfo.h"
#include "game/online/guilds/members/Win_GuildMemberMenu.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/Optional.h"
#include "runtime/device/Input.h"

void UI_MyGuidPanel::Describe(rt::Fields<UI_MyGuidPanel>& saved) {
    saved("flag", &UI_MyGuidPanel::flag);
    saved("guidNameTex", &UI_MyGuidPanel::guidNameTex);
    saved("memberCoutTex", &UI_MyGuidPanel::memberCoutTex);
    saved("detailInfo", &UI_MyGuidPanel::detailInfo);
    saved("memberItemTemplate", &UI_MyGuidPanel::memberItemTemplate);
    saved("membersContent", &UI_MyGuidPanel::membersContent);
    saved("myInfo", &UI_MyGuidPanel::myInfo);
}

void UI_MyGuidPanel::Created() {
    detailInfo->Clicked.Add(&UI_MyGuidPanel::OnClick);
}

void UI_MyGuidPanel::OnSwitchOn() {
    RefreshUI();
    Refresh();
}

void UI_MyGuidPanel::Refresh() {
    GameConnection::Default().Send(Srv::GET_MY_GUILDINFO);
    rt::Log::Info("my guild panle refresh");   // sic
}

void UI_MyGuidPanel::ReceiveGameMessage(const Common::GameMessage& message) {
    if (message.OpCode == Srv::GET_MY_GUILDINFO || message.OpCode == Srv::EDIT_GUILD_INFO) RefreshUI();
}

void UI_MyGuidPanel::RefreshUI() {
    if (!GuildManger::HaveGuild()) return;
    const Srv::GuildAllInfo& guild = *GuildManger::GetMyGuildInfo();
    std::string encoded = Record::Encode(guild);
    // An unchanged snapshot leaves the rows and their handlers alone; after switching on, the
    // first drawing and the answer may well bring the same one.
    if (encoded == lastRefreshInfo) return;
    lastRefreshInfo = std::move(encoded);

    guilds::ShowGuild(guild, flag, guidNameTex, memberCoutTex);
    for (const auto& [row, member, rank] :
         UI_GuildMemberItem::List(guild, *membersContent, *memberItemTemplate)) {
        rt::Callbacks<>& tapped = row.Get<rt::Button>()->Clicked;
        // A row that served an earlier snapshot may still carry a handler, which would open the
        // menu for its former member as well.
        tapped.Clear();
        tapped.Add({this, [id = member.playerid()] { OnClickItem(id); }});
        if (member.playerid() != PlayerCenter::MyPlayerId()) continue;
        ownRow = row.Owner();
        myInfo->RefreshUI(rank, member, member.playerid() == guild.crdid());
    }
}

void UI_MyGuidPanel::LateUpdate() {
    if (!ownRow) return;
    // Corner 0 is the lower left and corner 2 the upper right. A row from 100 to 140 has its
    // middle at 120, so with a list from 130 to 600 the separate row appears.
    const auto row = rt::UiBox::Of(*ownRow).WorldCorners(),
               list = rt::UiBox::Of(*membersContent->Parent()).WorldCorners();
    const float middle = (row[0].y + row[2].y) / 2;
    ui::Show(ui::ParentOf(myInfo), middle < list[0].y || middle > list[2].y);
}

void UI_MyGuidPanel::OnClick() {
    if (const Srv::GuildAllInfo* guild = GuildManger::GetMyGuildInfo())
        Win_GuildDetailInfo::Show(*guild, false);
    else
        Refresh();
}

void UI_MyGuidPanel::OnClickItem(int playerId) {
    // Every row gets a handler, his own included, but nobody gets a menu for himself.
    if (playerId == PlayerCenter::MyPlayerId()) return;
    Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_GuildMemberMenu,
        {.parameter = Win_GuildMemberMenu::Parameter{GuildManger::IsLeader(), playerId, rt::Input::Pointer()},
         .closeOther = true});
}
