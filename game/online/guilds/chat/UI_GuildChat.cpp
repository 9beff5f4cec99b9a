/*
 * Keeps a scrolling feed in step with the chat that `GuildManger` holds. Server messages come in
 * through `ReceiveGameMessage`, which redraws the header with `ShowGuild` or the rows with
 * `Refresh`. `Refresh` walks the current chat, reuses text rows by their arrival number and keeps
 * one request row for each asker. `Update` follows the wait for the next energy request every
 * frame, while the buttons only send a message or open a window.
 */
#include "game/online/guilds/chat/UI_GuildChat.h"

#include <algorithm>
#include <utility>

#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/net/save/GuildSave.h"
#include "game/online/WindowID.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/online/guilds/chat/UI_ChatTextItem.h"
#include "game/online/guilds/chat/UI_GuildAsks.h"
#include "game/online/guilds/chat/UI_RequestEnergy.h"
#include "game/protocol/GuildLimits.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/tween/Tween.h"

// For texts the verdict is reached once: `Refresh` carries the stored entry over, even an empty
// one, until `DestroyAllContent` clears it.
static bool IsHeardInChat(int playerId) {
    return GuildManger::MemberInGuild(playerId) && !GuildSave::InBlackList(playerId);
}

void UI_GuildChat::Describe(rt::Fields<UI_GuildChat>& saved) {
    saved("chatBtn", &UI_GuildChat::chatBtn);
    saved("requestEnergyBtn", &UI_GuildChat::requestEnergyBtn);
    saved("content", &UI_GuildChat::content);
    saved("noMessages", &UI_GuildChat::noMessages);
    saved("scrollRect", &UI_GuildChat::scrollRect);
    saved("guildFlag", &UI_GuildChat::guildFlag);
    saved("guildName", &UI_GuildChat::guildName);
    saved("onlineCount", &UI_GuildChat::onlineCount);
    saved("medal", &UI_GuildChat::medal);
    saved("aniTargetMedal", &UI_GuildChat::aniTargetMedal);
    saved("requestEnergyPanel", &UI_GuildChat::requestEnergyPanel);
    saved("requestEnergyShowTimePanel", &UI_GuildChat::requestEnergyShowTimePanel);
    saved("remainRequestTimeTex", &UI_GuildChat::remainRequestTimeTex);
    saved("mychatItemPath", &UI_GuildChat::mychatItemPath);
    saved("oppchatItemPath", &UI_GuildChat::oppchatItemPath);
    saved("requestEnergyPath", &UI_GuildChat::requestEnergyPath);
}

void UI_GuildChat::Created() {
    chatBtn->Clicked.Add(&UI_GuildChat::OnChat);
    requestEnergyBtn->Clicked.Add(&UI_GuildChat::OnRequestEnergy);
    GameConnection::IgnoreFail().Send(Srv::GET_MY_GUILDINFO);
}

void UI_GuildChat::Enabled() {
    // `Refresh` starts no scroll while the panel is off, so rows that came in meanwhile are
    // brought into view here.
    StartCoroutine(ScrollToBottom());
}

void UI_GuildChat::OnSwitchOn() {
    // The flag is set at the first switch-on, before any answer, so later ones do not ask again.
    // After a new login `ReceiveGameMessage` repeats the query.
    if (!std::exchange(haveQueryRecent, true)) GameConnection::Default().Send(Srv::QUERY_RECENT_CHATMSGS);
    ShowGuild();
    GameConnection::IgnoreFail().Send(Srv::REQUEST_ENERGY_REMAIN_TIME);
    StartCoroutine(AskWhoIsOnline());
    Refresh();
}

rt::Routine UI_GuildChat::AskWhoIsOnline() {
    // The loop has no end of its own. It asks at once and then every five seconds; the answers
    // arrive in `ReceiveGameMessage`.
    for (;;) {
        GameConnection::IgnoreFail().Send(Srv::QUERY_GUILD_ONLINE_COUNT);
        co_await rt::Seconds(5);
    }
}

rt::Routine UI_GuildChat::ScrollToBottom() {
    co_await rt::NextFrame();   // the list has its height then
    // A scroll that is still running is stopped first, or two animations would set the same
    // position.
    rt::Tweens::KillOf(*scrollRect);
    rt::Animate(*scrollRect, &rt::ScrollView::Position, &rt::ScrollView::SetPosition, rt::Vec2{0, 0}, 0.2f);
}

