// What everybody may know of a guild.

#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"
#include "server/topics/Accounts.h"
#include "server/topics/boards/Activities.h"
#include "server/topics/guilds/Guilds.h"

namespace server {

namespace {
// The first bounds what Recommend lists, the second what Search returns before Shorten may cut it
// further.
constexpr int mostRecommended = 20, mostFound = 10;
}

// World runs an op's handler inside a transaction, and OnBody asserts that the op had none before:
// no other topic may take one of these.
void Guilds::ListenToLookups() {
    world.On(Srv::GET_MY_GUILDINFO, this, &Guilds::SendOwn);
    world.On(Srv::GET_RECOMMEND_GUILDS, this, &Guilds::Recommend);
    world.On(Srv::SEARCH_GUILD, this, &Guilds::Search);
    world.On(Srv::QUERY_GUILD_INFO, this, &Guilds::SendDetail);
    world.On(Srv::QUERY_PLAYER_GUILD_INFO, this, &Guilds::SendOfPlayer);
    world.On(Srv::QUERY_GUILD_INFO_BY_GID, this, &Guilds::SendById);
}

// An id without a row gives an empty message and no error. AllInfo asks for it after it has found
// the guild's leader.
Srv::GuildBaseInfo Guilds::BaseInfo(int guild) const {
    Srv::GuildBaseInfo info;
    const auto row = world.store.One(
        "SELECT name, flag, description, is_open, least_level FROM guilds WHERE id = ?", {guild});
    if (!row) return info;
    info.set_name(row->Text(0));
    info.set_flag(row->Text(1));
    info.set_description(row->Text(2));
    info.set_recruitment(row->Int(3));
    info.set_levellimit(row->Int(4));
    return info;
}

// The id -1 is how a caller learns that there is no such guild, whether none was given or the row
// is missing. SendDetail and SendForBoard test for it; SendOwn passes it on as the answer.
Srv::GuildAllInfo Guilds::AllInfo(std::optional<int> guild) const {
    Srv::GuildAllInfo info;
    const auto leader =
        guild ? world.store.One("SELECT leader FROM guilds WHERE id = ?", {*guild}) : std::nullopt;
    info.set_guildid(leader ? *guild : -1);
    if (!leader) return info;

    *info.mutable_baseinfo() = BaseInfo(*guild);
    info.set_maxmembercount(Places);
    info.set_crdid(leader->Int(0));
    const Accounts& accounts = world.Get<Accounts>();
    // The comparison gives 1 or 0, so 7 helps count as 7 while their week equals Week(), and as 0
    // once it does not. Thus no row has to be reset when a week turns.
    for (const Store::Row& row : world.store.All("SELECT account, helps * (week_of_helps = ?) FROM "
                                                 "guild_members WHERE guild = ? ORDER BY seniority",
                                                 {Week(), *guild})) {
        const AccountId account{row.Int(0)};
        Srv::GuildMemberInfo& member = *info.add_members();
        member.set_playerid(row.Int(0));
        member.set_name(accounts.Name(account));
        *member.mutable_profilepic() = accounts.Card(account);
        member.set_level(LevelOf(account));
        member.set_helptime(row.Int(1));
        for (const int count : world.Get<Activities>().Medals(account)) member.add_medalcounts(count);
        // The role is worked out from the guild's leader and not read from the member's row, so it
        // agrees with crdid.
        member.set_role(member.playerid() == info.crdid() ? Srv::Cdr : Srv::Normal);
    }
    return info;
}

/// Who was removed while he was away hears of that first.
void Guilds::SendOwn(const Sender& sender) {
    // The delete is question and answer in one: a changed row means a removal that he has not
    // heard of. If the handler fails, the row comes back with the transaction and neither message
    // goes out, so he hears of it at his next request.
    if (world.store.Run("DELETE FROM guild_removals WHERE account = ?", {sender.account}) > 0) {
        Srv::GuildKickPlayer removal;
        removal.set_playerid(static_cast<int>(sender.account));
        world.Send(sender.connection, Srv::GUILD_KICK_PLAYER, removal);
    }
    world.Send(sender.connection, Srv::GET_MY_GUILDINFO, AllInfo(GuildOf(sender.account)));
}

/// First those that would take him, and of them the liveliest.
void Guilds::Recommend(const Sender& sender) {
    Srv::RecommendGuilds answer;
    // `least_level > ?` is 0 for a guild that would take him and 1 for one that asks more. At
    // level 10 a guild that asks 10 comes before one that asks 11, whatever their sizes; the id
    // settles ties. The join leaves out guilds without members, and HAVING the full ones.
    for (const Store::Row& row : world.store.All(
             R"(SELECT id, name, flag, count(*) AS members FROM guilds JOIN guild_members ON guild = id
                WHERE is_open GROUP BY id HAVING members < ? ORDER BY least_level > ?, members DESC, id LIMIT ?)",
             {Places, LevelOf(sender.account), mostRecommended})) {
        Srv::RecommendGuild& guild = *answer.add_recommendguilds();
        guild.set_id(row.Int(0));
        guild.set_name(row.Text(1));
        guild.set_flag(row.Text(2));
        guild.set_memebercount(row.Int(3));
        guild.set_maxmembercount(Places);
    }
    world.Send(sender.connection, Srv::GET_RECOMMEND_GUILDS, answer);
}

/// The shortest names first: a whole name is found, however many others hold it.
void Guilds::Search(const Sender& sender, const Srv::SearchGuild& request) {
    const std::string wanted = rt::ToLower(rt::Trim(rt::CleanText(request.name(), GuildLimits::LongestName)));
    Srv::SearchGuildResult answer;
    // With instr the signs % and _ in a name stand for themselves, which they would not with LIKE.
    for (const Store::Row& row :
         world.store.All("SELECT id FROM guilds WHERE instr(lower_name, ?) ORDER BY length(name), id LIMIT ?",
                         {wanted, mostFound}))
        *answer.add_allinfo() = AllInfo(row.Int(0));
    // Several guilds with all their members may be longer than a frame can hold, and Send would
    // throw. Rows go from the end, so the longest names are lost first.
    World::Shorten(answer, [&] { answer.mutable_allinfo()->RemoveLast(); });
    world.Send(sender.connection, Srv::SEARCH_GUILD, answer);
}

// An unknown id gets no answer here, whereas SendForBoard sends an op that tells of the failure.
void Guilds::SendDetail(const Sender& sender, const Srv::QueryGuildInfo& request) {
    Srv::QueryGuildInfo answer;
    answer.set_guildid(request.guildid());
    *answer.mutable_allinfo() = AllInfo(request.guildid());
    if (answer.allinfo().guildid() != -1) world.Send(sender.connection, Srv::QUERY_GUILD_INFO, answer);
}

void Guilds::SendOfPlayer(const Sender& sender, const Srv::QueryPlayerGuildInfo& request) {
    SendForBoard(sender, GuildOf(AccountId{request.playerid()}));
}

void Guilds::SendById(const Sender& sender, const Srv::QueryGuildInfoById& request) {
    SendForBoard(sender, request.guildid());
}

/// The boards listen to one op, whichever way they have asked.
void Guilds::SendForBoard(const Sender& sender, std::optional<int> guild) {
    const Srv::GuildAllInfo info = AllInfo(guild);
    if (info.guildid() == -1) return world.Send(sender.connection, Srv::QUERY_PLAYER_GUILD_INFO_FAILED);
    world.Send(sender.connection, Srv::QUERY_PLAYER_GUILD_INFO, info);
}

}   // namespace server
