/*
 * Sets up the poster look each time before its camera culls. While the component is enabled,
 * `Prepare` hangs on `BeforeCull`: it turns the sun, hands over the ink table, puts the print
 * effect last, tells the figures whether they are near, and asks for smoothing along the listed
 * capsules. It also settles `isSmooth`, on which `Smooth` depends, so requests from elsewhere
 * follow the state of the latest picture.
 */
#include "game/avatar/poster/PosterCamera.h"

#include <algorithm>
#include <cmath>

#include "game/avatar/poster/InkTable.h"
#include "game/avatar/poster/OwnShadows.h"
#include "game/avatar/poster/SmoothEdges.h"
#include "runtime/draw/PrintEffect.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/gpu/Gpu.h"

using rt::Vec3;

class PosterCamera::Print : public rt::ImageEffect {
public:
    rt::PrintEffect effect;
    float grain = 0;
    bool smoothsAll = false;

    /// A software driver takes a fifth of a frame to copy the screen.
    bool WorksInPlace() const override { return !smoothsAll; }

private:
    void Apply(const rt::RenderTarget& source, const rt::RenderTarget& target, const rt::Camera&) override {
        // A speck is one pixel at any size: in a small picture it would read as snow.
        const float size = rt::Clamp01(static_cast<float>(target.Height()) / 1400);
        // The cube makes grain fade fast: at 1400 pixels or more it is whole, at 700 only an
        // eighth is left, so 0.85 becomes 0.11.
        effect.Apply(source, target, inks::Chalk.color, grain * size * size * size);
    }
};

void PosterCamera::Describe(rt::Fields<PosterCamera>& saved) {
    saved("grain", &PosterCamera::grain);
    saved("smoothsAll", &PosterCamera::smoothsAll);
}

void PosterCamera::Enabled() {
    if (!print) print = std::make_shared<Print>();
    if (auto* camera = Get<rt::Camera>()) camera->BeforeCull.Add(this, &PosterCamera::Prepare);
    Cut();
}

void PosterCamera::Disabled() {
    auto* camera = Get<rt::Camera>();
    if (!camera) return;
    camera->BeforeCull.Remove(this, &PosterCamera::Prepare);
    std::erase(camera->effects, print);
}

void PosterCamera::Prepare(rt::Camera& camera) {
    // Comes before the check for a GPU, so `Sun` has an answer without one too, and before the
    // figures, whose shadows need the new direction.
    TurnSun(camera.Seen());
    if (!rt::Gpu::Current()) return;
    rt::SceneValues().SetTexture("inkTable", InkTable::Picture());
    std::erase(camera.effects, print);                      // it comes last, whatever has been added
    isSmooth = rt::Quality::Level() > 0 || camera.target;   // a picture aside is drawn once
    if (isSmooth || smoothsAll) camera.effects.push_back(print);
    print->smoothsAll = smoothsAll;
    print->grain = rt::Quality::Level() > 2 ? grain : 0;   // so many points take that driver as long again

    const rt::View view = camera.DrawnView();
    const rt::Frustum frustum(view);
    const float nearPixels = rt::Quality::OwnShadows() == rt::Quality::Shadows::None ? 600 : 260;
    // Small figures are told as well, because `Show(false)` takes away the marks of an earlier
    // picture.
    for (OwnShadows* figure : OwnShadows::All())
        figure->Show(figure->PixelsTall(view, frustum) > nearPixels, rt::SceneLight::Current().toSun);

    if (smoothsAll) return print->effect.SmoothAll();
    for (const SmoothEdges* edges : SmoothEdges::All())
        for (const Capsule& capsule : edges->capsules) {
            const auto [from, to] = capsule.Ends(edges->Owner());
            rt::Bounds bounds{from, from};
            bounds.Add(to);
            if (frustum.Sees(bounds, capsule.radius)) SmoothAlong(view, from, to, capsule.radius);
        }
}

/// Within a shot the sun stands still, so that shadows do not swim; only a long pan drags it along.
void PosterCamera::TurnSun(const rt::View& view) {
    constexpr float widestPan = 45;   // degrees
    const float yaw = rt::YawOf(view);
    // `IsCut` stands first so that it is asked about every view, even while `sunYaw` is empty.
    const bool isCut = cuts.IsCut(view) || !sunYaw;
    // With the sun at 10 and the view at 50, the difference of -40 is within the limit and the sun
    // stays at 10. With the view at 80, -70 is cut to -45 and the sun is dragged to 35.
    sunYaw = heldSun ? *heldSun
             : isCut ? yaw
                     : yaw + std::clamp(rt::DeltaAngle(yaw, *sunYaw), -widestPan, widestPan);
    rt::SceneLight::Current().toSun =
        rt::Quat::Euler(0, *sunYaw, 0) * rt::Normalized(Vec3{-0.64f, 0.64f, -0.43f});
}

void PosterCamera::Smooth(const rt::Rect& part) {
    if (print && rt::Gpu::Current() && isSmooth) print->effect.Smooth(part);
}

void PosterCamera::SmoothAlong(const rt::View& view, Vec3 from, Vec3 to, float radius) {
    Vec3 a = view.ToPixels(from), b = view.ToPixels(to);
    if (a.z < b.z) std::swap(a, b), std::swap(from, to);
    if (a.z <= view.near) return;
    // Moves the nearer end onto the near plane, as a point at or behind the eye has no place in
    // the picture. Depths 5 and -3 with the plane at 1 give (5 - 1) / 8, halfway. `from` and `to`
    // were swapped along with the pixels for this.
    if (b.z < view.near) b = view.ToPixels(rt::Lerp(from, to, (a.z - view.near) / (a.z - b.z)));
    const rt::Vec2 start{a.x, a.y}, way{b.x - a.x, b.y - a.y};
    const float farReach = radius * view.PixelsPerMetre(a.z) + 1,
                nearReach = radius * view.PixelsPerMetre(b.z) + 1;
    // Squares follow each other at about the smaller reach, but no closer than 8 pixels. A line of
    // 100 pixels with a reach of 20 gets 6 steps, so 7 squares. The cap bounds the work for very
    // long lines, and the 1 keeps the division below valid.
    const int steps = 1 + static_cast<int>(std::min(rt::Length(way) / std::max(farReach, 8.f), 100.f));
    for (int i = 0; i <= steps; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(steps);
        const float reach = rt::Lerp(farReach, nearReach, part);
        const rt::Vec2 at = start + way * part;
        Smooth({at.x - reach, at.y - reach, 2 * reach, 2 * reach});
    }
}
