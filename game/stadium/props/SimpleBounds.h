#pragma once

#include <optional>
#include <span>

#include "runtime/math/Shapes.h"
#include "runtime/scene/Component.h"

class SimpleBounds;

struct SimpleRaycastHit {
    rt::Vec3 point;   // where the ray enters
    float distance = 0;
    rt::Ref<SimpleBounds> bounds;
};

/// A box along the axes round a prop, for asking what stands in a camera's way without the physics.
class SimpleBounds : public rt::Component {
public:
    static void Describe(rt::Fields<SimpleBounds>& saved);

    /// Fills `hits` from all active boxes, nearest first. Answers how many, but at most 5.
    static int Raycast(const rt::Ray& ray, std::span<SimpleRaycastHit> hits);
    /// The distance at which it enters; 0 from inside.
    std::optional<float> IntersectRay(const rt::Ray& ray) const;
    /// In the world: moved and scaled with its object, never turned.
    rt::Bounds CheckRealBounds() const;

    rt::Vec3 center, extents;   // from the object's place; half sizes

private:
    void Enabled() override;
    void Disabled() override;
};
