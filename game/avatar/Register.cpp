#include "game/avatar/Register.h"

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/poster/OwnShadows.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/avatar/poster/SmoothEdges.h"

void RegisterAvatar() {
    rt::Register<Common::PlayerBoneHolder>("PlayerBoneHolder");
    rt::Register<PosterCamera>("PosterCamera");
    rt::Register<SmoothEdges>("SmoothEdges");
    rt::Register<OwnShadows>("OwnShadows");
}
