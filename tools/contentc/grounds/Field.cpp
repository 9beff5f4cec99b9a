/*
 * Builds the pitch and what stands on it. WriteField and WriteLightMaps write pictures, meshes and
 * materials for grounds to share, and AddField adds the nodes and materials of one ground.
 * FieldMesh joins grass, lines and tufts as three parts, and AddField must list its materials in
 * the same order. Grass and tufts find their colour in small pattern pictures through
 * PatternPlace, so Band and the sizes of those pictures belong together. In lines and tufts the
 * normal holds the way a corner moves from its position rather than the direction of a surface.
 */
#include <cmath>
#include <numbers>

#include "runtime/core/Format.h"
#include "runtime/core/Random.h"
#include "tools/contentc/grounds/Ground.h"

// What lies on the ground and what stands on its lines: grass, goals, corner flags; and the light on all of
// it.

using rt::Vec2;
using rt::Vec3;

namespace content {
namespace {

constexpr float Band = 2.75f;
constexpr int Bands = 44, Strips = 15;   // a strip along the pitch is two bands wide
// The grass covers 44 x 2.75 = 121 m by 15 x 5.5 = 82.5 m, so this corner is at (-60.5, -41.25).
constexpr Vec2 GrassCorner{-Bands * Band / 2, -Strips* Band};
constexpr float Degree = std::numbers::pi_v<float> / 180;
const std::string FieldFolder = "Assets/Models/stadium_field/";

// One unit is 48 bands, 132 m, so each texel of pattern_1.png is one band. The pictures of 8
// texels are repeated 6 times by AddField and come to 48 again.
Vec2 PatternPlace(Vec2 at) {
    return (at - GrassCorner) / (48 * Band);
}

void AddFieldCorner(rt::MeshData& mesh, Vec3 at, Vec3 normal, Vec2 uv = {}) {
    mesh.positions.push_back(at);
    mesh.normals.push_back(normal);
    mesh.uv.push_back(uv);
}

/// Both triangles of a cell end in the corner that holds its place in the pattern.
void AddGrass(rt::MeshData& mesh) {
    for (uint32_t band = 0; band <= Bands; ++band)
        for (uint32_t strip = 0; strip <= Strips; ++strip) {
            const Vec2 at =
                GrassCorner + Vec2{static_cast<float>(band), 2 * static_cast<float>(strip)} * Band;
            const auto a = static_cast<uint32_t>(mesh.positions.size()), b = a + Strips + 1;
            // Half a band in from the corner is the middle of a texel, so rounding cannot pick its
            // neighbour.
            AddFieldCorner(mesh, {at.x, 0, at.y}, {}, PatternPlace(at + Vec2{Band, Band} / 2));
            if (band < Bands && strip < Strips)
                mesh.indexes.insert(mesh.indexes.end(), {a + 1, b + 1, a, b + 1, b, a});
        }
}

/// `point` gives the line's middle and its direction, for 0 to 1 along it.
void AddLine(rt::MeshData& mesh, int pieces, const std::function<std::pair<Vec2, Vec2>(float)>& point) {
    // Both corners of a pair lie on the line's middle, with normals pointing to either side; the
    // width is put on later along those. `pieces` must be at least 1, as it divides.
    for (int piece = 0; piece <= pieces; ++piece) {
        const auto [at, way] = point(static_cast<float>(piece) / static_cast<float>(pieces));
        const auto a = static_cast<uint32_t>(mesh.positions.size());
        for (const float side : {-1.f, 1.f})
            AddFieldCorner(mesh, {at.x, 0, at.y}, Vec3{-way.y, 0, way.x} * side);
        if (piece < pieces) mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
    }
}

void AddLines(rt::MeshData& mesh) {
    const auto straight = [&](Vec2 from, Vec2 to) {
        const float length = Length(to - from);   // in pieces: its width changes with the distance
        AddLine(mesh, 1 + static_cast<int>(length / 5), [=](float part) {
            return std::pair{Lerp(from, to, part), (to - from) / length};
        });
    };
    const auto arc = [&](Vec2 middle, float radius, float towards, float halfAngle) {
        // Gives 21 pieces for the 53 degrees at the box, 72 for the centre circle and 6 for a
        // corner; a half angle below the divisor would give none.
        AddLine(mesh, static_cast<int>(halfAngle / (radius > 2 ? 2.5f : 7)), [=](float part) {
            const float turn = (towards + halfAngle * (2 * part - 1)) * Degree;
            const Vec2 out{std::cos(turn), std::sin(turn)};
            return std::pair{middle + out * radius, Vec2{-out.y, out.x}};
        });
    };
    // Lines that end at a corner run on by `rim`, so that no notch is left where two of them meet.
    constexpr float x = PitchHalfLength, z = PitchHalfWidth, rim = 0.06f;
    for (const float side : {-1.f, 1.f}) {
        straight({-x - rim, side * z}, {x + rim, side * z});
        straight({side * x, -z}, {side * x, z});
        // Depth and half width. The boxes reach about as far beside the posts, 3.66 m from the
        // middle, as they are deep: 3.66 + 5.5 = 9.16.
        for (const Vec2 box : {Vec2{16.5f, 20.15f}, Vec2{5.5f, 9.16f}}) {
            straight({side * (x - box.x), -box.y - rim}, {side * (x - box.x), box.y + rim});
            for (const float end : {-box.y, box.y}) straight({side * (x - box.x), end}, {side * x, end});
        }
        // The spot lies 5.5 m inside the box's edge, and acos(5.5 / 9.15) is 53 degrees, so the
        // arc starts and ends on that edge.
        arc({side * (x - 11), 0}, 9.15f, side > 0 ? 180 : 0, 53);
        for (const float corner : {-1.f, 1.f})
            arc({side * x, corner * z}, 1, std::atan2(-corner, -side) / Degree, 45);
    }
    straight({0, -z}, {0, z});
    arc({}, 9.15f, 0, 180);
    for (const float spot : {11 - x, 0.f, x - 11}) {
        const auto first = static_cast<uint32_t>(mesh.positions.size());
        for (uint32_t corner = 0; corner < 12; ++corner) {
            const float turn = static_cast<float>(corner) * 30 * Degree;
            AddFieldCorner(mesh, {spot + std::cos(turn) * 0.14f, 0, std::sin(turn) * 0.14f}, {});
            if (corner > 1)
                mesh.indexes.insert(mesh.indexes.end(), {first, first + corner - 1, first + corner});
        }
    }
}

/// All corners of a tuft or a bare patch lie at its root; the shader unfolds those that the pictures pick.
void AddTufts(rt::MeshData& mesh) {
    // A fixed seed gives the same tufts on each run; a draw added or moved changes those that come
    // after it.
    rt::Random random(3);
    // Corners come in threes and are not shared. The uv is that of the root, so a tuft takes the
    // pattern's colour where it grows.
    const auto add = [&](Vec3 root, std::initializer_list<Vec3> corners) {
        for (const Vec3 corner : corners) {
            mesh.indexes.push_back(static_cast<uint32_t>(mesh.positions.size()));
            AddFieldCorner(mesh, root, corner, PatternPlace({root.x, root.z}));
        }
    };
    for (int tuft = 0; tuft < 260; ++tuft) {
        const Vec3 root{random.Float(10, 54), 0, random.Float(-22, 22)};
        const float turn = random.Float(-50, 50) * Degree;
        const Vec3 aside = Vec3{std::sin(turn), 0, std::cos(turn)} * 0.035f,
                   up{0, random.Float(0.08f, 0.12f), 0};
        // Two blades on one foot 0.07 m wide, leaning apart, the first 0.7 as high as the second.
        add(root, {-aside, up * 0.7f - aside * 1.4f, aside, -aside, up + aside * 1.1f, aside});
    }
    for (int patch = 0; patch < 40; ++patch) {
        // Patches alternate between the two goal mouths, even ones at -x, and lie 1 mm up so that
        // they do not flicker against the grass.
        const Vec3 root{(patch % 2 ? 1.f : -1.f) * random.Float(50, 55), 0.001f, random.Float(-3, 3)};
        const float size = random.Float(0.2f, 0.55f);
        add(root, {Vec3{-1, 0, -0.4f} * size, Vec3{0.2f, 0, 1.3f} * size, Vec3{0.8f, 0, -0.9f} * size});
    }
}

rt::MeshData FieldMesh() {
    rt::MeshData mesh;
    // The order is that of the materials in AddField. A part is where its indexes start and how
    // many there are, so the count is taken before and after the call.
    for (const auto add : {AddGrass, AddLines, AddTufts}) {
        const auto first = static_cast<uint32_t>(mesh.indexes.size());
        add(mesh);
        mesh.parts.push_back({first, static_cast<uint32_t>(mesh.indexes.size()) - first});
    }
    return mesh;
}

void WriteTexels(Job& job, const std::string& path, int width, int height,
                 const std::function<rt::Color(int, int)>& texel) {
    rt::Image picture(width, height, rt::PixelFormat::Rgb);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) picture.SetPixel(x, y, texel(x, y));
    WritePicture(job, path, picture);
}

/// A texel is one band by half a strip.
void WritePatterns(Job& job) {
    const auto bands = [](Ink ink) { return [ink](int x, int) { return x % 2 ? ink.shade : ink.color; }; };
    WriteTexels(job, FieldFolder + "pattern_1.png", 48, 48,
                [](int x, int) { return x / 2 % 2 ? inks::Pitch.shade : inks::Pitch.color; });
    WriteTexels(job, FieldFolder + "pitch_new/grass_pattern_4.png", 8, 8, bands(inks::Pitch));
    WriteTexels(job, FieldFolder + "pitch_new/grass_pattern_3.png", 8, 8,
                [](int x, int y) { return (x / 2 + y / 2) % 2 ? inks::Pitch.shade : inks::Pitch.color; });
    // The wet tint takes much red away.
    WriteTexels(job, FieldFolder + "pitch_new/grass_pattern_rain.png", 8, 8, bands({0x2C8C64, 0x22765A}));
    WriteTexels(job, FieldFolder + "pitch_new/grass_pattern_snow.png", 8, 8, bands({0xFFF6E4, 0xE6EAEE}));
    WriteTexels(job, FieldFolder + "sand.png", 8, 8, bands({0xF2DB8C, 0xEBCF80}));

    // The number is the share of texels that are not black. With 0 none is left, which is how sand
    // gets no tufts.
    const std::pair<std::string, float> tufts[] = {{SharedFolder + "grass_detail.tga", 0.5f},
                                                   {SharedFolder + "grass_detail2.png", 0.3f},
                                                   {SharedFolder + "grass_height_map.png", 0.9f},
                                                   {FieldFolder + "pitch_new/grass_detail2_b.png", 0.7f},
                                                   {FieldFolder + "pitch_new/grass_detail2_snow.png", 0.25f},
                                                   {FieldFolder + "no_tufts.png", 0}};
    // One generator runs through all these pictures and texels are asked for row by row, so the
    // order of the list is part of the result.
    rt::Random random(8);
    const auto specks = [&random](float light) {
        return [&random, light](int, int) {
            return random.Float() < light ? rt::Color{} : rt::Color{0, 0, 0};
        };
    };
    for (const auto& [path, share] : tufts) WriteTexels(job, path, 16, 16, specks(share));
    WriteTexels(job, "Assets/Models/stadium2/field_dirt.png", 64, 64, specks(0.25f));
}

// Measured to the middle of the tubes: less the radius, the opening is 7.33 m wide and 2.445 m
// high, about a goal's 7.32 by 2.44.
constexpr float PostAside = 3.73f, BarHeight = 2.51f, PostRadius = 0.065f;

/// The goal at +x, round the middle of its line.
rt::MeshData GoalMesh() {
    // Posts reach the top of the bar, which closes the corners. The mesh is the same from front
    // and back, so GoalsNode moves it to either end without turning it.
    MeshBuilder mesh;
    for (const float side : {-PostAside, PostAside})
        mesh.Tube({0, 0, side}, {0, BarHeight + PostRadius, side}, PostRadius, PostRadius, 10);
    mesh.Tube({0, BarHeight, -PostAside}, {0, BarHeight, PostAside}, PostRadius, PostRadius, 10);
    return mesh.Finish();
}

rt::MeshData CornerFlagsMesh() {
    MeshBuilder mesh;
    for (const float x : {-PitchHalfLength, PitchHalfLength})
        for (const float z : {-PitchHalfWidth, PitchHalfWidth}) {
            mesh.color = inks::Chalk.color;
            mesh.Tube({x, 0, z}, {x, 1.55f, z}, 0.025f, 0.025f, 5, false);
            const float aside = x * z > 0 ? 0.25f : -0.25f;   // so that none shows the pitch its edge
            for (const float face : {-1.f, 1.f})
                AddFace(mesh, {{x, 1.55f, z}, {x + aside, 1.34f, z - 0.42f}, {x, 1.17f, z}}, {face, 0, 0},
                        inks::Flare.color);
        }
    return mesh.Finish();
}

Node GoalsNode(const std::string& paint) {
    Node capsules = Node::array();
    // One capsule for the bar and one for each post, in the goal's own space, a little wider than
    // the tubes: 0.08 against 0.065.
    const auto smooth = [&](Vec3 from, Vec3 to) {
        capsules.push_back({{"fromOffset", ToNode(from)}, {"toOffset", ToNode(to)}, {"radius", 0.08}});
    };
    smooth({0, BarHeight, -PostAside}, {0, BarHeight, PostAside});
    for (const float side : {-PostAside, PostAside}) smooth({0, 0, side}, {0, BarHeight, side});

    Node parts = Node::array(
        {MeshNode("corner flags", SharedFolder + "corner_flags.mesh", SharedFolder + "prop.mat")});
    for (const float end : {1.f, -1.f}) {
        Node goal = MeshNode(end > 0 ? "goal north" : "goal south", SharedFolder + "goal.mesh", paint);
        goal["components"].push_back({{"type", "SmoothEdges"}, {"capsules", capsules}});
        goal["components"].push_back({{"type", "GroundShadow"}});
        goal["position"] = {end * PitchHalfLength, 0, 0};
        parts.push_back(goal);
    }
    return GroupNode("goals", parts);
}

/// The sails of the west roof lie beyond this z; the edge leaves the pitch on the one slope, so that
/// the corner where goals are celebrated is in the sun.
float RoofShadowEdge(float x) {
    // Slopes from z = 16 at x = -56 to z = 32 at x = 56.
    return 24 + x / 7;
}

void AddRoofShadow(Ground& ground) {
    MeshBuilder mesh;
    constexpr float far = -GrassCorner.y, sail = 2 * Band;
    for (float x = GrassCorner.x; x < -GrassCorner.x; x += sail) {
        // Starts in the middle of the far edge: the curved side bulges inwards, and from there a
        // straight line reaches every corner inside the outline. The step of 0.125 is exact in
        // binary, so part = 1 is included.
        std::vector<Vec3> outline{{x + sail / 2, 0, far}, {x, 0, far}};
        for (float part = 0; part <= 1; part += 0.125f)
            outline.push_back(
                {x + sail * part, 0, RoofShadowEdge(x + sail * part) + 2.2f * std::sin(part * 180 * Degree)});
        outline.push_back({x + sail, 0, far});
        AddFace(mesh, outline, {0, 1, 0}, {});
    }
    rt::Color ink = inks::PitchShadow;
    ink.a = 0.42f;
    Node shadow =
        ground.Shown("roof shadow", mesh,
                     ground.Material("roof shadow", "Pitchcraft/Roof Shadow", {{"_Color", ToNode(ink)}}));

    const std::string map = rt::Format("Scenes/stadiums/{0}_parts/roof shadow.png", ground.name);
    WriteTexels(ground.job, map, 128, 96, [](int x, int z) {
        // Texels are 1 m wide and these are their middles. The map has no scallops, so it takes
        // their mean depth, 2.2 x 2 / pi = 1.4: at x = 0 the shade starts at 25.4 m. From x = 40 m
        // on the map stays light.
        const bool isShaded =
            x < 104 && static_cast<float>(z) - 47.5f > RoofShadowEdge(static_cast<float>(x) - 63.5f) + 1.4f;
        return isShaded ? rt::Color{0, 0, 0} : rt::Color{};
    });
    shadow["components"].push_back({{"type", "PlayerLightingFieldLightmap"},
                                    {"_lightmap", map + "?data"},
                                    {"_posMinMax", {-64, -48, 64, 48}}});
    ground.day.push_back(shadow);
}

}   // namespace

