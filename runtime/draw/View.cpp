#include "runtime/draw/View.h"

#include <cmath>

namespace rt {

static float HalfHeightAt1Metre(const View& view) {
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
    const float halfHeight = orthographicSize > 0 ? orthographicSize : seen.z * HalfHeightAt1Metre(*this);
    const float halfWidth = halfHeight * size.x / size.y;
    return {0.5f + seen.x / halfWidth / 2, 0.5f + seen.y / halfHeight / 2, seen.z};
}

Vec3 View::ToPixels(Vec3 world) const {
    const Vec3 part = ToViewport(world);
    return {part.x * size.x, part.y * size.y, part.z};
}

Vec3 View::ToWorld(Vec2 pixel, float depth) const {
    const float halfHeight = orthographicSize > 0 ? orthographicSize : depth * HalfHeightAt1Metre(*this);
    const float halfWidth = halfHeight * size.x / size.y;
    const Vec3 seen{(pixel.x / size.x * 2 - 1) * halfWidth, (pixel.y / size.y * 2 - 1) * halfHeight, depth};
    return position + rotation * seen;
}

Ray View::PixelRay(Vec2 pixel) const {
    const Vec3 start = ToWorld(pixel, near);
    return {start, Normalized(ToWorld(pixel, near + 1) - start)};
}

bool View::Sees(const Bounds& bounds) const {
    if (bounds.IsEmpty()) return false;
    const Matrix toClip = WorldToClip();
    int outside[6] = {};   // corners beyond each side of the picture
    for (int corner = 0; corner < 8; ++corner) {
        const Vec4 p = toClip * Vec4{corner & 1 ? bounds.most.x : bounds.least.x,
                                     corner & 2 ? bounds.most.y : bounds.least.y,
                                     corner & 4 ? bounds.most.z : bounds.least.z, 1};
        const bool beyond[] = {p.x<-p.w, p.x> p.w, p.y<-p.w, p.y> p.w, p.z<-p.w, p.z> p.w};
        for (int side = 0; side < 6; ++side) outside[side] += beyond[side];
    }
    for (int corners : outside)
        if (corners == 8) return false;
    return true;
}

float View::PixelsPerMetre(float depth) const {
    const float halfHeight = orthographicSize > 0 ? orthographicSize : depth * HalfHeightAt1Metre(*this);
    return size.y / 2 / halfHeight;
}

}   // namespace rt
