#pragma once

#include "game/stadium/StadiumLook.h"
#include "runtime/draw/Batch.h"

/// Rain or snow over a picture of that size; nothing on dry days.
void AddWeather(rt::Batch& batch, const StadiumLook& look, rt::Vec2 size, float seconds);
