/*
 * Lists recommended guilds and keeps asking for newer ones. Switching the panel on sends one
 * request and starts a routine that repeats it, and the answers come in through
 * ReceiveGameMessage, which resizes and refills the rows. An answer with rows shows invitation, an
 * empty one noGuilds and a failed first request offline, and each of these hides the other two.
 */
#include "game/online/guilds/finding/UI_RecommedGuild.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/link/GameConnection.h"
#include "game/online/guilds/finding/GuildRecommendItem.h"
#include "game/protocol/message.pb.h"
#include "game/ui/lists/TransformUlity.h"

void UI_RecommedGuild::Describe(rt::Fields<UI_RecommedGuild>& saved) {
    saved("content", &UI_RecommedGuild::content);
    saved("orign", &UI_RecommedGuild::orign);
    saved("invitation", &UI_RecommedGuild::invitation);
    saved("noGuilds", &UI_RecommedGuild::noGuilds);
    saved("offline", &UI_RecommedGuild::offline);
}

void UI_RecommedGuild::OnSwitchOn() {
    GameConnection::SendWithErrorHandler(Srv::GET_RECOMMEND_GUILDS,
                                         {this, &UI_RecommedGuild::ShowNoConnection});
    // Stopped before its handle is overwritten, so that switching on again leaves one routine
    // asking.
    asking.Stop();
    asking = StartCoroutine(AskAgain());
}

/// A friend may be founding one. Whoever is offline has been told.
rt::Routine UI_RecommedGuild::AskAgain() {
    for (;;) {
        co_await rt::Seconds(3);
        // Failures are ignored here. With the handler of OnSwitchOn, a lost connection would open
        // Win_NoConnection again every three seconds. A later answer still hides offline.
        GameConnection::IgnoreFail().Send(Srv::GET_RECOMMEND_GUILDS);
    }
}

void UI_RecommedGuild::ShowNoConnection() {
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_NoConnection);
    TransformUlity::EnsureChildCount<GuildRecommendItem>(*content, *orign, 0);
    invitation->SetActive(false);
    noGuilds->SetActive(false);
    offline->SetActive(true);
}

void UI_RecommedGuild::ReceiveGameMessage(const Common::GameMessage& message) {
    if (message.OpCode != Srv::GET_RECOMMEND_GUILDS) return;
    const auto answer = message.Parse<Srv::RecommendGuilds>();
    const auto rows =
        TransformUlity::EnsureChildCount<GuildRecommendItem>(*content, *orign, answer.recommendguilds_size());
    for (int place = 0; GuildRecommendItem * row : rows) row->RefreshUI(answer.recommendguilds(place++));
    invitation->SetActive(!rows.empty());
    noGuilds->SetActive(rows.empty());
    offline->SetActive(false);
}
