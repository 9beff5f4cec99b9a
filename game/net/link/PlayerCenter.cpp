#include "game/net/link/PlayerCenter.h"

#include "game/gamedata/GameData.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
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
    if (PlayerSetting::IsServerReachable() && *nameAtLogin != PZ::GameData::HeroName())
        PlayerSetting::ForceReconnect();
}
