/*
 * Keeps a list of the enabled figures, measures how tall each stands in a picture, and prepares
 * the shadows that its limbs throw on itself. A caller asks `PixelsTall` first and then tells
 * `Show` whether the figure is near. `Show` flattens the limbs as the sun sees them and gives the
 * result to the renderers below the figure; `marked` remembers these, so that the next call can
 * undo it.
 */
#include "game/avatar/poster/OwnShadows.h"

#include <algorithm>
#include <cmath>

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
    // Depth is held at 0.3 m or more, so a figure beside or just behind the camera gets no endless
    // or negative height.
    return 1.8f * scale * view.PixelsPerMetre(std::max(depth, 0.3f));
}

void OwnShadows::Show(bool isNear, rt::Vec3 toSun) {
    for (const auto& renderer : marked)
        if (renderer) renderer->SetKeyword("NEAR", false);
    marked.clear();
    if (!isNear) return;

    // Seen from the sun each limb is a flat band. All that no pixel changes is worked out here.
    const rt::Matrix toSunlight =
        Inverse(rt::Matrix::Place(Place().Position(), rt::Quat::LookRotation(toSun), {1, 1, 1}));
    std::vector<rt::Vec4> bands(3 * MostLimbs, rt::Vec4{0, 0, 2, 0});   // 2: every pixel is beside it
    const float scale = Place().LossyScale().y;
    for (size_t i = 0; i < std::min(limbs.size(), MostLimbs); ++i) {
        const auto [from, to] = limbs[i].capsule.Ends(Owner());
        const rt::Vec3 start = TransformPoint(toSunlight, from), way = TransformPoint(toSunlight, to) - start;
        const float radius = limbs[i].capsule.radius * scale, length = rt::Length(way);
        // `width` is 1 for a limb that lies across the sun's rays and nears 0 for one that points
        // along them; the floor of 0.01 keeps the divisions below finite.
        const float slope = way.z / length, width = std::max(std::hypot(way.x, way.y) / length, 0.01f);
        const rt::Vec2 along = rt::Vec2{way.x, way.y} / (length * width);
        const float half = length / 2 + 0.7f * radius;   // it reaches a little beyond its ends
        const float share = 1 / (width * half);
        // Multiplied with a point (x, y, 1), the first three numbers give its signed distance from
        // the limb's axis, in radii.
        bands[3 * i] = {-along.y / radius, along.x / radius, (along.y * start.x - along.x * start.y) / radius,
                        radius * slope * share};
        // Likewise the place along the limb, 0 at its middle. With length 0.6 and radius 0.1,
        // `half` is 0.37 and the ends lie at -0.81 and 0.81.
        bands[3 * i + 1] = {along.x * share, along.y * share,
                            -(along.x * start.x + along.y * start.y) * share - length / 2 / half,
                            slope * half};
        bands[3 * i + 2] = {start.z - limbs[i].nearest * scale + slope * length / 2, radius / width, 0, 0};
    }
    for (rt::Renderer* renderer : Owner().AllBelow<rt::Renderer>()) {
        renderer->SetKeyword("NEAR", true);
        renderer->block.SetMatrix("toSunlight", toSunlight);
        renderer->block.SetVectors("bands", bands);
        marked.emplace_back(renderer);
    }
}
