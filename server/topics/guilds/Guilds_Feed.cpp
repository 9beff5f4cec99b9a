// What only members see: their texts, their requests for energy, and the gifts that answer them.

#include <algorithm>

#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"
#include "server/topics/Accounts.h"
#include "server/topics/guilds/Guilds.h"

namespace server {

namespace {

constexpr double secondsBetweenTexts = 1;
// Four hours, 14400 seconds, counted from the last request and not from the last help.
constexpr int secondsBetweenRequests = 4 * 3600;
// Five helpers with three gifts each: one request brings at most 15.
constexpr int helpsPerRequest = 5, giftsPerHelp = 3;

// Used for a text just written as well as for stored ones, so the game gets both in the same form.
Srv::ChatText ChatTextOf(int64_t id, int author, int64_t time, const std::string& content) {
    Srv::ChatText text;
    text.set_id(static_cast<int>(id));
    text.set_userid(author);
    text.set_utctime(static_cast<int>(time));
    text.set_content(content);
    return text;
}

}   // namespace

void Guilds::ListenToFeed() {
    world.On(Srv::SEND_CHAT_TEXT, this, &Guilds::Say);
    world.On(Srv::QUERY_RECENT_CHATMSGS, this, &Guilds::SendFeed);
    world.On(Srv::QUERY_GUILD_ONLINE_COUNT, this, &Guilds::SendOnlineCount);
    world.On(Srv::REQUEST_ENERGY, this, &Guilds::AskForEnergy);
    world.On(Srv::REQUEST_ENERGY_REMAIN_TIME, this, &Guilds::SendWait);
    world.On(Srv::GUILD_GIVE_ENERGY, this, &Guilds::Give);
    world.On(Srv::QUERY_RECEIVE_ENERGY_MSGS, this, &Guilds::SendInbox);
    world.On(Srv::CONFIRM_RECEIVE_ENERGY, this, &Guilds::TakeGift);
}

// --- Chat

void Guilds::Left(const Sender& sender) {
    lastText.erase(sender.account);
}

// Refused texts get no answer. One that is accepted comes back to its writer through `Write`, as
// to every other member.
void Guilds::Say(const Sender& sender, const Srv::ChatText& written) {
    const auto guild = GuildOf(sender.account);
    const std::string content = rt::CleanText(written.content(), GuildLimits::LongestChat);
    const Moment now = world.Now();
    const auto last = lastText.find(sender.account);
    if (!guild || content.empty()) return;
    // Measured with the steady clock, which doesn't jump when the time of day is set. Only
    // accepted texts count: after one at 10.0, another at 10.6 is dropped, and one at 11.1 passes
    // because it is compared with 10.0.
    if (last != lastText.end() && now.steady - last->second < secondsBetweenTexts) return;
    Write(*guild, sender.account, content);
    lastText[sender.account] = now.steady;
}

/// One line for each whom it is about: whoever comes and goes for an hour has one.
void Guilds::Announce(int guild, char news, AccountId about) {
    // `unicode` gives the code of the first character, so this finds the lines that begin with the
    // mark of news. Whatever else he has written stays.
    world.store.Run("DELETE FROM guild_texts WHERE guild = ? AND author = ? AND unicode(content) = ?",
                    {guild, about, GuildNews::Mark});
    // The mark, then one character for the kind of news, then his name as it is now. The braces
    // make a string of these two characters; parentheses would take the first for a length.
    Write(guild, about, std::string{GuildNews::Mark, news} + world.Get<Accounts>().Name(about));
}

// `content` must not be empty, since its first character decides whether it is news. `Say` checks
// that, and `Announce` puts the mark there.
void Guilds::Write(int guild, AccountId author, const std::string& content) {
    const int64_t now = world.Now().utc;
    world.store.Run("INSERT INTO guild_texts (guild, author, time, content) VALUES (?, ?, ?, ?)",
                    {guild, author, now, content});
    // Read at once: it is the id under which members get the text, the same as `SendFeed` gives
    // later. The DELETE below then skips the newest `KeptTexts` of the same kind, news or not, and
    // removes all older ones; LIMIT -1 stands for no limit.
    const int64_t id = world.store.LastId();
    // News are counted apart: they take no place from what people write.
    world.store.Run(R"(DELETE FROM guild_texts WHERE id IN (SELECT id FROM guild_texts
                       WHERE guild = ? AND (unicode(content) = ?) = ? ORDER BY id DESC LIMIT -1 OFFSET ?))",
                    {guild, GuildNews::Mark, content.front() == GuildNews::Mark, GuildLimits::KeptTexts});
    SendToMembers(guild, Srv::SEND_CHAT_TEXT, ChatTextOf(id, static_cast<int>(author), now, content));
}

