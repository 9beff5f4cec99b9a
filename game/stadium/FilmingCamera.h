#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/draw/Camera.h"

/// Raised before the first picture after each cut, and twice a second besides: what stands in the way of that
/// camera makes room. It is that of a cinematic level, else that of the play; none while that one is off.
rt::Callbacks<const rt::Camera*>& FilmingCameraNeedsRoom();
