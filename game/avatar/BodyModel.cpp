/*
 * Builds the meshes of a player's body and of his hair at a chosen level of detail, 0 being the
 * finest. The body consists of tubes, lists of rings whose corners lie on rays from a centre and
 * end on a `Form` where one is given. `Builder` turns them into positions, normals, sheet
 * coordinates and bone weights in one mesh, which `BuildBody` takes out at the end. `BuildHair`
 * works without it and sends rays from one point in the head to the surface of a hair form. In all
 * of it x points to the player's own left, y up and -z to the front.
 */
#include "game/avatar/BodyModel.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

#include "game/avatar/Form.h"
#include "game/avatar/SheetLayout.h"
#include "game/avatar/Skeleton.h"

using rt::Vec2;
using rt::Vec3;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// One cut through a tube. Its corners lie where rays from the centre leave the form, but no farther than
/// `reach`; a ring without a form is that ellipse itself.
struct Ring {
    Vec3 center;
    // Half the width and half the depth, measured from the centre.
    Vec2 reach;         // along the tube's side and depth
    // A ring stays while this is at least the level: 2 keeps it at all three levels, 1 at levels 0
    // and 1, 0 at level 0 alone.
    int coarsest = 2;   // left out at higher levels
};

struct Tube {
    // Unit vectors. Their cross product gives the depth, so the pair also decides which half of a
    // ring comes first: up and left put the front first, down and left the back.
    Vec3 along, side;   // towards the last ring; where the first corner is
    std::vector<Ring> rings;
    const Form* form = nullptr;    // corners lie on it
    const Form* shape = nullptr;   // normals come from it; none = from the rings
    // Gets the final place of the point, with negative x on the right side, so left and right can
    // differ on the sheet.
    std::function<Vec2(Vec3 point, bool isFirstHalf)> sheet;
    // For a pair it is asked on the left side alone; `Add` turns the answer into right bones.
    std::function<rt::BoneWeights(Vec3 point)> bones;
    // Closes the last ring. The first end stays open, so a tube that shows it begins with a tiny
    // ring.
    bool closeEnd = false;
};

// Rises from 0 at `from` to 1 at `to` and stays flat outside: 0.16 between 0.07 and 0.25 gives
// 0.5. The two limits must differ.
float Ramp(float value, float from, float to) {
    return rt::Clamp01((value - from) / (to - from));
}

rt::BoneWeights Between(Bone a, Bone b, float partOfB) {
    // The first bone gets the remainder, so the weights add up to exactly 255 whatever the
    // rounding: a half gives 127 and 128.
    const auto weight = static_cast<uint8_t>(std::lround(partOfB * 255));
    return {{static_cast<uint8_t>(a), static_cast<uint8_t>(b), 0, 0},
            {static_cast<uint8_t>(255 - weight), weight, 0, 0}};
}

Bone OnSide(Bone left, float x) {   // the right ones follow three places later in the list
    // A point on the middle line counts as left.
    return x >= 0 ? left : static_cast<Bone>(static_cast<int>(left) + 3);
}

uint8_t Mirrored(uint8_t bone) {
    // Relies on the order of the list: three left bones, then the same three on the right, for
    // arms and for legs. Other bones, right ones included, come back unchanged.
    const auto first = static_cast<uint8_t>(Bone::LeftShoulder), legs = static_cast<uint8_t>(Bone::LeftThigh);
    const bool isLeft = (bone >= first && bone < first + 3) || (bone >= legs && bone < legs + 3);
    return isLeft ? bone + 3 : bone;
}

rt::BoneWeights TrunkBones(Vec3 p) {
    // Both ramps must be up for the shoulder to pull: 0.16 out at height 1.35 gives it 0.5 * 0.5,
    // a quarter. At either border of this region the product is 0 and the middle bone has all,
    // just as in the lower formula there, so the weights do not jump.
    const float out = std::fabs(p.x);
    if (out > 0.07f && p.y > 1.30f)
        return Between(Bone::Middle, OnSide(Bone::LeftShoulder, p.x),
                       Ramp(out, 0.07f, 0.25f) * Ramp(p.y, 1.30f, 1.40f));
    return Between(Bone::Body, Bone::Middle, Ramp(p.y, 0.98f, 1.24f));
}

rt::BoneWeights ArmBones(Vec3 p) {
    // The regions meet where one bone holds everything: at 0.65 both formulas give the elbow, at
    // 0.35 both give the shoulder. A ramp moved across such a border would tear the skin when the
    // arm bends.
    const float out = std::fabs(p.x);
    if (out > 0.65f)
        return Between(OnSide(Bone::LeftElbow, p.x), OnSide(Bone::LeftHand, p.x), Ramp(out, 0.70f, 0.76f));
    if (out > 0.35f)
        return Between(OnSide(Bone::LeftShoulder, p.x), OnSide(Bone::LeftElbow, p.x),
                       Ramp(out, 0.42f, 0.52f));
    return Between(Bone::Middle, OnSide(Bone::LeftShoulder, p.x), Ramp(out, 0.07f, 0.25f));
}

