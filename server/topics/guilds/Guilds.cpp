// Who is in which guild, and who leads it.

#include "server/topics/guilds/Guilds.h"

#include <algorithm>

#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"
#include "server/topics/Accounts.h"
#include "server/topics/boards/Activities.h"

namespace server {

Guilds::Guilds(World& world) : world(world) {
    // `seniority` is filled in by SQLite with a number above the highest present, so sorting by it
    // gives the order of joining. `account` is UNIQUE, which makes one guild a player a rule of
    // the database. AUTOINCREMENT keeps the ids of ended guilds and of taken gifts from coming
    // back, so a late message can't hit a newer one. In `guild_bans` an `asked_at` of 0 means that
    // he has not asked to return.
    world.store.Define("guilds", {R"(
        CREATE TABLE guilds (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            name TEXT NOT NULL,
            lower_name TEXT NOT NULL,   -- SQLite knows the cases of ASCII only
            leader INTEGER NOT NULL,
            flag TEXT NOT NULL DEFAULT '',
            description TEXT NOT NULL DEFAULT '',
            is_open INTEGER NOT NULL DEFAULT 0,
            least_level INTEGER NOT NULL DEFAULT 0);
        CREATE TABLE guild_members (
            seniority INTEGER PRIMARY KEY,
            account INTEGER NOT NULL UNIQUE,
            guild INTEGER NOT NULL,
            helps INTEGER NOT NULL DEFAULT 0,
            week_of_helps INTEGER NOT NULL DEFAULT 0);
        CREATE INDEX guild_members_by_guild ON guild_members (guild);
        CREATE TABLE guild_texts (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            guild INTEGER NOT NULL,
            author INTEGER NOT NULL,
            time INTEGER NOT NULL,
            content TEXT NOT NULL);
        CREATE INDEX guild_texts_by_guild ON guild_texts (guild);
        CREATE TABLE guild_requests (
            asker INTEGER PRIMARY KEY,
            guild INTEGER,   -- none once he has left it: his wait goes on
            time INTEGER NOT NULL);
        CREATE TABLE guild_helps (asker INTEGER NOT NULL, giver INTEGER NOT NULL, PRIMARY KEY (asker, giver));
        CREATE TABLE guild_gifts (
            id INTEGER PRIMARY KEY AUTOINCREMENT,
            owner INTEGER NOT NULL,
            giver INTEGER NOT NULL);
        CREATE INDEX guild_gifts_by_owner ON guild_gifts (owner))",
                                  "CREATE TABLE guild_removals (account INTEGER PRIMARY KEY)",
                                  R"(
        CREATE TABLE guild_bans (   -- who was removed comes back only when the leader lets him
            guild INTEGER NOT NULL,
            account INTEGER NOT NULL,
            asked_at INTEGER NOT NULL DEFAULT 0,
            PRIMARY KEY (guild, account)) WITHOUT ROWID)"});
    world.On(Srv::CREATE_GUILD, this, &Guilds::Create);
    world.On(Srv::JOIN_GUILD, this, &Guilds::Join);
    world.On(Srv::EXIT_GUILD, this, &Guilds::Leave);
    world.On(Srv::GUILD_KICK_PLAYER, this, &Guilds::Kick);
    world.On(Srv::GUILD_PROMOTE, this, &Guilds::Promote);
    world.On(Srv::EDIT_GUILD_INFO, this, &Guilds::Edit);
    world.On(Srv::PROCESS_GUILD_JOIN_APPLICATION, this, &Guilds::LetBackIn);
    ListenToLookups();
    // Called here so that the messages of chat and energy are registered together with those of
    // membership.
    ListenToFeed();
}

// Read from the table each time; there is no copy in memory that `Admit` and `Dismiss` would have
// to keep in step.
std::optional<int> Guilds::GuildOf(AccountId account) const {
    const auto row = world.store.One("SELECT guild FROM guild_members WHERE account = ?", {account});
    return row ? std::optional(row->Int(0)) : std::nullopt;
}

// The check before everything that only a leader may do. It gives nothing both for somebody
// without a guild and for a plain member, so callers need one test.
std::optional<int> Guilds::GuildLedBy(AccountId account) const {
    const auto guild = GuildOf(account);
    const bool leads =
        guild && world.store.One("SELECT 1 FROM guilds WHERE id = ? AND leader = ?", {*guild, account});
    return leads ? guild : std::nullopt;
}

// Empty for a guild that has ended. `Admit` and `Dismiss` recognise the first and the last member
// by that.
std::vector<AccountId> Guilds::MembersOf(int guild) const {
    std::vector<AccountId> members;
    for (const Store::Row& row :
         world.store.All("SELECT account FROM guild_members WHERE guild = ? ORDER BY seniority", {guild}))
        members.push_back(AccountId{row.Int(0)});
    return members;
}

/// The server may not have heard of his last wins, but no game shows guilds earlier.
int Guilds::LevelOf(AccountId account) const {
    // Nobody counts as lower than `LeastLevel`, so a guild whose limit is `LeastLevel` takes any
    // level.
    return std::max(GuildLimits::LeastLevel, world.Get<Accounts>().Level(account));
}

// The same week as that of the activities, so the weekly count of helps starts anew together with
// theirs.
int Guilds::Week() const {
    return world.Get<Activities>().Week();
}

void Guilds::Create(const Sender& sender, const Srv::CreateGuild& request) {
    // Trimmed after the cleaning, so that blanks at the ends don't help a name to reach the
    // shortest length.
    const std::string name(rt::Trim(rt::CleanText(request.baseinfo().name(), GuildLimits::LongestName)));
    Srv::CreateGuildResponse answer;
    if (GuildOf(sender.account) || rt::TextLength(name) < GuildLimits::ShortestName) {
        answer.set_error(Srv::Unknow);
        return world.Send(sender.connection, Srv::CREATE_GUILD, answer);
    }
    world.store.Run("INSERT INTO guilds (name, lower_name, leader) VALUES (?, ?, ?)",
                    {name, rt::ToLower(name), sender.account});
    // To be read before `Admit`, whose insert of the member makes another id the last one.
    const int guild = static_cast<int>(world.store.LastId());
    StoreSettings(guild, request.baseinfo());
    answer.set_sucess(true);
    // Names the price to the game; no coins are booked here.
    answer.set_consumecoin(GuildLimits::Price);
    world.Send(sender.connection, Srv::CREATE_GUILD, answer);
    // After the answer, so the game hears that its guild was founded before `TellMembers`
    // describes it. The guild is still empty here, by which `Admit` knows the founder.
    Admit(sender.account, guild);
}

void Guilds::Join(const Sender& sender, const Srv::JoinToGuild& request) {
    const Srv::GuildBaseInfo wanted = BaseInfo(request.id());
    // An id without a guild gives an empty info, whose `recruitment` is false, so it is refused
    // here as well. With 30 members the guild is full.
    if (GuildOf(sender.account) || !wanted.recruitment() || LevelOf(sender.account) < wanted.levellimit() ||
        std::ssize(MembersOf(request.id())) >= Places)
        return world.Send(sender.connection, Srv::JOIN_GUILD_FAILED);
    // Asked last: somebody banned can only ask to return while he could otherwise have joined.
    if (IsBanned(sender.account, request.id())) return AskToComeBack(sender, request.id());
    // There is no separate answer for success: he learns of it from the guild info that `Admit`
    // sends to all members, him included.
    Admit(sender.account, request.id());
}

bool Guilds::IsBanned(AccountId account, int guild) const {
    return world.store.One("SELECT 1 FROM guild_bans WHERE guild = ? AND account = ?", {guild, account})
        .has_value();
}

/// The chat tells it once a day.
void Guilds::AskToComeBack(const Sender& sender, int guild) {
    const int64_t now = world.Now().utc;
    // The UPDATE is test and mark in one: it touches the row only if the last time is a day away.
    // After asking at 100000, a try at 150000 changes nothing and one at 186400 is news again. The
    // first try finds 0 and so passes. Thanks to `abs`, a time stored far ahead by a wrong clock
    // doesn't silence him until then.
    const bool isNews = world.store.Run(
        "UPDATE guild_bans SET asked_at = ?1 WHERE guild = ?2 AND account = ?3 AND abs(?1 - asked_at) >= "
        "86400",
        {now, guild, sender.account});
    if (isNews) Announce(guild, GuildNews::Asks, sender.account);
    world.Send(sender.connection, Srv::JOIN_GUILD_BLACKLIST);
}

/// Only whoever has asked: nobody is put into a guild.
void Guilds::LetBackIn(const Sender& sender, const Srv::ProcessGuildJoinApplication& answer) {
    const auto guild = GuildLedBy(sender.account);
    const AccountId target{answer.playerid()};
    // A refusal by the leader changes nothing: the ban stays, and so does the time of asking. The
    // places are counted before the ban is deleted, so a full guild doesn't use up the request.
    if (!guild || !answer.approve() || std::ssize(MembersOf(*guild)) >= Places) return;
    // The ban is lifted even if he has joined another guild meanwhile; he is then not moved, but
    // can come back through `Join` later.
    if (world.store.Run("DELETE FROM guild_bans WHERE guild = ? AND account = ? AND asked_at > 0",
                        {*guild, target}) &&
        !GuildOf(target))
        Admit(target, *guild);
}

void Guilds::Leave(const Sender& sender) {
    const auto guild = GuildOf(sender.account);
    Srv::ExitGuildRespone answer;
    if (!guild)
        answer.set_error(Srv::ExitGuildRespone::Unknow);
    else if (GuildLedBy(sender.account) && MembersOf(*guild).size() > 1)
        answer.set_error(Srv::ExitGuildRespone::NeedTransferCDR);
    else
        answer.set_sucess(true);
    world.Send(sender.connection, Srv::EXIT_GUILD, answer);
    // Success is set only where `guild` has a value. The answer goes out before the empty guild
    // info that `Dismiss` sends.
    if (answer.sucess()) Dismiss(sender.account, *guild);
}

void Guilds::Kick(const Sender& sender, const Srv::GuildKickPlayer& request) {
    const auto guild = GuildLedBy(sender.account);
    const AccountId target{request.playerid()};
    // A target without a guild gives an empty optional, which never equals the leader's. The
    // leader can't remove himself, which would get round the rule in `Leave`.
    if (!guild || target == sender.account || GuildOf(target) != guild) return;
    // A plain INSERT will do: `Admit` deletes this row, so no member has one yet.
    world.store.Run("INSERT INTO guild_removals VALUES (?)", {target});   // until he asks for his guild
    // Leaves `asked_at` at 0, so the leader can't let him back in before he has asked.
    world.store.Run("REPLACE INTO guild_bans (guild, account) VALUES (?, ?)", {*guild, target});
    // Before `Dismiss`, so he hears of the removal first and then gets the info without a guild.
    world.Send(target, Srv::GUILD_KICK_PLAYER, request);
    Dismiss(target, *guild);
}

void Guilds::Promote(const Sender& sender, const Srv::GuildPromote& request) {
    const auto guild = GuildLedBy(sender.account);
    const AccountId target{request.targetid()};
    if (!guild || target == sender.account || GuildOf(target) != guild) return;
    // The leader is one column of the guild, so this single write both appoints the new one and
    // makes the old one a plain member.
    world.store.Run("UPDATE guilds SET leader = ? WHERE id = ?", {target, *guild});
    TellMembers(*guild);
    Announce(*guild, GuildNews::Leads, target);
}

/// Answers also when it refuses: a window waits.
void Guilds::Edit(const Sender& sender, const Srv::EditGuildInfo& request) {
    const auto led = GuildLedBy(sender.account);
    if (led) StoreSettings(*led, request.info());
    Srv::EditGuildInfo answer;
    // Read back after storing, so the leader sees his texts as cleaned and his level as clamped. A
    // plain member gets the settings unchanged, somebody without a guild an empty info.
    if (const auto guild = GuildOf(sender.account)) *answer.mutable_info() = BaseInfo(*guild);
    world.Send(sender.connection, Srv::EDIT_GUILD_INFO, answer);
    if (led) TellMembers(*led);
}

void Guilds::StoreSettings(int guild, const Srv::GuildBaseInfo& wished) {
    using namespace GuildLimits;
    // The name is not among these: it stays as `Create` wrote it. A level limit of 0 is stored as
    // `LeastLevel`.
    world.store.Run(
        "UPDATE guilds SET flag = ?, description = ?, is_open = ?, least_level = ? WHERE id = ?",
        {rt::CleanText(wished.flag(), LongestFlag), rt::CleanText(wished.description(), LongestDescription),
         wished.recruitment(), std::clamp(wished.levellimit(), LeastLevel, HighestLevelLimit), guild});
}

// Whoever calls this must have made sure that the account is in no guild and that there is a place
// left.
void Guilds::Admit(AccountId account, int guild) {
    // Has to be asked before the INSERT, after which no guild is empty.
    const bool isFounder = MembersOf(guild).empty();
    world.store.Run("INSERT INTO guild_members (account, guild) VALUES (?, ?)", {account, guild});
    world.store.Run("DELETE FROM guild_removals WHERE account = ?", {account});
    TellMembers(guild);
    if (!isFounder) Announce(guild, GuildNews::Joined, account);
    // A chat asks only once, and his may have shown another guild.
    if (const auto link = world.ConnectionOf(account)) SendFeed({*link, account});
}

void Guilds::Dismiss(AccountId account, int guild) {
    world.store.Run("DELETE FROM guild_members WHERE account = ?", {account});
    // `RequestOf` looks for the guild too and no longer finds the request, so nobody can answer
    // it; `WaitOf` looks for the asker alone and still does.
    world.store.Run("UPDATE guild_requests SET guild = NULL WHERE asker = ?", {account});
    // Counted after he is out, so it is true when he was the last.
    const bool isOver = MembersOf(guild).empty();
    if (isOver) {
        world.store.Run("DELETE FROM guilds WHERE id = ?", {guild});
        world.store.Run("DELETE FROM guild_texts WHERE guild = ?", {guild});
        world.store.Run("DELETE FROM guild_bans WHERE guild = ?", {guild});
    }
    // Sent to him apart, since `TellMembers` no longer reaches him.
    world.Send(account, Srv::GET_MY_GUILDINFO, AllInfo(std::nullopt));
    // Going on would write a text for a guild that is gone.
    if (isOver) return;
    TellMembers(guild);
    Announce(guild, GuildNews::Left, account);
}

void Guilds::TellMembers(int guild) {
    // Built once and sent to all, so every member gets the same state.
    SendToMembers(guild, Srv::GET_MY_GUILDINFO, AllInfo(guild));
}

void Guilds::SendToMembers(int guild, Srv::OpCode op, const Record::Message& message) {
    for (const AccountId member : MembersOf(guild)) world.Send(member, op, message);
}

}   // namespace server
