/*
 * Makes the camera components of a match, and two from the replay code, known to the runtime under
 * fixed names. The name is a string apart from the type, so renaming a class doesn't change what
 * it is registered as.
 */
#include "game/match/cameras/Register.h"

#include "game/match/cameras/CelebrationCamera.h"
#include "game/match/cameras/CineCamera.h"
#include "game/match/cameras/CineCameraGroup.h"
#include "game/match/cameras/DisableSceneCamera.h"
#include "game/match/cameras/PresetCamera.h"
#include "game/match/replay/AnalogGlitch.h"
#include "game/match/replay/ReplayCameraGroup.h"

void RegisterMatchCameras() {
    rt::Register<AnalogGlitch>("AnalogGlitch");
    rt::Register<CelebrationCamera>("CelebrationCamera");
    rt::Register<CineCameraGroup>("CineCameraGroup");
    rt::Register<ReplayCameraGroup>("ReplayCameraGroup");

    // On no template that ships, and added by no code:
    rt::Register<CineCamera>("CineCamera");
    rt::Register<DisableSceneCamera>("DisableSceneCamera");
    rt::Register<PresetCamera>("PresetCamera");
}
