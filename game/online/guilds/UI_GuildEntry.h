#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/net/link/GameMsgListener.h"
#include "runtime/ui/Controls.h"

struct ISwitchedPanel;

/// Three tabs over five panels. Which panels they lead to depends on whether the player is in a guild.
class UI_GuildEntry : public rt::Component, public IReceiveGameMessage {
public:
    static void Describe(rt::Fields<UI_GuildEntry>& saved);

    /// Asks for a fresh snapshot.
    static void SwitchOn();
    /// By the stored snapshot. The shown panel stays, unless he has joined or left a guild.
    void RefreshUI();
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void Start() override;
    static rt::Routine KeepAlive();
    void OnToggleChanged(bool isOn, int index);
    void ChangetTitle(const ISwitchedPanel* panel);   // sic

    std::vector<rt::Ref<rt::Toggle>> toggles;
    rt::Ref<rt::Object> chatPanel, myGuildPanel, searchPanel, recommendGuildsPanel, createGuildPanel;
    rt::Ref<rt::Object> titleBg;

    std::array<rt::Ref<rt::Object>, 3> enabledPanels;   // one for each toggle
    rt::Ref<rt::Object> shownPanel;
    std::optional<bool> lastHaveGuild;
};
