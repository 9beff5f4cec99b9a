/*
 * Fills a chat row from a news text and, when its button is pressed, sends the server an approval
 * for that player. `RefreshUI` has to run first, because it stores the id that `LetIn` puts into
 * the answer.
 */
#include "game/online/guilds/chat/UI_GuildAsks.h"

#include "game/net/link/GameConnection.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"

void UI_GuildAsks::Describe(rt::Fields<UI_GuildAsks>& saved) {
    saved("words", &UI_GuildAsks::words);
    saved("letInBtn", &UI_GuildAsks::letInBtn);
}

void UI_GuildAsks::Created() {
    letInBtn->Clicked.Add(this, &UI_GuildAsks::LetIn);
}

void UI_GuildAsks::RefreshUI(const Srv::ChatText& news) {
    playerId = news.userid();
    // Character 0 is the news mark and character 1 the kind, so the name starts at index 2.
    // `substr` throws on a text shorter than two characters; the chat checks the length before it
    // makes this row.
    const std::string_view name = std::string_view(news.content()).substr(2);
    words->SetString("guild_news_asks", {rt::CleanText(name, GuildLimits::LongestName)});
    letInBtn->Owner().SetActive(GuildManger::IsLeader());
}

/// The news that he has joined takes the place of this row.
void UI_GuildAsks::LetIn() {
    Srv::ProcessGuildJoinApplication answer;
    answer.set_playerid(playerId);
    answer.set_approve(true);
    GameConnection::Default().Send(Srv::PROCESS_GUILD_JOIN_APPLICATION, answer);
}
