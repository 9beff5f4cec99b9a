#include "game/foundation/Register.h"

#include "game/foundation/ButtonEvent.h"
#include "game/foundation/GameObjectKeeper.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/Pitchcraft.h"
#include "game/foundation/RemoteAssets.h"
#include "game/foundation/ResourcesManager.h"
#include "game/foundation/SplashLoader.h"
#include "game/foundation/StartGame.h"
#include "game/foundation/StartSteps.h"
#include "game/foundation/UI_Load.h"
#include "game/foundation/ViewManager.h"
#include "runtime/scene/Registry.h"

void RegisterFoundation() {
    rt::Register<ButtonEvent>("ButtonEvent");
    rt::Register<GameObjectKeeper>("GameObjectKeeper");
    rt::Register<Common::MonoHelper>("MonoHelper");
    rt::Register<StartGame>("StartGame");
    rt::Register<UI_Load>("UI_Load");
    rt::Register<SplashLoader>("SplashLoader");
    rt::Register<PZ::Pitchcraft>("Pitchcraft");

    using Common::StartSteps;
    StartSteps::Provide("Common::ResourcesManager::SetRemoteAssetBundleLoader", [] {
        Common::ResourcesManager::Instance().SetRemoteAssetBundleLoader(&PlayAssetDeliverLoader::Instance());
    });
    StartSteps::Provide("Common::ViewManager::Init", [] { Common::ViewManager::Instance().Init(); });
    StartSteps::Provide("PZ::Pitchcraft::Init", [] { PZ::Pitchcraft::Instance().Init(); });
}
