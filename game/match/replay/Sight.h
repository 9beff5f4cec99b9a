#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/match/replay/Footage.h"
#include "runtime/math/Shapes.h"

inline constexpr float degree = std::numbers::pi_v<float> / 180;

/// Where a planned picture looks.
struct Aim {
    float yaw = 0, pitch = 0;   // radians; up and to the right are positive
    float half = 0.1f;          // tangent of half the lens
};

/// A camera's axes, for quick looks at many points.
struct Sight {
    Sight(rt::Vec3 eye, const Aim& aim, float aspect)
        : eye(eye),
          ahead{std::cos(aim.pitch) * std::sin(aim.yaw), std::sin(aim.pitch),
                std::cos(aim.pitch) * std::cos(aim.yaw)},
          right{std::cos(aim.yaw), 0, -std::sin(aim.yaw)},
          up(rt::Cross(ahead, right)),
          toHeight(0.5f / aim.half),
          toWidth(toHeight / aspect) {}

    /// x and y: 0 to 1 across the picture; z: depth, m.
    rt::Vec3 See(rt::Vec3 point) const {
        const rt::Vec3 way = point - eye;
        const float depth = Dot(way, ahead), by = 1 / std::max(depth, 0.05f);
        return {0.5f + Dot(way, right) * by * toWidth, 0.5f + Dot(way, up) * by * toHeight, depth};
    }

    rt::Vec3 eye, ahead, right, up;
    float toHeight, toWidth;
};

/// Of a man in the picture.
struct Outline {
    float left = 9, bottom = 9, rightEdge = -9, top = -9, depth = 0;

    Outline() = default;
    Outline(const Sight& sight, const Figure& man) {
        depth = Dot(man.hips - sight.eye, sight.ahead);
        if (depth < 0.3f) return;
        const float flesh = 0.13f / depth;
        for (const rt::Vec3 part :
             {man.skull, man.hips, man.hands[0], man.hands[1], man.feet[0], man.feet[1]}) {
            const rt::Vec3 seen = sight.See(part);
            left = std::min(left, seen.x - flesh * sight.toWidth);
            rightEdge = std::max(rightEdge, seen.x + flesh * sight.toWidth);
            bottom = std::min(bottom, seen.y - flesh * sight.toHeight);
            top = std::max(top, seen.y + flesh * sight.toHeight);
        }
    }
    /// Of a thing, as far as its box goes. It covers what lies behind its nearest corner.
    Outline(const Sight& sight, const rt::Bounds& thing) {
        constexpr float nearest = 0.3f;
        Outline seen;
        seen.depth = 1000;
        float farthest = 0;
        for (int corner = 0; corner < 8; ++corner) {
            const rt::Vec3 at = sight.See({corner & 1 ? thing.most.x : thing.least.x,
                                           corner & 2 ? thing.most.y : thing.least.y,
                                           corner & 4 ? thing.most.z : thing.least.z});
            seen.left = std::min(seen.left, at.x), seen.rightEdge = std::max(seen.rightEdge, at.x);
            seen.bottom = std::min(seen.bottom, at.y), seen.top = std::max(seen.top, at.y);
            seen.depth = std::min(seen.depth, at.z), farthest = std::max(farthest, at.z);
        }
        if (farthest < nearest) return;   // behind the eye
        *this = seen;
        depth = std::max(depth, nearest);
    }
    bool IsInPicture() const { return rightEdge > 0.05f && left < 0.95f && top > 0.05f && bottom < 0.95f; }
    /// Only head and shoulders, at the lower edge.
    bool IsCutToABust() const { return top < 0.7f && bottom < -0.1f; }
    /// As a share of the picture's height, also when he flies.
    float Length(float aspect) const { return std::max(top - bottom, (rightEdge - left) * aspect); }
    float AreaInPicture() const {
        return std::max(std::min(rightEdge, 1.f) - std::max(left, 0.f), 0.f) *
               std::max(std::min(top, 1.f) - std::max(bottom, 0.f), 0.f);
    }
    float ShareInPicture() const { return AreaInPicture() / ((rightEdge - left) * (top - bottom)); }
    /// Before him or behind.
    bool Meets(rt::Vec3 seen) const {
        return seen.x > left && seen.x < rightEdge && seen.y > bottom && seen.y < top;
    }
    bool Covers(rt::Vec3 seen) const { return seen.z > depth && Meets(seen); }
};
