/*
 * Converts between world positions, picture positions and rays, and tests boxes against what a
 * view shows. `ToViewport` and `ToWorld` do plain arithmetic in the camera's own space, where z is
 * the depth; `Frustum` takes its sides from the clip matrix instead. An `orthographicSize` above 0
 * replaces the field of view throughout, so a change to one half height must be made in all of
 * them, or pixels and matrices no longer agree.
 */
#include "runtime/draw/View.h"

#include <cmath>

namespace rt {

static float HalfHeightAt1Metre(const View& view) {
    // Dividing by 360 rather than 180 halves the angle: 60 degrees give tan 30, about 0.577.
    return std::tan(view.fieldOfView * 3.14159265358979f / 360);
}

Matrix View::WorldToView() const {
    return Inverse(Matrix::Place(position, rotation, {1, 1, 1}));
}

Matrix View::Projection() const {
    const float aspect = size.x / size.y;
    if (orthographicSize <= 0) return Matrix::Perspective(fieldOfView, aspect, near, far);
    const float halfWidth = orthographicSize * aspect;
    return Matrix::Orthographic(-halfWidth, halfWidth, -orthographicSize, orthographicSize, near, far);
}

Vec3 View::ToViewport(Vec3 world) const {
    const Vec3 seen = Inverse(rotation) * (world - position);
    // In perspective the half height grows with depth, so a depth of 0 would divide by 0.
    const float halfHeight = orthographicSize > 0 ? orthographicSize : seen.z * HalfHeightAt1Metre(*this);
    const float halfWidth = halfHeight * size.x / size.y;
    return {0.5f + seen.x / halfWidth / 2, 0.5f + seen.y / halfHeight / 2, seen.z};
}

Vec3 View::ToPixels(Vec3 world) const {
    const Vec3 part = ToViewport(world);
    return {left + part.x * size.x, part.y * size.y, part.z};
}

// Undoes `ToPixels`: the pixel becomes -1 to 1 across the picture, then metres at that depth.
Vec3 View::ToWorld(Vec2 pixel, float depth) const {
    const float halfHeight = orthographicSize > 0 ? orthographicSize : depth * HalfHeightAt1Metre(*this);
    const float halfWidth = halfHeight * size.x / size.y;
    const Vec3 seen{((pixel.x - left) / size.x * 2 - 1) * halfWidth, (pixel.y / size.y * 2 - 1) * halfHeight,
                    depth};
    return position + rotation * seen;
}

Ray View::PixelRay(Vec2 pixel) const {
    const Vec3 start = ToWorld(pixel, near);
    // Two points of one pixel, a metre of depth apart. In an orthographic view they differ in
    // depth only, so its rays are parallel.
    return {start, Normalized(ToWorld(pixel, near + 1) - start)};
}

View View::In(Vec2 picture) const {
    View view = *this;
    view.size = picture;
    view.left = 0;
    return view;
}

Frustum::Frustum(const View& view) {
    const Matrix toClip = view.WorldToClip();
    // Inside, x, y and z lie between -w and w, so a side is the w row plus or minus another row.
    // The planes are not normalised: only the sign of a distance counts.
    const auto row = [&](float Vec4::*part, float sign) {
        const auto of = [&](int column) {
            return toClip.columns[column].w + sign * (toClip.columns[column].*part);
        };
        return Vec4{of(0), of(1), of(2), of(3)};
    };
    Vec4* plane = planes;
    for (const auto part : {&Vec4::x, &Vec4::y, &Vec4::z})
        for (const float sign : {1.f, -1.f}) *plane++ = row(part, sign);
}

bool Frustum::Sees(const Bounds& bounds, float reach) const {
    if (bounds.IsEmpty()) return false;
    const Vec3 least = bounds.least - Vec3{reach, reach, reach},
               most = bounds.most + Vec3{reach, reach, reach};
    for (const Vec4& plane : planes) {
        // The corner farthest to the inside. If even that one is outside, the whole box is. A box
        // outside near an edge of the view may still pass.
        const Vec3 innermost{plane.x > 0 ? most.x : least.x, plane.y > 0 ? most.y : least.y,
                             plane.z > 0 ? most.z : least.z};
        if (Dot(innermost, Vec3{plane.x, plane.y, plane.z}) + plane.w < 0) return false;
    }
    return true;
}

bool View::Sees(const Bounds& bounds) const {
    return Frustum(*this).Sees(bounds);
}

float View::PixelsPerMetre(float depth) const {
    const float halfHeight = orthographicSize > 0 ? orthographicSize : depth * HalfHeightAt1Metre(*this);
    // 1280 pixels over an orthographic size of 5 give 640 / 5 = 128.
    return size.y / 2 / halfHeight;
}

}   // namespace rt