rt::BoneWeights LegBones(Vec3 p) {
    // The same rule as for the arms: at 0.70 the thigh has all the weight from both sides, at 0.25
    // the knee. Between 0.44 and 0.57 the knee passes to the thigh, half and half at 0.505.
    if (p.y > 0.70f) return Between(OnSide(Bone::LeftThigh, p.x), Bone::Body, Ramp(p.y, 0.80f, 0.99f));
    if (p.y > 0.25f)
        return Between(OnSide(Bone::LeftKnee, p.x), OnSide(Bone::LeftThigh, p.x), Ramp(p.y, 0.44f, 0.57f));
    return Between(OnSide(Bone::LeftAnkle, p.x), OnSide(Bone::LeftKnee, p.x), Ramp(p.y, 0.07f, 0.13f));
}

rt::BoneWeights HeadBones(Vec3 p) {
    // The hair uses this too, so long strands below 1.54 partly follow the trunk.
    return Between(Bone::Middle, Bone::Neck, Ramp(p.y, 1.46f, 1.54f));
}

/// Collects tubes into one mesh, at one level of detail.
class Builder {
public:
    explicit Builder(int level) : level(level) {}

    void Add(const Tube& tube, int sides);
    /// The same on the own right.
    void AddBoth(const Tube& tube, int sides);
    /// Between two lines of corners, seen from above.
    void AddRibbon(const std::vector<Vec3>& inner, const std::vector<Vec3>& outer, sheet::Part part,
                   rt::BoneWeights (*bones)(Vec3));
    // Moves the mesh out, so it is the last call on a builder.
    rt::MeshData Finish() { return std::move(mesh); }

private:
    Vec3 Corner(const Tube& tube, const Ring& ring, Vec3 depth, float angle, float grow) const;
    void Triangle(uint32_t a, uint32_t b, uint32_t c);

    const int level;
    rt::MeshData mesh;
    // The first is set during both passes of `AddBoth`, the second during the right one alone.
    bool isPair = false, isMirrored = false;
};

Vec3 Builder::Corner(const Tube& tube, const Ring& ring, Vec3 depth, float angle, float grow) const {
    // A point on the ellipse gives the direction of the ray, so with unequal reaches the angle is
    // not the ray's own: 45 degrees with 0.26 and 0.19 points at about 36.
    const Vec3 out = tube.side * (std::cos(angle) * ring.reach.x) + depth * (std::sin(angle) * ring.reach.y);
    float reach = rt::Length(out);
    // A ring without size has no direction to divide by.
    if (reach < 1e-5f) return ring.center;
    const Vec3 direction = out / reach;
    // The smaller distance counts: the form sets the corner where it is nearer, the ellipse where
    // the form goes on, as at the shoulders.
    if (tube.form) reach = std::min(reach, tube.form->Exit(ring.center, direction, reach + 0.02f));
    return ring.center + direction * (reach * grow);
}

void Builder::Triangle(uint32_t a, uint32_t b, uint32_t c) {
    // Mirroring turns a triangle round; the swap keeps its face outward.
    if (isMirrored) std::swap(b, c);
    const auto same = [&](uint32_t x, uint32_t y) {
        return rt::Length(mesh.positions[x] - mesh.positions[y]) < 1e-5f;
    };
    // Corners at the same place, as in the tips or at the doubled seams, would give a triangle
    // without area. It is left out, though its corners stay in the mesh.
    if (!same(a, b) && !same(b, c) && !same(a, c)) mesh.indexes.insert(mesh.indexes.end(), {a, b, c});
}

