/*
 * Paints the ground in layers: dark and light bands, the aim sector with its arcs, the spots, then
 * the white lines and the edges of the aim. The meshes are built once, at the first draw, and what
 * changes from frame to frame reaches them through shader values. Lines and aim have no final
 * shape in their meshes: lines are stored without width and the sector as bare parameters, and the
 * vertex shaders place both. The programs share the drawing state, so each must be taken into use
 * again after another has drawn.
 */
#include "game/stadium/Pitch.h"

#include <cmath>

#include "runtime/draw/Material.h"
#include "runtime/draw/Mesh.h"

using rt::Vec2;
using rt::Vec3;

// Flat ground in flat inks: nothing here knows depth, each layer covers the one before. Plain polygons cost
// a software driver a quarter of one clever shader.

namespace {

constexpr float Radians = 0.0174532925f;
// The bands and the aim end here, 5.2 m outside the lines.
constexpr float GroundHalfLength = PitchHalfLength + 5.2f,
                GroundHalfWidth = PitchHalfWidth + 5.2f;   // up to the boards

// Runs across the full width of the ground; the -1 and 1 are scaled to it.
void AddRectangle(rt::MeshData& mesh, float fromX, float toX) {
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (const Vec2 p : {Vec2{fromX, -1}, Vec2{fromX, 1}, Vec2{toX, 1}, Vec2{toX, -1}})
        mesh.positions.push_back({p.x, 0, p.y * GroundHalfWidth});
    mesh.indexes.insert(mesh.indexes.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

/// Every second band; the first of them begins here.
rt::MeshData Bands(float first) {
    constexpr float width = 2.75f;
    rt::MeshData mesh;
    // Bands of one set start two widths apart and leave gaps for the other set. The light band
    // from -60.5 ends at -57.75, where a dark one begins, as the dark set starts at -63.25.
    for (float x = first; x < GroundHalfLength; x += 2 * width)
        AddRectangle(mesh, std::max(x, -GroundHalfLength), std::min(x + width, GroundHalfLength));
    return mesh;
}

/// A line as pairs of corners on its middle; the shader gives it its width. Normals point to either side.
void AddLine(rt::MeshData& mesh, std::initializer_list<Vec2> ends) {
    // Reads the first two ends alone. They must differ, since the length is a divisor below.
    const Vec2 from = *ends.begin(), to = *(ends.begin() + 1), way = to - from;
    const float length = rt::Length(way);
    // The shader works out the width at the corners and it is blended between them, so long lines
    // need corners on the way: 10 m make 2 parts, 3 m just 1.
    const int parts = std::max(1, static_cast<int>(length / 4));   // its width changes with the distance
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (int i = 0; i <= parts; ++i) {
        const Vec2 p = rt::Lerp(from, to, static_cast<float>(i) / static_cast<float>(parts));
        for (const float side : {-1.f, 1.f}) {
            // Both corners of a pair share one position and differ in their normals; the line has
            // no area until the shader moves them apart.
            mesh.positions.push_back({p.x, 0, p.y});
            mesh.normals.push_back(Vec3{-way.y, 0, way.x} * (side / length));
        }
        const auto a = first + static_cast<uint32_t>(i) * 2;
        if (i < parts) mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
    }
}

/// The part of a circle from one angle to the other, degrees from +x towards +z.
void AddArc(rt::MeshData& mesh, Vec2 middle, float radius, float from, float to) {
    // About four degrees to a part, but at least six parts: a quarter circle gets 22. `from` must
    // be the smaller angle, as a negative span would also fall back to six.
    const int parts = std::max(6, static_cast<int>((to - from) / 4));
    const auto at = [&](int i) {
        const float turn = rt::Lerp(from, to, static_cast<float>(i) / static_cast<float>(parts)) * Radians;
        return middle + Vec2{std::cos(turn), std::sin(turn)} * radius;
    };
    for (int i = 0; i < parts; ++i) AddLine(mesh, {at(i), at(i + 1)});
}

rt::MeshData Lines() {
    rt::MeshData mesh;
    // `rim` is half the width of a line seen close up. Lines that end at a corner go on by this
    // much, to fill the outer square that would otherwise be missing.
    constexpr float x = PitchHalfLength, z = PitchHalfWidth, rim = 0.06f;
    for (const float side : {-1.f, 1.f}) {
        AddLine(mesh, {{-x - rim, side * z}, {x + rim, side * z}});
        AddLine(mesh, {{side * x, -z}, {side * x, z}});
        for (const Vec2 box : {Vec2{16.5f, 20.15f}, Vec2{5.5f, 9.16f}}) {
            AddLine(mesh, {{side * (x - box.x), -box.y - rim}, {side * (x - box.x), box.y + rim}});
            for (const float end : {-box.y, box.y})
                AddLine(mesh, {{side * (x - box.x), end}, {side * x, end}});
        }
        // On the +x side the middle lies at 180 degrees, so the arc runs from 127 to 233. The 53
        // degrees are where a circle of 9.15 m meets the line of the box, 16.5 - 11 = 5.5 m away:
        // cos 53° is about 5.5 / 9.15.
        const float towardsMiddle = side > 0 ? 180.f : 0.f;
        AddArc(mesh, {side * (x - 11), 0}, 9.15f, towardsMiddle - 53, towardsMiddle + 53);
        for (const float corner : {-1.f, 1.f}) {
            // Points from the corner diagonally into the pitch. For side 1 and corner 1 that is
            // -135 degrees, and the quarter circle runs from -180 to -90.
            const float inwards = std::atan2(-corner, -side) / Radians;
            AddArc(mesh, {side * x, corner * z}, 1, inwards - 45, inwards + 45);
        }
    }
    AddLine(mesh, {{0, -z}, {0, z}});
    AddArc(mesh, {0, 0}, 9.15f, 0, 360);
    return mesh;
}

/// Where penalties and kick-offs are taken.
rt::MeshData Spots() {
    rt::MeshData mesh;
    constexpr uint32_t sides = 14;
    for (const float x : {11 - PitchHalfLength, 0.f, PitchHalfLength - 11}) {
        const auto first = static_cast<uint32_t>(mesh.positions.size());
        for (uint32_t i = 0; i < sides; ++i) {
            const float turn = static_cast<float>(i) / sides * 360 * Radians;
            mesh.positions.push_back({x + std::cos(turn) * 0.14f, 0, std::sin(turn) * 0.14f});
            // A fan round the first rim point; a triangle is complete from the third point on.
            if (i > 1) mesh.indexes.insert(mesh.indexes.end(), {first, first + i - 1, first + i});
        }
    }
    return mesh;
}

/// A sector as numbers: x = how far round, 0 to 1; y = which arc, or -1 for the whole; z = inner or outer
/// edge.
rt::MeshData Sector(int firstArc, int lastArc) {
    // These positions are parameters for `sectorVertex` and mean nothing in the scene, so one mesh
    // serves any aim. An arc has 25 pairs of corners, inner and outer edge, joined by 24 quads.
    rt::MeshData mesh;
    constexpr int parts = 24;
    for (int arc = firstArc; arc <= lastArc; ++arc)
        for (int i = 0; i <= parts; ++i) {
            const auto a = static_cast<uint32_t>(mesh.positions.size());
            for (const float edge : {0.f, 1.f})
                mesh.positions.push_back({static_cast<float>(i) / parts, static_cast<float>(arc), edge});
            if (i < parts) mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, a + 3, a, a + 3, a + 2});
        }
    return mesh;
}

const char* const flatVertex = R"(
    uniform mat4 worldToClip;
    layout(location = 0) in vec3 position;
    void main() { gl_Position = worldToClip * vec4(position, 1); })";

