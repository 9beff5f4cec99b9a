#pragma once

#include "runtime/math/Shapes.h"

namespace rt {

/// Where a picture is taken from, as plain numbers. Everything here works without a `Gpu`.
///
/// Pixels count from the bottom left. A depth is metres along the view; negative = behind the camera, where a
/// point projects mirrored: test it before using x and y.
struct View {
    Vec3 position;
    Quat rotation;
    float fieldOfView = 60;       // vertical, degrees
    float orthographicSize = 0;   // half the height in metres; 0 = perspective
    float near = 0.1f, far = 1000;
    Vec2 size{720, 1280};   // pixels
    float left = 0;         // the pixel at its left edge: below 0 where it goes on beside the screen

    Matrix WorldToView() const;
    Matrix Projection() const;
    Matrix WorldToClip() const { return Projection() * WorldToView(); }

    Vec3 ToPixels(Vec3 world) const;     // z = depth
    Vec3 ToViewport(Vec3 world) const;   // 0 to 1 across the picture
    Ray PixelRay(Vec2 pixel) const;
    Ray ViewportRay(Vec2 share) const { return PixelRay({left + share.x * size.x, share.y * size.y}); }
    Vec3 ToWorld(Vec2 pixel, float depth) const;

    /// Without what goes on beside it.
    float ScreenWidth() const { return size.x + 2 * left; }
    /// The same in the pixels of a picture of that size.
    View In(Vec2 picture) const;

    /// False only when no part of the box can be in the picture.
    bool Sees(const Bounds& bounds) const;
    /// Pixels that a length covers at that depth.
    float PixelsPerMetre(float depth) const;
};

/// The six sides of a view, for testing many boxes.
class Frustum {
public:
    explicit Frustum(const View& view);
    /// False only when no part of the box, grown by `reach` metres, can be in the picture.
    bool Sees(const Bounds& bounds, float reach = 0) const;

private:
    Vec4 planes[6];   // positive inside
};

}   // namespace rt
