/*
 * Registers component classes under the names given here and hands the start its named steps. The
 * steps are lambdas, so the managers they set up are asked for when a step runs, not by
 * RegisterFoundation itself.
 */
#include "game/foundation/Register.h"

#include "game/foundation/GameObjectKeeper.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/start/StartSteps.h"
#include "game/foundation/windows/ButtonEvent.h"
#include "game/foundation/windows/ViewManager.h"
#include "runtime/scene/Registry.h"

void RegisterFoundation() {
    rt::Register<Common::MonoHelper>("MonoHelper");

    // On no template that ships, and added by no code:
    rt::Register<ButtonEvent>("ButtonEvent");
    rt::Register<GameObjectKeeper>("GameObjectKeeper");

    using Common::StartSteps;
    StartSteps::Provide("Common::ResourcesManager::SetRemoteAssetBundleLoader", [] {
        Common::ResourcesManager::Instance().SetRemoteAssetBundleLoader(&PlayAssetDeliverLoader::Instance());
    });
    StartSteps::Provide("Common::ViewManager::Init", [] { Common::ViewManager::Instance().Init(); });
}
