/*
 * Describes the shirted upper body as one soft form, lays two tubes over it and gives meshes their
 * strong and thin shapes. `MakeShirtForm` melts cones together, `ShirtForm` keeps the four
 * variants, and the trunk and yoke tubes hold pointers to those. `Stronger` stands apart from
 * them: it is a field of offsets over the body, which `WithBuilds` samples once as it is and once
 * negated.
 */
#include "tools/contentc/players/BodyForm.h"

#include <cmath>

#include "tools/contentc/players/Sheet.h"

namespace content::figure {

using rt::Vec2;
using rt::Vec3;
using enum Detail;

namespace {

Form MakeShirtForm(bool isFemale, bool withSleeves) {
    Form form(0.07f);
    const float waist = isFemale ? 0.128f : 0.150f;
    // `flat` divides the radius along its axis: 0.170 at 1.42 leaves a man's chest 0.12 m deep to
    // front and back of the axis, but still 0.17 m wide to either side.
    form.Cone({0, 1.31f, 0}, {0, 1.18f, 0}, isFemale ? 0.150f : 0.170f, waist, Front, 1.42f);
    form.Cone({0, 1.17f, 0}, {0, 0.90f, 0}, waist, isFemale ? 0.184f : 0.176f, Front, 1.36f);
    for (const float side : {-1.f, 1.f})   // shoulders slope
        form.Cone({side * 0.04f, 1.428f, 0}, {side * 0.135f, 1.408f, 0}, isFemale ? 0.066f : 0.074f,
                  isFemale ? 0.060f : 0.068f, Front, 1.05f);
    form.Cone({-0.05f, 1.465f, 0.01f}, {0.05f, 1.465f, 0.01f}, 0.052f, 0.052f);
    if (isFemale)
        form.Cone({-0.06f, 1.305f, -0.078f}, {0.06f, 1.305f, -0.078f}, 0.062f, 0.062f)
            .Cone({-0.04f, 1.40f, -0.028f}, {0.04f, 1.40f, -0.028f}, 0.066f, 0.066f);
    else
        form.Cone({-0.075f, 1.355f, -0.040f}, {0.075f, 1.355f, -0.040f}, 0.088f, 0.088f);
    if (withSleeves)
        for (const float side : {-1.f, 1.f})
            form.Cone({side * 0.19f, 1.426f, 0}, {side * 0.42f, 1.436f, 0}, 0.060f, 0.072f);
    return form;
}

}   // namespace

const Form& ShirtForm(bool isFemale, bool withSleeves) {
    // Static, because the tubes keep the address of a form after the call that made them.
    static const Form forms[2][2] = {{MakeShirtForm(false, false), MakeShirtForm(false, true)},
                                     {MakeShirtForm(true, false), MakeShirtForm(true, true)}};
    return forms[isFemale][withSleeves];
}

Tube TrunkTube(bool isFemale) {
    constexpr Vec2 far{0.26f, 0.19f};
    return {.along = Up,
            .side = Left,
            .rings = {{{0, 0.945f, 0}, far},
                      {{0, 1.03f, 0}, far, Middle},
                      {{0, 1.11f, 0}, far, Far},
                      {{0, 1.19f, 0}, far, Middle},
                      {{0, 1.26f, 0}, far, isFemale ? Middle : Fine},
                      {{0, 1.32f, 0}, far},
                      {{0, 1.405f, 0}, {0.19f, 0.19f}}},
            .form = &ShirtForm(isFemale, false),
            .shape = &ShirtForm(isFemale, true),
            .texel = sheet::OnShirt,
            .bones = TrunkBones};
}

Tube YokeTube(bool isFemale) {
    Tube yoke{.along = Left,
              .side = Down,
              .form = &ShirtForm(isFemale, true),
              .shape = &ShirtForm(isFemale, true),
              .texel = sheet::OnShirt,
              .bones = TrunkBones};
    const Ring outwards[] = {ArmRing(0.06f, .085f, .14f, Fine), ArmRing(0.12f, .085f, .14f),
                             ArmRing(0.17f, .085f, .12f, Middle), ArmRing(sheet::SleeveStart, .1f, .1f)};
    yoke.rings = {ArmRing(0, .085f, .14f, Middle)};
    // Each ring goes to the end and its mirror image to the beginning, so the nine rings run in
    // one direction, from `-SleeveStart` through 0 to `SleeveStart`.
    for (Ring ring : outwards) {
        yoke.rings.push_back(ring);
        ring.center.x = -ring.center.x;
        yoke.rings.insert(yoke.rings.begin(), ring);
    }
    return yoke;
}

int YokeSides(const Tubes& body) {
    return body.detail == Farthest ? 4 : body.LimbSides() + 4;
}

Vec3 Stronger(Vec3 p) {
    // The result is an offset, not a place. At (0.4, 1.446, 0) only the arm counts: 0.01 m above
    // its axis times 0.11 moves the point 1.1 mm up.
    const float out = std::abs(p.x);
    const Vec3 ofArm = Vec3{0, p.y - 1.436f, p.z} * (0.11f * Ramp(out, 0.68f, 0.56f));
    // The legs have their axes at x = 0.1 and -0.1. The last ramp fades the offset to nothing at x
    // = 0, where `copysign` jumps from one leg to the other and would tear the mesh.
    const Vec3 ofLeg =
        Vec3{p.x - std::copysign(0.1f, p.x), 0, p.z} * (0.09f * Ramp(p.y, 0.12f, 0.3f) * Ramp(out, 0, 0.04f));
    const Vec3 ofTrunk = Vec3{p.x, 0, p.z} * (0.055f * Ramp(p.y, 1.50f, 1.42f));
    return p.y > 1.3f ? rt::Lerp(ofTrunk, ofArm, Ramp(out, 0.16f, 0.26f))
                      : rt::Lerp(ofLeg, ofTrunk, Ramp(p.y, 0.80f, 0.94f));
}

rt::MeshData WithBuilds(rt::MeshData mesh) {
    mesh.shapes = {ShapeOf(mesh, "strong", Stronger),
                   ShapeOf(mesh, "thin", [](Vec3 p) { return -Stronger(p); })};
    return mesh;
}

}   // namespace content::figure
