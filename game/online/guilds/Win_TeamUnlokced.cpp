/*
 * Announces that guilds are open and, if the player wishes, leads him to their tab through the
 * delegate he was opened with.
 */
#include "game/online/guilds/Win_TeamUnlokced.h"

#include "game/net/save/GuildSave.h"

void Win_TeamUnlokced::Describe(rt::Fields<Win_TeamUnlokced>& saved) {
    saved("closeBtn", &Win_TeamUnlokced::closeBtn);
    saved("jumpToGuild", &Win_TeamUnlokced::jumpToGuild);
}

void Win_TeamUnlokced::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    showTab = ParameterAs<rt::Delegate<>>(parameter);
    CloseOnClick(closeBtn);
    jumpToGuild->Clicked.Add(this, &Win_TeamUnlokced::GoToGuild);
    // Recorded on opening, so it counts whichever button he then uses.
    GuildSave::GuildUnlockPopuped();
}

void Win_TeamUnlokced::GoToGuild() {
    Close();
    showTab();
}