void Guilds::SendFeed(const Sender& sender) {
    const auto guild = GuildOf(sender.account);
    if (!guild) return;
    Srv::AllChatMsgs feed;
    // A request is listed until it has its five helpers, however old it is; one made in a former
    // guild is not found by `RequestOf`.
    for (const AccountId member : MembersOf(*guild))
        if (const auto request = RequestOf(member, *guild);
            request && request->nowcount() < request->maxcount())
            *feed.add_allrequestenergys() = *request;
    // The oldest first. No limit is needed, because `Write` keeps the number of texts bounded.
    for (const Store::Row& row : world.store.All(
             "SELECT id, author, time, content FROM guild_texts WHERE guild = ? ORDER BY id", {*guild}))
        *feed.add_alltext() = ChatTextOf(row.Long(0), row.Int(1), row.Long(2), row.Text(3));
    world.Send(sender.connection, Srv::QUERY_RECENT_CHATMSGS, feed);
}

void Guilds::SendOnlineCount(const Sender& sender) {
    const auto guild = GuildOf(sender.account);
    if (!guild) return;
    Srv::GuildOnlineCount answer;
    // Whoever asks is a member and online, so he is counted too.
    answer.set_count(static_cast<int>(std::ranges::count_if(
        MembersOf(*guild), [this](AccountId member) { return world.ConnectionOf(member).has_value(); })));
    world.Send(sender.connection, Srv::QUERY_GUILD_ONLINE_COUNT, answer);
}

// --- Energy

std::optional<Srv::ChatRequestEnergy> Guilds::RequestOf(AccountId asker, int guild) const {
    // The guild has to match as well: after he leaves, the column is NULL and equals nothing.
    const auto row =
        world.store.One("SELECT time FROM guild_requests WHERE asker = ? AND guild = ?", {asker, guild});
    if (!row) return std::nullopt;
    Srv::ChatRequestEnergy request;
    request.set_userid(static_cast<int>(asker));
    request.set_utctime(row->Int(0));
    request.set_maxcount(helpsPerRequest);
    request.set_perhelpaddenergycount(giftsPerHelp);
    // `guild_helps` has no time of its own. It holds the helps for the current request because
    // `AskForEnergy` empties it for each new one.
    for (const Store::Row& help : world.store.All("SELECT giver FROM guild_helps WHERE asker = ?", {asker}))
        request.add_helplist(help.Int(0));
    // Taken from the list, so number and names can't disagree.
    request.set_nowcount(request.helplist_size());
    return request;
}

int Guilds::WaitOf(AccountId account) const {
    const auto asked = world.store.One("SELECT time FROM guild_requests WHERE asker = ?", {account});
    // Asked an hour ago, 14400 - 3600 = 10800 seconds are left; never asked, 0.
    const int64_t left = asked ? asked->Long(0) + secondsBetweenRequests - world.Now().utc : 0;
    // If the clock is set back an hour right after he asked, 18000 would be left. More than the
    // full wait can't be right, so he may ask at once.
    return left > secondsBetweenRequests ? 0   // the clock was ahead when he asked
                                         : static_cast<int>(std::max<int64_t>(0, left));
}

void Guilds::AskForEnergy(const Sender& sender) {
    const auto guild = GuildOf(sender.account);
    if (guild && WaitOf(sender.account) == 0) {
        // One row for each asker: the new request takes the place of the old one and starts the
        // wait again.
        world.store.Run("REPLACE INTO guild_requests (asker, guild, time) VALUES (?, ?, ?)",
                        {sender.account, *guild, world.Now().utc});
        // Otherwise the earlier helpers would count towards the new five, and `Give` would turn
        // them away as having helped already.
        world.store.Run("DELETE FROM guild_helps WHERE asker = ?", {sender.account});
        // The row for this guild has just been written, so there is a request to dereference.
        SendToMembers(*guild, Srv::REQUEST_ENERGY, *RequestOf(sender.account, *guild));
    }
    // Sent whether or not the request was accepted: the game learns from the time left how long he
    // has to wait.
    SendWait(sender);
}

