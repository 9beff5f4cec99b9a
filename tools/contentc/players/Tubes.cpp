/*
 * Turns tubes, stacks of elliptical rings, into the vertices and triangles of a skinned body mesh.
 * `AddOne` drops rings too fine for the chosen detail, casts the corners of the others through
 * `CornerOfRing`, then asks the tube for bones and texel of each corner. Positions, normals, uv
 * and bones grow in step, and triangles refer to them by index, so a corner must enter all four.
 * Right limbs are left ones with x negated. `Finish` comes last, as it moves the mesh out.
 */
#include "tools/contentc/players/Tubes.h"

#include <algorithm>
#include <cmath>

#include "tools/contentc/players/Sheet.h"

namespace content::figure {

using rt::Vec3;

// The two bytes add up to exactly 255, since one is the rest of the other: a share of 0.25 gives
// 64 for `b` and 191 for `a`. The share must lie within 0 to 1, which `Ramp` ensures.
rt::BoneWeights Between(Bone a, Bone b, float shareOfB) {
    const auto weight = static_cast<uint8_t>(std::lround(shareOfB * 255));
    return {{a, b, 0, 0}, {static_cast<uint8_t>(255 - weight), weight, 0, 0}};
}

rt::BoneWeights TrunkBones(Vec3 p) {
    // The pull of the arm begins farther out at the chest than at the top of the shoulder. At x
    // 0.19, y 1.44 `start` is about 0.124, and the upper arm gets about 52 percent.
    const float out = std::abs(p.x);
    // Name and crest lie below the shoulder; the arm must not pull at them.
    const float start = rt::Lerp(0.135f, 0.07f, Ramp(p.y, 1.43f, 1.49f));
    // Both ramps are 0 at the edge of this branch, which leaves the spine alone, just as the last
    // line does above 1.24 m. So no crease opens where the branches meet.
    if (out > start && p.y > 1.30f)
        return Between(Spine, p.x > 0 ? UpperArm : RightOf(UpperArm),
                       Ramp(out, start, 0.25f) * Ramp(p.y, 1.30f, 1.38f));
    return Between(Pelvis, Spine, Ramp(p.y, 0.98f, 1.24f));
}

// Bounds are tested on plain x, so this holds for the left arm only; right arms get their bones by
// mirroring. At x 0.65 both neighbouring branches give the forearm alone, so the weights don't
// jump there.
rt::BoneWeights ArmBones(Vec3 p) {
    if (p.x > 0.65f) return Between(Forearm, Hand, Ramp(p.x, 0.70f, 0.76f));
    if (p.x > 0.25f) return Between(UpperArm, Forearm, Ramp(p.x, 0.42f, 0.52f));
    return TrunkBones(p);
}

// Shares grow with height towards the upper bone. The bounds lie where one bone has it all: the
// thigh at 0.70 m, the calf at 0.25 m. Move a ramp across its bound and the skin would tear there.
rt::BoneWeights LegBones(Vec3 p) {
    if (p.y > 0.70f) return Between(Thigh, Pelvis, Ramp(p.y, 0.80f, 0.99f));
    if (p.y > 0.25f) return Between(Calf, Thigh, Ramp(p.y, 0.44f, 0.57f));
    return Between(Foot, Calf, Ramp(p.y, 0.07f, 0.13f));
}

// The neck bone gets no weight; the skin of the neck blends straight from spine to head.
rt::BoneWeights HeadBones(Vec3 p) {
    return Between(Spine, Head, Ramp(p.y, 1.46f, 1.54f));
}

static Vec3 CornerOfRing(const Tube& tube, const Ring& ring, float angle, float grow) {
    const Vec3 out = tube.side * (std::cos(angle) * ring.reach.x) +
                     Cross(tube.along, tube.side) * (std::sin(angle) * ring.reach.y);
    // The ellipse sets the farthest reach and the form may only shorten it. A ring of no size
    // yields its centre, which avoids a division by zero and lets a tube end in a point.
    float reach = rt::Length(out);
    if (reach < 1e-5f) return ring.center;
    const Vec3 direction = out / reach;
    if (tube.form) reach = std::min(reach, tube.form->Exit(ring.center, direction, reach + 0.02f));
    // `lift` is added after the growth, so a layer keeps its distance at any number of sides.
    return ring.center + direction * (reach * grow + tube.lift);
}

/// Each half of a ring has corners of its own where they meet: front and back lie apart on the sheet.
void Tubes::AddOne(const Tube& tube, int sides, bool isOfSide, bool isMirrored) {
    const Vec3 depth = Cross(tube.along, tube.side);
    const auto half = static_cast<uint32_t>(std::max(2, sides / 2));
    // A polygon with its corners on a circle looks too thin. This growth makes the mean of corner
    // radius and mid-edge radius equal to the round one: with 4 sides it is 1.17, and the radii
    // become 1.17 and 0.83.
    const float step = Pi / static_cast<float>(half),
                grow = tube.keepsOutline ? 2 / (1 + std::cos(step / 2)) : 1;
    std::vector<Ring> rings = tube.rings;
    // Done before normals are taken, so that these follow the neighbours that remain. A ring with
    // `coarsest` Middle is gone at Far.
    std::erase_if(rings, [this](const Ring& ring) { return ring.coarsest < detail; });

    const auto first = static_cast<uint32_t>(mesh.positions.size());
    const uint32_t columns = 2 * (half + 1);
    for (size_t i = 0; i < rings.size(); ++i)
        for (uint32_t column = 0; column < columns; ++column) {
            const bool isFirstHalf = column <= half;
            // The second half repeats the angle at which the first ends. With `half` 2 the six
            // columns stand at 0, 90, 180, 180, 270 and 360 degrees.
            float angle = step * static_cast<float>(isFirstHalf ? column : column - 1);
            angle += tube.crowding * std::sin(angle);
            Vec3 p = CornerOfRing(tube, rings[i], angle, grow);
            // The slope runs from the ring before to the ring after, or from the ring itself at
            // either end. Crossed with the tangent of the ellipse it gives a normal that points
            // outwards.
            const Vec3 along = CornerOfRing(tube, rings[std::min(i + 1, rings.size() - 1)], angle, 1) -
                               CornerOfRing(tube, rings[i ? i - 1 : 0], angle, 1);
            const Vec3 round = tube.side * (-std::sin(angle) * rings[i].reach.x) +
                               depth * (std::cos(angle) * rings[i].reach.y);
            Vec3 normal = tube.shape ? tube.shape->Normal(p) : rt::Normalized(Cross(round, along) * 1e4f);
            // The inner face of a leg may touch the other side: its bones stay its own.
            rt::BoneWeights weights = tube.bones(isOfSide ? Vec3{std::max(p.x, 0.001f), p.y, p.z} : p);
            // Bones are chosen before x changes sign, because the bone functions expect the left
            // side. The texel is asked for afterwards, so that `OnSleeve` can tell the right
            // sleeve by its negative x.
            if (isMirrored) {
                p.x = -p.x, normal.x = -normal.x;
                for (uint8_t& bone : weights.bones) bone = RightOf(bone);
            }
            mesh.positions.push_back(p);
            mesh.normals.push_back(normal);
            mesh.uv.push_back(sheet::Uv(tube.texel(p, isFirstHalf)));
            mesh.bones.push_back(weights);
        }

    // Triangles without area, as at a ring shrunk to a point, are left out. Mirroring reverses the
    // winding, so two corners swap to keep the face outwards.
    const auto triangle = [&](uint32_t a, uint32_t b, uint32_t c) {
        const auto& at = mesh.positions;
        if (rt::Length(Cross(at[b] - at[a], at[c] - at[a])) > 1e-8f)
            mesh.indexes.insert(mesh.indexes.end(), {a, isMirrored ? c : b, isMirrored ? b : c});
    };
    // The column equal to `half` gets no faces: it lies between the two corners that share a place
    // at the seam.
    for (uint32_t ring = 0; ring + 1 < rings.size(); ++ring)
        for (uint32_t column = 0; column + 1 < columns; ++column) {
            const uint32_t a = first + ring * columns + column, b = a + columns;
            // The diagonals of the two halves mirror each other, so that a face has two equal sides.
            if (column < half) triangle(a, a + 1, b + 1), triangle(a, b + 1, b);
            if (column > half) triangle(a, a + 1, b), triangle(a + 1, b + 1, b);
        }
    // A fan from the first corner closes the last ring. The doubled corners at the seams make
    // empty triangles, which `triangle` drops.
    const uint32_t last = first + static_cast<uint32_t>(rings.size() - 1) * columns;
    for (uint32_t column = 1; tube.closeEnd && column + 1 < columns; ++column)
        triangle(last, last + column, last + column + 1);
}

// `second` needs at least as many points as `first`. Corners are stored in pairs, so each step of
// two indexes makes one quad: three pairs give four triangles.
void Tubes::AddRibbon(const std::vector<Vec3>& first, const std::vector<Vec3>& second, rt::Vec2 texel,
                      const std::function<Vec3(Vec3)>& normal, rt::BoneWeights (*bones)(Vec3)) {
    const auto start = static_cast<uint32_t>(mesh.positions.size());
    for (size_t i = 0; i < first.size(); ++i)
        for (const Vec3 p : {first[i], second[i]}) {
            mesh.positions.push_back(p);
            mesh.normals.push_back(normal(p));
            mesh.uv.push_back(sheet::Uv(texel));
            mesh.bones.push_back(bones(p));
        }
    for (uint32_t a = start; a + 2 < mesh.positions.size(); a += 2)
        mesh.indexes.insert(mesh.indexes.end(), {a, a + 2, a + 3, a, a + 3, a + 1});
}

// No bone is turned at rest, so moving by minus its position is the whole inverse. The order of
// `Rig` must stay that of `Bone`, since the weights hold these indexes.
rt::MeshData Tubes::Finish() {
    for (const BoneRest& bone : Rig)
        mesh.bindPoses.push_back(rt::Matrix::Place(-bone.position, {}, {1, 1, 1}));
    return std::move(mesh);
}

// `change` returns an offset, not a new position. Offsets match corners by index, so the mesh must
// not gain or reorder corners afterwards.
rt::BlendShape ShapeOf(const rt::MeshData& mesh, std::string name, const std::function<Vec3(Vec3)>& change) {
    rt::BlendShape shape{std::move(name)};
    for (const Vec3 position : mesh.positions) shape.positions.push_back(change(position));
    return shape;
}

}   // namespace content::figure
