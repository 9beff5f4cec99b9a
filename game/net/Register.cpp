/*
 * Registers the net components by name and ties the save, the server link and the camp requests
 * together through callbacks. Nothing is sent from here directly; the handlers run when their
 * events are raised, so this has to be called before a save opens.
 */
#include "game/net/Register.h"

#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/CampScore.h"
#include "game/net/link/GameMsgListener.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/web/BattleServer.h"
#include "game/net/web/Lookups.h"
#include "runtime/scene/Registry.h"

void RegisterNet() {
    rt::Register<PlayerSetting>("PlayerSetting");
    rt::Register<GameMsgListener>("GameMsgListener");
    PlayerSetting::Opened().Add(+[](PlayerSetting& save) { save.Owner().Add<ServerLink>(); });
    PlayerSetting::Loaded().Add(
        +[](PlayerSetting& save) { save.StartCoroutine(Lookups::RequestNetworkTime(save)); });
    PlayerSetting::NewPlayer().Add(&SaveOnServer::SeekLostCareer);
    ServerLink::LoggedIn().Add(&SaveOnServer::IntroduceToServer);
    PZ::Utils::SendCampRequestsWith(
        [](PZ::Utils::CampRequest request) { rt::StartRoutine(PZ::BattleServer::Send(std::move(request))); });
}
