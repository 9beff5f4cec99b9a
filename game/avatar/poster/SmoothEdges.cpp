/*
 * Turns saved capsules into points of the world and keeps a list of the enabled components, so
 * that a camera can walk through their capsules without searching the scene.
 */
#include "game/avatar/poster/SmoothEdges.h"

#include "runtime/core/Statics.h"

static rt::Static<std::vector<SmoothEdges*>> smoothedOnes;

void Capsule::Describe(rt::Fields<Capsule>& saved) {
    saved("from", &Capsule::from);
    saved("to", &Capsule::to);
    saved("fromOffset", &Capsule::fromOffset);
    saved("toOffset", &Capsule::toOffset);
    saved("radius", &Capsule::radius);
}

std::pair<rt::Vec3, rt::Vec3> Capsule::Ends(const rt::Object& owner) const {
    // Each end falls back to `owner` separately. The radius is not scaled here; `OwnShadows::Show`
    // does that for itself.
    return {(from ? *from : owner).Place().TransformPoint(fromOffset),
            (to ? *to : owner).Place().TransformPoint(toOffset)};
}

void SmoothEdges::Describe(rt::Fields<SmoothEdges>& saved) {
    saved("capsules", &SmoothEdges::capsules);
}

const std::vector<SmoothEdges*>& SmoothEdges::All() {
    return *smoothedOnes;
}

void SmoothEdges::Enabled() {
    smoothedOnes->push_back(this);
}

void SmoothEdges::Disabled() {
    std::erase(*smoothedOnes, this);
}
