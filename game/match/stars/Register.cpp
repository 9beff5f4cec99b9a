#include "game/match/stars/Register.h"

#include "game/foundation/StartSteps.h"
#include "game/match/stars/HeroStarManager.h"
#include "runtime/scene/Registry.h"

void RegisterStars() {
    rt::Register<HeroStar>("HeroStar");
    Common::StartSteps::Provide("HeroStarManager::Init", [] { HeroStarManager::Instance().Init(); });
}
