/*
 * Evaluates a body built from rounded cones and eggs as a distance field. The building calls
 * append parts or change the last one, and return the form so that they can be chained. `Distance`
 * folds the parts in the order they were added, so a hollow takes away only from what came before
 * it; `Normal` and `Exit` work by sampling `Distance`.
 */
#include "tools/contentc/players/Form.h"

#include <algorithm>
#include <cmath>

using rt::Vec3;

namespace content::figure {

Form& Form::Cone(Vec3 from, Vec3 to, float fromRadius, float toRadius, Vec3 flatAxis, float flat) {
    parts.push_back({false, from, to, fromRadius, toRadius, flatAxis, flat, -1, {}});
    return *this;
}

Form& Form::Egg(Vec3 center, Vec3 radii) {
    parts.push_back({true, center, radii, 0, 0, {}, 1, -1, {}});
    return *this;
}

Form& Form::AsHollow(float edge) {
    // Needs a part to act on, and an `edge` of 0 or more, since a negative one means added.
    parts.back().hollowEdge = edge;
    return *this;
}

Form& Form::Cut(Vec3 on, Vec3 normal) {
    parts.back().cuts.push_back({on, rt::Normalized(normal)});
    return *this;
}

// Lengths are kept multiplied by `length2` until the end. The first return is for points nearest
// the ball at `b`, the second for that at `a`, the last for the side. The ends must differ, as
// `length2` divides.
static float ConeDistance(Vec3 p, Vec3 a, Vec3 b, float radiusA, float radiusB) {
    const Vec3 axis = b - a, fromA = p - a;
    const float length2 = Dot(axis, axis), slope = radiusA - radiusB, side2 = length2 - slope * slope;
    const float y = Dot(fromA, axis), z = y - length2;
    const Vec3 across = fromA * length2 - axis * y;
    const float x2 = Dot(across, across), y2 = y * y * length2, z2 = z * z * length2;
    const float k = std::copysign(slope * slope * x2, slope);
    if (std::copysign(side2 * z2, z) > k) return std::sqrt(x2 + z2) / length2 - radiusB;
    if (std::copysign(side2 * y2, y) < k) return std::sqrt(x2 + y2) / length2 - radiusA;
    return (std::sqrt(x2 * side2 / length2) + y * slope) / length2 - radiusA;
}

static float EggDistance(Vec3 p, Vec3 radii) {
    const Vec3 once{p.x / radii.x, p.y / radii.y, p.z / radii.z};
    const Vec3 twice{once.x / radii.x, once.y / radii.y, once.z / radii.z};
    const float slope = rt::Length(twice);
    // An estimate that is exact for a ball. At the very centre the slope is 0, and the smallest
    // radius stands in.
    return slope > 1e-6f ? rt::Length(once) * (rt::Length(once) - 1) / slope
                         : -std::min({radii.x, radii.y, radii.z});
}

static float SoftMin(float a, float b, float edge) {
    if (edge <= 0) return std::min(a, b);
    const float near = std::max(edge - std::fabs(a - b), 0.f) / edge;
    // Melting is strongest where both are equal: an edge of 0.07 then lowers the distance by
    // 0.0175.
    return std::min(a, b) - near * near * edge / 4;
}
static float SoftMax(float a, float b, float edge) {
    return -SoftMin(-a, -b, edge);
}

float Form::Distance(Vec3 point) const {
    float whole = 1e9f;
    for (const Part& part : parts) {
        Vec3 p = point;
        // Stretching the point presses the part. The division by `flat` below brings the distance
        // back to scale, so that walks do not overstep a pressed part.
        if (part.flat != 1) p += part.flatAxis * (Dot(point - part.from, part.flatAxis) * (part.flat - 1));
        float distance =
            part.isEgg ? EggDistance(p - part.from, part.to)
                       : ConeDistance(p, part.from, part.to, part.fromRadius, part.toRadius) / part.flat;
        for (const Plane& cut : part.cuts)
            distance = SoftMax(distance, Dot(point - cut.on, cut.normal), 0.006f);
        whole =
            part.hollowEdge < 0 ? SoftMin(whole, distance, melt) : SoftMax(whole, -distance, part.hollowEdge);
    }
    return whole;
}

Vec3 Form::Normal(Vec3 p) const {
    constexpr float step = 0.006f;
    return rt::Normalized(Vec3{Distance(p + Vec3{step, 0, 0}) - Distance(p - Vec3{step, 0, 0}),
                               Distance(p + Vec3{0, step, 0}) - Distance(p - Vec3{0, step, 0}),
                               Distance(p + Vec3{0, 0, step}) - Distance(p - Vec3{0, 0, step})});
}

float Form::Exit(Vec3 from, Vec3 direction, float longest) const {
    // From outside inwards: hollows on the way do not end the walk.
    float at = longest;
    // Steps are shortened to 0.7, because distances to eggs are estimates, and have a least length
    // so that the walk advances. If `longest` itself lies inside, it is returned; if nothing is
    // met, the result is 0.
    for (int step = 0; step < 200 && at > 0; ++step) {
        const float distance = Distance(from + direction * at);
        if (distance < 0.0004f) break;
        at -= std::max(distance * 0.7f, 0.0004f);
    }
    return std::max(at, 0.f);
}

}   // namespace content::figure
