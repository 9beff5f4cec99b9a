/*
 * Builds the skinned head mesh of a figure, male or female, at one of several levels of detail. A
 * form put together from cones and eggs gives the outline; the skull tube is laid over it, ears
 * and mouth strips are added at near detail, and the normals are softened last. BuildHead then
 * records, for near heads only, one morph shape per name in the parameter table. The smile needs a
 * second complete mesh, whose difference from the first opens the mouth, so both passes must yield
 * the same vertices in the same order. Forward is negative z throughout.
 */
#include <cmath>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "tools/contentc/players/Body.h"
#include "tools/contentc/players/Sheet.h"
#include "tools/contentc/players/Tubes.h"

namespace content::figure {

using rt::Vec3;
using enum Detail;

namespace {

constexpr float MouthHeight = -0.060f;   // from the middle of the head

/// Neck, skull, jaw, sockets, nose, lips.
Form MakeHeadForm(bool isFemale) {
    // `nose` also scales the radii of the two jaw cones below, so changing it slims or thickens
    // the jaw line too: a female cone starts at 0.026 * 0.85 = 0.0221.
    const float jaw = isFemale ? 0.031f : 0.040f, nose = isFemale ? 0.85f : 1;
    Form form(0.02f);
    form.Cone({0, 1.43f, 0.006f}, AtHead(0, -0.05f, -0.02f), isFemale ? 0.046f : 0.055f,
              isFemale ? 0.041f : 0.050f);
    form.Egg(AtHead(0, 0.02f, -0.012f), {0.077f, 0.098f, 0.098f});
    form.Cone(AtHead(0, -0.02f, 0.03f), AtHead(0, isFemale ? -0.082f : -0.088f, 0.052f), 0.060f,
              isFemale ? 0.025f : 0.030f);
    for (const float side : {-1.f, 1.f})
        form.Cone(AtHead(side * jaw, -0.055f, 0), AtHead(side * jaw * 0.3f, -0.086f, 0.050f), 0.026f * nose,
                  0.020f * nose);
    for (const float side : {-1.f, 1.f})
        form.Egg(AtHead(side * 0.034f, 0.008f, 0.102f), {0.022f, 0.013f, 0.014f}).AsHollow(0.020f);
    form.Cone(AtHead(0, 0.012f, 0.086f), AtHead(0, -0.026f, 0.088f + 0.022f * nose), 0.0075f * nose,
              0.011f * nose);
    form.Cone(AtHead(-0.009f, -0.029f, 0.096f), AtHead(0.009f, -0.029f, 0.096f), 0.009f * nose,
              0.009f * nose);
    // The lips share MouthHeight with the strips of AddMouth and the mouth shapes of ChangeOfHead,
    // so moving the constant moves all of them together.
    form.Cone(AtHead(-0.014f, MouthHeight, 0.078f), AtHead(0.014f, MouthHeight, 0.078f), 0.0105f, 0.0105f);
    return form;
}

void AddSkull(Tubes& head, bool isFemale) {
    // Each ring has the same width, 0.17, well outside the skull's own 0.077, so the outline comes
    // from the form and not from here. The centre drifts forward by up to 0.022 between neck and
    // face. `coarsest` names the last level of detail that still has the ring.
    const auto ring = [](float y, Detail coarsest) {
        return Ring{{0, y, Ramp(y, 1.52f, 1.60f) * -0.022f}, {0.17f, 0.17f}, coarsest};
    };
    // Corners start behind, so the seam is at the back; turning passes his left first.
    const auto texel = [](Vec3 p, bool isLeft) {
        // Zero straight ahead, growing to half a turn either way at the back. There the sign of a
        // tiny x would decide between -0.5 and 0.5, so beyond 0.49 `isLeft` picks the end;
        // otherwise one face could stretch across the whole sheet.
        const float turn = std::atan2(p.x, -(p.z + 0.02f)) / (2 * Pi);
        return sheet::OnHead(std::abs(turn) > 0.49f ? (isLeft ? 0.5f : -0.5f) : turn, p.y);
    };
    const bool isNear = head.detail <= Middle;
    head.Add({.along = Up,
              .side = {0, 0, 1},
              .rings = {ring(1.46f, Farthest),
                        ring(1.525f, Far),
                        ring(1.541f, Fine),
                        ring(1.553f, Middle),
                        ring(1.568f, Farthest),
                        ring(1.583f, Fine),
                        ring(1.597f, Middle),
                        ring(1.612f, Middle),
                        ring(1.626f, Far),
                        ring(1.640f, Fine),
                        ring(1.654f, Middle),
                        ring(1.668f, Fine),
                        ring(1.682f, Middle),
                        ring(1.70f, Farthest),
                        ring(1.725f, Middle),
                        ring(1.747f, Farthest),
                        ring(1.763f, Fine),
                        {{0, 1.773f, -0.006f}, {0.001f, 0.001f}}},
              .form = &HeadForm(isFemale),
              .shape = &HeadForm(isFemale),
              .texel = texel,
              .bones = HeadBones,
              .crowding = isNear ? 0.5f : 0,
              .keepsOutline = false},   // it would come through the hair
             std::array{32, 16, 6, 6}[static_cast<int>(head.detail)]);
    if (isNear)
        head.AddBoth({.along = Up,
                      .side = Left,
                      .rings = {{{0.072f, 1.622f, -0.004f}, {.004f, .006f}},
                                {{0.077f, 1.638f, -0.006f}, {.010f, .012f}},
                                {{0.081f, 1.662f, -0.002f}, {.011f, .016f}},
                                {{0.080f, 1.678f, 0}, {.005f, .009f}}},
                      .texel = Patch(sheet::SkinPatch),
                      .bones = HeadBones,
                      .closeEnd = true},
                     head.detail == Fine ? 8 : 4);
}

/// The z of the foremost triangle at this place of the face.
float FrontOfFace(const rt::MeshData& mesh, float x, float y) {
    // Starts at 0, so only surface ahead of z = 0 counts, and a place that no triangle covers
    // gives 0.
    float front = 0;
    for (size_t i = 0; i < mesh.indexes.size(); i += 3) {
        const Vec3 a = mesh.positions[mesh.indexes[i]], b = mesh.positions[mesh.indexes[i + 1]] - a,
                   c = mesh.positions[mesh.indexes[i + 2]] - a;
        // Twice the signed area as seen from the front. Triangles seen edge-on have almost none
        // and are skipped, as the next step divides by it.
        const float area = b.x * c.y - b.y * c.x;
        if (std::abs(area) < 1e-9f) continue;
        // Weights of the two edges from corner a. With edges (1, 0) and (0, 1) and a point at
        // (0.25, 0.5) from a, u is 0.25 and v is 0.5; their sum 0.75 is below 1, so the point is
        // inside. The small tolerance keeps points on a shared edge from slipping between two
        // triangles.
        const float u = ((x - a.x) * c.y - (y - a.y) * c.x) / area,
                    v = (b.x * (y - a.y) - b.y * (x - a.x)) / area;
        if (u >= -1e-4f && v >= -1e-4f && u + v <= 1.0001f) front = std::min(front, a.z + b.z * u + c.z * v);
    }
    return front;
}

/// Strips that lie on the face: a line when shut, and with `smile` a row of teeth over the dark. Painted, it
/// would blur where the mesh folds it.
void AddMouth(Tubes& head, float smile) {
    // Taken before any strip is added, so the strips are measured against the skull and not
    // against each other.
    const rt::MeshData face = head.Mesh();
    // Depends on detail alone, never on `smile`: the shut and the smiling mouth must have equal
    // columns, since BuildHead subtracts them point by point.
    const int steps = head.detail == Fine ? 5 : 2;
    std::vector<Vec3> lines[4];   // upper lip, top and bottom of the teeth, lower lip
    for (int step = -steps; step <= steps; ++step) {
        // The sine crowds columns toward the corners, where the outline bends most. With two steps
        // they fall at -1, -0.71, 0, 0.71 and 1.
        const float across = std::sin(static_cast<float>(step) / static_cast<float>(steps) * Pi / 2);
        const float fullness = std::sqrt(std::max(1 - across * across, 0.f));
        const float x = across * rt::Lerp(0.021f, 0.029f, smile);
        const float top = 1.655f + MouthHeight + 0.002f + smile * (0.003f + 0.007f * across * across);
        const float lip = 0.0013f + 0.0011f * fullness * (1 - smile / 2);
        // Distances below the top line. Shut, the second and third are equal, so the teeth have no
        // height. At full smile the middle column gets 0, 1.85, 9.85 and 25.7 mm, while at the
        // corners the lines close to within 2.6 mm.
        const float drops[] = {0, lip, lip + smile * 0.008f * std::sqrt(fullness),
                               2 * lip + smile * 0.022f * fullness};
        for (int line = 0; line < 4; ++line) {
            const float y = top - std::min(drops[line], drops[3]);
            // Takes the more forward of the face here and a little above and inward, then stands
            // 1.6 mm ahead of it, so the skin does not cover the strip.
            lines[line].push_back(
                {x, y,
                 std::min(FrontOfFace(face, x, y), FrontOfFace(face, x * 0.85f, y + 0.005f)) - 0.0016f});
        }
    }
    const auto lit = [](Vec3) { return rt::Normalized(Vec3{0, 0.8f, -0.6f}); };   // teeth stay bright
    for (int line = 0; line < 3; ++line)
        head.AddRibbon(lines[line], lines[line + 1], line == 1 ? sheet::TeethPatch : sheet::MouthPatch, lit,
                       HeadBones);
}

/// How far a shape at weight 100 moves a point of the head: 1 to 1.5 cm where it acts most. Nothing moves
/// under the hair.
Vec3 ChangeOfHead(HeadMeshParamType shape, Vec3 p) {
    // Forms the measures on the mirrored point, so both halves of the face move alike; `side`
    // turns sideways moves outward again.
    const float side = p.x < 0 ? -1 : 1;
    const auto near = [&](float x, float up, float front, float radius) {   // of the feature on this side
        const Vec3 away = Vec3{std::abs(p.x), p.y, p.z} - AtHead(x, up, front);
        // Falls off as exp(-(distance / radius)^3): 1 at the centre, 0.37 at one radius and about
        // 0.0003 at two, so neighbouring features hardly disturb each other.
        return std::exp(-std::pow(Dot(away, away) / (radius * radius), 1.5f));
    };
    // The ramp brings the eye's pull to nothing at the midline. Outward moves change sign there
    // and would tear the bridge of the nose apart.
    const float eye = near(0.033f, 0.008f, 0.080f, 0.028f) * Ramp(std::abs(p.x), 0.004f, 0.016f),
                mouth = near(0, MouthHeight, 0.085f, 0.036f);
    const float nose = near(0, -0.024f, 0.112f, 0.026f),
                jaw = near(0.048f, -0.075f, 0.02f, 0.045f) * Ramp(std::abs(p.x), 0, 0.03f);
    const float chin = near(0, -0.108f, 0.06f, 0.035f), cheek = near(0.058f, -0.022f, 0.05f, 0.032f),
                brow = near(0.03f, 0.032f, 0.08f, 0.022f);
    const Vec3 out{side, 0, 0}, fromEye{p.x - side * 0.033f, p.y - 1.659f, 0};
    // Mixtures and negatives call back into this function, but only for shapes that are computed
    // directly, so the recursion is one level deep. Keep it so when adding a case.
    const auto of = [&](HeadMeshParamType other) { return ChangeOfHead(other, p); };

    using enum HeadMeshParamType;
    switch (shape) {
        case MouthAhead:
            return Front * (0.010f * mouth);
        case MouthSize:
            return Vec3{p.x, 0, 0} * (0.4f * mouth);
        case NoseXpos:
            return Vec3{p.x, 0, 0} * (0.6f * nose);
        case NoseZpos:
            return Up * (0.009f * nose);
        case EyesZPos:
            return Up * (0.008f * eye);
        case EyesXPos:
            return out * (0.007f * eye);
        case MouthZpos:
            return Up * (0.009f * mouth);
        case JawSize:
            return out * (0.012f * jaw) + Vec3{p.x * 0.3f, -0.007f, -0.005f} * chin;
        case Cheeks:
            return (out * 0.010f + Front * 0.004f) * cheek;
        case EyesForm:
            return Vec3{fromEye.x * 0.2f, -fromEye.y * 0.45f, 0} * eye;
        case EyesRotation:
            // Multiplying by `side` measures outward from the eye's centre, so on both sides the
            // outer corner rises and the inner one sinks: 10 mm outward gives up to 4 mm.
            return Up * (fromEye.x * side * 0.4f * eye);
        case NoseLength:
            return (Front * 0.013f + Down * 0.004f) * nose;
        case Forehead:
            return (Front * 0.010f + Down * 0.004f) * brow;
        // Five mixtures of the measures above.
        case arabic:
            return of(NoseLength) * 0.6f + of(Forehead) * 0.4f;
        case african:
            return of(NoseXpos) * 0.6f + of(MouthSize) * 0.3f + of(Cheeks) * 0.3f;
        case asian:
            return of(Cheeks) * 0.6f + of(EyesForm) * 0.3f - of(NoseLength) * 0.4f;
        case metis:
            return of(NoseXpos) * 0.3f + of(Cheeks) * 0.4f + of(JawSize) * 0.3f;
        case nordic:
            return of(JawSize) * 0.6f - of(NoseXpos) * 0.3f + of(Forehead) * 0.3f;
        case EyesXPos_negative:
            return -of(EyesXPos);
        case EyesZPos_negative:
            return -of(EyesZPos);
        case NoseZpos_negative:
            return -of(NoseZpos);
        case MouthZpos_negative:
            return -of(MouthZpos);
        case MouthSize_negative:
            return -of(MouthSize);
        case JawSize_negative:
            return -of(JawSize);
        case Cheeks_negative:
            return -of(Cheeks);
        case wink:
            // Draws points toward the eye's middle line from above and below, by 9 mm for a point
            // 10 mm above it, and only on the side of positive x.
            return Down * (p.x > 0 ? fromEye.y * 0.9f * eye : 0);
        case smile:
            // Moves the skin only; BuildHead adds the opening of the lips.
            return Up * (0.008f * near(0.022f, 0.028f, 0.082f, 0.022f)) + of(Cheeks) * 0.25f;
        case EyesSize:
            return fromEye * (0.4f * eye);
        case EyesSize_negative:
            return -of(EyesSize);
    }
    return {};
}

rt::MeshData HeadMesh(Detail detail, bool isFemale, float smile) {
    Tubes head(detail);
    AddSkull(head, isFemale);
    if (detail <= Middle) AddMouth(head, smile);
    rt::MeshData mesh = head.Finish();
    // Lit by its true normals a face falls into blotches round nose and lips. Half those of a plain egg,
    // lifted a little, leave one calm shade on the far side, and the nose's.
    for (size_t i = 0; i < mesh.positions.size(); ++i) {
        const Vec3 p = mesh.positions[i],
                   egg = rt::Normalized(Vec3{p.x, 0, (p.z + 0.005f) * 1.1f}) + Up * 0.22f;
        // 1 within 12 mm of the midline at nose height, fading out by 22 mm, so that the nose
        // keeps its own shading.
        const float onNose =
            Ramp(std::abs(p.x), 0.022f, 0.012f) * Ramp(p.y, 1.620f, 1.628f) * Ramp(p.y, 1.68f, 1.66f);
        // Fades in above the neck and out toward the forehead, so the altered normals leave no
        // visible edge there.
        const float calm = Ramp(p.y, 1.548f, 1.572f) * Ramp(p.y, 1.74f, 1.70f) * 0.66f * (1 - onNose);
        mesh.normals[i] = rt::Normalized(rt::Lerp(mesh.normals[i], egg, calm));
    }
    return mesh;
}

}   // namespace

const Form& HeadForm(bool isFemale) {
    // Both forms are built on the first call and live until the program ends, so the pointers
    // AddSkull hands out stay valid.
    static const Form forms[] = {MakeHeadForm(false), MakeHeadForm(true)};
    return forms[isFemale];
}

rt::MeshData BuildHead(Detail detail, bool isFemale) {
    rt::MeshData mesh = HeadMesh(detail, isFemale, 0);
    // Distant heads carry no shapes, nor the mouth strips that a smile would open.
    if (detail > Middle) return mesh;
    for (size_t shape = 0; shape < std::size(HeadMeshParamTypeString); ++shape)
        mesh.shapes.push_back(ShapeOf(mesh, HeadMeshParamTypeString[shape], [shape](Vec3 p) {
            return ChangeOfHead(static_cast<HeadMeshParamType>(shape), p);
        }));
    const rt::MeshData smiling = HeadMesh(detail, isFemale, 1);
    // Fetched after the last push_back, which could otherwise move the shapes and leave the
    // reference dangling.
    auto& smile = mesh.shapes[static_cast<size_t>(HeadMeshParamType::smile)].positions;
    // The skull is identical in both meshes and adds nothing here; the strips add their way from
    // shut to open.
    for (size_t i = 0; i < smile.size(); ++i) smile[i] += smiling.positions[i] - mesh.positions[i];
    return mesh;
}

}   // namespace content::figure