/// Each half of a ring has corners of its own where they meet: front and back lie apart on the sheet.
void Builder::Add(const Tube& tube, int sides) {
    const Vec3 depth = rt::Cross(tube.along, tube.side);
    // An odd number of sides loses one, and four is the least.
    const int half = std::max(2, sides / 2);
    // Puts the corners as far outside the true outline as the middles of the edges lie inside.
    // With four sides the factor is 1.17, so they lie at 1.17 and 0.83 of the radius; with 28 it
    // is about 1.003.
    const float grow =
        2 / (1 + std::cos(Pi / static_cast<float>(2 * half)));   // keeps the outline of few sides
    std::vector<Ring> rings;
    for (const Ring& ring : tube.rings)
        if (ring.coarsest >= level) rings.push_back(ring);

    const auto first = static_cast<uint32_t>(mesh.positions.size());
    // Two more columns than corners, since the places at half a turn and at the full turn are
    // there twice. With `half` at 2 the steps run 0, 1, 2, 2, 3, 4.
    const uint32_t columns = 2 * (half + 1);
    for (size_t i = 0; i < rings.size(); ++i) {
        // An end ring stands in for its missing neighbour, so the slope there comes from one side.
        const Ring& before = rings[i ? i - 1 : 0];
        const Ring& after = rings[std::min(i + 1, rings.size() - 1)];
        for (uint32_t column = 0; column < columns; ++column) {
            const bool isFirstHalf = column <= static_cast<uint32_t>(half);
            const uint32_t step = isFirstHalf ? column : column - 1;
            const float angle = Pi * static_cast<float>(step) / static_cast<float>(half);
            Vec3 p = Corner(tube, rings[i], depth, angle, grow);
            Vec3 normal;
            if (tube.shape) {
                normal = tube.shape->Normal(p);
            } else {
                const Vec3 along =
                    Corner(tube, after, depth, angle, 1) - Corner(tube, before, depth, angle, 1);
                // The direction round the ellipse, its derivative by the angle. Crossed with the
                // slope along the tube it points outward, because the depth was made from `along`
                // and `side`.
                const Vec3 round = tube.side * (-std::sin(angle) * rings[i].reach.x) +
                                   depth * (std::cos(angle) * rings[i].reach.y);
                normal = rt::Normalized(rt::Cross(round, along));
            }
            // Sheet and bones are asked before the point is flipped below. The sheet gets the
            // right side's x, the bones the left side's, and these are renamed afterwards.
            // Flipping first would undo the one and break the other.
            const Vec2 uv = tube.sheet(isMirrored ? Vec3{-p.x, p.y, p.z} : p, isFirstHalf);
            // Inner faces of a leg may touch the other side: its bones stay its own.
            rt::BoneWeights weights = tube.bones(isPair ? Vec3{std::max(p.x, 0.001f), p.y, p.z} : p);
            if (isMirrored) {
                p.x = -p.x, normal.x = -normal.x;
                for (uint8_t& bone : weights.bones) bone = Mirrored(bone);
            }
            mesh.positions.push_back(p);
            mesh.normals.push_back(normal);
            mesh.uv.push_back(uv);
            mesh.bones.push_back(weights);
        }
    }
    for (uint32_t ring = 0; ring + 1 < rings.size(); ++ring)
        for (uint32_t column = 0; column + 1 < columns; ++column) {
            if (column == static_cast<uint32_t>(half)) continue;   // between the halves
            // Counted from `first`, as the mesh already holds earlier tubes. The corner order a, a
            // + 1, b + 1 faces the same way as the normals.
            const uint32_t a = first + ring * columns + column, b = a + columns;
            Triangle(a, a + 1, b + 1);
            Triangle(a, b + 1, b);
        }
    if (!tube.closeEnd) return;
    // A fan from the first corner of the last ring. It needs at least one ring to have stayed at
    // this level, and it shares that ring's normals. The doubled corners give empty triangles,
    // which `Triangle` drops.
    const uint32_t last = first + static_cast<uint32_t>(rings.size() - 1) * columns;
    for (uint32_t column = 1; column + 1 < columns; ++column)
        Triangle(last, last + column, last + column + 1);
}

void Builder::AddRibbon(const std::vector<Vec3>& inner, const std::vector<Vec3>& outer, sheet::Part part,
                        rt::BoneWeights (*bones)(Vec3)) {
    // Both lines need the same length, and a closed ribbon must repeat its first point at the end.
    // Corners go in as pairs, inner then outer, so pair i starts at `first + i * 2`.
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (size_t i = 0; i < inner.size(); ++i)
        for (const Vec3 p : {inner[i], outer[i]}) {
            mesh.positions.push_back(p);
            // Points away from the vertical axis, so this suits ribbons round the neck and not
            // others.
            mesh.normals.push_back(rt::Normalized(Vec3{p.x, 0.05f, p.z}));
            mesh.uv.push_back(Plain(part));
            mesh.bones.push_back(bones(p));
        }
    for (uint32_t i = 0; i + 1 < inner.size(); ++i) {
        const uint32_t a = first + i * 2;
        Triangle(a, a + 2, a + 3);
        Triangle(a, a + 3, a + 1);
    }
}

void Builder::AddBoth(const Tube& tube, int sides) {
    // The tube is given for the left. Both flags are cleared at the end, or the next single tube
    // would be bent to one side.
    isPair = true;
    Add(tube, sides);
    isMirrored = true;
    Add(tube, sides);
    isPair = isMirrored = false;
}

constexpr Vec3 Up{0, 1, 0}, Down{0, -1, 0}, Left{1, 0, 0}, Front{0, 0, -1};

/// The shirt as one soft body; `withSleeves` for its shading, without for the rays of the trunk.
Form ShirtForm(bool withSleeves) {
    Form form(0.07f);
    form.Cone({0, 1.31f, 0}, {0, 1.18f, 0}, 0.170f, 0.150f, Front, 1.42f);
    form.Cone({0, 1.17f, 0}, {0, 0.90f, 0}, 0.150f, 0.176f, Front, 1.36f);
    form.Cone({-0.135f, 1.426f, 0}, {0.135f, 1.426f, 0}, 0.074f, 0.074f, Front, 1.05f);
    form.Cone({-0.05f, 1.465f, 0.01f}, {0.05f, 1.465f, 0.01f}, 0.052f, 0.052f);
    form.Cone({-0.075f, 1.355f, -0.040f}, {0.075f, 1.355f, -0.040f}, 0.088f, 0.088f);   // chest
    if (withSleeves)
        for (const float side : {-1.f, 1.f})
            form.Cone({side * 0.19f, 1.436f, 0}, {side * 0.42f, 1.436f, 0}, 0.070f, 0.080f);
    return form;
}

