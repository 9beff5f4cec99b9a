#include "game/avatar/poster/OwnShadows.h"

#include <algorithm>

#include "runtime/core/Statics.h"

static rt::Static<std::vector<OwnShadows*>> shadowedOnes;

void OwnShadows::Limb::Describe(rt::Fields<Limb>& saved) {
    saved("capsule", &Limb::capsule);
    saved("nearest", &Limb::nearest);
}

void OwnShadows::Describe(rt::Fields<OwnShadows>& saved) {
    saved("limbs", &OwnShadows::limbs);
}

const std::vector<OwnShadows*>& OwnShadows::All() {
    return *shadowedOnes;
}

void OwnShadows::Enabled() {
    shadowedOnes->push_back(this);
}

void OwnShadows::Disabled() {
    std::erase(*shadowedOnes, this);
}

float OwnShadows::PixelsTall(const rt::View& view, const rt::Frustum& frustum) const {
    if (limbs.empty()) return 0;
    const rt::Vec3 hips = limbs[0].capsule.Ends(Owner()).first;
    const float scale = Place().LossyScale().y;
    if (!frustum.Sees({hips, hips}, 1.3f * scale)) return 0;
    const float depth = Dot(hips - view.position, view.rotation * rt::Vec3{0, 0, 1});
    return 1.8f * scale * view.PixelsPerMetre(std::max(depth, 0.3f));
}

void OwnShadows::Show(bool isNear, rt::Vec3 toSun) {
    for (const auto& renderer : marked)
        if (renderer) renderer->SetKeyword("NEAR", false);
    marked.clear();
    if (!isNear) return;

    // Each limb is a tube that reaches a little beyond its ends, with all that no pixel changes worked out.
    std::vector<rt::Vec4> parts(4 * MostLimbs, rt::Vec4{0, 0, 0, 1});
    const float scale = Place().LossyScale().y;
    for (size_t i = 0; i < std::min(limbs.size(), MostLimbs); ++i) {
        const auto [from, to] = limbs[i].capsule.Ends(Owner());
        const float radius = limbs[i].capsule.radius * scale, length = rt::Length(to - from);
        const rt::Vec3 along = rt::Normalized(to - from);
        const float slope = Dot(toSun, along);
        const rt::Vec3 across = toSun - along * slope;
        parts[4 * i] = {from.x, from.y, from.z, radius * radius};
        parts[4 * i + 1] = {along.x, along.y, along.z, slope};
        parts[4 * i + 2] = {across.x, across.y, across.z, std::max(1 - slope * slope, 1e-4f)};
        parts[4 * i + 3] = {limbs[i].nearest * scale, -0.7f * radius, length + 0.7f * radius, 0};
    }
    for (rt::Renderer* renderer : Owner().AllBelow<rt::Renderer>()) {
        renderer->SetKeyword("NEAR", true);
        renderer->block.SetVectors("shadeParts", parts);
        marked.emplace_back(renderer);
    }
}
