/*
 * Registers every part of the game with the runtime and then loads the boot scene. OpenGame is the
 * way in and calls RegisterGame first, because a scene can only be built from components that are
 * already known. ChooseOtherStyle stands apart: it changes settings which the start-up chain reads
 * later.
 */
#include "game/app/Start.h"

#include "game/app/Register.h"
#include "game/avatar/Register.h"
#include "game/cardcollection/Register.h"
#include "game/career/Register.h"
#include "game/devtools/Register.h"
#include "game/duel/Register.h"
#include "game/engine/Register.h"
#include "game/events/build/Register.h"
#include "game/events/daily/Register.h"
#include "game/events/jigsaw/Register.h"
#include "game/events/minigame/Register.h"
#include "game/events/road/Register.h"
#include "game/foundation/Register.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/start/StartError.h"
#include "game/gamedata/Register.h"
#include "game/level/effects/Register.h"
#include "game/level/timeline/Register.h"
#include "game/match/Register.h"
#include "game/match/cameras/Register.h"
#include "game/net/Register.h"
#include "game/online/activities/Register.h"
#include "game/online/duel/Register.h"
#include "game/online/guilds/Register.h"
#include "game/online/menu/Register.h"
#include "game/platform/Register.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/Register.h"
#include "game/shop/Register.h"
#include "game/stadium/Register.h"
#include "game/trainmode/Register.h"
#include "game/ui/Register.h"
#include "runtime/assets/Bundle.h"
#include "runtime/assets/Files.h"
#include "runtime/audio/Audio.h"
#include "runtime/draw/Renderer.h"
#include "runtime/effects/Lens.h"
#include "runtime/motion/Animator.h"
#include "runtime/physics/RigidBody.h"
#include "runtime/scene/Scene.h"
#include "runtime/services/RemoteConfig.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Register.h"

void RegisterGame() {
    rt::StartDrawing();   // before the UI, which lies above
    rt::RegisterUi();
    rt::RegisterAudio();
    rt::RegisterMotion();
    rt::RegisterEffects();
    rt::RegisterPhysics();
    RegisterFoundation();
    RegisterNet();
    RegisterGameData();
    RegisterEngine();
    RegisterLevelEffects();
    RegisterTimelines();
    RegisterGameUi();
    RegisterStadium();
    RegisterAvatar();
    RegisterPlatform();
    RegisterShop();
    RegisterDuelLink();
    RegisterCareer();
    RegisterRewards();
    RegisterMainMenu();
    RegisterGuilds();
    RegisterDailyChallenge();
    RegisterJigsaw();
    RegisterCardCollection();
    RegisterMatch();
    RegisterMatchCameras();
    RegisterRoad();
    RegisterBuilding();
    RegisterMinigame();
    RegisterActivities();
    RegisterDuelLobby();
    RegisterTrainMode();
    RegisterDevTools();
    // After the other parts, and before the UI starts: by then everything has been registered.
    RegisterApp();
    rt::Ui::Start();
}

// Has to come before Pitchcraft::Init, which asks for the style to decide whether the other
// style's start steps run. Begin may call it before RegisterGame, when the seat is free at once.
void ChooseOtherStyle() {
    PZ::ABTest::SetSimpleStyle(false);
    rt::RemoteConfig::Amend("simple_bonus_item=true");
}

void OpenGame() {
    RegisterGame();
    // Missing data is shown as a start error that names the data folder, instead of being thrown
    // here. The game keeps running so that a window can display it, and the run functions throw it
    // afterwards.
    if (!rt::Content::Has(ScenePath::Boot)) {
        Common::ShowStartError(Common::StartTrouble::NoFiles, rt::Folders::Data());
        return;
    }
    // Begin gets here even when the seat is not taken yet, so the boot scene can be on the screen
    // during the wait.
    rt::Scenes::LoadNow(ScenePath::Boot, rt::Scenes::Mode::Only);
}