void AddShirt(Builder& body, int sides, int armSides) {
    // Built at the first call and shared by all levels. The trunk ends its rays on the form
    // without sleeves, since with them a ray at the shoulder would run out along the arm. Trunk
    // and yoke take their normals from the full shirt, so the light does not break where they
    // overlap.
    static const Form trunk = ShirtForm(false), shirt = ShirtForm(true);
    const auto onShirt = [](Vec3 p, bool isFront) { return sheet::OnShirt(p, isFront); };
    Tube tube{
        .along = Up, .side = Left, .form = &trunk, .shape = &shirt, .sheet = onShirt, .bones = TrunkBones};
    // Generous, so that the form sets the corners. The top ring is narrower at 0.17 and leaves the
    // ends of the shoulders to the yoke.
    constexpr Vec2 far{0.26f, 0.19f};
    tube.rings = {{{0, 0.945f, 0}, far},           {{0, 1.03f, 0}, far, 1}, {{0, 1.11f, 0}, far},
                  {{0, 1.19f, 0}, far, 1},         {{0, 1.26f, 0}, far, 0}, {{0, 1.32f, 0}, far},
                  {{0, 1.405f, 0}, {0.17f, 0.19f}}};
    body.Add(tube, sides);

    // From sleeve to sleeve, over the trunk; its underside stays inside.
    Tube yoke{
        .along = Left, .side = Down, .form = &shirt, .shape = &shirt, .sheet = onShirt, .bones = TrunkBones};
    const auto ring = [](float x, float height, float depth, int coarsest = 2) {
        return Ring{{x, 1.436f, 0}, {height, depth}, coarsest};
    };
    // One tube across the middle and not a pair, so there is no seam at the neck. The list is
    // symmetric; keep it so when changing a ring. Level 0 has all 13 rings, level 1 has 9, level 2
    // has 6.
    yoke.rings = {ring(-0.378f, .1f, .1f),      ring(-0.30f, .1f, .1f, 0),   ring(-0.22f, .1f, .1f),
                  ring(-0.17f, .085f, .12f, 1), ring(-0.12f, .085f, .14f),   ring(-0.06f, .085f, .14f, 0),
                  ring(0, .085f, .14f, 1),      ring(0.06f, .085f, .14f, 0), ring(0.12f, .085f, .14f),
                  ring(0.17f, .085f, .12f, 1),  ring(0.22f, .1f, .1f),       ring(0.30f, .1f, .1f, 0),
                  ring(0.378f, .1f, .1f)};
    body.Add(yoke, armSides + 4);

    // One looks into sleeves and hem: a dark ring a little way up.
    const auto inner = [](Vec3, bool) { return Plain(sheet::Inner); };
    body.AddBoth({.along = Left,
                  .side = Down,
                  .rings = {{{0.33f, 1.436f, 0}, {.052f, .052f}}, {{0.376f, 1.436f, 0}, {.069f, .069f}}},
                  .sheet = inner,
                  .bones = ArmBones},
                 armSides);
    body.Add({.along = Down,
              .side = Left,
              .rings = {{{0, 0.99f, 0}, {.150f, .108f}}, {{0, 0.947f, 0}, {.168f, .122f}}},
              .sheet = inner,
              .bones = TrunkBones},
             sides);
    // The collar lies on the shirt round the neck, so it is lower in front.
    std::vector<Vec3> edges[2];
    // Runs up to `sides` inclusive: the last point repeats the first and closes the collar.
    for (int i = 0; i <= sides; ++i) {
        const float turn = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
        for (const bool isOuter : {false, true}) {
            const float radius = isOuter ? 0.081f : 0.058f;
            // The ray starts inside the shirt and goes up; where it leaves is the height of the
            // cloth at this turn. The lift keeps the ribbon off the cloth, more at the inner edge,
            // 0.011 against 0.003, so the collar stands up towards the neck.
            const Vec3 below{std::cos(turn) * radius, 1.42f, std::sin(turn) * radius};
            const float lift = isOuter ? 0.003f : 0.011f;
            edges[isOuter].push_back(below + Up * (shirt.Exit(below, Up, 0.16f) + lift));
        }
    }
    body.AddRibbon(edges[0], edges[1], sheet::Trim, TrunkBones);
}

