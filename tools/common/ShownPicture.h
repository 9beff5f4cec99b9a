/*
 * Measures a view of the match by projecting the men and the ball into it, and by casting rays
 * back onto the ground. Viewport coordinates run from 0 to 1, and z must be positive for a point
 * to lie before the camera.
 */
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
        ShownPicture shown{.lawn = ShareOfLawn(view), .hasBall = IsInside(view, ball)};
        for (const Figure& man : men) shown.largestMan = std::max(shown.largestMan, HeightOf(view, man));
        return shown;
    }
    /// 0 if his middle is outside.
    static float HeightOf(const rt::View& view, const Figure& man) {
        if (!IsInside(view, rt::Lerp(man.hips, man.skull, 0.5f))) return 0;
        // Turns a share of the width into a share of the height: at 1920 by 1080, 0.1 across
        // counts as 0.178.
        const float aspect = view.size.x / view.size.y;
        const rt::Vec3 head = view.ToViewport(man.skull);
        float height = 0;
        for (const rt::Vec3 foot : man.feet) {
            const rt::Vec3 at = view.ToViewport(foot);
            // The foot farther from the head counts; one behind the camera is passed over.
            if (at.z > 0) height = std::max(height, std::hypot((head.x - at.x) * aspect, head.y - at.y));
        }
        return height;
    }

private:
    static bool IsInside(const rt::View& view, rt::Vec3 point) {
        const rt::Vec3 at = view.ToViewport(point);
        return at.z > 0 && at.x > 0 && at.x < 1 && at.y > 0 && at.y < 1;
    }
    static float ShareOfLawn(const rt::View& view) {
        constexpr int columns = 6, rows = 20;
        int lawn = 0;
        for (int place = 0; place < columns * rows; ++place) {
            // One ray through the middle of each of 120 cells; the first column lies at 1/12 of
            // the width.
            const rt::Ray ray = view.ViewportRay(
                {(float(place % columns) + 0.5f) / columns, (float(place / columns) + 0.5f) / rows});
            // A ray that does not go down is taken for no lawn, which also keeps the division
            // below from zero.
            if (ray.direction.y >= 0) continue;
            const rt::Vec3 grass = ray.At(-ray.origin.y / ray.direction.y);
            lawn += std::abs(grass.x) < Court::Boards.x && std::abs(grass.z) < Court::Boards.z;
        }
        return float(lawn) / (columns * rows);
    }
};
