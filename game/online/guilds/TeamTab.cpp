/*
 * On each switch to the tab, shows either the lock or the guild panel, depending on the player's
 * progress; reaching the minimum exactly is enough.
 */
#include "game/online/guilds/TeamTab.h"

#include "game/net/link/PlayerCenter.h"
#include "game/net/save/GameProgress.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/UI_GuildEntry.h"
#include "game/ui/texts/StringID.h"

void TeamTab::Describe(rt::Fields<TeamTab>& saved) {
    saved("guildPanel", &TeamTab::guildPanel);
    saved("blockPanel", &TeamTab::blockPanel);
    saved("levelTex", &TeamTab::levelTex);
}

void TeamTab::OnSwitchOn() {
    levelTex->SetString("level_number", {GuildManger::MinLevel});
    const bool isOpen = GameProgress::Progress() >= GuildManger::MinLevel;
    blockPanel->SetActive(!isOpen);
    guildPanel->Owner().SetActive(isOpen);
    if (!isOpen) return;
    PlayerCenter::TellName();   // he names himself just before guilds open
    // Draws from the stored snapshot at once; SwitchOn then asks for a fresh one.
    guildPanel->RefreshUI();
    UI_GuildEntry::SwitchOn();
}
