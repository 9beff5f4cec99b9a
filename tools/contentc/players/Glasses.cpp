/*
 * Builds glasses, goggles and a mask from tubes, balls and flat faces. `Eyewear` collects frame
 * and lenses in two separate builders while `Rims` and `Band` add to them in any combination.
 * `Finish` then gives each builder its own spot of the picture, joins them, frame first, and moves
 * the result to the head bone.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "tools/contentc/models/MeshBuilder.h"
#include "tools/contentc/players/Body.h"

namespace content::figure {

using rt::Vec2;
using rt::Vec3;

namespace {

/// Frames read the left half of their picture, lenses the right.
class Eyewear {
public:
    enum class Form { Square, Round, Star };

    void Rims(Vec2 size, float thickness, bool hasLenses, Form form = Form::Square) {
        // A star has five tips with an inner corner between each two, at half the reach; its
        // quarter turn of start puts a tip on top.
        const int corners = form == Form::Star ? 10 : 12;
        for (const float side : {-1.f, 1.f}) {
            std::vector<Vec3> rim;
            // Runs one past the last corner to close the ring, so `rim` ends with a copy of its
            // first point. The lenses below leave that copy out.
            for (int corner = 0; corner <= corners; ++corner) {
                const float angle = -2 * Pi * static_cast<float>(corner) / static_cast<float>(corners) +
                                    (form == Form::Star ? Pi / 2 : 0);
                const float reach = form == Form::Star && corner % 2 == 1 ? 0.5f : 1;
                // A power below 1 pushes the circle out towards a square with round corners: the
                // corner at 60 degrees moves from (0.5, 0.87) to (0.64, 0.91).
                const auto bent = [form](float value) {
                    return form == Form::Square ? std::copysign(std::pow(std::abs(value), 0.65f), value)
                                                : value;
                };
                const float x = side * 0.035f + bent(std::cos(angle)) * reach * size.x;
                // Points further from the nose lie further back, so the rims follow the curve of
                // the face.
                rim.push_back(
                    AtHead(x, 0.003f + bent(std::sin(angle)) * reach * size.y, 0.106f - std::abs(x) * 0.26f));
                if (corner == 0) continue;
                frame.Tube(rim[corner - 1], rim[corner], thickness, thickness, 5, false);
                frame.Ball(rim[corner - 1], Vec3{1, 1, 1} * thickness, 5);
            }
            if (hasLenses && form == Form::Star) {
                std::vector<Vec3> middle;
                // A star is not convex, so its lens is made of five triangles at the tips and the
                // pentagon of inner corners between them.
                for (size_t tip = 0; tip < 10; tip += 2) {
                    middle.push_back(rim[tip + 1]);
                    lenses.Polygon(std::array{rim[(tip + 9) % 10], rim[tip], rim[tip + 1]});
                }
                lenses.Polygon(middle);
            } else if (hasLenses) {
                lenses.Polygon(std::span(rim).first(12));
            }
            const Vec3 hinge = AtHead(side * 0.072f, 0.010f, 0.08f);
            frame.Tube(AtHead(side * (0.033f + size.x), 0.010f, 0.09f), hinge, thickness, thickness, 4);
            frame.Tube(hinge, AtHead(side * 0.086f, 0.02f, -0.015f), thickness, thickness, 4);
        }
        frame.Tube(AtHead(-0.013f, 0.009f, 0.105f), AtHead(0.013f, 0.009f, 0.105f), thickness, thickness, 4);
    }

    /// A band round the face, `reach` of a half turn to either side.
    void Band(bool isLens, float bottom, float top, float reach, float lift, float from = 0) {
        constexpr int steps = 7;
        for (const float side : {-1.f, 1.f})
            for (int step = 0; step < steps; ++step) {
                // `from` and `reach` count in half turns from the front: the goggles' strap starts
                // at 0.3, which is 54 degrees, and at 1 meets its other half behind the head.
                const auto at = [&](int place, float up) {
                    const float angle = side * Pi * rt::Lerp(from, reach, static_cast<float>(place) / steps);
                    return AtHead(std::sin(angle) * (0.084f + lift), up,
                                  -0.008f + std::cos(angle) * (0.110f + lift));
                };
                // On his other side the steps run the opposite way, so left and right swap to keep
                // the faces turned outwards.
                const int left = side > 0 ? step : step + 1, right = side > 0 ? step + 1 : step;
                (isLens ? lenses : frame)
                    .Quad(at(left, bottom), at(left, top), at(right, top), at(right, bottom));
            }
    }

    rt::MeshData Finish() {
        rt::MeshData mesh = frame.Finish(), glass = lenses.Finish();
        // All corners of a builder share one point, so frame and lenses have one flat colour each.
        std::ranges::fill(mesh.uv, Vec2{0.25f, 0.5f});
        std::ranges::fill(glass.uv, Vec2{0.75f, 0.5f});
        mesh.Append(glass, {});
        return OnHeadBone(std::move(mesh));
    }

private:
    MeshBuilder frame, lenses;
};

}   // namespace

NamedMeshes BuildGlasses() {
    Eyewear plain, sun, cycling, goggles, mask, round, star;
    plain.Rims({0.023f, 0.016f}, 0.0035f, false);
    sun.Rims({0.026f, 0.019f}, 0.003f, true);
    cycling.Band(true, -0.016f, 0.018f, 0.36f, 0.002f);
    // The bar overlaps the lens by 2 mm in height and stands 2 mm further out, so it covers the
    // lens's upper edge.
    cycling.Band(false, 0.016f, 0.026f, 0.55f, 0.004f);
    goggles.Rims({0.025f, 0.018f}, 0.007f, true);
    goggles.Band(false, -0.002f, 0.022f, 1, 0.006f, 0.3f);
    mask.Rims({0.024f, 0.019f}, 0.011f, false);
    mask.Band(false, 0.026f, 0.046f, 1, 0.001f);
    round.Rims({0.022f, 0.022f}, 0.0028f, true, Eyewear::Form::Round);
    star.Rims({0.033f, 0.033f}, 0.0035f, true, Eyewear::Form::Star);
    return {{"glasses", plain.Finish()},           {"sunglasses", sun.Finish()},
            {"glasses_cycling", cycling.Finish()}, {"goggles", goggles.Finish()},
            {"face_mask", mask.Finish()},          {"glasses_round", round.Finish()},
            {"glasses_star", star.Finish()}};
}

}   // namespace content::figure
