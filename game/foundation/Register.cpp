#include "game/foundation/Register.h"

#include "game/foundation/ButtonEvent.h"
#include "game/foundation/GameObjectKeeper.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/RemoteAssets.h"
#include "game/foundation/ResourcesManager.h"
#include "game/foundation/StartSteps.h"
#include "game/foundation/ViewManager.h"
#include "runtime/scene/Registry.h"

void RegisterFoundation() {
    rt::Register<ButtonEvent>("ButtonEvent");
    rt::Register<GameObjectKeeper>("GameObjectKeeper");
    rt::Register<Common::MonoHelper>("MonoHelper");

    using Common::StartSteps;
    StartSteps::Provide("Common::ResourcesManager::SetRemoteAssetBundleLoader", [] {
        Common::ResourcesManager::Instance().SetRemoteAssetBundleLoader(&PlayAssetDeliverLoader::Instance());
    });
    StartSteps::Provide("Common::ViewManager::Init", [] { Common::ViewManager::Instance().Init(); });
}
