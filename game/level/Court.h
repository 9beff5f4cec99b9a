#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "runtime/math/Vec.h"

/// Measures of pitch and goals in metres. x runs along the pitch, z across; the origin is the centre spot.
struct Court {
    static constexpr float pitchHalfW = 55;   // along x
    static constexpr float pitchHalfH = 36;
    static constexpr float ballRadius = 0.11f;
    static constexpr float goalDepth = 2.3f;
    static constexpr float goalHeight = 2.51f;
    static constexpr float goalHalfWidth = 3.73f;
    static constexpr float halfGoalHalfWidth = goalHalfWidth / 2;
    static constexpr float starRadius = 0.5f;
    static constexpr float manHeight = 1.8f;   // as pictures are judged; players may be taller
    static constexpr float penaltyAreaHalfW = 20.15f;
    static constexpr float penaltyAreaX = 38.5f;   // of its front line
    static constexpr float smallPenaltyAreaHalfW = 9.16f;
    static constexpr float smallPenaltyAreaX = 49.5f;
    static constexpr float postRadius = 0.07f;

    static constexpr rt::Vec3 Size{2 * pitchHalfW, 0, 2 * pitchHalfH};
    static constexpr rt::Vec3 GoalSize{goalDepth, goalHeight, 2 * goalHalfWidth};
    static constexpr rt::Vec3 GoalAreaSize{5.45f, 0, 18.2f};
    static constexpr rt::Vec3 CornerPos{pitchHalfW, 0, pitchHalfH};
    static constexpr rt::Vec3 Boards{pitchHalfW + 5.2f, 0, pitchHalfH + 5.2f};   // a corner of theirs
    static constexpr rt::Vec3 GoalCenter{pitchHalfW, 0, 0};   // of the goal that the player attacks
    static constexpr std::array<rt::Vec3, 2> GoalPosts{
        {{pitchHalfW, 2, -goalHalfWidth}, {pitchHalfW, 2, goalHalfWidth}}};

    /// The lines belong to the pitch; the height does not count.
    static bool IsPointInCourt(rt::Vec3 point) {
        return std::abs(point.x) <= CornerPos.x && std::abs(point.z) <= CornerPos.z;
    }
    static rt::Vec3 ClampPointInCourt(rt::Vec3 point) {
        return {rt::Clamp(point.x, -CornerPos.x, CornerPos.x), point.y,
                rt::Clamp(point.z, -CornerPos.z, CornerPos.z)};
    }
    static float OutCourtDistance(rt::Vec3 point) { return rt::Length(point - ClampPointInCourt(point)); }
    /// From a place before the boards to them, along the grass; `way` has the length 1.
    static float WayToBoards(rt::Vec3 from, rt::Vec3 way) {
        const float x = std::abs(way.x) < 1e-4f ? 1000 : (std::copysign(Boards.x, way.x) - from.x) / way.x;
        const float z = std::abs(way.z) < 1e-4f ? 1000 : (std::copysign(Boards.z, way.z) - from.z) / way.z;
        return std::max(std::min(x, z), 0.1f);
    }
    /// Inside either goal; its lines, frame and floor are outside.
    static bool IsPointInGoal(rt::Vec3 point) {
        const float along = std::abs(point.x);
        return along > CornerPos.x && along < CornerPos.x + GoalSize.x &&
               std::abs(point.z) < GoalSize.z / 2 && point.y > 0 && point.y < GoalSize.y;
    }
};
