/*
 * Remembers where the object has been and draws that way as two bands. LateUpdate drops old points
 * at the back of the queue and adds new ones at the front, by game time; DrawPart hands the queue
 * to AddBand once for each ink. Disabling clears the queue, so a later start is not joined to the
 * old place.
 */
#include "runtime/effects/TrailRenderer.h"

#include <algorithm>

#include "runtime/core/Clock.h"

namespace rt {

void TrailRenderer::Describe(Fields<TrailRenderer>& saved) {
    saved.Inherit<Renderer>();
    saved("time", &TrailRenderer::time);
    saved("leastStep", &TrailRenderer::leastStep);
    saved("startWidth", &TrailRenderer::startWidth);
    saved("endWidth", &TrailRenderer::endWidth);
    saved("startColor", &TrailRenderer::startColor);
    saved("endColor", &TrailRenderer::endColor);
    saved("isEmitting", &TrailRenderer::isEmitting);
}

void TrailRenderer::Created() {
    if (materials.empty()) materials = {CornerInks::Solid()};
}

void TrailRenderer::Disabled() {
    Renderer::Disabled();
    Clear();
}

void TrailRenderer::LateUpdate() {
    const double now = Clock::GameTime();
    while (!points.empty() && now - points.back().born > time) points.pop_back();
    const Vec3 place = Place().Position();
    // An object at rest adds nothing, so its trail runs out from the back.
    if (isEmitting && (points.empty() || Length(place - points.front().place) >= leastStep))
        points.push_front({place, now});
}

Bounds TrailRenderer::WorldBounds() const {
    Bounds bounds;
    if (points.size() < 2) return bounds;
    // The band starts at the object itself while emitting, which may be ahead of the newest point.
    bounds.Add(Place().Position());
    for (const Point& point : points) bounds.Add(point.place);
    const float half = std::max(startWidth, endWidth) / 2;
    return {bounds.least - Vec3{half, half, half}, bounds.most + Vec3{half, half, half}};
}

void TrailRenderer::AddBand(MeshData& form, Vec3 eye, Color ink, float widthShare, float lengthShare) const {
    if (ink.a < 0.02f) return;
    // Needs two points, which DrawPart has checked. Eleven points at a lengthShare of 0.7 give
    // last = 7, so places 0 to 7 are used; a fractional last takes one point beyond it, where
    // Clamp01 holds the end width.
    const float width = widthShare * ink.a, last = float(points.size() - 1) * lengthShare;
    ink.a = 1;
    ribbon.clear();
    for (size_t place = 0; place < points.size() && float(place) < last + 1; ++place) {
        const Vec3 point = place == 0 && isEmitting ? Place().Position() : points[place].place;
        // The narrower band lies a little nearer to the eye.
        ribbon.push_back({Lerp(point, eye, 0.004f * (1 - widthShare)),
                          Lerp(startWidth, endWidth, Clamp01(float(place) / last)) * width, ink});
    }
    AddRibbon(form, ribbon, eye);
}

void TrailRenderer::DrawPart(int, const Material& material) const {
    if (points.size() < 2) return;
    const Vec3 eye = Lens::Drawing().eye;
    MeshData& form = mesh.Begin();
    AddBand(form, eye, endColor, 1, 1);
    AddBand(form, eye, startColor, 0.65f, 0.7f);
    mesh.Draw(material, block);
}

}   // namespace rt
