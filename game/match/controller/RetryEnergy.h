#pragma once

#include "runtime/core/Delegate.h"

namespace PZ {

class GameView;

// In the other style an attempt that is given up costs one energy.

bool DoesAttemptCostEnergy();
/// Pays and goes on; with too little he may buy some first. Without it nothing has ended: `stay`.
void PayEnergyForRetry(GameView& view, rt::Delegate<> goOn, rt::Delegate<> stay);
/// Whoever has none leaves all the same.
void PayEnergyForLeaving();

}   // namespace PZ
