/*
 * Listens to the server's messages and keeps from them what the game knows of the player's guild.
 * OnReceiveMsg picks a handler by op code. The snapshot goes to GuildSave, while chat texts,
 * energy requests and waiting gifts stay in Heard, in memory. The static questions about
 * membership and leadership read the stored snapshot each time, so they follow every refresh. Init
 * has to run before anything arrives here, since it registers the listener.
 */
#include "game/online/guilds/GuildManger.h"

#include <algorithm>
#include <map>

#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GuildSave.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "runtime/core/Text.h"

static constexpr const char* LostGuildKey = "lost_guild";   // its name, until he has been told

// News travels as ordinary chat text; only the mark at its very start tells it apart.
static bool IsNews(const Srv::ChatText& text) {
    return text.content().starts_with(GuildNews::Mark);
}

struct GuildManger::Heard {
    std::map<int, Srv::ChatText> chacheChatText;       // sic; by arrival
    std::vector<Srv::ChatRequestEnergy> enerygyMsgs;   // sic; one for each who asks
    Srv::ReceiveEnergyMsgs gifts;
    int texts = 0;   // that have arrived
};

GuildManger::GuildManger() : heard(std::make_unique<Heard>()) {}
// Defaulted here, where Heard is complete: unique_ptr cannot delete an incomplete type, so a
// default in the header would not compile.
GuildManger::~GuildManger() = default;

void GuildManger::Init() {
    GameConnection::AddListener({this, &GuildManger::OnReceiveMsg});
}

const Srv::GuildAllInfo* GuildManger::GetMyGuildInfo() {
    return GuildSave::GetGuildAllInfo();
}

bool GuildManger::HaveGuild() {
    // Two states count as no guild: no snapshot at all, and a snapshot whose id is -1. The null
    // test has to come first.
    return GetMyGuildInfo() && GetMyGuildInfo()->guildid() != -1;
}

// The result points into the stored snapshot. Look it up again after a refresh instead of keeping
// it.
const Srv::GuildMemberInfo* GuildManger::GetMemberInfo(int id) {
    if (const Srv::GuildAllInfo* guild = GetMyGuildInfo())
        for (const Srv::GuildMemberInfo& member : guild->members())
            if (member.playerid() == id) return &member;
    return nullptr;
}

std::optional<int> GuildManger::GetMyClubCdrId() {
    if (const Srv::GuildAllInfo* guild = GetMyGuildInfo())
        for (const Srv::GuildMemberInfo& member : guild->members())
            if (member.role() == Srv::Cdr) return member.playerid();
    return std::nullopt;
}

bool GuildManger::IsLeader() {
    // An empty optional never equals a plain id, so without a snapshot or a leader the answer is
    // false.
    return GetMyClubCdrId() == PlayerCenter::MyPlayerId();
}

std::vector<IChatMsg> GuildManger::GetCurrentAllChat() const {
    std::vector<IChatMsg> feed;
    // The records are pointers into Heard, not copies; changing either container can leave them
    // dangling.
    for (const auto& [arrival, text] : heard->chacheChatText)
        feed.push_back({text.utctime(), arrival, &text});
    // Requests have no arrival number of their own, so their place in the list serves, counted
    // anew on each call.
    for (int place = 0; const Srv::ChatRequestEnergy& request : heard->enerygyMsgs)
        feed.push_back({request.utctime(), place++, &request});
    // Stability gives the order within one second. A text at 100 and requests at 99 and 100 come
    // out as request 99, text 100, request 100.
    std::ranges::stable_sort(feed, {}, &IChatMsg::UtcTime);
    return feed;
}

const Srv::ReceiveEnergyMsgs& GuildManger::CurrentReciveEnergyMsgs() const {
    return heard->gifts;
}

void GuildManger::OnReceiveMsg(const Common::GameMessage& message) {
    switch (message.OpCode) {
        case Srv::LOGIN:   // nothing is pushed to whoever is away
            if (HaveGuild()) GameConnection::IgnoreFail().Send(Srv::GET_MY_GUILDINFO);
            return;
        case Srv::CREATE_GUILD:
            return PayForGuild(message.Parse<Srv::CreateGuildResponse>());
        case Srv::GET_MY_GUILDINFO:
            return KeepSnapshot(message.Parse<Srv::GuildAllInfo>());
        case Srv::GUILD_KICK_PLAYER:   // the snapshot follows. Whoever has no guild here has heard of it
            if (!HaveGuild()) return;
            // The name is read before the new snapshot is asked for, because that answer replaces
            // the one it comes from.
            EasySave::SetString(LostGuildKey, GetMyGuildInfo()->baseinfo().name());
            return GameConnection::IgnoreFail().Send(
                Srv::GET_MY_GUILDINFO);   // he knows: no need to repeat it
        case Srv::EDIT_GUILD_INFO:
            if (const Srv::GuildAllInfo* known = GetMyGuildInfo()) {
                // Only the base info is replaced; members and the rest are carried over in the
                // copy. Without a snapshot there is nothing to merge into, and the edit is
                // dropped.
                Srv::GuildAllInfo edited = *known;
                *edited.mutable_baseinfo() = message.Parse<Srv::EditGuildInfo>().info();
                GuildSave::RefreshAllInfo(edited);
            }
            return;
        case Srv::REQUEST_ENERGY:
            return KeepRequest(message.Parse<Srv::ChatRequestEnergy>());
        case Srv::GUILD_GIVE_ENERGY:
            if (const auto gift = message.Parse<Srv::GuildGiveEnergy>(); gift.error() != gift.None)
                rt::Log::Error("give energy error,target id:{0} error:{1}", gift.targetuserid(),
                               Record::EnumText(gift.error()));
            return;
        case Srv::QUERY_RECEIVE_ENERGY_MSGS:
            // The answer is the whole list of waiting gifts, so it replaces the old one instead of
            // being added to it.
            heard->gifts = message.Parse<Srv::ReceiveEnergyMsgs>();
            return;
        case Srv::SEND_CHAT_TEXT:
            return KeepText(message.Parse<Srv::ChatText>());
        case Srv::REQUEST_ENERGY_REMAIN_TIME:
            return GuildSave::RefreshReqEnergyRemainTime(
                message.Parse<Srv::RequestEnergyRemainTime>().remaintime());
        case Srv::QUERY_RECENT_CHATMSGS:
            return KeepFeed(message.Parse<Srv::AllChatMsgs>());
    }
}

