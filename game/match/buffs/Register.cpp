#include "game/match/buffs/Register.h"

#include "game/foundation/StartSteps.h"
#include "game/match/buffs/BuffManager.h"

void RegisterBuffs() {
    Common::StartSteps::Provide("BuffManager::Init", [] { BuffManager::Instance().Init(); });
}
