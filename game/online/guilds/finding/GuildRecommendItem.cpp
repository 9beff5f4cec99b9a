/*
 * Shows one guild in a list and lets the player join it or see its details. A row filled from a
 * short record has to query the details, and the answer comes back through `ReceiveGameMessage`; a
 * row filled from a full record keeps it and opens the details at once. `guildId` serves both
 * requests and tells the row which answer is its own.
 */
#include "game/online/guilds/finding/GuildRecommendItem.h"

#include "game/net/link/GameConnection.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/online/guilds/members/Win_GuildDetailInfo.h"
#include "game/protocol/message.pb.h"

void GuildRecommendItem::Describe(rt::Fields<GuildRecommendItem>& saved) {
    saved("flag", &GuildRecommendItem::flag);
    saved("guildNameText", &GuildRecommendItem::guildNameText);
    saved("memberCountText", &GuildRecommendItem::memberCountText);
    saved("joinClubBtn", &GuildRecommendItem::joinClubBtn);
    saved("detailBtn", &GuildRecommendItem::detailBtn);
}

void GuildRecommendItem::Created() {
    joinClubBtn->Clicked.Add(this, &GuildRecommendItem::OnJoinClub);
    detailBtn->Clicked.Add(this, &GuildRecommendItem::OnGetGuildDetail);
}

void GuildRecommendItem::RefreshUI(const Srv::RecommendGuild& guild) {
    guildId = guild.id();
    // A row can be filled again. A record left from an earlier guild would make the detail button
    // show the wrong one.
    allInfo.reset();
    guilds::ShowFlag(flag, guild.flag());
    guilds::ShowName(guildNameText, guild.name());
    guilds::ShowShare(memberCountText, guild.memebercount(), guild.maxmembercount());
}

void GuildRecommendItem::RefreshUI(const Srv::GuildAllInfo& guild) {
    guildId = guild.guildid();
    // A copy of its own, so the row does not depend on how long the caller's message lives.
    allInfo = std::make_shared<Srv::GuildAllInfo>(guild);
    guilds::ShowGuild(guild, flag, guildNameText, memberCountText);
}

void GuildRecommendItem::OnJoinClub() {
    Srv::JoinToGuild request;
    request.set_id(guildId);
    GameConnection::Default().Send(Srv::JOIN_GUILD, request);
}

void GuildRecommendItem::OnGetGuildDetail() {
    if (allInfo) return Win_GuildDetailInfo::Show(*allInfo, true);
    Srv::QueryGuildInfo request;
    request.set_guildid(guildId);
    GameConnection::Default().Send(Srv::QUERY_GUILD_INFO, request);
}

/// A row listens only while it is shown: a late answer opens nothing over another panel.
void GuildRecommendItem::ReceiveGameMessage(const Common::GameMessage& message) {
    if (message.OpCode != Srv::QUERY_GUILD_INFO) return;
    const auto answer = message.Parse<Srv::QueryGuildInfo>();
    // Other rows that are listening get the same message. An answer for guild 7 is ignored by the
    // row of guild 9, so only the matching one opens the window.
    if (answer.guildid() == guildId) Win_GuildDetailInfo::Show(answer.allinfo(), true);
}
