/*
 * Draws the surroundings of a ground from its file: rows of houses, trees and the like, floodlight
 * masts in the corners, and a fence behind the boards. AddRow walks along one side and calls a
 * draw function for each piece, whose answer, the width, helps to set the next place. All pieces
 * of a row share one mesh, while lit windows of all rows go to `ground.windows`, which gets its
 * glowing material later. Rows and fence posts end up among the joined props, masts among what may
 * hide, and the wire in a root of its own.
 */
#include <cmath>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Random.h"
#include "tools/contentc/grounds/Ground.h"

// What stands round a ground: flats in inks of their own, lit from the left like the players.

using rt::Vec2;
using rt::Vec3;

namespace content {
namespace {

/// What one piece of scenery is drawn with. It begins at x = 0 and answers how wide it is.
struct Easel {
    // A copy for each piece, so the small steps forward between shapes start afresh with every
    // piece. The mesh behind it is shared by the row.
    Flat flat;
    MeshBuilder& windows;
    // Shared by the row and drawn from in turn: one more draw in a piece changes all pieces after
    // it.
    rt::Random& random;
    int number;   // in its row
};

void AddWindows(Easel& easel, float width, float height, rt::Color ink) {
    // Lies a little before the wall and writes to the mesh that is lit at night.
    Flat panes = easel.flat.Into(easel.windows);
    // Storeys are 2.3 apart, and the last must begin more than 1.2 below the eaves. A height of 6
    // gives rows at 1.5 and 3.8, since 6.1 is past 4.8.
    for (float y = 1.5f; y < height - 1.2f; y += 2.3f)
        for (const float x : {0.27f, 0.73f})
            (easel.random.Int(0, 4) ? panes : easel.flat).Box(ink, width * x - 0.45f, y, 0.9f, 1.3f);
}

// A gabled front with a strip of shade on its right. The order of the shapes is their depth, so
// the chimney comes first and shows only where it rises above the roof.
float DrawHouse(Easel easel) {
    constexpr Ink walls[] = {inks::Paper, inks::Flare,  inks::Chalk, inks::Orange,
                             inks::Straw, inks::Claret, inks::Rose};
    const Ink wall = walls[easel.number % std::size(walls)];
    const float width = easel.random.Float(5.5f, 7), height = easel.random.Float(5.2f, 6.6f),
                peak = height + 2.6f;
    Flat& flat = easel.flat;
    flat.Box(inks::Claret.shade, width * 0.72f, height, 0.7f, 3.1f);
    flat.Shape(wall.color, {{0, 0}, {0, height}, {width / 2, peak}, {width, height}, {width, 0}});
    flat.Shape(wall.shade, {{width - 0.7f, 0}, {width - 0.7f, height}, {width, height}, {width, 0}});
    // The roof's edges overhang the walls by a quarter of a metre and meet at the peak.
    for (const float end : {-0.25f, width + 0.25f})
        flat.Bar(inks::Plum.color, {end, height - 0.2f}, {width / 2, peak}, 0.5f);
    // Spaced over a little less than the full width, which moves them away from the shaded strip.
    AddWindows(easel, width - 0.6f, height, inks::Plum.color);
    return width;
}

/// Tall and dark, so that it stands against any sky.
float DrawTownHouse(Easel easel) {
    const float width = easel.random.Float(4.5f, 6.5f), height = easel.random.Float(6, 11),
                peak = height + 2.4f;
    const rt::Color ink = easel.number % 2 ? inks::Plum.color : inks::Night.color;
    easel.flat.Box(ink, width * 0.15f, height, 0.8f, 3);
    easel.flat.Shape(ink, {{0, 0}, {0, height}, {width / 2, peak}, {width, height}, {width, 0}});
    // Windows that stay dark are drawn in this ink on the wall itself; the others take it along
    // into the windows' mesh.
    AddWindows(easel, width, height, inks::Stone.shade);
    return width;
}

float DrawTree(Easel easel) {
    Flat& flat = easel.flat;
    const float size = easel.random.Float(1.9f, 2.7f);
    const bool isPoplar = easel.number % 3 == 1;
    // The crown's lowest point is at 2 whatever its size. A size of 2 gives a round tree a middle
    // at 4, and a poplar, with a radius of 3.2 upwards, one at 5.2.
    const Vec2 radii = isPoplar ? Vec2{size * 0.55f, size * 1.6f} : Vec2{size, size}, middle{0, 2 + radii.y};
    flat.Bar(inks::Night.color, {0, 0}, middle, 0.45f, 0.3f);
    flat.Round(inks::Bottle.color, middle, radii, 16);
    // The lit part sits up and to the left. Its shift of about 0.28 and its size of 0.71 add up to
    // 0.99 of the crown, so it just fits.
    flat.Round(inks::Pitch.color, middle + radii * Vec2{-0.2f, 0.2f}, radii * 0.71f, 12);
    // Drawn about x = 0 and without a width of its own: the row's "apart" alone sets the distance
    // to the next.
    return 0;
}

float DrawHedge(Easel easel) {
    const float height = easel.random.Float(1.9f, 2.5f);
    easel.flat.Shape(
        easel.number % 2 ? inks::Bottle.color : inks::Bottle.shade,
        {{0, 0}, {0, height - 0.5f}, {0.8f, height}, {7.2f, height}, {8, height - 0.5f}, {8, 0}});
    // A tenth less than is drawn, so that neighbours overlap and leave no gap.
    return 7.9f;
}

float DrawWaterTower(Easel easel) {
    Flat& flat = easel.flat;
    for (const float side : {-1.f, 1.f}) {
        flat.Bar(inks::Plum.color, {side * 2.6f, 0}, {side * 1.6f, 11}, 0.3f);
        // Each brace runs from one leg at a height of 6 to the top of the other.
        flat.Bar(inks::Plum.color, {side * 2.1f, 6}, {side * -1.6f, 11}, 0.16f);
    }
    flat.Box(inks::Chalk.color, -2.4f, 11, 4.8f, 3.2f);
    flat.Box(inks::Chalk.shade, 1.2f, 11, 1.2f, 3.2f);
    flat.Box(inks::Flare.color, -2.4f, 12.1f, 4.8f, 0.9f);
    flat.Shape(inks::Plum.color, {{-2.8f, 14.2f}, {0, 15.8f}, {2.8f, 14.2f}});
    return 0;
}

float DrawSpire(Easel easel) {
    easel.flat.Shape(inks::Plum.color, {{-2.4f, 0}, {-2.4f, 16}, {0, 28}, {2.4f, 16}, {2.4f, 0}});
    // Drawn into the windows' mesh only, so it lights up with them at night.
    easel.flat.Into(easel.windows).Round(inks::Paper.color, {0, 13.6f}, {1.2f, 1.2f});
    return 0;
}

float DrawChimney(Easel easel) {
    easel.flat.Bar(inks::Plum.color, {0, 0}, {0, 19}, 2.2f, 1.2f);
    // At 16.4 the shaft is about 0.67 wide to each side, so the band stands out by 0.05.
    easel.flat.Box(inks::Paper.shade, -0.72f, 16.4f, 1.44f, 0.6f);
    return 0;
}

float DrawPalm(Easel easel) {
    Flat& flat = easel.flat;
    const float height = easel.random.Float(6, 8),
                lean = (easel.number % 2 ? 1.f : -1.f) * easel.random.Float(0.6f, 1.6f);
    // The lean grows with the square of the height, so the trunk leaves the ground upright and
    // bends more towards the crown.
    const auto trunk = [&](float part) { return Vec2{lean * part * part, height * part}; };
    // Each piece covers a quarter of the trunk and 0.01 more, which closes the joints along the
    // bend. The widths taper from piece to piece.
    for (float piece = 0; piece < 4; ++piece)
        flat.Bar(std::fmod(piece, 2.f) ? inks::Claret.shade : inks::Plum.color, trunk(piece / 4),
                 trunk(piece / 4 + 0.26f), 0.5f - piece * 0.06f, 0.46f - piece * 0.06f);
    const Vec2 crown = trunk(1);
    for (const Vec2 reach : {Vec2{2.3f, -1.5f},
                             {-2.2f, -1.6f},
                             {3.1f, -0.1f},
                             {-3.1f, -0.3f},
                             {2.1f, 1.4f},
                             {-2.3f, 1.2f},
                             {-0.4f, 2}}) {
        // At right angles to the frond, with the sign chosen so that it points up on both sides:
        // {2.3, -1.5} gives {0.45, 0.69}, and {-2.2, -1.6} gives {-0.48, 0.66}.
        const Vec2 bend = Vec2{-reach.y, reach.x} * std::copysign(0.3f, reach.x);   // a frond arches
        // The underside curves inwards, so the outline is not convex. It begins at the inner point
        // of that curve, from which the fan reaches every other corner without leaving the frond.
        flat.Shape(reach.x < 0 ? inks::Pitch.color : inks::Bottle.color,
                   {crown + reach * 0.5f + bend * 0.25f, crown, crown + reach * 0.25f + bend * 0.8f,
                    crown + reach * 0.65f + bend * 0.95f, crown + reach});
    }
    return 0;
}

constexpr Ink SeasideInks[] = {inks::Flare, inks::Royal, inks::Orange, inks::Teal};

float DrawParasol(Easel easel) {
    Flat& flat = easel.flat;
    flat.Bar(inks::Night.color, {0, 0}, {0.4f, 3.1f}, 0.08f);
    // Half an ellipse from 2.2 up to 3, in front of the pole, whose tip at 3.1 still shows above
    // it.
    flat.Round(SeasideInks[easel.number % 4].color, {0.33f, 2.2f}, {1.6f, 0.8f}, 8, 0, 180);
    flat.Round(inks::Chalk.color, {0.33f, 2.2f}, {0.6f, 0.8f}, 6, 0, 180);
    return 0;
}

float DrawHut(Easel easel) {
    Flat& flat = easel.flat;
    flat.Shape(SeasideInks[easel.number % 4].color, {{0, 0}, {0, 2.8f}, {1.6f, 4}, {3.2f, 2.8f}, {3.2f, 0}});
    flat.Box(inks::Chalk.color, 1.1f, 0, 1, 2.3f);
    for (const float end : {-0.2f, 3.4f}) flat.Bar(inks::Chalk.color, {end, 2.65f}, {1.6f, 4}, 0.22f);
    // A metre more than the walls, which leaves a gap between huts.
    return 4.2f;
}

float DrawSail(Easel easel) {
    easel.flat.Shape(inks::Night.color, {{-2, 0.7f}, {2.3f, 0.7f}, {1.6f, 0}, {-1.6f, 0}});
    easel.flat.Shape(inks::Chalk.color, {{-1.9f, 1}, {0.2f, 6}, {0.2f, 1}});
    // Only the first three of the seaside inks come up here.
    easel.flat.Shape(SeasideInks[easel.number % 3].color, {{0.45f, 1}, {0.45f, 5.2f}, {2.1f, 1}});
    return 0;
}

float DrawLighthouse(Easel easel) {
    Flat& flat = easel.flat;
    flat.Shape(inks::Plum.color, {{-16, 0}, {-7, 3.2f}, {4, 3.6f}, {9, 0}});
    // Five rings in turn chalk and flare. Each ends as wide as the next begins, 3.9 after the
    // first, and the last ends at 17.4, where the lantern stands.
    for (float ring = 0; ring < 5; ++ring)
        flat.Bar(std::fmod(ring, 2.f) ? inks::Flare.color : inks::Chalk.color, {0, 3.4f + ring * 2.8f},
                 {0, 6.2f + ring * 2.8f}, 4.2f - ring * 0.3f, 3.9f - ring * 0.3f);
    flat.Box(inks::Straw.color, -1, 17.4f, 2, 1.8f);
    flat.Box(inks::Night.color, -1.9f, 17.1f, 3.8f, 0.5f);
    flat.Shape(inks::Night.color, {{-1.6f, 19.1f}, {0, 20.8f}, {1.6f, 19.1f}});
    return 0;
}

/// From "from" to "to", side by side or "apart"; without "to" a single one.
void AddRow(Ground& ground, const Node& row) {
    static const std::map<std::string, float (*)(Easel)> kinds = {{"houses", DrawHouse},
                                                                  {"town", DrawTownHouse},
                                                                  {"trees", DrawTree},
                                                                  {"hedge", DrawHedge},
                                                                  {"waterTower", DrawWaterTower},
                                                                  {"spire", DrawSpire},
                                                                  {"chimney", DrawChimney},
                                                                  {"palms", DrawPalm},
                                                                  {"parasols", DrawParasol},
                                                                  {"huts", DrawHut},
                                                                  {"sails", DrawSail},
                                                                  {"lighthouse", DrawLighthouse}};
    // An unknown kind or side throws before anything is drawn.
    const std::string what = row.at("what");
    if (!kinds.contains(what)) throw rt::Error("no scenery is called " + what);
    const GroundSide side = GroundSide::Named(row.at("side"));
    MeshBuilder mesh;
    // The seed depends only on how many props came before, so the same file gives the same row
    // again, while rows of one ground differ.
    rt::Random random(ground.props.size() + 1);
    const float from = row.at("from"), behind = row.at("behind");
    int number = 0;
    // The test is on where a piece begins, so the last may reach past "to". Without "to" the loop
    // ends after one piece.
    for (float x = from; x <= row.value("to", from); ++number) {
        // Every second piece stands half a metre further back, so that neighbours which overlap do
        // not lie in one plane.
        const Flat flat(mesh, side.At(x, behind + static_cast<float>(number % 2) * 0.5f), side.back);
        // Moves on by the width or by "apart", whichever is larger. Many kinds answer 0, so
        // "apart" must be above zero for them, or the loop would not end; left out, it is 1. Huts
        // then stand 4.2 apart and trees 1.
        x += std::max(kinds.at(what)({flat, ground.windows, random, number}), row.value("apart", 1.f));
    }
    // The number of props so far keeps the names of two rows of the same kind distinct.
    ground.props.push_back(
        ground.Shown(rt::Format("{0}_{1}", what, ground.props.size()), mesh, ground.standMaterial));
}

/// In the four corners, each looking at the centre spot.
void AddMasts(Ground& ground, const Node& masts) {
    const float height = masts.at("height");
    const std::string lit =
        ground.Material("floodlight", "Pitchcraft/Stadium Diffuse", {{"_Color", ToNode(inks::Chalk.color)}},
                        {{"keywords", {"GLOWS"}}});
    // Number 2 follows the two groups of AddNightLights. Unlike those, the masts are lit in the
    // rain as well.
    ground.status["mats2"] = {ground.standMaterial, lit, lit};
    int number = 0;
    for (const Vec2 corner : {Vec2{1, 1}, {1, -1}, {-1, -1}, {-1, 1}}) {
        const Vec3 foot{corner.x * masts.at("at").at(0).get<float>(), 0,
                        corner.y * masts.at("at").at(1).get<float>()};
        MeshBuilder steel, lamps;
        // The foot seen from the centre spot is also the way back. Flat normalises it, and with a
        // y of 0 the sheet stands upright.
        Flat flat(steel, foot, foot);
        // A point on the left or right leg, which run from 2 out at the foot to 0.6 at the top.
        const auto leg = [&](float side, float part) {
            return Vec2{side * rt::Lerp(2, 0.6f, part), height * part};
        };
        for (const float side : {-1.f, 1.f})
            flat.Bar(inks::Plum.color, leg(side, 0), leg(side, 1), 0.42f, 0.3f);
        // The side flips with each rung, so every brace starts where the last one ended and the
        // nine make one zigzag.
        for (float rung = 0, side = 1; rung < 9; ++rung, side = -side)
            flat.Bar(inks::Plum.color, leg(side, rung / 9), leg(-side, (rung + 1) / 9), 0.2f);
        flat.Shape(
            inks::Plum.color,
            {{-3.9f, height - 0.3f}, {-3.3f, height + 4.3f}, {3.9f, height + 4.3f}, {3.3f, height - 0.3f}});
        Flat glass = flat.Into(lamps);
        // Fifteen panes, 1.3 apart. Each row shifts by 0.19 to follow the slant of the panel.
        for (float row = 0; row < 3; ++row)
            for (float column = 0; column < 5; ++column)
                glass.Box(inks::Paper.color, column * 1.3f - 3.3f + row * 0.19f, height + 0.2f + row * 1.3f,
                          1, 1);

        const std::string name = rt::Format("mast_{0}", ++number);
        const Vec3 middle = foot + Vec3{0, height / 2, 0};
        Node mast = ground.Shown(name, steel, ground.standMaterial, middle);
        mast["children"].push_back(ground.Shown(name + "_lamps", lamps, ground.standMaterial, middle));
        // As a child the lamps already move with the mast; a position of their own would shift
        // them twice.
        mast["children"].back().erase("position");
        // Spells out where AddProps will put the mast, under the root "hiding", so it depends on
        // that name.
        ground.status["objects2"].push_back(rt::Format("/hiding/{0}/{0}_lamps", name));
        ground.AddHiding(mast, {foot - Vec3{3, 0, 3}, foot + Vec3{3, height + 4.3f, 3}});
    }
}

/// Posts stay; the wire is for devices that can afford it, and gives way to a near camera.
void AddFence(Ground& ground, float height) {
    constexpr float behind = 0.3f, mesh = 0.7f;
    const std::string wire = ground.Material("fence", "Pitchcraft/Threads",
                                             {{"_Color", ToNode(inks::Night.color)}, {"_Mesh", 0.14}});
    MeshBuilder posts;
    Node fence = ComponentNode("fence_net", {{"type", "HideOnNearByCamera"}});
    for (const GroundSide& side : GroundSides) {
        // Half the side reaches as far as the fence of the next side stands back, so they meet at
        // the corners: north stands at 60.5 and runs to 41.5, east the other way round. Bays come
        // out near 5.2 wide: 41.5 / 2.6 rounds to 16.
        const float half = side.halfLength + behind, bays = std::round(half / 2.6f);
        Flat flat(posts, side.At(0, behind), side.back);
        flat.Bar(inks::Night.color, {-half, height}, {half, height}, 0.07f);
        for (float post = 0; post <= bays; ++post) {
            // Runs from -half at the first post to +half at the last.
            const float x = half * (2 * post / bays - 1);
            flat.Bar(inks::Night.color, {x, 0}, {x, height + 0.15f}, 0.1f);
        }
        rt::MeshData lines;
        lines.shape = rt::MeshData::Shape::Lines;
        const float rise = height - BoardHeight;
        // Two crossing diagonals per step, both at 45 degrees because they go as far along as they
        // go up. Stopping at `half - rise` keeps their far ends from passing the corner. The
        // height must be above that of the boards, where the wire begins.
        for (float x = -half; x < half - rise; x += mesh)
            for (const Vec2 end :
                 {Vec2{x, BoardHeight}, {x + rise, height}, {x, height}, {x + rise, BoardHeight}}) {
                // Corners are not shared: each pair in a row is one line.
                lines.indexes.push_back(static_cast<uint32_t>(lines.positions.size()));
                lines.positions.push_back(side.At(end.x, behind, end.y));
            }
        const std::string name = rt::Format("wire_{0}", side.name);
        fence["children"].push_back(MeshNode(name, ground.Mesh(name, lines), wire));
        // The component finds the wires by the names of its children.
        fence["components"][0]["_objs"].push_back(name);
    }
    // A root of its own, because props are joined and cannot be hidden. The posts do go there.
    ground.roots.push_back(fence);
    ground.props.push_back(ground.Shown("fence", posts, ground.standMaterial));
}

}   // namespace

// Each of the three entries may be left out of the file. The rows come first, and in the order of
// the file, since each takes its seed and name from the props before it.
void AddScenery(Ground& ground) {
    for (const Node& row : ground.source.value("scenery", Node::array())) AddRow(ground, row);
    if (ground.source.contains("masts")) AddMasts(ground, ground.source.at("masts"));
    if (ground.source.contains("fence")) AddFence(ground, ground.source.at("fence"));
}

}   // namespace content
