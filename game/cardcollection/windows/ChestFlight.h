#pragma once

#include "game/ui/effects/GameEffectPool.h"

/// The small chest at the end of a bar leaves it for `target`, where it stands large before a glow. It lies
/// on top of `window` from now on, and the glow ends with that.
void FlyBonusChest(rt::Object& chest, rt::Object& window, rt::Vec3 target, float scale, float seconds,
                   const GameEffectPool::Effect& glow);
