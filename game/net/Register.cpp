#include "game/net/Register.h"

#include "game/net/link/CampScore.h"
#include "game/net/link/GameMsgListener.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/web/BattleServer.h"
#include "runtime/scene/Registry.h"

void RegisterNet() {
    rt::Register<PlayerSetting>("PlayerSetting");
    rt::Register<GameMsgListener>("GameMsgListener");
    PZ::Utils::SendCampRequestsWith(
        [](PZ::Utils::CampRequest request) { rt::StartRoutine(PZ::BattleServer::Send(std::move(request))); });
}
