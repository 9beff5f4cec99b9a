/*
 * Lets a foot leave a print only when it has moved on from its last one and the place is in the
 * camera's picture; a map for each side keeps that last place by player.
 */
#include "game/match/input/marks/FootprintManager.h"

#include "game/match/input/PitchcraftCamera.h"

static bool InScreen(rt::Vec3 position) {
    const PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance();
    if (!camera) return false;
    const rt::Vec3 seen = camera->ControlCamera->WorldToViewport(position);
    return seen.z > 0 && seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1;
}

bool FootprintManager::AttachFootprint(rt::Vec3 position, int playerId, bool isRightFoot) {
    constexpr float step = 0.5f;   // m
    auto& prints = isRightFoot ? lastFootprintPosesRight : lastFootprintPosesLeft;
    rt::Vec3& last = prints.try_emplace(playerId, rt::Vec3{1, 1, 1}).first->second;
    // Each axis counts alone: 0.4 m in x and 0.4 m in z are still near, though together they make
    // 0.57 m.
    const bool isNear = std::abs(position.x - last.x) < step && std::abs(position.z - last.z) < step;
    if (isNear || !InScreen(position)) return false;
    last = position;
    return true;
}
