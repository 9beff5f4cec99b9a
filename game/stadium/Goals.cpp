/*
 * Builds the frames and nets of both goals as two meshes and draws them in separate passes: solid
 * frames, flat shadows of the frames, see-through nets. The frames are fixed once built, while the
 * nets get new positions through `SetNets`. The thread pattern is worked out once and shared: the
 * order of its corner pairs decides both which knots the lines join and where those knots are put,
 * so the two must stay in step.
 */
#include "game/stadium/Goals.h"

#include <cmath>

#include "game/stadium/Pitch.h"
#include "runtime/core/Error.h"
#include "runtime/draw/Material.h"

using rt::Vec3;

namespace {

// The same measures stand as plain numbers in `MatchPicture::AskForSmoothEdges`; a change here has
// to be made there too, or the smoothing misses the frames.
constexpr float HalfWidth = 3.73f, BarHeight = 2.51f;   // axes of posts and bar
constexpr float PostRadius = 0.065f;

// Adds an open tube with ten sides. The ring has eleven pairs of points, the last on top of the
// first, so that the loop over the sides needs no wrap. Indexes count from `first`, which lets
// several posts share one mesh.
void AddPost(rt::MeshData& mesh, Vec3 from, Vec3 to) {
    constexpr int sides = 10;
    const Vec3 along = rt::Normalized(to - from);
    // The helper axis must stand square to the post, which holds for upright posts and for bars
    // along z. A slanted post would come out with a skewed ring.
    const Vec3 side = std::fabs(along.y) > 0.5f ? Vec3{1, 0, 0} : Vec3{0, 1, 0}, depth = Cross(along, side);
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (int i = 0; i <= sides; ++i) {
        const float angle = 6.2831853f * static_cast<float>(i) / sides;
        const Vec3 out = side * std::cos(angle) + depth * std::sin(angle);
        for (const Vec3 end : {from, to}) {
            mesh.positions.push_back(end + out * PostRadius);
            mesh.normals.push_back(out);
        }
    }
    for (uint32_t i = 0; i < sides; ++i) {
        const uint32_t a = first + i * 2;
        mesh.indexes.insert(mesh.indexes.end(), {a, a + 2, a + 3, a, a + 3, a + 1});
    }
}

// The posts end one radius above the bar's axis, at 2.575, level with the top of the bar. This
// closes the corners, as the tubes have no caps.
rt::MeshData FrameMesh() {
    rt::MeshData mesh;
    for (const float end : {PitchHalfLength, -PitchHalfLength}) {
        for (const float side : {-HalfWidth, HalfWidth})
            AddPost(mesh, {end, 0, side}, {end, BarHeight + PostRadius, side});
        AddPost(mesh, {end, BarHeight, -HalfWidth}, {end, BarHeight, HalfWidth});
    }
    return mesh;
}

/// Threads along both ways of each panel. Between two corners of the back hangs one more, at half the way.
struct NetThreads {
    // The n-th pair belongs to knot 2 * NetCorners + n, counted from 0.
    std::vector<uint32_t> pairs;   // of corners: a thread's knot lies between them
    std::vector<uint32_t> lines;
};

/// Knots: the engine's corners first, then those halfway between two neighbours of a panel.
NetThreads KnitNets() {
    NetThreads threads;
    constexpr uint32_t corners = 2 * Goals::NetCorners;
    // The pair goes in before the number is worked out, hence the - 1: the first knot finds one
    // pair and becomes 400 + 1 - 1 = 400, right behind the corners 0 to 399.
    const auto knot = [&](uint32_t a, uint32_t b) {
        threads.pairs.insert(threads.pairs.end(), {a, b});
        return corners + static_cast<uint32_t>(threads.pairs.size() / 2) - 1;
    };
    // Offsets within one net, in the order of `RestingNets`: 75 + 25 + 25 + 75 = 200 corners.
    // Panels keep their own copies of the corners along a shared edge.
    const struct {
        uint32_t first;
        int columns, rows;
    } panels[] = {{0, 15, 5}, {75, 5, 5}, {100, 5, 5}, {125, 15, 5}};
    for (const uint32_t net : {0u, static_cast<uint32_t>(Goals::NetCorners)})
        for (const auto& [first, columns, rows] : panels) {
            // For example row 1, column 2 of the back panel in the second net is 200 + 125 + 1 *
            // 15 + 2 = 342.
            const auto at = [&, start = net + first, width = columns](int row, int column) {
                return start + static_cast<uint32_t>(row * width + column);
            };
            // Every line of corners, and one more between each two.
            const auto weave = [&](int lines, int length, auto corner) {
                for (int line = 0; line < lines; ++line) {
                    for (int i = 0; i + 1 < length; ++i)
                        threads.lines.insert(threads.lines.end(), {corner(line, i), corner(line, i + 1)});
                    // The last line has no neighbour to share a knot with. Five lines of 15
                    // corners thus give four lines of knots between them.
                    if (line + 1 == lines) continue;
                    uint32_t before = knot(corner(line, 0), corner(line + 1, 0));
                    for (int i = 1; i < length; ++i) {
                        const uint32_t next = knot(corner(line, i), corner(line + 1, i));
                        threads.lines.insert(threads.lines.end(), {before, next});
                        before = next;
                    }
                }
            };
            weave(rows, columns, at);
            // The same weave with rows and columns swapped gives the threads that run the other
            // way.
            weave(columns, rows, [&](int column, int row) { return at(row, column); });
        }
    return threads;
}

const NetThreads& Threads() {
    static const NetThreads threads = KnitNets();
    return threads;
}

// Expects the corners of both nets, 400 in total, since the pairs index into them unchecked. The
// knots are appended in the order of the pairs, which is the numbering the line indexes use.
std::vector<Vec3> WithKnots(std::span<const Vec3> corners) {
    std::vector<Vec3> all(corners.begin(), corners.end());
    const auto& pairs = Threads().pairs;
    for (size_t i = 0; i < pairs.size(); i += 2)
        all.push_back((corners[pairs[i]] + corners[pairs[i + 1]]) / 2);
    return all;
}

}   // namespace

