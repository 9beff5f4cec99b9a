/*
 * Lists the energy gifts that wait for the player and drives the badge that tells of new ones. The
 * gifts themselves are held by GuildManger; every answer to the query leads to Refresh, which
 * redraws everything from there. Leaving the tab stores the last id shown, and the badge compares
 * against it.
 */
#include "game/online/guilds/chat/UI_Energy.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/net/link/GameConnection.h"
#include "game/net/save/GameProgress.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/chat/UI_ReceivedEnergyItem.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/lists/TransformUlity.h"
#include "game/ui/texts/StringID.h"
#include "runtime/assets/Settings.h"

void UI_Energy::Describe(rt::Fields<UI_Energy>& saved) {
    saved("receiveEnergyItemPath", &UI_Energy::receiveEnergyItemPath);
    saved("content", &UI_Energy::content);
    saved("loading", &UI_Energy::loading);
    saved("noGifts", &UI_Energy::noGifts);
    saved("locked", &UI_Energy::locked);
    saved("titleTex", &UI_Energy::titleTex);
    saved("countTip", &UI_Energy::countTip);
}

bool UI_Energy::HaveAnyReceivedEnergy() {
    return !GuildManger::Instance().CurrentReciveEnergyMsgs().msgs().empty();
}

void UI_Energy::Created() {
    // Asks quietly at creation, so the badge can appear before the tab is ever opened.
    GameConnection::IgnoreFail().Send(Srv::QUERY_RECEIVE_ENERGY_MSGS);
    Refresh();
}

void UI_Energy::OnSwitchOn() {
    rt::Log::Info("switch to ui_energy");
    onThisTab = true;
    ui::Show(ui::ParentOf(countTip), false);
    AskForGifts();
}

void UI_Energy::OnSwitchLeave() {
    rt::Log::Info("energy leave");
    // The stored id only rises, so an emptied or older list cannot make seen gifts count as new
    // again.
    if (lastId > rt::Settings::GetInt(LastSeenKey)) rt::Settings::SetInt(LastSeenKey, lastId);
    onThisTab = false;
}

void UI_Energy::AskForGifts() {
    loading->SetActive(true);
    const auto failed = [this](Srv::OpCode op) {
        // After a failure no answer will come to hide the loading sign, so it is hidden here
        // before the usual handling.
        loading->SetActive(false);
        GameConnection::Default().OnSendFail(op);
    };
    GameConnection::Create({this, failed}).Send(Srv::QUERY_RECEIVE_ENERGY_MSGS);
}

void UI_Energy::ReceiveGameMessage(const Common::GameMessage& message) {
    if (message.OpCode == Srv::QUERY_RECEIVE_ENERGY_MSGS) Refresh();
}

void UI_Energy::Refresh() {
    // Loaded once and kept for later refreshes.
    if (!orign) orign = Common::ResourcesManager::Instance().LoadPrefab(receiveEnergyItemPath);
    if (!orign) return;
    const auto& gifts = GuildManger::Instance().CurrentReciveEnergyMsgs().msgs();
    loading->SetActive(false);
    const bool mayJoin = GameProgress::Progress() >= GuildManger::MinLevel;
    // With no gifts exactly one of the two notices shows, chosen by progress; with gifts, neither
    // does.
    noGifts->SetActive(gifts.empty() && mayJoin);
    locked->SetActive(gifts.empty() && !mayJoin);
    locked->Find("Title")->Get<StringID>()->SetString("level_number", {GuildManger::MinLevel});
    const bool needsEnergy = ShopData::Instance().NeedsEnergy();
    noGifts->Find("Words")->Get<StringID>()->SetString(
        needsEnergy && GuildManger::HaveGuild() ? "guild_no_gifts_words" : "guild_gifts_words");
    titleTex->SetString("received_energy", {gifts.size(), GuildLimits::MostGifts});
    const auto rows =
        TransformUlity::EnsureChildCount<UI_ReceivedEnergyItem>(*content, orign->Tree(), gifts.size());
    for (int place = 0; place < gifts.size(); ++place) {
        rows[place]->RefreshUI(gifts[place]);
        // After a row has had its gift taken, the list is asked for again.
        rows[place]->OnGetEnergy = {this, &UI_Energy::AskForGifts};
        // Ends as the id of the last gift in the list, which is thus treated as the newest.
        lastId = gifts[place].id();
    }

    // With 40 stored and gifts 39 and 41, lastId is 41 and there is news. The badge then says 2,
    // as it counts all waiting gifts.
    const bool hasNews = !gifts.empty() && !onThisTab && lastId > rt::Settings::GetInt(LastSeenKey);
    // News alone is not enough: the badge stays hidden while the player needs no energy.
    ui::Show(ui::ParentOf(countTip), needsEnergy && hasNews);
    ui::SetText(countTip, std::to_string(gifts.size()));
}