void AddShorts(Builder& body, int sides) {
    // One leg; flat where they meet.
    const auto ring = [](float y, float center, float width, float depth, int coarsest = 2) {
        // Centre less width stays just above 0, as 0.098 - 0.096 = 0.002, so the legs meet without
        // crossing. With four sides the outline factor makes 0.096 into about 0.112 and corners do
        // cross the middle; `Add` therefore holds the x for the bones on the own side.
        return Ring{{center, y, 0.004f}, {width, depth}, coarsest};
    };
    // Wants to know whether the point is in front. The legs run up, so their first half is the
    // front. The seat runs down, which puts the back first, so it passes the opposite.
    const auto onShorts = [](Vec3 p, bool isFront) { return sheet::OnShorts(p, isFront); };
    // The seat joins the legs and stays with the body.
    body.Add({.along = Down,
              .side = Left,
              .rings = {ring(0.98f, 0, .134f, .096f), ring(0.90f, 0, .164f, .112f),
                        ring(0.85f, 0, .120f, .106f), ring(0.80f, 0, .040f, .060f)},
              .sheet = [=](Vec3 p, bool isFirstHalf) { return onShorts(p, !isFirstHalf); },
              .bones = TrunkBones,
              .closeEnd = true},
             sides + 2);
    body.AddBoth({.along = Up,
                  .side = Left,
                  .rings = {ring(0.655f, .110f, .103f, .110f), ring(0.74f, .105f, .100f, .111f, 1),
                            ring(0.83f, .098f, .096f, .113f), ring(0.90f, .088f, .084f, .112f, 1),
                            ring(0.98f, .070f, .064f, .092f)},
                  .sheet = onShorts,
                  .bones = LegBones},
                 sides);
    // Starts up inside the leg and ends at 0.656, a touch above the hem at 0.655.
    body.AddBoth({.along = Down,
                  .side = Left,
                  .rings = {ring(0.71f, .102f, .082f, .082f), ring(0.656f, .110f, .102f, .109f)},
                  .sheet = [](Vec3, bool) { return Plain(sheet::Inner); },
                  .bones = LegBones},
                 sides);
}

void AddLegs(Builder& body, int sides) {
    const auto ring = [](float y, float width, float depth, float back = 0, int coarsest = 2) {
        // A positive `back` moves the ring behind the leg's axis, as the calf needs.
        return Ring{{0.10f, y, back}, {width, depth}, coarsest};
    };
    // Height alone picks the colour, so skin and sock share this function and their front and back
    // look alike.
    const auto onLeg = [](Vec3 p, bool) { return sheet::OnLeg(p.y); };
    // Begins at 0.76, well inside the shorts, and ends at 0.41 under the sock. The sock in turn
    // starts at 0.440 with a ring thinner than the leg and widens to 0.060 almost at the same
    // height, which makes the edge of the cuff without a gap.
    body.AddBoth({.along = Down,
                  .side = Left,
                  .rings = {ring(0.76f, .080f, .084f), ring(0.66f, .074f, .077f, 0, 1),
                            ring(0.57f, .063f, .066f), ring(0.50f, .057f, .062f, -.006f),
                            ring(0.45f, .053f, .056f, 0, 1), ring(0.41f, .052f, .056f, .004f)},
                  .sheet = onLeg,
                  .bones = LegBones},
                 sides);
    // Sock: cuff, calf, ankle.
    body.AddBoth({.along = Down,
                  .side = Left,
                  .rings = {ring(0.440f, .050f, .053f), ring(0.438f, .060f, .064f, .002f),
                            ring(0.402f, .0605f, .066f, .004f), ring(0.400f, .057f, .063f, .005f, 1),
                            ring(0.33f, .057f, .064f, .010f), ring(0.22f, .049f, .054f, .008f, 1),
                            ring(0.12f, .039f, .043f, .004f), ring(0.05f, .038f, .042f)},
                  .sheet = onLeg,
                  .bones = LegBones},
                 sides);
    // Boot, from heel to toe; the sole is the lowest part of its ink.
    const auto across = [](float z, float y, float width, float height, int coarsest = 2) {
        // These tubes run along z, so here the second reach is a height.
        return Ring{{0.10f, y, z}, {width, height}, coarsest};
    };
    // The tiny ring at the heel stands in for the end that `closeEnd` leaves open. The weight of 0
    // for the second bone makes the whole boot follow the ankle stiffly.
    body.AddBoth({.along = Front,
                  .side = Left,
                  .rings = {across(0.060f, .048f, .002f, .002f), across(0.050f, .048f, .030f, .036f),
                            across(0.030f, .056f, .041f, .050f), across(-0.015f, .060f, .043f, .054f),
                            across(-0.055f, .046f, .044f, .040f, 1), across(-0.105f, .038f, .047f, .031f),
                            across(-0.150f, .033f, .038f, .025f, 1), across(-0.172f, .030f, .018f, .014f)},
                  .sheet = [](Vec3 p, bool) { return Plain(p.y < 0.016f ? sheet::Sole : sheet::Boot); },
                  .bones = [](Vec3 p) { return Between(OnSide(Bone::LeftAnkle, p.x), Bone::Player, 0); },
                  .closeEnd = true},
                 sides);
    // A flat tube of its own under the boot, reaching down to about height 0. Half the sides are
    // enough for it, but not fewer than four.
    body.AddBoth({.along = Front,
                  .side = Left,
                  .rings = {across(0.060f, .010f, .002f, .002f), across(0.054f, .010f, .026f, .009f),
                            across(0.02f, .010f, .038f, .0105f, 1), across(-0.04f, .010f, .037f, .0105f, 1),
                            across(-0.11f, .010f, .044f, .0105f), across(-0.165f, .012f, .022f, .008f)},
                  .sheet = [](Vec3, bool) { return Plain(sheet::Sole); },
                  .bones = [](Vec3 p) { return Between(OnSide(Bone::LeftAnkle, p.x), Bone::Player, 0); },
                  .closeEnd = true},
                 std::max(4, sides / 2));
}

