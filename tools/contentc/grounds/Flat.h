#pragma once

#include <vector>

#include "game/ui/Inks.h"
#include "tools/contentc/models/MeshBuilder.h"

namespace content {

// What a face of a ground is painted with; `Painted` in assets/shaders/Stadium.glsl reads it.

/// Of the material's ink: 0 the ink, 1 its shade; down to -0.8 towards Chalk, up to 1.75 towards Night.
constexpr rt::Color8 Tone(float tone) {
    return {static_cast<uint8_t>((tone + 0.8f) * 100 + 0.5f), 0, 0, 0};
}
/// A colour that no night dims.
constexpr rt::Color8 Shining(rt::Color color) {
    color.a = 0.5f;
    return color;
}

/// Adds a convex face that is seen from where `towards` points.
void AddFace(MeshBuilder& mesh, std::vector<rt::Vec3> corners, rt::Vec3 towards, rt::Color8 paint);

/// An upright sheet that one draws on in metres, x to the right and y up, like a flat of a stage. Each shape
/// lies a little before the last, and is seen from the front only.
class Flat {
public:
    /// `back` points away from those who look at it.
    Flat(MeshBuilder& mesh, rt::Vec3 origin, rt::Vec3 back, float scale = 1);

    /// A fan round its first corner.
    void Shape(rt::Color8 paint, const std::vector<rt::Vec2>& corners);
    void Box(rt::Color8 paint, float left, float bottom, float width, float height);
    void Bar(rt::Color8 paint, rt::Vec2 from, rt::Vec2 to, float fromWidth, float toWidth = -1);
    /// From one angle to the other: degrees from the right, anticlockwise.
    void Round(rt::Color8 paint, rt::Vec2 middle, rt::Vec2 radii, int corners = 12, float from = 0,
               float to = 360);

    /// The same sheet for another mesh, before all that is on it.
    Flat Into(MeshBuilder& other) const { return {other, origin - back * 0.05f, back, scale}; }

private:
    MeshBuilder& mesh;
    rt::Vec3 origin, back, right;
    float scale;
};

}   // namespace content
