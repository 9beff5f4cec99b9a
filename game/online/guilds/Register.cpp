/*
 * Makes the guild feature known to the rest of the program in one call. It registers the component
 * and window types by name, gives the energy shop a way to ask about waiting gifts, and supplies
 * two start steps. The steps are handed over here, not run; when they run, PlayerCenter and
 * GuildManger begin to listen for server messages.
 */
#include "game/online/guilds/Register.h"

#include "game/foundation/start/StartSteps.h"
#include "game/net/link/PlayerCenter.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/guilds/TeamTab.h"
#include "game/online/guilds/UI_GuildEntry.h"
#include "game/online/guilds/Win_TeamUnlokced.h"
#include "game/online/guilds/chat/UI_ChatTextItem.h"
#include "game/online/guilds/chat/UI_Energy.h"
#include "game/online/guilds/chat/UI_GuildAsks.h"
#include "game/online/guilds/chat/UI_GuildChat.h"
#include "game/online/guilds/chat/UI_ReceivedEnergyItem.h"
#include "game/online/guilds/chat/UI_RequestEnergy.h"
#include "game/online/guilds/chat/Win_MyPopUpChat.h"
#include "game/online/guilds/finding/GuildRecommendItem.h"
#include "game/online/guilds/finding/UI_CreateOrEditGuild.h"
#include "game/online/guilds/finding/UI_RecommedGuild.h"
#include "game/online/guilds/finding/UI_SearchGuild.h"
#include "game/online/guilds/finding/Win_EditGuildInfo.h"
#include "game/online/guilds/finding/Win_SelectGuildFlag.h"
#include "game/online/guilds/members/UI_GuildMemberItem.h"
#include "game/online/guilds/members/UI_MyGuidPanel.h"
#include "game/online/guilds/members/Win_GuildDetailInfo.h"
#include "game/online/guilds/members/Win_GuildMemberMenu.h"
#include "game/shop/wallet/Win_BuyEnergy.h"
#include "runtime/scene/Registry.h"

// Each type is registered under a string equal to its class name, odd spellings included. If a
// class is renamed, the string is a separate decision: a lookup by the old name would no longer
// match.
void RegisterGuilds() {
    rt::Register<TeamTab>("TeamTab");
    rt::Register<UI_GuildEntry>("UI_GuildEntry");
    rt::Register<Win_TeamUnlokced>("Win_TeamUnlokced");
    rt::Register<UI_ChatTextItem>("UI_ChatTextItem");
    rt::Register<UI_Energy>("UI_Energy");
    rt::Register<UI_GuildAsks>("UI_GuildAsks");
    rt::Register<UI_GuildChat>("UI_GuildChat");
    rt::Register<UI_ReceivedEnergyItem>("UI_ReceivedEnergyItem");
    rt::Register<UI_RequestEnergy>("UI_RequestEnergy");
    rt::Register<Win_MyPopUpChat>("Win_MyPopUpChat");
    rt::Register<GuildRecommendItem>("GuildRecommendItem");
    rt::Register<UI_CreateOrEditGuild>("UI_CreateOrEditGuild");
    rt::Register<UI_RecommedGuild>("UI_RecommedGuild");
    rt::Register<UI_SearchGuild>("UI_SearchGuild");
    rt::Register<Win_EditGuildInfo>("Win_EditGuildInfo");
    rt::Register<Win_SelectGuildFlag>("Win_SelectGuildFlag");
    rt::Register<UI_GuildMemberItem>("UI_GuildMemberItem");
    rt::Register<UI_MyGuidPanel>("UI_MyGuidPanel");
    rt::Register<Win_GuildDetailInfo>("Win_GuildDetailInfo");
    rt::Register<Win_GuildMemberMenu>("Win_GuildMemberMenu");

    // The function itself is passed, not its result, so the shop can ask at the moment it needs to
    // know. It is static and reads GuildManger, so no gifts tab has to exist.
    Win_BuyEnergy::AskAboutGifts(UI_Energy::HaveAnyReceivedEnergy);
    Common::StartSteps::Provide("PlayerCenter::Init", PlayerCenter::Init);
    // Init is a member function, hence the lambda; the instance is fetched when the step runs, not
    // during registration.
    Common::StartSteps::Provide("GuildManger::Init", [] { GuildManger::Instance().Init(); });
}
