/*
 * Keeps a static list of enabled boxes and finds those that a ray meets, nearest first. Boxes are
 * worked out from the object's place at each query, so they follow it when it moves.
 */
#include "game/stadium/props/SimpleBounds.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "runtime/core/Statics.h"

static rt::Static<std::vector<SimpleBounds*>> activeBoundsSet;

void SimpleBounds::Describe(rt::Fields<SimpleBounds>& saved) {
    saved("center", &SimpleBounds::center);
    saved("extents", &SimpleBounds::extents);
}

void SimpleBounds::Enabled() {
    activeBoundsSet->push_back(this);
}

void SimpleBounds::Disabled() {
    std::erase(*activeBoundsSet, this);
}

rt::Bounds SimpleBounds::CheckRealBounds() const {
    // The box stays aligned with the world's axes: rotation is ignored, and scale affects the
    // extents but not `center`.
    const rt::Vec3 middle = Place().Position() + center, half = extents * Place().LossyScale();
    rt::Bounds box;
    box.Add(middle - half);
    box.Add(middle + half);
    return box;
}

std::optional<float> SimpleBounds::IntersectRay(const rt::Ray& ray) const {
    const rt::Bounds box = CheckRealBounds();
    // Starting at 0 rules out boxes behind the origin, and gives 0 if the ray starts inside one.
    float enters = 0, leaves = INFINITY;
    for (const auto axis : {&rt::Vec3::x, &rt::Vec3::y, &rt::Vec3::z}) {
        const float low = box.least.*axis - ray.origin.*axis, high = box.most.*axis - ray.origin.*axis,
                    step = ray.direction.*axis;
        // A ray parallel to these two faces never crosses them: it misses if it starts outside
        // them, and otherwise this axis sets no limit. This also avoids dividing by zero.
        if (step == 0) {
            if (low > 0 || high < 0) return {};
            continue;
        }
        enters = std::max(enters, std::min(low / step, high / step));
        leaves = std::min(leaves, std::max(low / step, high / step));
    }
    // From the origin along x, a box spanning x 10 to 12 and y and z -1 to 1 gives enters 10,
    // leaves 12, so a hit at 10. Spanning x -12 to -10, it gives 0 and -10, a miss.
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

int SimpleBounds::Raycast(const rt::Ray& ray, std::span<SimpleRaycastHit> hits) {
    std::vector<SimpleRaycastHit> all;
    for (SimpleBounds* box : *activeBoundsSet)
        if (const auto distance = box->IntersectRay(ray)) all.push_back({ray.At(*distance), *distance, box});
    // Stable, so boxes at equal distance keep the order in which they were enabled.
    std::ranges::stable_sort(all, {}, &SimpleRaycastHit::distance);
    const size_t written = std::min(all.size(), hits.size());
    std::copy_n(all.begin(), written, hits.begin());
    // Callers must go by this count, not by the size of `hits`.
    return std::min(static_cast<int>(written), 5);
}
