#include "game/match/scene/Register.h"

#include "game/match/scene/FacePlayCamera.h"
#include "game/match/scene/FollowOnUI.h"
#include "game/match/scene/Match.h"

void RegisterMatchScene() {
    rt::Register<FollowOnUI>("FollowOnUI");
    rt::Register<FacePlayCamera>("FacePlayCamera");
    rt::Register<PZ::Match>("Match");
}
