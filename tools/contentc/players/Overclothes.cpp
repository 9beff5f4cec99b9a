/*
 * Builds the meshes worn over the body: a training bib for men and for women, a winter suit, the
 * captain's armband and long trousers. Each is a set of tubes, a tube being a row of rings along a
 * direction with a mapping to texels and the bones that move it. Built hands a Tubes collector to
 * a function that adds them, one at a time or as a pair for both sides. The bib and the coat start
 * from the body's own trunk and yoke tubes and lift them outwards, so a change to those tubes
 * changes these garments as well. Nothing is kept between calls.
 */
#include <utility>

#include "tools/contentc/players/Body.h"
#include "tools/contentc/players/BodyForm.h"

namespace content::figure {

using rt::Vec2;
using rt::Vec3;
using enum Detail;

namespace {

/// A training bib: a loose tube round the trunk and two straps. Its picture is the whole of its own texture.
rt::MeshData BuildVest(bool isFemale) {
    // A flat projection that leaves out z, so front and back share the same texels. The point x
    // 0.1, y 1.36 falls on texel (712, 170).
    const auto texel = [](Vec3 p, bool) { return Vec2{512 + p.x * 2000, (1.56f - p.y) * 850}; };
    return WithBuilds(Built(Fine, [&](Tubes& body) {
        Tube trunk = TrunkTube(isFemale);
        // The first ring is the hem, set at 1 m above the ground; the last is narrowed to meet the
        // straps.
        trunk.rings.front().center.y = 1.0f;
        trunk.rings.back().reach.x = 0.15f;
        trunk.texel = texel;
        trunk.lift = 0.024f;   // a coarse shirt spans its hollows
        body.Add(trunk, body.TrunkSides());
        Tube straps = YokeTube(isFemale);
        // Replaces the yoke's rings by three close to the neck, so that it ends as a strap instead
        // of running on to the arm.
        straps.rings = {ArmRing(0.075f, .11f, .16f), ArmRing(0.12f, .1f, .16f), ArmRing(0.16f, .1f, .16f)};
        straps.texel = texel;
        // 2 mm more than the trunk, which keeps the two surfaces apart where they overlap.
        straps.lift = 0.026f;
        body.AddBoth(straps, YokeSides(body));
    }));
}

/// A long coat, trousers and a cap in two patches of its own texture: cloth left, fur right.
rt::MeshData BuildChristmasSuit() {
    const auto cloth = Patch({256, 256}), fur = Patch({768, 256});
    return Built(Middle, [&](Tubes& body) {
        // A pair is added on both sides with 10 sides to each tube, a single piece with 14. The
        // far end is closed, which finishes the hands, the feet and the tip of the cap.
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
        // The coat's body. The loop holds copies, so the new mapping and lift stay here.
        for (Tube tube : {TrunkTube(false), YokeTube(false)}) {
            tube.texel = cloth;
            tube.lift = 0.022f;
            body.Add(tube, 14);
        }
        // The fur hem. Its first ring is narrower than the second, which draws the upper edge in
        // towards the coat and leaves no open rim.
        add(Down, Left,
            {{{0, 1.0f, 0}, {.19f, .14f}}, {{0, 0.98f, 0}, {.215f, .16f}}, {{0, 0.89f, 0}, {.225f, .165f}}},
            fur, TrunkBones, false);
        // Fills the gap between the trouser legs, tapering from 0.17 to 0.06 as it goes down from
        // the hem.
        add(Down, Left, {{{0, 0.92f, 0}, {.17f, .13f}}, {{0, 0.78f, 0}, {.06f, .09f}}}, cloth, TrunkBones,
            false);
        add(Left, Down,
            {ArmRing(0.2f, .096f, .1f), ArmRing(0.39f, .092f, .092f), ArmRing(0.47f, .07f, .07f),
             ArmRing(0.55f, .064f, .064f), ArmRing(0.68f, .05f, .05f)},
            cloth, ArmBones, true);
        // Cuff and mitten in one. It begins at 0.67, just inside the sleeve that ends at 0.68,
        // then steps out by 0.01 to stand proud of the cloth.
        add(Left, Down,
            {ArmRing(0.67f, .05f, .05f), ArmRing(0.68f, .06f, .06f), ArmRing(0.73f, .056f, .056f),
             ArmRing(0.74f, .034f, .04f), ArmRing(0.83f, .03f, .052f), ArmRing(0.91f, .02f, .036f)},
            fur, ArmBones, true);
        add(Down, Left,
            {LegRing(0.96f, .1f, .125f), LegRing(0.83f, .112f, .13f), LegRing(0.65f, .125f, .128f),
             LegRing(0.55f, .085f, .088f), LegRing(0.45f, .075f, .08f), LegRing(0.16f, .06f, .066f)},
            cloth, LegBones, true);
        // The boots start at 0.19, above the end of the trousers at 0.16, so the joint stays
        // covered when the leg bends.
        add(Down, Left,
            {LegRing(0.19f, .06f, .066f), LegRing(0.18f, .07f, .078f), LegRing(0.10f, .056f, .07f, -.01f),
             LegRing(0.05f, .056f, .115f, -.05f), LegRing(0, .056f, .12f, -.055f)},
            fur, LegBones, true);
        add(Up, Left,
            {{AtHead(0, .05f, -.012f), {.076f, .096f}},
             {AtHead(0, .052f, -.012f), {.094f, .114f}},
             {AtHead(0, .09f, -.012f), {.09f, .108f}}},
            fur, HeadBones, false);
        // The crown starts within the fur brim, 0.08 against 0.09, and shrinks almost to a point
        // while its centre moves along z from -0.012 to -0.08.
        add(Up, Left,
            {{AtHead(0, .09f, -.012f), {.08f, .098f}},
             {AtHead(0, .16f, -.03f), {.052f, .062f}},
             {AtHead(0, .23f, -.08f), {.008f, .008f}}},
            cloth, HeadBones, false);
    });
}

}   // namespace

NamedMeshes BuildOverclothes() {
    // On the left arm alone. The radius jumps from 0.066 to 0.083 within 2 mm and back at the
    // other end, which gives the band visible edges.
    rt::MeshData armband = Built(Middle, [](Tubes& body) {
        body.AddLeft({.along = Left,
                      .side = Down,
                      .rings = {ArmRing(0.285f, .066f, .066f), ArmRing(0.287f, .083f, .083f),
                                ArmRing(0.345f, .084f, .084f), ArmRing(0.347f, .056f, .056f)},
                      .texel = Patch({}),
                      .bones = ArmBones},
                     14);
    });
    // Made from the finished mesh, so this has to come after Built and before the band is moved
    // out below. Both shapes run against the offset that Stronger gives, "thin" 4.5 times as far
    // as "strong".
    armband.shapes = {
        ShapeOf(armband, "strong", [](Vec3 p) { return Stronger(p) * -0.4f; }),   // only women's is shaped
        ShapeOf(armband, "thin", [](Vec3 p) { return Stronger(p) * -1.8f; })};
    return {{"Substitute_cloth", BuildVest(false)},
            {"Substitute_cloth_female", BuildVest(true)},
            {"captain_flag", std::move(armband)},
            {"christmas_suit", BuildChristmasSuit()}};
}

// Rings follow the direction of the tube, so their heights must fall from the hip at 0.92 to the
// ankle at 0.075. They are widest at 0.65 and narrow from there on.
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

}   // namespace content::figure
