#include "game/avatar/Register.h"

#include "game/avatar/poster/OwnShadows.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/avatar/poster/SmoothEdges.h"

void RegisterAvatar() {
    rt::Register<PosterCamera>("PosterCamera");
    rt::Register<SmoothEdges>("SmoothEdges");
    rt::Register<OwnShadows>("OwnShadows");
}
