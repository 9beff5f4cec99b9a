#pragma once

#include "game/ui/controls/ISwitchedPanel.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

class StringID;
class UI_GuildEntry;

/// The main menu's tab of guilds: a lock until the career has come far enough.
class TeamTab : public rt::Component, public ISwitchedPanel {
public:
    static void Describe(rt::Fields<TeamTab>& saved);
    void OnSwitchOn() override;

private:
    rt::Ref<UI_GuildEntry> guildPanel;
    rt::Ref<rt::Object> blockPanel;
    rt::Ref<StringID> levelTex;
};
