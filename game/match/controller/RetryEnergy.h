#pragma once

#include "runtime/core/Delegate.h"

namespace PZ {

class GameView;

// In the other style an attempt that is given up costs one energy, and the next one needs another, wherever
// it begins.

/// Pays and goes on; with too little he may buy some first. Without it nothing has ended: `stay`.
void PayEnergyForRetry(GameView& view, rt::Delegate<> goOn, rt::Delegate<> stay);
/// Nothing more begins here, so he may go with his last one. The menu's start asks for the next.
void PayEnergyForLeaving();

}   // namespace PZ
