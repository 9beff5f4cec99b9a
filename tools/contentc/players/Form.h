#pragma once

#include <vector>

#include "runtime/math/Vec.h"

namespace content::figure {

/// A rounded body as a distance: negative inside, positive outside. Made of cones and balls that melt into
/// each other where they are closer than `melt` metres.
class Form {
public:
    explicit Form(float melt) : melt(melt) {}

    /// Round at both ends. `flat` above 1 presses it thinner along `flatAxis`.
    Form& Cone(rt::Vec3 from, rt::Vec3 to, float fromRadius, float toRadius, rt::Vec3 flatAxis = {},
               float flat = 1);
    Form& Egg(rt::Vec3 center, rt::Vec3 radii);
    /// Takes the last part away instead of adding it, with an edge this soft.
    Form& AsHollow(float edge);
    /// Cuts off the last part where `(point - on) . normal` is positive.
    Form& Cut(rt::Vec3 on, rt::Vec3 normal);

    float Distance(rt::Vec3 point) const;
    /// Slope over 1.2 cm, so that a coarse mesh shades like a fine one.
    rt::Vec3 Normal(rt::Vec3 point) const;
    /// How far a ray from inside goes until it leaves for good; at most `longest`.
    float Exit(rt::Vec3 from, rt::Vec3 direction, float longest) const;

private:
    struct Plane {
        rt::Vec3 on, normal;
    };
    struct Part {
        bool isEgg;
        rt::Vec3 from, to;   // an egg: centre and radii
        float fromRadius, toRadius;
        rt::Vec3 flatAxis;
        float flat;
        float hollowEdge;   // negative = added
        std::vector<Plane> cuts;
    };
    float melt;
    std::vector<Part> parts;
};

}   // namespace content::figure
