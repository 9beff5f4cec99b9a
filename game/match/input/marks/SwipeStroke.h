#pragma once

#include <optional>
#include <span>

#include "runtime/draw/Renderer.h"

/// One dry stroke of a broad brush across the picture, on its hard shadow, with a ring where it ends.
class SwipeStroke : public rt::MeshRenderer {
public:
    static void Describe(rt::Fields<SwipeStroke>& saved);

    /// `points` are pixels of that view. Less than two show nothing.
    void SetPoints(std::span<const rt::Vec2> points, const rt::View& view, bool hasRing);
    void SetAlpha(float alpha);
    /// Not in its own ink, but in that of what doesn't count now.
    void SetOff(bool isOff);
    /// Where it begins and where it ends, in widths of the screen. A swipe gets thinner by itself.
    void SetWidths(float start, float end) { width = start, tip = end / start; }
    /// What is nearer than this place lies on the stroke: the ball, and who stands behind it. None: nothing.
    void SetBehind(std::optional<rt::Vec3> place);

    rt::Bounds WorldBounds() const override { return {{-500, -500, -500}, {500, 500, 500}}; }

private:
    void Created() override;

    void Ink();

    rt::Color color;
    float alpha = 1;
    bool isOff = false;
    float width = 0.05f;   // at its start, in widths of the screen
    float tip = 0.28f;     // of it, at its end
    rt::MeshData spare;
};