// The whole sector runs from 0.3 m to `reach`. Arc n starts at 1.2 + 1.1 n and gets thinner with
// distance: with a reach of 10, arc 0 is about 0.45 m thick. Arcs from beyond the reach have both
// edges pulled back to it and vanish, so the mesh can hold more than are needed. `room` is the
// distance to the boards along x and z, with a floor of 0.001 against division by zero. The minus
// before the sine makes positive angles turn from +x towards -z.
const char* const sectorVertex = R"(
    uniform mat4 worldToClip;
    uniform vec4 aim;         // where it begins on the grass; angles of both edges
    uniform float reach;
    uniform vec2 ground;      // half its size: the aim ends at the boards
    layout(location = 0) in vec3 position;
    void main() {
        float near = position.y < 0.0 ? 0.3 : 1.2 + 1.1 * position.y;
        float wide = position.y < 0.0 ? reach : 0.5 * (1.0 - near / (reach + 1.0));
        float far = min(near + position.z * wide, reach), turn = mix(aim.z, aim.w, position.x);
        vec2 way = vec2(cos(turn), -sin(turn)), room = (ground - aim.xy * sign(way)) / max(abs(way), 0.001);
        vec2 at = aim.xy + way * max(min(far, min(room.x, room.y)), 0.0);
        gl_Position = worldToClip * vec4(at.x, 0, at.y, 1);
    })";

const char* const flatFragment = R"(
    uniform vec4 ink;
    out vec4 color;
    void main() { color = ink; })";

// Far lines stay a pixel wide, so that they never break, and turn paler instead.
const char* const lineVertex = R"(
    uniform mat4 worldToClip, toWorld;
    uniform vec2 halfScreen;
    layout(location = 0) in vec3 position;
    layout(location = 1) in vec3 normal;
    out float strength;
    void main() {
        vec3 at = (toWorld * vec4(position, 1)).xyz, side = normalize(mat3(toWorld) * normal);
        vec4 middle = worldToClip * vec4(at, 1), beside = worldToClip * vec4(at + side * 0.1, 1);
        float wide = 0.06;
        if (min(middle.w, beside.w) > 0.1) {
            float pixels = length((beside.xy / beside.w - middle.xy / middle.w) * halfScreen) * 10.0;
            wide = clamp(0.55 / pixels, 0.06, 0.4);
        }
        strength = min(1.0, 0.06 / wide + 0.35);
        gl_Position = worldToClip * vec4(at + side * wide, 1);
    })";