// The order of the loops is that of the panels in `KnitNets`: top from the back to the goal line,
// then both sides and the back from the top down. The second net is the first turned half round
// about the vertical axis, so both x and z change sign.
std::vector<Vec3> Goals::RestingNets() {
    constexpr float width = 7.3f, height = 2.5f, depth = 2.3f, line = 55.06f;
    std::vector<Vec3> corners;
    for (const float end : {1.f, -1.f}) {
        const auto add = [&](float across, float up, float back) {
            corners.push_back({end * (line + back), up, -end * across});
        };
        const auto part = [](int i, int of) { return static_cast<float>(i) / static_cast<float>(of); };
        for (int v = 0; v < 5; ++v)
            for (int u = 0; u < 15; ++u) add((part(u, 14) - 0.5f) * width, height, depth * (1 - part(v, 4)));
        for (const float side : {-1.f, 1.f})
            for (int v = 0; v < 5; ++v)
                for (int u = 0; u < 5; ++u)
                    add(side * width / 2, height * (1 - part(v, 4)), depth * part(u, 4));
        for (int v = 0; v < 5; ++v)
            for (int u = 0; u < 15; ++u) add((part(u, 14) - 0.5f) * width, height * (1 - part(v, 4)), depth);
    }
    return corners;
}

Goals::Goals()
    : frames(FrameMesh()),
      nets({.positions = WithKnots(RestingNets()),
            .indexes = Threads().lines,
            .shape = rt::MeshData::Shape::Lines}) {}

// Replaces positions and leaves the line indexes alone, so the number and order of corners must be
// those the threads were knitted for.
void Goals::SetNets(std::span<const Vec3> corners) {
    RT_ASSERT(corners.size() == 2 * NetCorners);
    nets.SetPositions(WithKnots(corners));
}

static const char* const placeOnly = R"(
    uniform mat4 toWorld, worldToClip;
    layout(location = 0) in vec3 position;
    void main() { gl_Position = worldToClip * toWorld * vec4(position, 1); })";
// The colour leaves the shader already multiplied by its alpha, as the lines of the pitch do.
static const char* const oneInk = R"(
    uniform vec4 ink;
    out vec4 color;
    void main() { color = vec4(ink.rgb * ink.a, ink.a); })";

void Goals::DrawFrames(const rt::View& view, Vec3 sun) {
    static const rt::Material paint = [] {
        rt::Material material(rt::Shader::TwoTone(), "goal");
        material.values.SetColor("ink", inks::Chalk.color);
        material.values.SetColor("shade", inks::Chalk.shade);
        return material;
    }();
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    scene.SetVector("sun", {sun.x, sun.y, sun.z, 0});
    DrawMesh(frames, 0, paint, {}, &scene);
}

// Draws the frame mesh again, flattened by a matrix that moves a point sideways in proportion to
// its height. With the sun towards (-0.64, 0.64, 0.43), the bar at 2.51 lands 2.51 further along
// +x and about 1.69 towards -z. The sun must stand above the horizon, as its height is the
// divisor.
void Goals::DrawShadows(const rt::View& view, Vec3 sun, rt::Color ink) {
    static const rt::Material paint(rt::Shader::Flat());
    // Each point slides along the light down to the grass.
    const rt::Matrix flat{{{1, 0, 0, 0}, {-sun.x / sun.y, 0, -sun.z / sun.y, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    scene.SetColor("ink", ink);
    DrawMesh(frames, 0, paint, flat, &scene);
}

void Goals::DrawNets(const rt::View& view) {
    using State = rt::SurfaceState;
    static const rt::Material threads(std::make_shared<rt::Shader>(
        "net", placeOnly, oneInk, State{.mix = State::Mix::Transparent, .writesDepth = false}));
    rt::Color chalk = inks::Chalk.color;
    chalk.a = 0.5f;
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    scene.SetColor("ink", chalk);
    DrawMesh(nets, 0, threads, {}, &scene);
}
