#pragma once

#include "game/engine/EngineFrame.h"
#include "runtime/math/Vec.h"

/// The ball's place in a frame, in the scene's axes.
rt::Vec3 BallIn(const EngineFrame& frame);
