#include "game/net/Register.h"

#include "game/net/link/GameMsgListener.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/scene/Registry.h"

void RegisterNet() {
    rt::Register<PlayerSetting>("PlayerSetting");
    rt::Register<GameMsgListener>("GameMsgListener");
}
