#pragma once

#include "tools/contentc/players/Tubes.h"

/// What the body and the clothes over it have in common.
namespace content::figure {

constexpr Ring ArmRing(float x, float height, float depth, Detail coarsest = Detail::Farthest) {
    return {{x, 1.436f, 0}, {height, depth}, coarsest};
}
constexpr Ring LegRing(float y, float width, float depth, float back = 0,
                       Detail coarsest = Detail::Farthest) {
    return {{0.10f, y, back}, {width, depth}, coarsest};
}

/// The shirt as one soft body; `withSleeves` for its shading, without for the rays of the trunk.
const Form& ShirtForm(bool isFemale, bool withSleeves);
Tube TrunkTube(bool isFemale);
/// From shoulder to shoulder, over the trunk; its underside stays inside. The sleeves go on from its ends.
Tube YokeTube(bool isFemale);
int YokeSides(const Tubes& body);

/// Where a point of a strong man lies, from where that of a normal one does. One field moves cloth and skin
/// alike, and ends before neck, hands and boots.
rt::Vec3 Stronger(rt::Vec3 p);
/// With the shapes "strong" and "thin".
rt::MeshData WithBuilds(rt::MeshData mesh);

template <class Add>
rt::MeshData Built(Detail detail, Add add) {
    Tubes body(detail);
    add(body);
    return body.Finish();
}

}   // namespace content::figure
