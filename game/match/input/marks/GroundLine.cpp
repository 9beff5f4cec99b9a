/*
 * Turns a row of points into a ribbon mesh without a width of its own: both corners at a place
 * share one position and differ only in their side, -1 or 1, which goes with the uv. The saved
 * width and colour go into the material that Created makes, later changes into the block. A
 * positive radius makes Created call SetPoints with a circle; each further call replaces the mesh
 * as a whole.
 */
#include "game/match/input/marks/GroundLine.h"

#include "game/match/input/Yaw.h"

void GroundLine::Describe(rt::Fields<GroundLine>& saved) {
    saved("width", &GroundLine::width);
    saved("color", &GroundLine::color);
    saved("ringRadius", &GroundLine::ringRadius);
    saved("isDotted", &GroundLine::isDotted);
}

void GroundLine::Created() {
    const auto shader = rt::Shader::Find("Aim/Line");
    if (!shader) return;
    materials = {std::make_shared<rt::Material>(shader)};
    materials[0]->values.SetColor("_Color", color);
    materials[0]->values.SetNumber("_Width", width);
    materials[0]->SetKeyword("DOTTED", isDotted);
    if (ringRadius <= 0) return;
    std::vector<rt::Vec3> ring;
    // Steps of 10 from 0 to 360 give 37 points; the last falls on the first and closes the circle.
    for (int degrees = 0; degrees <= 360; degrees += 10)
        ring.push_back(Yaw::Forward(Yaw::Turn(static_cast<float>(degrees))) * ringRadius);
    SetPoints(ring);
}

/// Two corners for each place on the middle line; the shader moves them apart along their normal.
void GroundLine::SetPoints(const std::vector<rt::Vec3>& points) {
    constexpr float longestPiece = 2;   // m: the width follows the distance piece by piece
    rt::MeshData ribbon;
    float passed = 0;
    for (size_t end = 1; end < points.size(); ++end) {
        const rt::Vec3 from = points[end - 1], way = points[end] - from;
        // A stretch of 5 m gets 1 + 2 = 3 pieces of 1.67 m. There is at least one, so the share
        // never divides by zero.
        const int pieces = 1 + static_cast<int>(Length(way) / longestPiece);
        // Later stretches skip their place 0, which the one before has already laid as its end.
        for (int piece = end == 1 ? 0 : 1; piece <= pieces; ++piece) {
            const float share = static_cast<float>(piece) / static_cast<float>(pieces);
            const auto first = static_cast<uint32_t>(ribbon.positions.size());
            for (const float side : {-1.f, 1.f}) {
                ribbon.positions.push_back(from + way * share);
                ribbon.normals.push_back(Normalized(Cross({0, 1, 0}, way)));
                ribbon.uv.push_back({passed + Length(way) * share, side});
            }
            if (first > 0)
                ribbon.indexes.insert(ribbon.indexes.end(),
                                      {first - 2, first, first + 1, first - 2, first + 1, first - 1});
        }
        passed += Length(way);
    }
    mesh = std::make_shared<rt::Mesh>(std::move(ribbon));
}
