#include "tools/contentc/players/Body.h"

#include <algorithm>
#include <cmath>

#include "tools/contentc/players/Sheet.h"
#include "tools/contentc/players/Tubes.h"

namespace content::figure {

using rt::Vec2;
using rt::Vec3;
using enum Detail;

namespace {

enum class Arms { Bare, Covered, InLongSleeves };

Ring ArmRing(float x, float height, float depth, Detail coarsest = Farthest) {
    return {{x, 1.436f, 0}, {height, depth}, coarsest};
}

Ring LegRing(float y, float width, float depth, float back = 0, Detail coarsest = Farthest) {
    return {{0.10f, y, back}, {width, depth}, coarsest};
}

/// A limb with elbow or knee; `lower` is the bone that begins there. Skin that follows two bones goes flat as
/// they bend, which shows from near. So the fine limb is two stiff parts, and the upper ends in a ball.
void AddJointed(Tubes& body, const Tube& limb, Bone lower, int sides) {
    if (body.detail != Fine) return body.AddBoth(limb, sides);
    const Vec3 pivot = Rig[lower].position;
    const auto joint = std::ranges::min_element(
        limb.rings, {}, [pivot](const Ring& ring) { return rt::Length(ring.center - pivot); });
    const auto following = [&limb](Bone own, Bone other) {
        return [=, &limb](Vec3 p) {
            rt::BoneWeights weights = limb.bones(p);
            std::ranges::replace(weights.bones, other, own);
            return weights;
        };
    };
    const float radius = joint->reach.x;
    Tube above = limb, below = limb;
    above.bones = following(Rig[lower].parent, lower);
    above.rings.assign(limb.rings.begin(), joint);
    for (const float angle : {0.f, 0.45f, 0.9f, 1.35f})
        above.rings.push_back(
            {pivot + limb.along * (radius * std::sin(angle)), Vec2{radius, radius} * std::cos(angle)});
    above.closeEnd = true;
    below.bones = following(lower, Rig[lower].parent);
    below.rings.assign(joint, limb.rings.end());
    below.rings[0] = {pivot, Vec2{radius, radius} * 0.98f};
    body.AddBoth(above, sides);
    body.AddBoth(below, sides);
}

/// The shirt as one soft body; `withSleeves` for its shading, without for the rays of the trunk.
Form MakeShirtForm(bool isFemale, bool withSleeves) {
    Form form(0.07f);
    const float waist = isFemale ? 0.128f : 0.150f;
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

const Form& ShirtForm(bool isFemale, bool withSleeves) {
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

/// From shoulder to shoulder, over the trunk; its underside stays inside. The sleeves go on from its ends.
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

void AddSleeves(Tubes& body, bool isFemale, bool areLong) {
    Tube sleeve = YokeTube(isFemale);
    sleeve.texel = [](Vec3 p, bool isFront) { return sheet::OnSleeve(p, isFront, false); };
    sleeve.bones = ArmBones;
    const Ring end = areLong ? ArmRing(sheet::LongStart, .064f, .064f) : ArmRing(sheet::SleeveEnd, .1f, .1f);
    sleeve.rings = {ArmRing(sheet::SleeveStart, .1f, .1f), ArmRing(0.26f, .1f, .1f, Middle),
                    ArmRing(0.31f, .1f, .1f, Fine), end};
    body.AddBoth(sleeve, YokeSides(body));
    if (areLong)
        AddJointed(body,
                   {.along = Left,
                    .side = Down,
                    .rings = {end, ArmRing(0.42f, .056f, .056f, Far), ArmRing(0.47f, .052f, .053f, Middle),
                              ArmRing(0.53f, .052f, .053f), ArmRing(0.63f, .044f, .045f, Middle),
                              ArmRing(sheet::LongEnd, .032f, .035f)},
                    .texel = [](Vec3 p, bool isFront) { return sheet::OnSleeve(p, isFront, true); },
                    .bones = ArmBones,
                    .closeEnd = true},
                   Forearm, YokeSides(body));
    else if (body.detail <= Middle)   // one looks into it: a dark ring a little way up
        body.AddBoth({.along = -Left,
                      .side = Down,
                      .rings = {ArmRing(0.375f, .067f, .067f), ArmRing(0.34f, .046f, .046f)},
                      .texel = Patch(sheet::InsidePatch),
                      .bones = ArmBones},
                     body.LimbSides());
}

/// It lies on the shirt round the neck, so it is lower in front.
void AddCollar(Tubes& body, bool isFemale) {
    std::vector<Vec3> edges[2];
    const int sides = body.TrunkSides();
    for (int i = 0; i <= sides; ++i) {
        const float turn = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
        for (const bool isOuter : {false, true}) {
            const float radius = isOuter ? 0.081f : isFemale ? 0.046f : 0.054f;
            const Vec3 below{std::cos(turn) * radius, 1.42f, std::sin(turn) * radius};
            edges[isOuter].push_back(below + Up * (ShirtForm(isFemale, true).Exit(below, Up, 0.16f) +
                                                   (isOuter ? 0.003f : 0.011f)));
        }
    }
    body.AddRibbon(
        edges[0], edges[1], sheet::TrimPatch,
        [](Vec3 p) {
            return rt::Normalized(Vec3{p.x, 0.05f, p.z});
        },
        TrunkBones);
}

void AddShirt(Tubes& body, bool isFemale, bool hasLongSleeves) {
    Tube trunk = TrunkTube(isFemale);
    trunk.closeEnd = body.detail >= Far;   // a yoke of few sides does not cover it
    body.Add(trunk, body.TrunkSides());
    body.Add(YokeTube(isFemale), YokeSides(body));
    AddSleeves(body, isFemale, hasLongSleeves);
    if (body.detail <= Far) AddCollar(body, isFemale);
    if (body.detail <= Middle)
        body.Add({.along = Down,
                  .side = Left,
                  .rings = {{{0, 0.946f, 0}, {.168f, .122f}}, {{0, 0.99f, 0}, {.130f, .090f}}},
                  .texel = Patch(sheet::InsidePatch),
                  .bones = TrunkBones},
                 body.TrunkSides());
}

void AddShorts(Tubes& body) {
    const auto ring = [](float y, float center, float width, float depth, Detail coarsest = Farthest) {
        return Ring{{center, y, 0.004f}, {width, depth}, coarsest};
    };
    // The seat joins the legs and stays with the body.
    body.Add({.along = Down,
              .side = Left,
              .rings = {ring(0.98f, 0, .134f, .096f), ring(0.90f, 0, .164f, .112f, Far),
                        ring(0.85f, 0, .120f, .106f), ring(0.80f, 0, .040f, .060f, Far)},
              .texel = [](Vec3 p, bool isBack) { return sheet::OnShorts(p, !isBack); },
              .bones = TrunkBones,
              .closeEnd = true},
             body.LimbSides() + 2);
    body.AddBoth({.along = Up,
                  .side = Left,
                  .rings = {ring(0.655f, .110f, .103f, .110f), ring(0.74f, .105f, .100f, .111f, Middle),
                            ring(0.83f, .098f, .096f, .113f), ring(0.90f, .088f, .084f, .112f, Middle),
                            ring(0.98f, .070f, .064f, .092f)},
                  .texel = sheet::OnShorts,
                  .bones = LegBones},
                 body.LimbSides());
    if (body.detail <= Middle)
        body.AddBoth({.along = Down,
                      .side = Left,
                      .rings = {ring(0.656f, .110f, .102f, .109f), ring(0.70f, .102f, .066f, .068f)},
                      .texel = Patch(sheet::InsidePatch),
                      .bones = LegBones},
                     body.LimbSides());
}

void AddSocks(Tubes& body) {
    body.AddBoth(
        {.along = Down,
         .side = Left,
         .rings = {LegRing(0.440f, .048f, .051f, 0, Middle), LegRing(0.438f, .060f, .064f, .002f),
                   LegRing(0.402f, .0605f, .066f, .004f, Middle), LegRing(0.400f, .057f, .063f, .005f, Fine),
                   LegRing(0.33f, .058f, .066f, .010f), LegRing(0.22f, .048f, .053f, .008f, Middle),
                   LegRing(0.12f, .038f, .042f, .004f, Far), LegRing(0.05f, .037f, .041f)},
         .texel = sheet::OnSock,
         .bones = LegBones},
        body.LimbSides());
}

void AddLegs(Tubes& body) {
    AddJointed(body,
               {.along = Down,
                .side = Left,
                .rings = {LegRing(0.76f, .080f, .084f), LegRing(0.66f, .075f, .078f, 0, Middle),
                          LegRing(0.57f, .063f, .066f, 0, Far), LegRing(0.50f, .057f, .062f, -.006f),
                          LegRing(0.45f, .053f, .056f, 0, Middle), LegRing(0.41f, .052f, .056f, .004f)},
                .texel = Patch(sheet::SkinPatch),
                .bones = LegBones},
               Calf, body.LimbSides());
}

void AddArms(Tubes& body, Arms arms) {
    if (arms == Arms::InLongSleeves) return;
    // Four sides would cut through the sleeve, which has its corners elsewhere: far arms begin at its end.
    // Covered ones are in the trim's ink: in the shirt's they would look like skin.
    AddJointed(body,
               {.along = Left,
                .side = Down,
                .rings = {ArmRing(body.detail <= Middle ? 0.30f : 0.35f, .056f, .054f),
                          ArmRing(0.37f, .057f, .054f, Middle), ArmRing(0.43f, .049f, .048f, Far),
                          ArmRing(0.475f, .044f, .045f, Middle), ArmRing(0.54f, .048f, .049f),
                          ArmRing(0.62f, .039f, .040f, Middle), ArmRing(0.685f, .029f, .032f)},
                .texel = Patch(arms == Arms::Bare ? sheet::SkinPatch : sheet::TrimPatch),
                .bones = ArmBones},
               Forearm, body.LimbSides());
}

/// It hangs a little. Far men have a palm, nearer ones a thumb, the nearest all fingers.
void AddHands(Tubes& body, float padding) {
    const auto palm = [padding](float x, float y, float height, float depth, Detail coarsest = Farthest) {
        return Ring{{x, y, 0}, {height + padding, depth + padding}, coarsest};
    };
    Tube hand{.along = Left,
              .side = Down,
              .rings = {ArmRing(0.685f, .029f, .032f), palm(0.72f, 1.436f, .024f, .029f, Middle),
                        palm(0.745f, 1.436f, .024f, .032f, Fine)},
              .texel = sheet::OnHand,
              .bones = ArmBones,
              .closeEnd = true};
    if (body.detail == Fine)
        hand.rings.insert(hand.rings.end(),
                          {palm(0.772f, 1.433f, .026f, .042f), palm(0.812f, 1.433f, .022f, .047f),
                           palm(0.84f, 1.431f, .014f, .042f)});
    else
        hand.rings.insert(hand.rings.end(),
                          {palm(0.785f, 1.434f, .023f, .044f, Far),
                           palm(0.845f, 1.424f, .021f, .042f, Middle), palm(0.895f, 1.406f, .015f, .031f)});
    body.AddBoth(hand, body.LimbSides());

    // At ease fingers curl, the outer ones most: straight ones make a blade of the hand.
    const auto finger = [&](Vec3 from, Vec3 way, float length, float radius, float curl) {
        const Vec3 along = rt::Normalized(way), onwards = rt::Normalized(along + Down * curl);
        const Vec3 knuckle = from + along * (length * 0.5f);
        const Vec2 thick{radius + padding / 2, radius + padding / 2};
        body.AddBoth({.along = rt::Normalized(along + onwards),
                      .side = Down,
                      .rings = {{from, thick * 1.1f},
                                {knuckle, thick},
                                {knuckle + onwards * (length * 0.42f), thick * 0.88f, Fine},
                                {knuckle + onwards * (length * 0.52f), thick * 0.5f}},
                      .texel = sheet::OnHand,
                      .bones = ArmBones,
                      .closeEnd = true},
                     body.detail == Fine ? 6 : 4);
    };
    if (body.detail <= Middle)
        finger({0.762f, 1.426f, -0.028f}, {0.65f, -0.4f, -0.62f}, 0.076f, 0.014f, 0.25f);
    if (body.detail != Fine) return;
    float place = 0;
    for (const float length : {0.082f, 0.090f, 0.084f, 0.068f}) {
        finger({0.826f, 1.431f, -0.031f + 0.0205f * place},
               {1, -0.15f - 0.09f * place, (place - 1.5f) * 0.13f}, length, 0.0112f, 0.45f + 0.15f * place);
        ++place;
    }
}

void AddAnkleCuff(Tubes& body, void (Tubes::*add)(const Tube&, int)) {
    (body.*add)({.along = Down,
                 .side = Left,
                 .rings = {LegRing(0.175f, .042f, .046f, .006f, Middle), LegRing(0.172f, .050f, .055f, .006f),
                           LegRing(0.085f, .044f, .050f, .004f)},
                 .texel = sheet::OnBoot,
                 .bones = LegBones},
                body.LimbSides());
}

void AddBoots(Tubes& body, bool areHigh) {
    const auto across = [](float z, float y, float width, float height, Detail coarsest = Farthest) {
        return Ring{{0.10f, y, z}, {width, height}, coarsest};
    };
    Tube boot{
        .along = Front,
        .side = Left,
        .rings = {across(0.060f, .048f, .002f, .002f), across(0.052f, .048f, .030f, .038f, Middle),
                  across(0.030f, .056f, .042f, .051f), across(-0.015f, .060f, .044f, .055f, Far),
                  across(-0.055f, .047f, .044f, .041f, Middle), across(-0.105f, .038f, .046f, .031f, Far),
                  across(-0.150f, .033f, .037f, .025f, Middle), across(-0.174f, .028f, .017f, .014f)},
        .texel = sheet::OnBoot,
        .bones = [](Vec3) { return Between(Foot, Foot, 0); },
        .closeEnd = true};
    body.AddBoth(boot, body.detail == Far ? 6 : body.LimbSides());
    if (areHigh) AddAnkleCuff(body, &Tubes::AddBoth);
    if (body.detail > Middle) return;
    boot.rings = {across(0.060f, .010f, .002f, .002f),  across(0.054f, .010f, .028f, .009f),
                  across(0.02f, .010f, .040f, .0105f),  across(-0.04f, .010f, .039f, .0105f, Fine),
                  across(-0.11f, .010f, .046f, .0105f), across(-0.168f, .012f, .022f, .008f)};
    body.AddBoth(boot, body.detail == Fine ? 8 : 4);   // the sole
}

/// Where a point of a strong man lies, from where that of a normal one does. One field moves cloth and skin
/// alike, and ends before neck, hands and boots.
Vec3 Stronger(Vec3 p) {
    const float out = std::abs(p.x);
    const Vec3 ofArm = Vec3{0, p.y - 1.436f, p.z} * (0.11f * Ramp(out, 0.68f, 0.56f));
    const Vec3 ofLeg =
        Vec3{p.x - std::copysign(0.1f, p.x), 0, p.z} * (0.09f * Ramp(p.y, 0.12f, 0.3f) * Ramp(out, 0, 0.04f));
    const Vec3 ofTrunk = Vec3{p.x, 0, p.z} * (0.055f * Ramp(p.y, 1.50f, 1.42f));
    return p.y > 1.3f ? rt::Lerp(ofTrunk, ofArm, Ramp(out, 0.16f, 0.26f))
                      : rt::Lerp(ofLeg, ofTrunk, Ramp(p.y, 0.80f, 0.94f));
}

/// A woman's trunk has a form of its own; her limbs are a thin man's.
void SlimLimbs(rt::MeshData& mesh) {
    for (Vec3& p : mesh.positions)
        p -= Stronger(p) *
             (p.y > 1.3f ? 1.2f * Ramp(std::abs(p.x), 0.16f, 0.26f) : 0.7f * Ramp(p.y, 0.85f, 0.7f));
}

rt::MeshData WithBuilds(rt::MeshData mesh) {
    mesh.shapes = {ShapeOf(mesh, "strong", Stronger),
                   ShapeOf(mesh, "thin", [](Vec3 p) { return -Stronger(p); })};
    return mesh;
}

template <class Add>
rt::MeshData Built(Detail detail, Add add) {
    Tubes body(detail);
    add(body);
    return body.Finish();
}

void AddUniform(Tubes& body, bool isFemale, Arms arms) {
    AddShirt(body, isFemale, arms == Arms::InLongSleeves);
    AddShorts(body);
    AddSocks(body);
}

rt::MeshData BuildWoman(Detail detail, Arms arms) {
    rt::MeshData mesh = Built(detail, [&](Tubes& body) {
        AddUniform(body, true, arms);
        AddLegs(body);
        AddArms(body, arms);
        AddHands(body, 0);
        AddBoots(body, false);
    });
    SlimLimbs(mesh);
    return WithBuilds(std::move(mesh));
}

/// A training bib: a loose tube round the trunk and two straps. Its picture is the whole of its own texture.
rt::MeshData BuildVest(bool isFemale) {
    const auto texel = [](Vec3 p, bool) { return Vec2{512 + p.x * 2000, (1.56f - p.y) * 850}; };
    return WithBuilds(Built(Fine, [&](Tubes& body) {
        Tube trunk = TrunkTube(isFemale);
        trunk.rings.front().center.y = 1.0f;
        trunk.rings.back().reach.x = 0.15f;
        trunk.texel = texel;
        trunk.lift = 0.024f;   // a coarse shirt spans its hollows
        body.Add(trunk, body.TrunkSides());
        Tube straps = YokeTube(isFemale);
        straps.rings = {ArmRing(0.075f, .11f, .16f), ArmRing(0.12f, .1f, .16f), ArmRing(0.16f, .1f, .16f)};
        straps.texel = texel;
        straps.lift = 0.026f;
        body.AddBoth(straps, YokeSides(body));
    }));
}

/// A long coat, trousers and a cap in two patches of its own texture: cloth left, fur right.
rt::MeshData BuildChristmasSuit() {
    const auto cloth = Patch({256, 256}), fur = Patch({768, 256});
    return Built(Middle, [&](Tubes& body) {
        const auto add = [&](Vec3 along, Vec3 side, std::vector<Ring> rings, const auto& texel, auto bones,
                             bool isPair) {
            const Tube tube{.along = along,
                            .side = side,
                            .rings = std::move(rings),
                            .texel = texel,
                            .bones = bones,
                            .closeEnd = true};
            isPair ? body.AddBoth(tube, 10) : body.Add(tube, 14);
        };
        for (Tube tube : {TrunkTube(false), YokeTube(false)}) {
            tube.texel = cloth;
            tube.lift = 0.022f;
            body.Add(tube, 14);
        }
        add(Down, Left,
            {{{0, 1.0f, 0}, {.19f, .14f}}, {{0, 0.98f, 0}, {.215f, .16f}}, {{0, 0.89f, 0}, {.225f, .165f}}},
            fur, TrunkBones, false);
        add(Down, Left, {{{0, 0.92f, 0}, {.17f, .13f}}, {{0, 0.78f, 0}, {.06f, .09f}}}, cloth, TrunkBones,
            false);
        add(Left, Down,
            {ArmRing(0.2f, .096f, .1f), ArmRing(0.39f, .092f, .092f), ArmRing(0.47f, .07f, .07f),
             ArmRing(0.55f, .064f, .064f), ArmRing(0.68f, .05f, .05f)},
            cloth, ArmBones, true);
        add(Left, Down,
            {ArmRing(0.67f, .05f, .05f), ArmRing(0.68f, .06f, .06f), ArmRing(0.73f, .056f, .056f),
             ArmRing(0.74f, .034f, .04f), ArmRing(0.83f, .03f, .052f), ArmRing(0.91f, .02f, .036f)},
            fur, ArmBones, true);
        add(Down, Left,
            {LegRing(0.96f, .1f, .125f), LegRing(0.83f, .112f, .13f), LegRing(0.65f, .125f, .128f),
             LegRing(0.55f, .085f, .088f), LegRing(0.45f, .075f, .08f), LegRing(0.16f, .06f, .066f)},
            cloth, LegBones, true);
        add(Down, Left,
            {LegRing(0.19f, .06f, .066f), LegRing(0.18f, .07f, .078f), LegRing(0.10f, .056f, .07f, -.01f),
             LegRing(0.05f, .056f, .115f, -.05f), LegRing(0, .056f, .12f, -.055f)},
            fur, LegBones, true);
        add(Up, Left,
            {{AtHead(0, .05f, -.012f), {.076f, .096f}},
             {AtHead(0, .052f, -.012f), {.094f, .114f}},
             {AtHead(0, .09f, -.012f), {.09f, .108f}}},
            fur, HeadBones, false);
        add(Up, Left,
            {{AtHead(0, .09f, -.012f), {.08f, .098f}},
             {AtHead(0, .16f, -.03f), {.052f, .062f}},
             {AtHead(0, .23f, -.08f), {.008f, .008f}}},
            cloth, HeadBones, false);
    });
}

}   // namespace

NamedMeshes BuildBodyParts(Detail detail) {
    const auto uniform = [&](Arms arms) {
        return WithBuilds(Built(detail, [&](Tubes& body) { AddUniform(body, false, arms); }));
    };
    const auto skin = [&](Arms arms) {
        return WithBuilds(Built(detail, [&](Tubes& body) { AddLegs(body), AddArms(body, arms); }));
    };
    NamedMeshes parts = {
        {"uniform", uniform(Arms::Bare)},
        {"uniform_longsleeve", uniform(Arms::InLongSleeves)},
        {"skin", skin(Arms::Bare)},
        {"skin_sleeve", skin(Arms::Covered)},
        {"skin_leg", skin(Arms::InLongSleeves)},
        {"hand", Built(detail, [](Tubes& body) { AddHands(body, 0); })},
        {"glove", Built(detail, [](Tubes& body) { AddHands(body, 0.007f); })},
        {"shoes", Built(detail, [](Tubes& body) { AddBoots(body, false); })},
        {"shoes_highheel", Built(detail, [](Tubes& body) { AddBoots(body, true); })},
        {"bendai_L", Built(detail, [](Tubes& body) { AddAnkleCuff(body, &Tubes::AddLeft); })},
        {"bendai_R", Built(detail, [](Tubes& body) { AddAnkleCuff(body, &Tubes::AddRight); })},
        {"head", BuildHead(detail, false)},
        {"head_female", BuildHead(detail, true)},
        {"uniform_female", BuildWoman(detail, Arms::Bare)},
        {"uniform_female_sleeve", BuildWoman(detail, Arms::Covered)},
        {"uniform_female_longsleeve", BuildWoman(detail, Arms::InLongSleeves)},
    };
    for (auto& [name, mesh] : parts) mesh.uv2 = mesh.uv;   // some boots ask for the second set
    return parts;
}

NamedMeshes BuildOverclothes() {
    rt::MeshData armband = Built(Middle, [](Tubes& body) {
        body.AddLeft({.along = Left,
                      .side = Down,
                      .rings = {ArmRing(0.285f, .066f, .066f), ArmRing(0.287f, .083f, .083f),
                                ArmRing(0.345f, .084f, .084f), ArmRing(0.347f, .056f, .056f)},
                      .texel = Patch({}),
                      .bones = ArmBones},
                     14);
    });
    armband.shapes = {
        ShapeOf(armband, "strong", [](Vec3 p) { return Stronger(p) * -0.4f; }),   // only women's is shaped
        ShapeOf(armband, "thin", [](Vec3 p) { return Stronger(p) * -1.8f; })};
    return {{"Substitute_cloth", BuildVest(false)},
            {"Substitute_cloth_female", BuildVest(true)},
            {"captain_flag", std::move(armband)},
            {"christmas_suit", BuildChristmasSuit()}};
}

rt::MeshData BuildTrousers() {
    return Built(Fine, [](Tubes& body) {
        body.AddBoth({.along = Down,
                      .side = Left,
                      .rings = {LegRing(0.92f, .070f, .108f), LegRing(0.83f, .106f, .126f),
                                LegRing(0.74f, .119f, .126f), LegRing(0.65f, .126f, .126f),
                                LegRing(0.57f, .110f, .112f), LegRing(0.50f, .098f, .100f),
                                LegRing(0.44f, .090f, .093f), LegRing(0.33f, .080f, .086f, .008f),
                                LegRing(0.12f, .058f, .066f, .004f), LegRing(0.075f, .056f, .066f)},
                      .texel = Patch({}),
                      .bones = LegBones},
                     body.LimbSides());
    });
}

rt::MeshData BuildShadowBody() {
    Tubes body(Far);
    const auto add = [&](Vec3 along, Vec3 side, std::vector<Ring> rings, auto bones, int sides, bool isPair) {
        const Tube tube{.along = along,
                        .side = side,
                        .rings = std::move(rings),
                        .texel = Patch({}),
                        .bones = bones,
                        .closeEnd = true};
        isPair ? body.AddBoth(tube, sides) : body.Add(tube, sides);
    };
    add(Up, Left,
        {{{0, 0.84f, 0}, {.16f, .11f}},
         {{0, 0.96f, 0}, {.18f, .125f}},
         {{0, 1.16f, 0}, {.155f, .11f}},
         {{0, 1.40f, 0}, {.19f, .125f}},
         {{0, 1.49f, 0}, {.15f, .07f}},
         {{0, 1.52f, 0}, {.05f, .05f}}},
        TrunkBones, 8, false);
    add(Up, Left,
        {{{0, 1.48f, 0}, {.055f, .055f}},
         {{0, 1.56f, -.01f}, {.055f, .065f}},
         {{0, 1.62f, -.015f}, {.078f, .1f}},
         {{0, 1.71f, -.005f}, {.086f, .105f}},
         {{0, 1.765f, 0}, {.066f, .08f}},
         {{0, 1.79f, 0}, {.025f, .03f}}},
        HeadBones, 8, false);
    add(Left, Down,
        {ArmRing(0.14f, .075f, .085f), ArmRing(0.26f, .072f, .072f), ArmRing(0.378f, .073f, .073f),
         ArmRing(0.385f, .051f, .051f), ArmRing(0.53f, .046f, .046f), ArmRing(0.72f, .025f, .029f),
         ArmRing(0.80f, .024f, .044f), ArmRing(0.89f, .015f, .028f)},
        ArmBones, 6, true);
    add(Down, Left,
        {LegRing(0.95f, .075f, .11f), LegRing(0.80f, .098f, .112f), LegRing(0.655f, .108f, .11f),
         LegRing(0.65f, .075f, .077f), LegRing(0.50f, .058f, .062f), LegRing(0.35f, .059f, .066f),
         LegRing(0.10f, .038f, .043f), LegRing(0.05f, .045f, .1f, -.045f), LegRing(0, .045f, .115f, -.055f)},
        LegBones, 6, true);
    rt::MeshData mesh = body.Finish();
    mesh.normals.clear();
    mesh.uv.clear();
    return mesh;
}

}   // namespace content::figure
