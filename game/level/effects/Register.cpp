#include "game/level/effects/Register.h"

#include "game/level/effects/Ball.h"
#include "game/level/effects/EffectFollowTarget.h"
#include "game/level/effects/EffectTackle.h"

void RegisterLevelEffects() {
    rt::Register<Ball>("Ball");
    rt::Register<EffectFollowTarget>("EffectFollowTarget");
    rt::Register<EffectTackle>("EffectTackle");
}