void AddArms(Builder& body, int sides, int level) {
    const auto ring = [](float x, float height, float depth, int coarsest = 2) {
        return Ring{{x, 1.436f, 0}, {height, depth}, coarsest};
    };
    const auto onArm = [](Vec3 p, bool) { return sheet::OnArm(p.x); };
    // Starts at 0.30, inside the sleeve that ends at 0.378, so no gap opens at its edge.
    Tube arm{.along = Left,
             .side = Down,
             .rings = {ring(0.30f, .058f, .056f), ring(0.37f, .054f, .052f, 1), ring(0.43f, .045f, .046f),
                       ring(0.48f, .043f, .044f, 1), ring(0.55f, .045f, .046f), ring(0.64f, .037f, .037f, 1),
                       ring(0.72f, .025f, .029f), ring(0.745f, .022f, .030f, 1)},
             .sheet = onArm,
             .bones = ArmBones};
    // The hand hangs a little. Far men have a palm and a thumb, near ones all fingers.
    const auto hand = [](float x, float y, float height, float depth) {
        return Ring{{x, y, 0}, {height, depth}};
    };
    arm.closeEnd = true;
    // Without single fingers the palm goes on to 0.900 and narrows like closed ones. At level 0 it
    // stops at 0.835 and the fingers, which begin inside it at 0.822, take over.
    if (level > 0)
        arm.rings.insert(arm.rings.end(),
                         {hand(0.785f, 1.434f, .024f, .044f), hand(0.850f, 1.424f, .023f, .042f),
                          hand(0.900f, 1.404f, .016f, .032f)});
    else
        arm.rings.insert(arm.rings.end(),
                         {hand(0.77f, 1.435f, .020f, .040f), hand(0.81f, 1.432f, .018f, .043f),
                          hand(0.835f, 1.428f, .013f, .040f)});
    body.AddBoth(arm, sides);
    const auto finger = [&](Vec3 from, Vec3 direction, float length, float thickness) {
        // No form here: the normals come from the rings. Every finger starts beyond 0.76, where
        // `ArmBones` gives the hand all the weight, so fingers do not bend by themselves.
        Tube tube{.along = direction, .side = Down, .sheet = onArm, .bones = ArmBones, .closeEnd = true};
        tube.rings = {{from, {thickness, thickness}},
                      {from + direction * (length * 0.6f), {thickness, thickness}},
                      {from + direction * length, {thickness * 0.6f, thickness * 0.6f}}};
        body.AddBoth(tube, level ? 4 : 6);
    };
    // Levels 0 and 1 get the thumb, which points forward and down.
    if (level < 2)
        finger({0.765f, 1.430f, -0.030f}, rt::Normalized(Vec3{0.75f, -0.25f, -0.62f}), 0.066f, 0.0125f);
    if (level > 0) return;
    const float lengths[] = {0.072f, 0.080f, 0.075f, 0.058f};
    for (int i = 0; i < 4; ++i) {
        // From -1.5 to 1.5, so the four directions fan out evenly. The first finger lies in front,
        // next to the thumb; the roots go from -0.028 to 0.0275 in depth.
        const float spread = (static_cast<float>(i) - 1.5f);
        finger({0.822f, 1.429f, -0.028f + 0.0185f * static_cast<float>(i)},
               rt::Normalized(Vec3{1, -0.30f, spread * 0.07f}), lengths[i], 0.0098f);
    }
}

/// Skull, jaw, nose, lips, sockets. Heights from the middle of the head.
const Form& HeadForm() {
    static const Form head = [] {
        constexpr Vec3 c{0, 1.655f, -0.018f};
        // Places on the head are given as side, up and front; front is subtracted because it is
        // -z. A front of 0.1 ends at z = -0.118.
        const auto at = [&](float x, float up, float front) { return c + Vec3{x, up, -front}; };
        Form form(0.02f);
        form.Cone({0, 1.43f, 0.006f}, at(0, -0.05f, -0.02f), 0.054f, 0.050f);
        form.Egg(at(0, 0.02f, -0.012f), {0.077f, 0.098f, 0.098f});
        form.Cone(at(0, -0.02f, 0.03f), at(0, -0.088f, 0.052f), 0.060f, 0.030f);
        for (const float side : {-1.f, 1.f})
            form.Cone(at(side * 0.038f, -0.055f, 0), at(side * 0.012f, -0.088f, 0.050f), 0.026f, 0.020f);
        for (const float side : {-1.f, 1.f})
            form.Egg(at(side * 0.034f, 0.008f, 0.100f), {0.022f, 0.013f, 0.016f}).AsHollow(0.020f);
        form.Cone(at(0, 0.012f, 0.088f), at(0, -0.028f, 0.112f), 0.0085f, 0.0125f);
        form.Cone(at(-0.010f, -0.030f, 0.098f), at(0.010f, -0.030f, 0.098f), 0.0095f, 0.0095f);
        form.Cone(at(-0.016f, -0.060f, 0.082f), at(0.016f, -0.060f, 0.082f), 0.0115f, 0.0115f);
        return form;
    }();
    return head;
}

