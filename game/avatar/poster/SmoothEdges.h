#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// A rounded bar between two points that follow objects.
struct Capsule {
    static void Describe(rt::Fields<Capsule>& saved);

    rt::Ref<rt::Object> from, to;    // none = the object that lists it
    rt::Vec3 fromOffset, toOffset;   // in their axes
    float radius = 0.1f;             // m

    std::pair<rt::Vec3, rt::Vec3> Ends(const rt::Object& owner) const;
};

/// Lists where its object has edges worth smoothing. That costs a third of a frame, so a `PosterCamera` does
/// it only there: on men, ball, goals and props, never on flat ground.
class SmoothEdges : public rt::Component {
public:
    static void Describe(rt::Fields<SmoothEdges>& saved);

    std::vector<Capsule> capsules;

    /// Enabled ones.
    static const std::vector<SmoothEdges*>& All();

private:
    void Enabled() override;
    void Disabled() override;
};
