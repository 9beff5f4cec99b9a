#pragma once

#include <algorithm>
#include <cmath>
#include <span>

#include "game/level/Court.h"
#include "game/match/replay/Footage.h"
#include "runtime/draw/View.h"

/// What a picture of play shows, by which replays are judged.
struct ShownPicture {
    float largestMan = 0;   // from foot to head, as a share of the picture's height
    float lawn = 0;         // share of the picture, men left out
    bool hasBall = false;

    static ShownPicture Of(const rt::View& view, std::span<const Figure> men, rt::Vec3 ball) {
        const auto isInside = [&](rt::Vec3 point) {
            const rt::Vec3 at = view.ToViewport(point);
            return at.z > 0 && at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1;
        };
        ShownPicture shown{.lawn = ShareOfLawn(view), .hasBall = isInside(ball)};
        const float aspect = view.size.x / view.size.y;
        for (const Figure& man : men) {
            if (!isInside(rt::Lerp(man.hips, man.skull, 0.5f))) continue;
            const rt::Vec3 head = view.ToViewport(man.skull);
            for (const rt::Vec3 foot : man.feet) {
                const rt::Vec3 at = view.ToViewport(foot);
                if (at.z > 0)
                    shown.largestMan =
                        std::max(shown.largestMan, std::hypot((head.x - at.x) * aspect, head.y - at.y));
            }
        }
        return shown;
    }

private:
    static float ShareOfLawn(const rt::View& view) {
        constexpr int columns = 6, rows = 20;
        int lawn = 0;
        for (int place = 0; place < columns * rows; ++place) {
            const rt::Ray ray = view.ViewportRay(
                {(float(place % columns) + 0.5f) / columns, (float(place / columns) + 0.5f) / rows});
            if (ray.direction.y >= 0) continue;
            const rt::Vec3 grass = ray.At(-ray.origin.y / ray.direction.y);
            lawn += std::abs(grass.x) < Court::Boards.x && std::abs(grass.z) < Court::Boards.z;
        }
        return float(lawn) / (columns * rows);
    }
};