void UI_GuildChat::Update() {
    const int wait = GuildSave::GetReqEnergyRemainTime();
    // With no wait and no need for energy, both panels are hidden.
    requestEnergyPanel->SetActive(wait == 0 && ShopData::Instance().NeedsEnergy());
    requestEnergyShowTimePanel->SetActive(wait > 0);
    // `exchange` stores the new minutes and hands back the old ones, so the text is set only when
    // the minute changes; the initial -1 makes the first frame write it. A wait of 5400 gives 90
    // minutes, shown as 1 and 30.
    if (std::exchange(shownMinutes, wait / 60) != wait / 60)
        remainRequestTimeTex->SetString("guild_wait", {shownMinutes / 60 % 24, shownMinutes % 60});
}

void UI_GuildChat::OnChat() {
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_MyPopUpChat);
}

void UI_GuildChat::OnRequestEnergy() {
    // `Update` sets the panel's visibility once a frame, so the wait is checked again at the
    // press.
    if (GuildSave::GetReqEnergyRemainTime() == 0) GameConnection::Default().Send(Srv::REQUEST_ENERGY);
}

void UI_GuildChat::ShowGuild() {
    // Must come before the guild info is dereferenced below.
    if (!GuildManger::HaveGuild()) return;
    const Srv::GuildAllInfo& guild = *GuildManger::GetMyGuildInfo();
    guilds::ShowFlag(guildFlag, guild.baseinfo().flag());
    guilds::ShowName(guildName, guild.baseinfo().name());
    // The online count and the member list arrive in separate messages and can disagree. With 12
    // counted online and 10 members listed, `min` shows 10 of 10.
    guilds::ShowShare(onlineCount, std::min(membersOnline, guild.members_size()), guild.members_size());
}

void UI_GuildChat::ReceiveGameMessage(const Common::GameMessage& message) {
    switch (message.OpCode) {
        case Srv::LOGIN:   // what was written while the link was down
            return GameConnection::IgnoreFail().Send(Srv::QUERY_RECENT_CHATMSGS);
        case Srv::GET_MY_GUILDINFO:
            if (!GuildManger::HaveGuild()) return DestroyAllContent();
            GameConnection::IgnoreFail().Send(Srv::QUERY_GUILD_ONLINE_COUNT);
            return ShowGuild();
        case Srv::QUERY_GUILD_ONLINE_COUNT:
            membersOnline = message.Parse<Srv::GuildOnlineCount>().count();
            return ShowGuild();
        case Srv::QUERY_RECENT_CHATMSGS:
            // `Refresh` keeps known rows and appends new ones, so older texts fetched now would
            // land below newer rows. Starting from an empty list gives the rows the order of the
            // feed.
            DestroyAllContent();
            return Refresh();
        case Srv::REQUEST_ENERGY:
        case Srv::SEND_CHAT_TEXT:
            return Refresh();
        case Srv::GUILD_GIVE_ENERGY:
            // An answer that carries an error leads to no medal and no animation.
            if (const auto gift = message.Parse<Srv::GuildGiveEnergy>(); gift.error() == gift.None)
                PayForHelp(gift.targetuserid());
    }
}

/// What is new is not always last in the feed: a text comes before a request of the same second.
void UI_GuildChat::Refresh() {
    const auto lastRow = [this] { return content->ChildCount() > 0 ? content->Children().back() : nullptr; };
    // Compared with the last row after the walk. A new row, or a request that moved to the end,
    // changes it and causes a scroll; a request that only got one more help does not, so the
    // reader keeps his place.
    const rt::Object* lastBefore = lastRow();
    // `textRows` is built anew, and what remains in `older` has left the feed. With rows for 4, 5
    // and 6 and a feed of 5, 6 and 7, the rows 5 and 6 are carried over, 7 is made and 4 is
    // destroyed.
    auto older = std::exchange(textRows, {});
    for (const IChatMsg& entry : GuildManger::Instance().GetCurrentAllChat()) {
        // Requests are handed on each time, since their counts change. For a text, the extracted
        // node counts as found even if its row is empty, so a text that was not shown is not
        // looked at again.
        if (const auto* request = std::get_if<const Srv::ChatRequestEnergy*>(&entry.record))
            AddRequestEnergy(**request);
        else if (const auto known = older.extract(entry.arrival))
            textRows[entry.arrival] = known.mapped();
        else
            textRows[entry.arrival] = AddChatItem(*std::get<const Srv::ChatText*>(entry.record));
    }
    // These rows have to be gone before the next lines look at the children, or the hint for an
    // empty chat would stay hidden.
    for (const auto& [arrival, row] : older)
        if (row) row->DestroyNow();
    noMessages->SetActive(!lastRow());
    if (lastRow() != lastBefore && IsActiveAndEnabled()) StartCoroutine(ScrollToBottom());
}

