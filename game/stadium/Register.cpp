/*
 * Pairs component types of the grounds with strings, so that the runtime can know them by name.
 * The one function runs straight through, in groups for ground, stands, boards and props, with the
 * classes that no template uses at the end. It keeps no state of its own. A component added here
 * needs two edits: its header above and its line in the function.
 */
#include "game/stadium/Register.h"

#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/boards/AdPlacement.h"
#include "game/stadium/boards/Advertisement.h"
#include "game/stadium/boards/RandomDefaultImage.h"
#include "game/stadium/boards/ScoreBoard3D.h"
#include "game/stadium/boards/Switch3DAdBoard.h"
#include "game/stadium/ground/ChangeFieldStyle.h"
#include "game/stadium/ground/ChangeLightByABTest.h"
#include "game/stadium/ground/ChangeTrainingStadiumShader.h"
#include "game/stadium/ground/ClimateController.h"
#include "game/stadium/ground/EnableObjByStadium.h"
#include "game/stadium/ground/GoalNet.h"
#include "game/stadium/ground/StadiumLight.h"
#include "game/stadium/ground/StadiumStatus.h"
#include "game/stadium/props/AutoHideByDistance.h"
#include "game/stadium/props/CheckVisable.h"
#include "game/stadium/props/CustomizeShadowSetting.h"
#include "game/stadium/props/GroundShadow.h"
#include "game/stadium/props/HideOnNearByCamera.h"
#include "game/stadium/props/MeshBaker.h"
#include "game/stadium/props/RuntimeStaticBatching.h"
#include "game/stadium/props/SharedMeshBaker.h"
#include "game/stadium/props/SimpleBounds.h"
#include "game/stadium/stands/Banner.h"
#include "game/stadium/stands/Crowd.h"
#include "game/stadium/stands/Flag.h"
#include "game/stadium/stands/Smoke.h"
#include "game/stadium/stands/Tifo.h"
#include "game/stadium/stands/TifoInMatch.h"
#include "game/stadium/stands/TifoPic.h"

// The string is a key of its own: the compiler does not compare it with the type, so a renamed
// class keeps its old key until it is edited here, and a misspelt one still builds. Every key is
// the class name letter for letter, capitals included.
void RegisterStadium() {
    rt::Register<ChangeFieldStyle>("ChangeFieldStyle");
    rt::Register<ChangeLightByABTest>("ChangeLightByABTest");
    rt::Register<ClimateController>("ClimateController");
    rt::Register<GoalNet>("GoalNet");
    rt::Register<StadiumLight>("StadiumLight");
    rt::Register<StadiumStatus>("StadiumStatus");

    rt::Register<Banner>("Banner");
    rt::Register<Crowd>("Crowd");
    rt::Register<Flag>("Flag");
    rt::Register<Smoke>("Smoke");
    rt::Register<Tifo>("Tifo");
    rt::Register<TifoInMatch>("TifoInMatch");
    rt::Register<TifoPic>("TifoPic");

    // AdBoardEffect asks its first placement object for an AdPlacement and takes a missing one for
    // an empty placement, so these two belong together.
    rt::Register<AdBoardEffect>("AdBoardEffect");
    rt::Register<AdPlacement>("AdPlacement");
    rt::Register<Advertisement>("Advertisement");
    rt::Register<ScoreBoard3D>("ScoreBoard3D");

    rt::Register<AutoHideByDistance>("AutoHideByDistance");
    rt::Register<CustomizeShadowSetting>("CustomizeShadowSetting");
    rt::Register<GroundShadow>("GroundShadow");
    rt::Register<HideOnNearByCamera>("HideOnNearByCamera");
    rt::Register<MeshBaker>("MeshBaker");
    rt::Register<RuntimeStaticBatching>("RuntimeStaticBatching");
    rt::Register<SharedMeshBaker>("SharedMeshBaker");
    rt::Register<SimpleBounds>("SimpleBounds");

    // On no template that ships, and added by no code:
    rt::Register<ChangeTrainingStadiumShader>("ChangeTrainingStadiumShader");
    rt::Register<EnableObjByStadium>("EnableObjByStadium");
    rt::Register<RandomDefaultImage>("RandomDefaultImage");
    // No include bears this name, so the type comes in through one of the other headers; dropping
    // an include that seems idle can break this line.
    rt::Register<ADDefaultImage>("ADDefaultImage");
    rt::Register<Switch3DAdBoard>("Switch3DAdBoard");
    rt::Register<CheckVisable>("CheckVisable");
}
