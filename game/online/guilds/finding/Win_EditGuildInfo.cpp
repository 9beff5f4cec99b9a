/*
 * Opens the form for changing a guild and hands the given base info to the UI_CreateOrEditGuild
 * below it, which shows it.
 */
#include "game/online/guilds/finding/Win_EditGuildInfo.h"

#include "game/online/guilds/finding/UI_CreateOrEditGuild.h"
#include "game/protocol/message.pb.h"

void Win_EditGuildInfo::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(close);
    Owner().GetBelow<UI_CreateOrEditGuild>()->Refresh(ParameterAs<Srv::GuildBaseInfo>(parameter));
}
