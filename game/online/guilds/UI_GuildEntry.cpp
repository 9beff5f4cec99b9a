/*
 * Runs the guild screen: three toggles, each leading to a panel chosen by membership. RefreshUI
 * assigns labels and panels when membership changes, and OnToggleChanged swaps the visible panel.
 * A new snapshot from the server leads back to RefreshUI, so joining or leaving a guild rearranges
 * the tabs. A heartbeat runs alongside.
 */
#include "game/online/guilds/UI_GuildEntry.h"

#include <utility>

#include "game/net/link/GameConnection.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/GuildWidgets.h"
#include "game/protocol/message.pb.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "game/ui/controls/PlateButton.h"
#include "game/ui/texts/StringID.h"

void UI_GuildEntry::Describe(rt::Fields<UI_GuildEntry>& saved) {
    saved("toggles", &UI_GuildEntry::toggles);
    saved("chatPanel", &UI_GuildEntry::chatPanel);
    saved("myGuildPanel", &UI_GuildEntry::myGuildPanel);
    saved("searchPanel", &UI_GuildEntry::searchPanel);
    saved("recommendGuildsPanel", &UI_GuildEntry::recommendGuildsPanel);
    saved("createGuildPanel", &UI_GuildEntry::createGuildPanel);
    saved("titleBg", &UI_GuildEntry::titleBg);
}

void UI_GuildEntry::Created() {
    // The index is captured by value, since the loop variable is gone when a toggle reports.
    for (int index = 0; index < std::ssize(toggles); ++index)
        toggles[index]->Changed.Add({this, [this, index](bool isOn) { OnToggleChanged(isOn, index); }});
}

void UI_GuildEntry::Start() {
    StartCoroutine(KeepAlive());
}

/// Also brings a lost link back, and with it the pushes of the chat.
rt::Routine UI_GuildEntry::KeepAlive() {
    for (;;) {
        GameConnection::IgnoreFail().Send(Srv::HEART_BEAT);
        co_await rt::Seconds(3);
    }
}

void UI_GuildEntry::SwitchOn() {
    GameConnection::Default().Send(Srv::GET_MY_GUILDINFO);
    rt::Log::Info("guild entry switch on");
}

void UI_GuildEntry::RefreshUI() {
    const bool isMember = GuildManger::HaveGuild();
    // The remembered value starts empty and equals neither true nor false, so the first call
    // always sets the tabs up.
    if (std::exchange(lastHaveGuild, isMember) == isMember) return;

    const char* const labels[] = {isMember ? "chat" : "team", isMember ? "team" : "create", "search"};
    for (size_t index = 0; index < toggles.size(); ++index)
        toggles[index]->Owner().GetBelow<StringID>(true)->SetString(labels[index]);
    // Same order as the toggles and labels: place 0 is chat for a member and recommended guilds
    // for anyone else.
    enabledPanels = {isMember ? chatPanel : recommendGuildsPanel, isMember ? myGuildPanel : createGuildPanel,
                     searchPanel};
    toggles.front()->SetOn(true);   // before the last is hidden: its group could not switch it off then
    // Called directly as well, because a toggle that was already on need not report a change. If
    // it did report, the panel is already shown and this call stops early.
    OnToggleChanged(true, 0);
    toggles.back()->Owner().SetActive(!isMember);
}

void UI_GuildEntry::OnToggleChanged(bool isOn, int index) {
    toggles[index]->Get<PlateButton>()->SetChosen(isOn);
    // A toggle going off only changes its button; the one coming on swaps the panels. Before the
    // first RefreshUI both sides are empty, so an early toggle stops here too.
    if (!isOn || shownPanel == enabledPanels[index]) return;
    // Nothing is left behind the first time, when no panel has been shown yet.
    if (const rt::Ref<rt::Object> left = std::exchange(shownPanel, enabledPanels[index])) {
        left->SetActive(false);
        left->Get<ISwitchedPanel>()->OnSwitchLeave();
        rt::Log::Info("leave :{0}", left->Name());
    }
    shownPanel->SetActive(true);
    auto* panel = shownPanel->Get<ISwitchedPanel>();
    panel->OnSwitchOn();
    ChangetTitle(panel);
    rt::Log::Info("switch to:{0}", shownPanel->Name());
}

void UI_GuildEntry::ChangetTitle(const ISwitchedPanel* panel) {
    titleBg->SetActive(panel != nullptr);
}

void UI_GuildEntry::ReceiveGameMessage(const Common::GameMessage& message) {
    if (message.OpCode == Srv::JOIN_GUILD_FAILED && !GuildManger::HaveGuild())   // or he has tapped twice
        guilds::Alert("join_guild_failed", {.closeOther = true});
    if (message.OpCode == Srv::JOIN_GUILD_BLACKLIST) guilds::Alert("join_guild_asked", {.closeOther = true});
    if (message.OpCode == Srv::GET_MY_GUILDINFO) RefreshUI();
}
