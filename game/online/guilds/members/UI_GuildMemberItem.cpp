/*
 * Sorts a guild's members into ranks and draws one row for each. List orders pointers to the
 * members, asks for as many rows as there are members, and calls RefreshUI on each with its rank.
 * It also returns row, member and rank together, so that a caller can add up values or attach taps
 * without sorting again. The returned entries refer to the rows and to the guild passed in, so
 * they must not be used after either is gone.
 */
#include "game/online/guilds/members/UI_GuildMemberItem.h"

#include <algorithm>

#include "game/avatar/portrait/ProfilePic.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/ui/lists/TransformUlity.h"

void UI_GuildMemberItem::Describe(rt::Fields<UI_GuildMemberItem>& saved) {
    saved("rankText", &UI_GuildMemberItem::rankText);
    saved("playerName", &UI_GuildMemberItem::playerName);
    saved("medalCount1", &UI_GuildMemberItem::medalCount1);
    saved("medalCount2", &UI_GuildMemberItem::medalCount2);
    saved("medalCount3", &UI_GuildMemberItem::medalCount3);
    saved("helpTimeWeek", &UI_GuildMemberItem::helpTimeWeek);
    saved("levelText", &UI_GuildMemberItem::levelText);
    saved("profilePic", &UI_GuildMemberItem::profilePic);
    saved("isCdr", &UI_GuildMemberItem::isCdr);
}

std::vector<UI_GuildMemberItem::Listed> UI_GuildMemberItem::List(const Srv::GuildAllInfo& guild,
                                                                 rt::Object& content,
                                                                 const rt::Object& origin) {
    std::vector<const Srv::GuildMemberInfo*> members(guild.members().pointer_begin(),
                                                     guild.members().pointer_end());
    // Levels 12, 30 and 12 with help times 5, 9 and 2 become 30, then 12 with 2, then 12 with 5.
    // Members equal in both keep the guild's order.
    std::ranges::stable_sort(members, [](const auto* a, const auto* b) {
        return a->level() != b->level() ? a->level() > b->level() : a->helptime() < b->helptime();
    });
    std::vector<Listed> listed;
    for (auto* row :
         TransformUlity::EnsureChildCount<UI_GuildMemberItem>(content, origin, guild.members_size())) {
        const Srv::GuildMemberInfo& member = *members[listed.size()];
        listed.push_back({*row, member, static_cast<int>(listed.size()) + 1});
        row->RefreshUI(listed.back().rank, member, member.playerid() == guild.crdid());
    }
    return listed;
}

void UI_GuildMemberItem::RefreshUI(int rank, const Srv::GuildMemberInfo& member, bool isCommander) {
    rankText->SetText(std::to_string(rank));
    guilds::ShowName(playerName, member.name());
    guilds::ShowPortrait(*profilePic, member.playerid(), member.profilepic());
    for (int place = 0; const auto& label : {medalCount1, medalCount2, medalCount3}) {
        // Fewer than three counts are filled up with zeros: 4 and 1 show as 4, 1, 0.
        label->SetText(std::to_string(place < member.medalcounts_size() ? member.medalcounts(place) : 0));
        ++place;
    }
    helpTimeWeek->SetText(std::to_string(member.helptime()));
    levelText->SetText(std::to_string(member.level()));
    isCdr->SetActive(isCommander);
}