void AddHead(Builder& body, int sides, int level) {
    const Form& head = HeadForm();
    Tube tube{.along = Up, .side = {0, 0, 1}, .form = &head, .shape = &head, .bones = HeadBones};
    const auto ring = [](float y, int coarsest = 2) {
        // Moves the centre from the neck into the head: 0 up to height 1.52, 0.011 at 1.56, the
        // full 0.022 from 1.60. The reach of 0.17 is wide enough to leave the outline to the form.
        const float forward = rt::Clamp01((y - 1.52f) / 0.08f) * 0.022f;
        return Ring{{0, y, -forward}, {0.17f, 0.17f}, coarsest};
    };
    tube.rings = {ring(1.46f), ring(1.53f)};
    for (const float y : {1.553f, 1.568f, 1.583f, 1.597f, 1.612f, 1.626f, 1.640f, 1.655f, 1.668f, 1.682f,
                          1.70f, 1.725f, 1.747f, 1.762f}) {
        // Compares with the very literals of the list above. A height changed there must be
        // changed here too, or its ring drops out of the coarser levels. With neck and crown,
        // levels 0, 1 and 2 have 17, 10 and 7 rings.
        const bool isCoarse = y == 1.568f || y == 1.626f || y == 1.70f || y == 1.747f;
        const bool isMiddle = isCoarse || y == 1.597f || y == 1.655f || y == 1.725f;
        tube.rings.push_back(ring(y, isCoarse ? 2 : isMiddle ? 1 : 0));
    }
    // Almost a point, at the top of the skull, so the crown needs no closing fan.
    tube.rings.push_back({{0, 1.773f, -0.006f}, {0.001f, 0.001f}});
    // Corners start behind, so the seam is at the back; turning passes the own left first.
    tube.sheet = [](Vec3 p, bool isFirstHalf) {
        // 0 in front, 0.25 at the own left, and half a turn either way at the back.
        float turn = std::atan2(p.x, -(p.z + 0.02f)) / (2 * Pi);
        // At the back the sign of x is down to rounding. The half of the ring decides instead, or
        // a corner could land on the far edge of the sheet and draw the whole face across one
        // triangle.
        if (std::fabs(turn) > 0.49f) turn = isFirstHalf ? 0.5f : -0.5f;
        return sheet::OnHead(turn, p.y);
    };
    body.Add(tube, sides);
    // The farthest level goes without ears.
    if (level == 2) return;
    body.AddBoth({.along = Up,
                  .side = Left,
                  .rings = {{{0.074f, 1.622f, -0.004f}, {.004f, .006f}},
                            {{0.079f, 1.640f, -0.006f}, {.011f, .013f}},
                            {{0.083f, 1.665f, -0.002f}, {.011f, .017f}},
                            {{0.082f, 1.682f, 0.000f}, {.005f, .010f}}},
                  .sheet = [](Vec3, bool) { return Plain(sheet::Skin); },
                  .bones = HeadBones,
                  .closeEnd = true},
                 level == 0 ? 8 : 4);
}

}   // namespace

rt::MeshData BuildBody(int level) {
    // The level is an index here and is not checked: it must lie from 0 to `BodyLevels` - 1. The
    // smallest counts, 4 and 6, still give halves of 2 and 3.
    constexpr struct { int trunk, limbs, head; } sides[BodyLevels] = {{20, 14, 28}, {14, 10, 16}, {6, 4, 6}};
    const auto [trunk, limbs, head] = sides[level];
    Builder body(level);
    AddShirt(body, trunk, limbs);
    AddShorts(body, limbs);
    AddLegs(body, limbs);
    AddArms(body, limbs, level);
    AddHead(body, head, level);
    return body.Finish();
}

// --- hair -------------------------------------------------------------------