void Guilds::SendWait(const Sender& sender) {
    if (!GuildOf(sender.account)) return;
    Srv::RequestEnergyRemainTime answer;
    answer.set_remaintime(WaitOf(sender.account));
    world.Send(sender.connection, Srv::REQUEST_ENERGY_REMAIN_TIME, answer);
}

void Guilds::Give(const Sender& sender, const Srv::GuildGiveEnergy& gift) {
    const AccountId asker{gift.targetuserid()};
    const auto guild = GuildOf(sender.account);
    // Looked up in the giver's guild, so only requests of fellow members are found. His own is
    // treated like one that doesn't exist.
    const auto request = guild && asker != sender.account ? RequestOf(asker, *guild) : std::nullopt;
    // `count(*)` gives a row even when there are no gifts, so the result can be dereferenced.
    const int waiting = world.store.One("SELECT count(*) FROM guild_gifts WHERE owner = ?", {asker})->Int(0);
    Srv::GuildGiveEnergy answer;
    answer.set_targetuserid(gift.targetuserid());
    // The missing request is tested first because the other tests read it. All three gifts must
    // fit: if `MostGifts` were 30, 27 waiting would still do, but 28 would not.
    if (!request)
        answer.set_error(Srv::GuildGiveEnergy::RequestDontExist);
    else if (std::ranges::count(request->helplist(), static_cast<int>(sender.account)) > 0)
        answer.set_error(Srv::GuildGiveEnergy::HelpAgin);
    else if (request->nowcount() >= helpsPerRequest || waiting + giftsPerHelp > GuildLimits::MostGifts)
        answer.set_error(Srv::GuildGiveEnergy::FullEnergy);
    world.Send(sender.connection, Srv::GUILD_GIVE_ENERGY, answer);
    // Without an error the giver has been told of success already; from here on it is carried out.
    if (answer.error() != Srv::GuildGiveEnergy::None) return;

    world.store.Run("INSERT INTO guild_helps (asker, giver) VALUES (?, ?)", {asker, sender.account});
    // A row for each, since the owner confirms every gift by its own id.
    for (int made = 0; made < giftsPerHelp; ++made)
        world.store.Run("INSERT INTO guild_gifts (owner, giver) VALUES (?, ?)", {asker, sender.account});
    // The comparison is 1 or 0 in SQLite, so it keeps or clears the old count: 4 helps become 5 in
    // the same week and 1 in a new one. Both right sides see the row as it was before the UPDATE.
    world.store.Run(
        "UPDATE guild_members SET helps = helps * (week_of_helps = ?1) + 1, week_of_helps = ?1 WHERE account "
        "= ?2",
        {Week(), sender.account});
    // The same message as for a new request, now with one more helper.
    SendToMembers(*guild, Srv::REQUEST_ENERGY, *RequestOf(asker, *guild));
    TellMembers(*guild);
}

/// Gifts stay his when he leaves the guild.
void Guilds::SendInbox(const Sender& sender) {
    const Accounts& accounts = world.Get<Accounts>();
    Srv::ReceiveEnergyMsgs inbox;
    inbox.set_maxcanreceivecount(GuildLimits::MostGifts);
    // Found by owner alone, with no guild in the query, the oldest first.
    for (const Store::Row& row :
         world.store.All("SELECT id, giver FROM guild_gifts WHERE owner = ? ORDER BY id", {sender.account})) {
        const AccountId giver{row.Int(1)};
        Srv::ReceiveEnergyItem& gift = *inbox.add_msgs();
        // The id that the game sends back to `TakeGift`.
        gift.set_id(row.Int(0));
        gift.set_userid(row.Int(1));
        gift.set_name(accounts.Name(giver));
        *gift.mutable_profilepic() = accounts.Card(giver);
    }
    world.Send(sender.connection, Srv::QUERY_RECEIVE_ENERGY_MSGS, inbox);
}

/// Silent for a gift that is not there: the game pays for any answer.
void Guilds::TakeGift(const Sender& sender, const Srv::ConfirmReceiveEnergy& gift) {
    // The DELETE is the check as well: it needs the right owner, and a second confirmation of the
    // same gift finds no row. So each gift is answered at most once.
    if (!world.store.Run("DELETE FROM guild_gifts WHERE id = ? AND owner = ?", {gift.id(), sender.account}))
        return;
    Srv::ConfirmReceiveEnergy answer;
    answer.set_id(gift.id());
    answer.set_sucess(true);
    world.Send(sender.connection, Srv::CONFIRM_RECEIVE_ENERGY, answer);
}

}   // namespace server
