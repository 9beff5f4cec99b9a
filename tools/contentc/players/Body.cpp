/*
 * Builds the meshes of players from tubes: rings of given size along an axis, with functions that
 * say which texel and which bones a point gets. Each piece of clothing or body is added to a
 * shared Tubes, with less in it as `detail` gets coarser, and BuildBodyParts gathers the pieces
 * into named meshes. Many tubes are left open where another covers them, so the heights and radii
 * of neighbours depend on each other. A woman's body is one mesh apart from her head, and
 * BuildShadowBody makes a plain form with positions and bones only.
 */
#include "tools/contentc/players/Body.h"

#include <algorithm>
#include <cmath>

#include "tools/contentc/players/BodyForm.h"
#include "tools/contentc/players/Sheet.h"

namespace content::figure {

using rt::Vec2;
using rt::Vec3;
using enum Detail;

namespace {

// Short sleeves on bare arms; short sleeves over arms in the trim's ink; long sleeves, which leave
// no arm to draw.
enum class Arms { Bare, Covered, InLongSleeves };

/// A limb with elbow or knee; `lower` is the bone that begins there. Skin that follows two bones goes flat as
/// they bend, which shows from near. So the fine limb is two stiff parts, and the upper ends in a ball.
void AddJointed(Tubes& body, const Tube& limb, Bone lower, int sides) {
    if (body.detail != Fine) return body.AddBoth(limb, sides);
    const Vec3 pivot = Rig[lower].position;
    // The limb is cut at the ring nearest to the bone's origin, so it needs a ring close to its
    // elbow or knee.
    const auto joint = std::ranges::min_element(
        limb.rings, {}, [pivot](const Ring& ring) { return rt::Length(ring.center - pivot); });
    // Puts `own` wherever `other` stood in the weights, so a part has no share in the bone beyond
    // the joint and stays stiff. The functions refer to `limb`, which has to live until both parts
    // are added.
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
    // Half a ball beyond the pivot: at angle 0 a full ring on the pivot, at 1.35 a ring of 0.22
    // radii, 0.98 radii further on, which closeEnd then shuts. A bent joint shows this ball and no
    // gap.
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

void AddSleeves(Tubes& body, bool isFemale, bool areLong) {
    // Starts from the yoke's tube and replaces its rings, texel and bones; the axis and the number
    // of sides stay, so sleeve and yoke fit.
    Tube sleeve = YokeTube(isFemale);
    sleeve.texel = [](Vec3 p, bool isFront) { return sheet::OnSleeve(p, isFront, false); };
    sleeve.bones = ArmBones;
    // A long sleeve changes tube here: `end` is the last ring of this one and the first of the
    // next, with the same number of sides, so the two meet.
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
    // One step more than there are sides: the last point repeats the first and closes the ring.
    for (int i = 0; i <= sides; ++i) {
        const float turn = 2 * Pi * static_cast<float>(i) / static_cast<float>(sides);
        for (const bool isOuter : {false, true}) {
            const float radius = isOuter ? 0.081f : isFemale ? 0.046f : 0.054f;
            // Each point starts inside the chest at 1.42 and goes up to where the shirt's form
            // ends there. The outer edge then lies 0.003 above the cloth, the inner one 0.011, so
            // the collar stands up towards the neck.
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
    // The inside of the hem, to be seen from below: from the edge at 0.946 it narrows upwards to
    // 0.99.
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
    // These run up while the seat runs down, so OnShorts can take the flag as it comes, and the
    // seat has to turn it round. The legs reach up to 0.98 beside the seat but follow the leg
    // bones.
    body.AddBoth({.along = Up,
                  .side = Left,
                  .rings = {ring(0.655f, .110f, .103f, .110f), ring(0.74f, .105f, .100f, .111f, Middle),
                            ring(0.83f, .098f, .096f, .113f), ring(0.90f, .088f, .084f, .112f, Middle),
                            ring(0.98f, .070f, .064f, .092f)},
                  .texel = sheet::OnShorts,
                  .bones = LegBones},
                 body.LimbSides());
    // Closes the view up the leg: from the hem it narrows to .066, less than the thigh's .075, and
    // so ends within the skin.
    if (body.detail <= Middle)
        body.AddBoth({.along = Down,
                      .side = Left,
                      .rings = {ring(0.656f, .110f, .102f, .109f), ring(0.70f, .102f, .066f, .068f)},
                      .texel = Patch(sheet::InsidePatch),
                      .bones = LegBones},
                     body.LimbSides());
}

void AddSocks(Tubes& body) {
    // The first two rings are 0.002 apart in height and make the rim: .048 lies inside the calf,
    // .060 outside. The step from 0.402 to 0.400 is the lower edge of the cuff. The foot end stays
    // open at 0.05, within the boot.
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
    // From 0.76, under the shorts that end at 0.655, down to 0.41, inside the sock that begins at
    // 0.44: both open ends are hidden. If a garment gets shorter, these rings have to follow.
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
    // `padding` widens the palm on every side: a half height of .024 becomes .031 in a glove of
    // 0.007. The wrist's ring is not padded and still meets the arm.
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
    // With fingers to come, the palm ends at their roots, at 0.84. Otherwise it goes on to 0.895
    // and stands for the fingers as well.
    if (body.detail == Fine)
        hand.rings.insert(hand.rings.end(),
                          {palm(0.772f, 1.433f, .026f, .042f), palm(0.812f, 1.433f, .022f, .047f),
                           palm(0.84f, 1.431f, .014f, .042f)});
    else
        hand.rings.insert(hand.rings.end(),
                          {palm(0.785f, 1.434f, .023f, .044f, Far),
                           palm(0.845f, 1.424f, .021f, .042f, Middle), palm(0.895f, 1.406f, .015f, .031f)});
    body.AddBoth(hand, body.LimbSides());
    if (padding > 0)   // a glove's cuff stands off the wrist
        body.AddBoth({.along = Left,
                      .side = Down,
                      .rings = {ArmRing(0.668f, .030f, .033f), ArmRing(0.670f, .043f, .047f),
                                ArmRing(0.727f, .035f, .040f), ArmRing(0.729f, .024f, .028f)},
                      .texel = sheet::OnHand,
                      .bones = ArmBones},
                     body.LimbSides());

    // At ease fingers curl, the outer ones most: straight ones make a blade of the hand.
    const auto finger = [&](Vec3 from, Vec3 way, float length, float radius, float curl) {
        // `onwards` is the way after the bend, turned down by `curl`. The knuckle is at half the
        // length: a finger of 0.082 goes 0.041 straight and about 0.043 further after it. The
        // tube's axis lies halfway between both ways, so the rings suit either part.
        const Vec3 along = rt::Normalized(way), onwards = rt::Normalized(along + Down * curl);
        const Vec3 knuckle = from + along * (length * 0.5f);
        const Vec2 thick{radius + padding * 0.6f, radius + padding * 0.6f};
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
    // From the thumb's side across in steps of 0.0205: roots at z = -0.031, -0.0105, 0.01 and
    // 0.0305. The ways fan out from -0.195 to 0.195, and the curl grows from 0.45 to 0.9.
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
    // From the heel at z = 0.06 to the toe at -0.174. The heel starts with a ring of .002, nearly
    // a point; the toe is shut by closeEnd. The whole boot follows the foot bone alone and stays
    // stiff.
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
    // Only the rings change; texel, bones and axis are still the boot's. A half height of .0105
    // round y = .010 makes a slab from about 0 to 0.02.
    boot.rings = {across(0.060f, .010f, .002f, .002f),  across(0.054f, .010f, .028f, .009f),
                  across(0.02f, .010f, .040f, .0105f),  across(-0.04f, .010f, .039f, .0105f, Fine),
                  across(-0.11f, .010f, .046f, .0105f), across(-0.168f, .012f, .022f, .008f)};
    body.AddBoth(boot, body.detail == Fine ? 8 : 4);   // the sole
}

/// A woman's trunk has a form of its own; her limbs are a thin man's.
void SlimLimbs(rt::MeshData& mesh) {
    // Subtracts a share of the offset that Stronger gives. Above 1.3 the share grows with the
    // distance from the middle, between 0.16 and 0.26, for the arms; lower down it grows from 0.85
    // to 0.7, for the legs. The trunk between keeps its form.
    for (Vec3& p : mesh.positions)
        p -= Stronger(p) *
             (p.y > 1.3f ? 1.2f * Ramp(std::abs(p.x), 0.16f, 0.26f) : 0.7f * Ramp(p.y, 0.85f, 0.7f));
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
    // Before WithBuilds, so that it starts from her own limbs.
    SlimLimbs(mesh);
    return WithBuilds(std::move(mesh));
}

}   // namespace

NamedMeshes BuildBodyParts(Detail detail) {
    const auto uniform = [&](Arms arms) {
        return WithBuilds(Built(detail, [&](Tubes& body) { AddUniform(body, false, arms); }));
    };
    // In long sleeves AddArms adds nothing, so skin_leg is legs alone. AddUniform makes no
    // difference between Bare and Covered, so three skins need only two uniforms.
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

rt::MeshData BuildShadowBody() {
    Tubes body(Far);
    // The tubes only have to overlap, not to meet ring by ring: the head begins at 1.48, below the
    // trunk's top at 1.52, and the arms at 0.14, inside a chest .19 wide.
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
    // Clothes are part of the outline: the step between 0.655 and 0.65 is the end of the shorts.
    // The last rings shift along z to make the foot.
    add(Down, Left,
        {LegRing(0.95f, .075f, .11f), LegRing(0.80f, .098f, .112f), LegRing(0.655f, .108f, .11f),
         LegRing(0.65f, .075f, .077f), LegRing(0.50f, .058f, .062f), LegRing(0.35f, .059f, .066f),
         LegRing(0.10f, .038f, .043f), LegRing(0.05f, .045f, .1f, -.045f), LegRing(0, .045f, .115f, -.055f)},
        LegBones, 6, true);
    rt::MeshData mesh = body.Finish();
    // Positions and bones remain; the texels asked of Patch({}) are thrown away here.
    mesh.normals.clear();
    mesh.uv.clear();
    return mesh;
}

}   // namespace content::figure