// Strength is 1 up to a half width of about 0.09 m and falls to 0.5 at the greatest, 0.4 m. It
// scales alpha together with the colour, which the transparent mix in `DrawPitch` then uses.
const char* const lineFragment = R"(
    uniform vec4 ink;
    in float strength;
    out vec4 color;
    void main() { color = ink * strength; })";

constexpr rt::SurfaceState Ground{
    .sides = rt::SurfaceState::Sides::Both, .testsDepth = false, .writesDepth = false};

/// How far the aim reaches that way before the boards.
float Reach(const AimSector& aim, Vec3 way) {
    // The same sum as `room` in `sectorVertex`; both must agree, or the edge lines end elsewhere
    // than the area. `copysign` turns `from` into its distance towards the board ahead: at 10 and
    // heading for -x it gives -10, so the room is half + 10.
    const auto room = [](float half, float from, float step) {
        return (half - std::copysign(from, from * step)) / std::max(std::abs(step), 0.001f);
    };
    return std::min(
        {aim.reach, room(GroundHalfLength, aim.from.x, way.x), room(GroundHalfWidth, aim.from.z, way.z)});
}

void DrawAimGround(const rt::View& view, const StadiumLook& look, const AimSector& aim) {
    static rt::Program program("aim", sectorVertex, flatFragment);
    // The whole is arc -1, which the shader tells by its sign. Arcs 0 to 40 begin at up to 45.2 m.
    static const rt::Mesh whole(Sector(-1, -1)), arcs(Sector(0, 40));
    if (!program.Use()) return;
    const rt::Color brightest = rt::Color::Hex(0x55BD6C);
    program.Set("worldToClip", view.WorldToClip());
    // The aim is given in degrees, the shader wants radians.
    program.Set("aim", rt::Vec4{aim.from.x, aim.from.z, (aim.angle - aim.halfWidth) * Radians,
                                (aim.angle + aim.halfWidth) * Radians});
    program.Set("reach", aim.reach);
    program.Set("ground", Vec2{GroundHalfLength, GroundHalfWidth});
    program.Set("ink", Lerp(look.grass.color, brightest, 0.42f));
    // The area first, then the brighter arcs over it.
    whole.Draw();
    program.Set("ink", brightest);
    arcs.Draw();
}

}   // namespace

void DrawPitch(const rt::View& view, const StadiumLook& look, const std::optional<AimSector>& aim) {
    static rt::Program flat("grass", flatVertex, flatFragment), line("pitch lines", lineVertex, lineFragment);
    static const rt::Mesh lightBands(Bands(-60.5f)), darkBands(Bands(-63.25f)), lines(Lines()),
        spots(Spots()), edge([] {
            // A line of length 1 along x, stretched by `toWorld` to the reach. It is cut in six
            // because its own length would give it a single part, too few for the width to follow
            // the distance once stretched.
            rt::MeshData mesh;
            for (int i = 0; i < 6; ++i)
                AddLine(mesh, {{static_cast<float>(i) / 6, 0}, {static_cast<float>(i + 1) / 6, 0}});
            return mesh;
        }());
    if (!flat.Use()) return;
    rt::ApplyState(Ground);
    flat.Set("worldToClip", view.WorldToClip());
    flat.Set("ink", look.grass.shade);
    darkBands.Draw();
    flat.Set("ink", look.grass.color);
    lightBands.Draw();
    if (aim) DrawAimGround(view, look, *aim);
    // Needed again, because the aim has put its own program in use.
    if (!flat.Use()) return;
    flat.Set("ink", look.lines);
    spots.Draw();

    if (!line.Use()) return;
    rt::SurfaceState paint = Ground;
    // Lines fade by their strength, so they are mixed with the grass, unlike the solid layers
    // before.
    paint.mix = rt::SurfaceState::Mix::Transparent;
    rt::ApplyState(paint);
    line.Set("worldToClip", view.WorldToClip());
    line.Set("halfScreen", view.size / 2);
    // These lines are already in scene axes. The value has to be reset, since the edges below
    // leave their own placement in the program from the last frame.
    line.Set("toWorld", rt::Matrix{});
    line.Set("ink", look.lines);
    lines.Draw();
    if (!aim) return;
    for (const float side : {-1.f, 1.f}) {
        const rt::Quat turn = rt::Quat::Euler(0, aim->angle + side * aim->halfWidth, 0);
        constexpr float gap = 0.45f;
        // Multiplying by (1, 0, 1) puts the start on the grass. The line begins 0.45 m out and is
        // shortened by as much: with a reach of 20 it is scaled to 19.55 and still ends at 20.
        line.Set("toWorld", rt::Matrix::Place(aim->from * Vec3{1, 0, 1} + turn * Vec3{gap, 0, 0}, turn,
                                              {Reach(*aim, turn * Vec3{1, 0, 0}) - gap, 1, 1}));
        edge.Draw();
    }
}
