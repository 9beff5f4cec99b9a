#pragma once

#include "game/net/link/GameMsgListener.h"
#include "game/ui/controls/ISwitchedPanel.h"
#include "runtime/ui/TextField.h"

/// Finds guilds by a part of their name. What it found last stays.
class UI_SearchGuild : public rt::Component, public ISwitchedPanel, public IReceiveGameMessage {
public:
    static void Describe(rt::Fields<UI_SearchGuild>& saved);
    void ReceiveGameMessage(const Common::GameMessage& message) override;

private:
    void Created() override;
    void SearchGuilds();

    rt::Ref<rt::TextField> guildNameText;
    rt::Ref<rt::Button> searchBtn;
    rt::Ref<rt::Object> content, orign;   // sic
    rt::Ref<rt::Object> nothingFound;
};