static Form HairShape(HairForm kind) {
    // The same middle as in `HeadForm`. If one moves, the other must follow, or the hair slips off
    // the skull.
    constexpr Vec3 c{0, 1.655f, -0.018f};
    const auto at = [&](float x, float up, float front) { return c + Vec3{x, up, -front}; };
    // Planes for `Cut`, each a point and a direction: one at the forehead, facing down and
    // forward, one at the nape, facing down. They keep face and neck free. Long hair takes the
    // first alone, so it can fall below the nape.
    const Vec3 forehead = at(0, 0.058f, 0.06f), overForehead{0, -0.55f, -0.85f};
    const Vec3 nape = at(0, -0.02f, -0.03f), belowNape{0, -1, -0.35f};
    Form form(kind == HairForm::Curls || kind == HairForm::Afro ? 0.010f : 0.03f);
    switch (kind) {
        case HairForm::Quiff:
            form.Egg(at(0, 0.030f, -0.014f), {0.081f, 0.097f, 0.101f})
                .Cut(forehead, overForehead)
                .Cut(nape, belowNape);
            for (int i = -3; i <= 3; ++i) {
                // Seven locks from -1 to 1. The outer roots sit 0.02 lower than the middle one,
                // following the skull, and each lock rises 0.026 while it sweeps 0.070 back.
                const float q = static_cast<float>(i) / 3;
                const Vec3 root = at(q * 0.048f, 0.088f - 0.02f * q * q, 0.066f);
                form.Cone(root, root + Vec3{q * 0.008f, 0.026f, 0.070f}, 0.026f, 0.016f);
            }
            break;
        case HairForm::Curls:
            form.Egg(at(0, 0.030f, -0.014f), {0.0815f, 0.098f, 0.102f})
                .Cut(at(0, 0.050f, 0.06f), overForehead)
                .Cut(at(0, -0.012f, -0.03f), belowNape);
            for (int i = 0; i < 64; ++i) {
                // Spreads 64 curls evenly on a spiral from the crown downwards: `up` falls from
                // about 0.99 to 0.15, and each curl turns about 137.5 degrees from the last, so no
                // rows appear.
                const float up = 1 - (static_cast<float>(i) + 0.5f) / 64 * 0.86f,
                            round = std::sqrt(1 - up * up);
                const float turn = static_cast<float>(i) * Pi * (3 - std::sqrt(5.f));
                const Vec3 q = at(round * std::cos(turn) * 0.078f, 0.024f + up * 0.112f,
                                  -0.002f + round * std::sin(turn) * 0.098f);
                // The hairline: a curl must sit at least 0.050 above the middle, and higher
                // towards the front. At 0.1 in front the limit is 0.075.
                if (q.y - c.y < 0.050f + std::max(0.f, c.z - q.z) * 0.25f) continue;
                // Between 0.017 and 0.024, uneven to the eye but the same at each build, so the
                // levels carry the same curls.
                const float size = 0.017f + 0.007f * std::fabs(std::sin(static_cast<float>(i) * 12.9898f));
                form.Egg(q, {size, size, size});
            }
            break;
        case HairForm::Afro:
            form.Egg(at(0, 0.063f, -0.026f), {0.112f, 0.108f, 0.118f})
                .Cut(at(0, 0.055f, 0.06f), overForehead)
                .Cut(nape, belowNape);
            break;
        case HairForm::Long:
            form.Egg(at(0, 0.032f, -0.014f), {0.084f, 0.100f, 0.104f}).Cut(forehead, overForehead);
            form.Cone(at(0, 0.03f, -0.060f), at(0, -0.15f, -0.075f), 0.080f, 0.050f);
            for (const float side : {-1.f, 1.f})
                form.Cone(at(side * 0.070f, 0.030f, 0), at(side * 0.092f, -0.150f, -0.01f), 0.024f, 0.013f);
            break;
        case HairForm::Bun:
            form.Egg(at(0, 0.030f, -0.014f), {0.082f, 0.098f, 0.102f})
                .Cut(forehead, overForehead)
                .Cut(nape, belowNape);
            form.Egg(at(0, 0.148f, -0.035f), {0.042f, 0.036f, 0.040f});
            break;
        // Any other kind gets a plain cap cut at forehead and nape.
        default:
            form.Egg(at(0, 0.032f, -0.014f), {0.083f, 0.099f, 0.103f})
                .Cut(forehead, overForehead)
                .Cut(nape, belowNape);
    }
    return form;
}

/// A closed skin round the middle of the head; what does not stick out stays inside.
rt::MeshData BuildHair(HairForm kind, int level) {
    rt::MeshData mesh;
    // Bald gives an empty mesh, without corners or indexes.
    if (kind == HairForm::Bald) return mesh;
    const Form form = HairShape(kind);
    // Must lie inside the form, since every corner is where a ray from here leaves it.
    constexpr Vec3 middle{0, 1.675f, 0.004f};
    const int rows = level == 0 ? 22 : level == 1 ? 12 : 6, columns = level == 0 ? 36 : level == 1 ? 18 : 8;
    const auto pitch = [&](int row) {
        // From straight down at row 0 to straight up at the last; of 22 rows, row 11 is level.
        return Pi * (static_cast<float>(row) / static_cast<float>(rows) - 0.5f);
    };
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            // The last column repeats the first and closes the skin, so level 0 has 23 * 37 = 851
            // corners.
            const float turn = 2 * Pi * static_cast<float>(column) / static_cast<float>(columns);
            const Vec3 direction{std::cos(pitch(row)) * std::sin(turn), std::sin(pitch(row)),
                                 std::cos(pitch(row)) * std::cos(turn)};
            const Vec3 p = middle + direction * form.Exit(middle, direction, 0.30f);
            mesh.positions.push_back(p);
            mesh.normals.push_back(form.Normal(p));
            mesh.uv.push_back(Plain(sheet::Hair));
            mesh.bones.push_back(HeadBones(p));
        }
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const auto a = static_cast<uint32_t>(row * (columns + 1) + column), b = a + columns + 1;
            // At the lowest row a and a + 1 are the same point, at the highest b and b + 1 are.
            // The triangle that would have no area is left out there.
            if (row > 0) mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, b + 1});
            if (row < rows - 1) mesh.indexes.insert(mesh.indexes.end(), {a, b + 1, b});
        }
    return mesh;
}
