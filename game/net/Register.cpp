#include "game/net/Register.h"

#include "game/net/GameMsgListener.h"
#include "game/net/PlayerSetting.h"
#include "runtime/scene/Registry.h"

void RegisterNet() {
    rt::Register<PlayerSetting>("PlayerSetting");
    rt::Register<GameMsgListener>("GameMsgListener");
}
