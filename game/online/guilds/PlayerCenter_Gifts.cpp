// The members of `PlayerCenter` that need the wallet, which the link itself does not know.

#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ShopData.h"

void PlayerCenter::Init() {
    GameConnection::AddListener(&PlayerCenter::OnReceiveMsg);
}

/// The server answers only for a gift that it has deleted, so the op alone pays.
void PlayerCenter::OnReceiveMsg(const Common::GameMessage& message) {
    if (message.OpCode != Srv::CONFIRM_RECEIVE_ENERGY) return;
    ShopData::Instance().AddEnergy(1, "guild_gift");
    rt::Log::Info("add energy 1");
}