void WriteField(Job& job) {
    WritePatterns(job);
    WriteMesh(job, FieldFolder + "field.mesh", FieldMesh());
    WriteMesh(job, SharedFolder + "goal.mesh", GoalMesh());
    WriteMesh(job, SharedFolder + "corner_flags.mesh", CornerFlagsMesh());
    WriteMaterial(job, SharedFolder + "prop.mat", {{"shader", "Pz/Prop"}});
    const std::string threads = WriteMaterial(
        job, SharedFolder + "net.mat",
        {{"shader", "Pitchcraft/Threads"}, {"values", {{"_Color", ToNode(rt::Color{})}, {"_Mesh", 0.28}}}});
    Node net = ComponentNode("GoalNet", {{"type", "MeshRenderer"}, {"materials", Node::array({threads})}});
    net["components"].push_back({{"type", "GoalNet"}});
    WriteTemplate(job, "Assets/GameData/GameItem/GoalNet.json", net);
}

/// As `lightMap` in assets/shaders/Stadium.glsl: a texel is 1.25 m.
void WriteLightMaps(Job& job) {
    struct Shares {
        float night = 0, slate = 0;
    };
    const struct {
        const char* look;
        Shares sky, stands, grass;
        float contrast;   // between stands that face the light and those that do not
    } lights[] = {{"Day", {}, {}, {}, 0.1f},
                  {"Night", {1, 0}, {0.38f, 0}, {0.3f, 0}, 0},
                  {"Rain", {0, 0.4f}, {0.06f, 0.22f}, {}, 0.03f}};
    for (const auto& light : lights) {
        WriteTexels(job, rt::Format("{0}light_{1}.png", SharedFolder, light.look), 128, 96,
                    [&light](int x, int z) {
                        // These 98 x 68 texels are 122.5 x 85 m, just more than the grass. Texel
                        // (0, 0) lies in the far corner of the map and holds the sky's shares
                        // instead of the stands'.
                        const bool isGrass = x >= 15 && x < 113 && z >= 14 && z < 82;
                        const Shares& shares = x + z == 0 ? light.sky : isGrass ? light.grass : light.stands;
                        // Red falls with night and green with slate: the stands at Night get
                        // (0.62, 1, 1), and Day stays white.
                        return rt::Color{1 - shares.night, 1 - shares.slate, 1};
                    });
        WriteTexels(job, rt::Format("{0}dirs_{1}.png", SharedFolder, light.look), 1, 1, [&light](int, int) {
            return rt::Color{0.3f, 0.95f, 1 - light.contrast};
        });
    }
}

