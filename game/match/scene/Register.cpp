/*
 * Registers three component types with the runtime, each under the name given beside it.
 */
#include "game/match/scene/Register.h"

#include "game/match/scene/FollowOnUI.h"
#include "game/match/scene/HeroNamePlate.h"
#include "game/match/scene/Match.h"

void RegisterMatchScene() {
    rt::Register<FollowOnUI>("FollowOnUI");
    rt::Register<HeroNamePlate>("HeroNamePlate");
    rt::Register<PZ::Match>("Match");
}