rt::Object* UI_GuildChat::AddNews(const Srv::ChatText& text) {
    const std::string& content = text.content();
    // `AddChatItem` has made sure that there are at least two characters. This kind has a row of
    // its own because it needs a button.
    if (content[1] == GuildNews::Asks) {
        rt::Object& row = AddRow(asksPath);
        row.Get<UI_GuildAsks>()->RefreshUI(text);
        return &row;
    }
    const char* words = content[1] == GuildNews::Joined  ? "guild_news_joined"
                        : content[1] == GuildNews::Left  ? "guild_news_left"
                        : content[1] == GuildNews::Leads ? "guild_news_leader"
                                                         : nullptr;
    // An unknown kind gets no row; `Refresh` then stores an empty entry for it.
    if (!words) return nullptr;
    rt::Object& row = AddRow(newsPath);
    row.GetBelow<StringID>(true)->SetString(
        words, {rt::CleanText(std::string_view(content).substr(2), GuildLimits::LongestName)});
    return &row;
}

/// None for what is not shown.
rt::Object* UI_GuildChat::AddChatItem(const Srv::ChatText& text) {
    const std::string& content = text.content();
    // News is recognised before the sender is checked, because he need not be a member: somebody
    // who was removed and asks to come back would otherwise be filtered out. A text that is only
    // the mark, one character long, is treated as ordinary chat.
    if (content.size() > 1 && content[0] == GuildNews::Mark) return AddNews(text);
    if (!IsHeardInChat(text.userid())) return nullptr;
    const bool isHis = text.userid() == PlayerCenter::MyPlayerId();
    rt::Object& row = AddRow(isHis ? mychatItemPath : oppchatItemPath);
    row.Get<UI_ChatTextItem>()->RefreshUI(text);
    return &row;
}

void UI_GuildChat::AddRequestEnergy(const Srv::ChatRequestEnergy& request) {
    if (!IsHeardInChat(request.userid())) return;
    // A further request by the same player reuses his row, so each asker has at most one.
    UI_RequestEnergy* row = RequestRowOf(request.userid());
    if (!row) row = allRequestEnergy.emplace_back(AddRow(requestEnergyPath).Get<UI_RequestEnergy>()).Get();
    row->RefreshUI(request);
}

rt::Object& UI_GuildChat::AddRow(const std::string& path) {
    // Each prefab is loaded once and then copied for every row. After a failed load the entry
    // stays null, so the next call tries to load it again.
    auto& origin = origins[path];
    if (!origin) origin = Common::ResourcesManager::Instance().LoadPrefab(path);
    if (!origin) throw rt::Error("the chat has no row " + path);
    return origin->Copy(*content);
}

UI_RequestEnergy* UI_GuildChat::RequestRowOf(int playerId) const {
    for (const auto& row : allRequestEnergy)
        if (row->Asker() == playerId) return row.Get();
    return nullptr;
}

void UI_GuildChat::DestroyAllContent() {
    // Both lists are emptied first, so that neither refers to a row that is being destroyed. The
    // loop below ends only because `DestroyNow` takes the child out at once.
    textRows.clear();
    allRequestEnergy.clear();
    while (content->ChildCount() > 0) content->Child(0).DestroyNow();
}

void UI_GuildChat::PayForHelp(int helpedId) {
    // Runs even if the helped player has no row here; only the animation needs one.
    ShopData::Instance().BuyMedal(1, "GiveEnergy");
    const UI_RequestEnergy* row = RequestRowOf(helpedId);
    if (!row) return;
    // A second gift within the same second ends the running flight, so the medal starts afresh
    // from the new row instead of being pulled by two animations.
    rt::Tweens::KillOf(*medal);
    medal->Place().SetPosition(row->Owner().FindBelow("help")->Place().Position());
    medal->SetActive(true);
    rt::MoveWorldTo(*medal, aniTargetMedal->Place().Position(), 1).OnComplete([this] {
        medal->SetActive(false);
    });
}
