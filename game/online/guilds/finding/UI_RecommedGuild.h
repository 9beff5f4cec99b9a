#pragma once

#include "game/net/link/GameMsgListener.h"
#include "game/ui/controls/ISwitchedPanel.h"

/// The guilds that the server recommends to a player without one.
class UI_RecommedGuild : public rt::Component, public ISwitchedPanel, public IReceiveGameMessage {   // sic
public:
    static void Describe(rt::Fields<UI_RecommedGuild>& saved);

    void OnSwitchOn() override;
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void ShowNoConnection();
    rt::Routine AskAgain();

    rt::RoutineHandle asking;
    rt::Ref<rt::Object> content, orign;   // sic
    rt::Ref<rt::Object> invitation;       // only above a list
    rt::Ref<rt::Object> noGuilds, offline;
};
