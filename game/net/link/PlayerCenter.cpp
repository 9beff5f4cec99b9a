#include "game/net/link/PlayerCenter.h"

#include "game/net/save/LocalDataBase.h"
#include "game/protocol/message.pb.h"

int PlayerCenter::MyPlayerId() {
    const Srv::AccoutInfo* account = AccountInfoSave::GetAccountInfo();
    return account ? account->playerid() : -1;
}
