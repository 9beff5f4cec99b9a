/*
 * Searches for guilds by name and lists the hits. The button and the text field both lead to
 * SearchGuilds, which sends the typed name; the answer arrives later in ReceiveGameMessage, which
 * fits the number of rows to it and refills them.
 */
#include "game/online/guilds/finding/UI_SearchGuild.h"

#include "game/net/link/GameConnection.h"
#include "game/online/guilds/finding/GuildRecommendItem.h"
#include "game/protocol/message.pb.h"
#include "game/ui/lists/TransformUlity.h"
#include "runtime/device/Input.h"

void UI_SearchGuild::Describe(rt::Fields<UI_SearchGuild>& saved) {
    saved("guildNameText", &UI_SearchGuild::guildNameText);
    saved("searchBtn", &UI_SearchGuild::searchBtn);
    saved("content", &UI_SearchGuild::content);
    saved("orign", &UI_SearchGuild::orign);
    saved("nothingFound", &UI_SearchGuild::nothingFound);
}

void UI_SearchGuild::Created() {
    searchBtn->Clicked.Add(this, &UI_SearchGuild::SearchGuilds);
    guildNameText->Ended.Add({this, [this](const std::string&) {
                                  // Editing can also end without Return, for instance when the
                                  // field loses focus, and that sends nothing.
                                  if (rt::Input::WentDown(rt::Key::Return)) SearchGuilds();
                              }});
}

void UI_SearchGuild::SearchGuilds() {
    // An empty name sends no request, so the rows of the last search stay as they are.
    if (guildNameText->Text().empty()) return;
    Srv::SearchGuild request;
    request.set_name(guildNameText->Text());
    GameConnection::Default().Send(Srv::SEARCH_GUILD, request);
}

void UI_SearchGuild::ReceiveGameMessage(const Common::GameMessage& message) {
    if (message.OpCode != Srv::SEARCH_GUILD) return;
    const auto found = message.Parse<Srv::SearchGuildResult>();
    const auto rows =
        TransformUlity::EnsureChildCount<GuildRecommendItem>(*content, *orign, found.allinfo_size());
    for (int place = 0; GuildRecommendItem * row : rows) row->RefreshUI(found.allinfo(place++));
    nothingFound->SetActive(rows.empty());
}