void AddField(Ground& ground) {
    const bool isSand = ground.source.value("sand", false);
    const Node grass = {
        {"_MainTex", FieldFolder + (isSand ? "sand.png" : "pitch_new/grass_pattern_4.png")},
        {"_MainTexTiling", {6, 6, 0, 0}},
        {"_Detail", isSand ? FieldFolder + "no_tufts.png" : SharedFolder + "grass_detail2.png"},
        {"_DetailTiling", {30, 30, 0, 0}},
        {"_Color", ToNode(rt::Color::Hex(0xE6E6E6))},
        {"_LightColor", ToNode(rt::Color::Hex(0x90A664))},
        {"_Fresnel_Color", ToNode(rt::Color::Hex(0x69923A))}};
    const Node lines = {{"_LineColor", ToNode(rt::Color::Hex(0xC7C7C7))},
                        {"_LineInk", ToNode(isSand ? inks::Royal.color : inks::Chalk.color)}};
    // One for each part of FieldMesh, in its order. Tufts reuse the values of the grass and differ
    // by keyword and queue.
    const Node materials = {ground.Material("grass", "Pitchcraft/Stadium Diffuse Detail", grass),
                            ground.Material("lines", "Pitchcraft/Pitch Lines", lines),
                            ground.Material("tufts", "Pitchcraft/Stadium Diffuse Detail", grass,
                                            {{"queue", 1150}, {"keywords", {"TUFTS"}}})};
    Node field = ComponentNode(
        "field", {{"type", "MeshRenderer"}, {"mesh", FieldFolder + "field.mesh"}, {"materials", materials}});
    // Sand keeps its one pattern, so it gets no component that changes the style.
    if (!isSand) field["components"].push_back({{"type", "ChangeFieldStyle"}});
    ground.roots.push_back(field);
    // Chalk would vanish before sand and snow, and Royal before the night.
    ground.roots.push_back(GoalsNode(
        ground.Material("goal", "Pz/Prop", {}, {{"keywords", {isSand ? "TINTED" : "SNOW_TINTED"}}})));
    ground.status["goals"] = {"/goals/goal north", "/goals/goal south"};
    // Three inks: Royal, Sky, Royal on sand, and Sky throughout elsewhere.
    for (const Ink& ink : {isSand ? inks::Royal : inks::Sky, inks::Sky, isSand ? inks::Royal : inks::Sky})
        ground.status["goalInks"].push_back(ToNode(ink.color));
    if (ground.source.value("roofShadow", false)) AddRoofShadow(ground);
}

}   // namespace content
