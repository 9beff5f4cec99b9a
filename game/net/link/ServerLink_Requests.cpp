// What travels on the link: requests, their answers, and the server's own news.

#include <algorithm>
#include <map>
#include <vector>

#include "game/foundation/DeviceUtil.h"
#include "game/foundation/Guarded.h"
#include "game/foundation/Util.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/link/MessageListeners.h"
#include "game/net/link/ServerLink.h"
#include "game/net/link/ServerTrouble.h"
#include "game/protocol/message.pb.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"

namespace {

struct Receivers {
    std::map<int, std::vector<ServerLink::MessageHandler>> handlers;   // by op; each waits for one answer
    Common::MessageListeners listeners;
};
rt::Static<Receivers> receivers;

void OpenStorePage() {
    Common::Util::OpenGooglePlayUrl(
        "market://details?id=" + rt::Settings::GetString("store_package", "com.goalrush.play"),
        rt::Settings::GetString("store_page"));
}

}   // namespace

void ServerLink::RegisterHandler(Srv::OpCode op, MessageHandler handler) {
    auto& waiting = receivers->handlers[op];
    // Handlers that are no longer alive leave the list here, when the next one for the same op is
    // added.
    std::erase_if(waiting, [](const MessageHandler& known) { return !known.IsAlive(); });
    // An equal handler that already waits is not added again, so one answer calls it once.
    if (std::ranges::count(waiting, handler) == 0) waiting.push_back(std::move(handler));
}

/// The entry goes first: a handler may ask again, and an answer that cannot be read is an answer too.
void ServerLink::OnMessage(const Common::GameMessage& message) {
    // Taking the whole list out of the map lets a handler register for the same op without
    // disturbing the loop below: it starts a new list. One message serves all who wait. With two
    // handlers for RANKING_LOAD the first answer goes to both, and a second answer finds no entry.
    const auto entry = receivers->handlers.extract(message.OpCode);
    if (!entry) return;
    for (const MessageHandler& handler : entry.mapped()) Common::Guarded([&] { handler(message); });
}

void ServerLink::AddMsgListener(MessageHandler listener) {
    receivers->listeners.Add(std::move(listener));
}
void ServerLink::RemoveMsgListener(const MessageHandler& listener) {
    receivers->listeners.Remove(listener);
}
void ServerLink::ReceiveMessage(const Common::GameMessage& message) {
    OnMessage(message);
    // Listeners are reached even when no handler waits for the op, since OnMessage then just
    // returns.
    receivers->listeners.Deliver(message);
}

void ServerLink::RankingLoadAsync(rt::Delegate<Srv::Ranking> onAnswer, bool global) {
    rt::Log::Info("-------------------------------Load Ranking------------------------------");
    // Global and local lists have ops of their own, so both can be awaited at once without mixing
    // up their answers.
    Request(global ? Srv::RANKING_LOAD : Srv::RANKING_LOCAL_LOAD, std::move(onAnswer));
}

void ServerLink::GuildRankingLoadAsync(rt::Delegate<Srv::GuildRanking> onAnswer, bool global) {
    rt::Log::Info("-------------------------------Load Guild Ranking------------------------------");
    Request(global ? Srv::GUILD_RANKING_LOAD : Srv::GUILD_RANKING_LOCAL_LOAD, std::move(onAnswer));
}

void ServerLink::RemoteConfigLoadAsync(const Srv::LoadConfig& request,
                                       rt::Delegate<Srv::LoadConfig> onAnswer) {
    // The request is encoded before this returns, so the caller's object need not outlive the
    // call.
    Request(Srv::REMOTE_CONFIG_LOAD, request, std::move(onAnswer));
}

void ServerLink::OnReceiveMsg(const Common::GameMessage& message) {
    if (message.OpCode == Srv::KICK_OUT) ServerTrouble::HasTurnedAway(message.Parse<Srv::KickOutMessage>());
    // The version is taken out of the message here and passed by value, because the coroutine may
    // go on after the message is gone.
    if (message.OpCode == Srv::UPDATE_INFO)
        StartCoroutine(WaitForViewManager(message.Parse<Srv::UpdateInfo>().version()));
}

rt::Routine ServerLink::WaitForViewManager(uint32_t version) {
    // The notice can arrive before the windows are ready; it is then held back here until they
    // are.
    co_await rt::Until([] { return Common::ViewManager::Instance().Initialized(); });
    const Win_AlertBox::AlertBoxParameter prompt{"new_version", "update_info_v",
                                                 Common::Util::VersionNumToStr(version), OpenStorePage};
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AlertBox, prompt);
}