void GuildManger::TellOfRemoval() {
    const std::string guild = EasySave::GetString(LostGuildKey, "");
    if (guild.empty()) return;
    // Emptied before the alert opens, so the next call finds no name and returns.
    EasySave::SetString(LostGuildKey, "");
    guilds::Alert("guild_removed", {.parameter = rt::CleanText(guild, GuildLimits::LongestName)});
}

void GuildManger::PayForGuild(const Srv::CreateGuildResponse& answer) {
    if (!answer.sucess()) {
        if (HaveGuild()) return;   // he has tapped twice
        guilds::Alert("warning_level_unsatisfied");
        return rt::Log::Error("create guild fail:{0}", Record::EnumText(answer.error()));
    }
    // The price is the amount in the server's answer, and is taken only after the guild has been
    // created.
    if (!ShopData::Instance().UseMedal(answer.consumecoin(), "CreateGuild"))
        rt::Log::Warning("the guild's price of {0} medals cannot be paid", answer.consumecoin());
}

void GuildManger::KeepSnapshot(const Srv::GuildAllInfo& info) {
    // Stored first, because HaveGuild below reads the stored snapshot and must judge the new one.
    GuildSave::RefreshAllInfo(info);
    if (!HaveGuild()) {
        // An empty feed clears both texts and requests, so nothing of the former guild stays in
        // the chat. The gifts are left alone.
        KeepFeed({});
        rt::Log::Info("my guild clear");
    }
    rt::Log::Info("receive my guild info");
}

void GuildManger::KeepRequest(const Srv::ChatRequestEnergy& request) {
    auto& requests = heard->enerygyMsgs;
    // One request per player: a repeated one overwrites the older in its place, and only a new
    // asker makes the list longer.
    const auto older = std::ranges::find(requests, request.userid(), &Srv::ChatRequestEnergy::userid);
    (older == requests.end() ? requests.emplace_back() : *older) = request;
    // At most one entry is added per call, so dropping the front one is enough to return to the
    // limit.
    if (requests.size() > GuildLimits::KeptTexts) requests.erase(requests.begin());
    if (request.userid() == PlayerCenter::MyPlayerId())   // somebody may have helped
        GameConnection::Default().Send(Srv::QUERY_RECEIVE_ENERGY_MSGS);
    rt::Log::Info("receive request energy msg");
}

void GuildManger::KeepFeed(const Srv::AllChatMsgs& feed) {
    // The counter in Heard is not reset with the texts, so arrival numbers go on rising through
    // reloads. Each text passes through KeepText, which applies the limits.
    heard->chacheChatText.clear();
    for (const Srv::ChatText& text : feed.alltext()) KeepText(text);
    heard->enerygyMsgs.assign(feed.allrequestenergys().begin(), feed.allrequestenergys().end());
}

/// As many as the server keeps, whatever it sends: nobody may ever open the chat.
void GuildManger::KeepText(const Srv::ChatText& text) {
    auto& texts = heard->chacheChatText;
    const bool isNews = IsNews(text);
    const auto isOlderNews = [&](const auto& known) {
        // A player's newest news replaces his earlier news; his ordinary texts are all kept, up to
        // the limit.
        return isNews && IsNews(known.second) && known.second.userid() == text.userid();
    };
    const auto isOfItsKind = [&](const auto& known) { return IsNews(known.second) == isNews; };
    std::erase_if(texts, isOlderNews);
    // The rising counter is the key, so the map's order is the order of arrival and the new text
    // goes last.
    texts[heard->texts++] = text;
    // News and ordinary texts are counted apart, so a flood of one cannot push out the other. The
    // first match has the lowest key and is thus the oldest of its kind.
    if (std::ranges::count_if(texts, isOfItsKind) > GuildLimits::KeptTexts)
        texts.erase(std::ranges::find_if(texts, isOfItsKind));
}
