/*
 * Builds what surrounds a ground: the sky walls with their ceiling, the floor outside the grass
 * and, where wanted, a sea. AddSky lays the floor first, then goes round the sides and draws the
 * layers of each wall into shared meshes through SkyWall::On, so that all layers agree in place
 * and scale. Each mesh then becomes one object, and the list it is pushed to ties it to the ground
 * itself, to day, night or rain. One random generator runs through all walls, so an added or
 * dropped draw changes everything drawn after it.
 */
#include <cmath>

#include "runtime/core/Error.h"
#include "runtime/core/Random.h"
#include "tools/contentc/grounds/Ground.h"

// A ground stands in a room whose walls are the sky. They rise right behind it, so that its outline is seen
// against flat ink even from above.

using rt::Vec2;
using rt::Vec3;

namespace content {
namespace {

constexpr float RoomHeight = 300;

/// One wall, in units that make things equally large from the near half of the pitch.
struct SkyWall {
    const GroundSide& side;
    Vec3 foot;
    float scale;
    float half;   // of its width, in those units

    Flat On(MeshBuilder& mesh) const { return {mesh, foot, side.back, scale}; }
};

/// Two at a time are in the picture, as on the posters.
void AddBeams(Flat sky, float half, rt::Color8 paint) {
    constexpr float apart = 14;
    // Counted back from -9 in whole steps, so that the pattern keeps its place whatever the width
    // and does not start left of the wall. With half at 40 the beams start at -37, -23, -9, 5, 19
    // and 33; the last would reach 62.5 at its top and is held at 40.
    for (float x = -9 - apart * std::floor((half - 9) / apart); x < half - 4; x += apart) {
        const auto inside = [half](float across, float up) { return Vec2{std::min(across, half), up}; };
        sky.Shape(paint, {inside(x, 0), inside(x + 21, 150), inside(x + 29.5f, 150), inside(x + 14.5f, 42),
                          inside(x + 0.4f, 0)});
    }
}

/// Flat below, round above.
void AddCloud(Flat& sky, Vec2 at, float size, rt::Color8 paint) {
    sky.Round(paint, at + Vec2{-size * 0.75f, 0}, Vec2{0.6f, 0.42f} * size, 6, 0, 180);
    sky.Round(paint, at, Vec2{0.7f, 0.72f} * size, 8, 0, 180);
    sky.Round(paint, at + Vec2{size * 0.85f, 0}, Vec2{0.7f, 0.36f} * size, 6, 0, 180);
}

void AddClouds(Flat sky, float half, float apart, rt::Color8 paint, rt::Random& random) {
    bool isHigh = false;
    // Low and high clouds take turns because neighbours can overlap sideways. A low one ends at
    // 13.5 + 0.72 * 3.6 = 16.1 at most, still under the 17 where the high ones begin.
    for (float x = -half + 8; x < half - 8; x += apart * random.Float(0.8f, 1.2f), isHigh = !isHigh)
        AddCloud(sky, {x, isHigh ? random.Float(17, 22) : random.Float(11.5f, 13.5f)},
                 random.Float(2.2f, 3.6f), paint);
}

void AddStars(Flat sky, float half, rt::Random& random) {
    for (float x = -half; x < half; x += random.Float(1.5f, 6)) {
        const float size = random.Float(0.07f, 0.15f);
        sky.Round(Shining(inks::Chalk.color), {x, random.Float(9, 30)}, {size, size}, 4);
    }
}

/// What stands far away is a tone of the sky.
void AddHorizon(Flat sky, const SkyWall& wall, const std::string& kind, rt::Random& random) {
    if (kind.empty()) return;
    // Checked before drawing, since the last branch below would take an unknown name for dunes.
    if (kind != "towers" && kind != "mills" && kind != "sea") throw rt::Error("no horizon is called " + kind);
    for (float x = -wall.half; x < wall.half;) {
        // The last piece is cut to what is left, so the row ends at the edge of the wall. On the
        // wall behind the sea the widths are drawn too, though nothing is built there.
        const float width =
            std::min(kind == "sea" ? random.Float(18, 34) : random.Float(2.5f, 6), wall.half - x);
        if (kind == "towers") {
            sky.Box(Tone(random.Int(0, 2) ? 0.08f : 0.14f), x, 0, width, random.Float(4, 11.5f));
        } else if (kind == "mills") {
            const float height = random.Float(6, 10);
            sky.Shape(Tone(0.22f), {{x, 0}, {x, height}, {x + width, height + width / 3}, {x + width, 0}});
        } else if (wall.side.back.x <= 0) {   // dunes, on the three sides of the land
            // A radius of 0.62 widths makes neighbours overlap: a dune 20 wide reaches 12.4 from
            // its middle, not 10.
            sky.Round(Lerp(inks::Straw.color, inks::Straw.shade, random.Float(0.2f, 0.6f)),
                      {x + width / 2, 0}, {width * 0.62f, random.Float(2, 5)}, 9, 0, 180);
        }
        x += width;
    }
}

/// Round the grass and far beyond the walls, for cameras that stand outside the room.
void AddFloor(Ground& ground, float shore) {
    // Half the size of the hole left for the grass, 121 by 82.5. Two strips run the full depth
    // beside it and two fill the space between them.
    constexpr float x = 60.5f, z = 41.25f, far = 400;
    MeshBuilder mesh;
    const auto lay = [&](rt::Color ink, float fromX, float toX, float fromZ, float toZ) {
        AddFace(mesh, {{fromX, 0, fromZ}, {fromX, 0, toZ}, {toX, 0, toZ}, {toX, 0, fromZ}}, {0, 1, 0}, ink);
    };
    const rt::Color floor = ground.InkOf("floor");
    lay(floor, -far, -x, -far, far);
    lay(floor, x, shore, -far, far);
    lay(floor, -x, x, -far, -z);
    lay(floor, -x, x, z, far);
    if (shore < far) {
        lay(inks::Teal.color, shore, far, -far, far);
        const auto wave = [&](rt::Color ink, float from, float depth) {
            for (float along = -96; along < 96; along += 12)
                AddFace(mesh,
                        {{from + depth, 0, along},
                         {from, 0, along + 4},
                         {from, 0, along + 8},
                         {from + depth, 0, along + 12}},
                        {0, 1, 0}, ink);
        };
        // These faces share the plane of the floor and overlap it, so their order in the mesh
        // matters. The mint shallows reach 9 out; the chalk wave then runs 2.5 up the beach, and
        // the teal one bites 4 into the outer edge of the mint.
        lay(inks::Mint.color, shore, shore + 9, -far, far);
        wave(inks::Chalk.color, shore - 2.5f, 2.5f);
        wave(inks::Teal.color, shore + 5, 4);
        rt::Random random(4);
        for (int crest = 0; crest < 40; ++crest) {
            const float from = random.Float(shore + 12, shore + 90), along = random.Float(-90, 90);
            lay(inks::Mint.color, from, from + (from - 40) / 40, along, along + random.Float(3, 9));
        }
    }
    ground.roots.push_back(ground.Shown(
        "field_01", mesh, ground.Material("floor", "Pitchcraft/Backdrop", Node::object(), {{"queue", 990}})));
}

}   // namespace

void AddSky(Ground& ground) {
    const std::string horizon = ground.source.value("horizon", "");
    const bool isSea = horizon == "sea", keepsInk = ground.source.value("ownSky", false);
    const float north = ground.source.at("room").at(0), aside = ground.source.at("room").at(1);
    const float south = isSea ? 90 : north;
    AddFloor(ground, isSea ? 76 : 400);

    MeshBuilder walls, beams, floodlights, clouds, far;
    rt::Random random(21);
    AddFace(walls,
            {{-south, RoomHeight, -aside},
             {-south, RoomHeight, aside},
             {north, RoomHeight, aside},
             {north, RoomHeight, -aside}},
            {0, -1, 0}, Tone(0));
    for (const GroundSide& side : GroundSides) {
        const bool isEnd = side.back.z == 0;
        const float distance = isEnd ? (side.back.x > 0 ? north : south) : aside;
        // A wall 16 behind its stand line gets scale 1, one 62 behind it scale 2. Dividing by the
        // scale turns half the width into wall units.
        const float scale = (distance - side.distance + 30) / 46, half = isEnd ? aside : (north + south) / 2;
        const SkyWall wall{side, side.back * distance + Vec3{isEnd ? 0 : (north - south) / 2, 0, 0}, scale,
                           half / scale};
        // A little too wide and too high on purpose, so that no gap opens at the corners or under
        // the ceiling.
        wall.On(walls).Box(Tone(0), -wall.half - 0.1f, 0, 2 * wall.half + 0.2f, RoomHeight / scale + 1);
        AddBeams(wall.On(beams), wall.half, Tone(-0.12f));
        // The sun, cut off by the horizon: its arc starts 16.5 degrees below the middle, at 1.2 -
        // 4.2 * sin(16.5) = 0, and ends at the same height.
        if (isSea && side.back.x > 0)
            wall.On(beams).Round(Tone(-0.8f), {3, 1.2f}, {4.2f, 4.2f}, 28, -16.5f, 196.5f);
        if (keepsInk) AddClouds(wall.On(beams), wall.half, 17, Tone(-0.8f), random);
        AddBeams(wall.On(floodlights), wall.half, Shining(inks::Plum.color));
        AddStars(wall.On(floodlights), wall.half, random);
        AddClouds(wall.On(clouds), wall.half, 9, Tone(-0.3f), random);
        AddHorizon(wall.On(far), wall, horizon, random);
    }

    const Node ink = {{"_Color", ToNode(ground.InkOf("sky"))}};
    // The parent is written into the status as part of a path, so it has to match the list that
    // the caller pushes the result to. A ground with its own sky leaves its layers out of the
    // status.
    const auto layer = [&](const std::string& name, MeshBuilder& mesh, int queue, const std::string& parent) {
        if (!keepsInk) ground.status["customColorWalls"].push_back(parent + name);
        return ground.Shown(
            name, mesh,
            ground.Material(name, "Pitchcraft/Backdrop", ink, {{"queue", queue}, {"keywords", {"SKY"}}}));
    };
    ground.roots.push_back(layer("sky", walls, 1000, "/"));
    ground.status["sky"] = "/sky";
    ground.day.push_back(layer("beams", beams, 1010, "day/"));
    ground.night.push_back(layer("floodlights", floodlights, 1010, "night/"));
    ground.cloud.push_back(layer("clouds", clouds, 1010, "rain/"));
    if (far.Triangles() > 0) ground.roots.push_back(layer("horizon", far, 1020, "/"));
}

}   // namespace content
