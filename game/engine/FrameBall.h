#pragma once

#include "game/engine/EngineFrame.h"
#include "game/foundation/Extentions.h"
#include "game/protocol/frame_generated.h"

/// The ball's place in a frame, in the scene's axes.
inline rt::Vec3 BallIn(const EngineFrame& frame) {
    const auto& place = *frame->BallPosRotation();
    return Common::Extentions::ToSceneVector({place[0], place[1], place[2]});
}
