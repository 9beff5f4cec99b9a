/*
 * Reads the player's id from the saved account and remembers the hero name of the latest login, to
 * notice a later change.
 */
#include "game/net/link/PlayerCenter.h"

#include "game/gamedata/GameData.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Statics.h"

static rt::Static<std::string> nameAtLogin;

int PlayerCenter::MyPlayerId() {
    const Srv::AccoutInfo* account = AccountInfoSave::GetAccountInfo();
    return account ? account->playerid() : -1;
}

std::string PlayerCenter::NameForLogin() {
    return *nameAtLogin = PZ::GameData::HeroName();
}

void PlayerCenter::TellName() {
    // The new login asks `NameForLogin` again, which brings the remembered name up to date.
    if (ServerLink::IsServerReachable() && *nameAtLogin != PZ::GameData::HeroName())
        ServerLink::ForceReconnect();
}
