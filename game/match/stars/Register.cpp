/*
 * Registers the star components under their scene names and hands the Init of both star managers
 * to the start sequence as named steps.
 */
#include "game/match/stars/Register.h"

#include "game/foundation/start/StartSteps.h"
#include "game/match/stars/DailyCoins.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "runtime/scene/Registry.h"

void RegisterStars() {
    rt::Register<HeroStar>("HeroStar");
    rt::Register<DailyCoins>("DailyCoins");
    Common::StartSteps::Provide("HeroStarManager::Init", [] { HeroStarManager::Instance().Init(); });
    Common::StartSteps::Provide("RatingStarManager::Init", [] { RatingStarManager::Instance().Init(); });
}
