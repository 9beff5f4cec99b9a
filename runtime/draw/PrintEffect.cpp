/*
 * Finishes a picture of flat colours in one call: edges are smoothed in the squares that were
 * asked for, then specks of grain are drawn on top. Requests pile up in `parts` until Apply turns
 * them into strips and empties the list, so they must be made again before each Apply. The strips
 * decide where the smoothing shader runs and, when source and target are the same, which pixels
 * are copied aside for it to read.
 */
#include "runtime/draw/PrintEffect.h"

#include <GLES3/gl31.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "runtime/core/Random.h"
#include "runtime/draw/LentPicture.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/Patches.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/shading/Material.h"

namespace rt {

static constexpr int Square = 16, GrainSize = 512;

/// Value noise that repeats at the edges of the tile.
static std::vector<float> Clouds(Random& random, int cells) {
    std::vector<float> knots(static_cast<size_t>(cells) * cells);
    for (float& knot : knots) knot = random.Float();
    std::vector<float> clouds(static_cast<size_t>(GrainSize) * GrainSize);
    // The remainder makes the last column of knots blend into the first, which is why the tile has
    // no seam. With 9 cells, x = 511 gives u = 8.98: column 8, and its right neighbour is 9 % 9 =
    // 0.
    const auto knot = [&](int x, int y) { return knots[static_cast<size_t>(y % cells) * cells + x % cells]; };
    for (int y = 0; y < GrainSize; ++y)
        for (int x = 0; x < GrainSize; ++x) {
            const float u = static_cast<float>(x) * static_cast<float>(cells) / GrainSize;
            const float v = static_cast<float>(y) * static_cast<float>(cells) / GrainSize;
            const int column = static_cast<int>(u), row = static_cast<int>(v);
            const auto soft = [](float t) { return t * t * (3 - 2 * t); };
            const float s = soft(u - static_cast<float>(column)), t = soft(v - static_cast<float>(row));
            clouds[static_cast<size_t>(y) * GrainSize + x] =
                Lerp(Lerp(knot(column, row), knot(column + 1, row), s),
                     Lerp(knot(column, row + 1), knot(column + 1, row + 1), s), t);
        }
    return clouds;
}

/// Specks that gather in clouds and cover a sixtieth of the sheet.
static Image MakeGrain() {
    Random random(7);
    const auto fine = Clouds(random, GrainSize * 2 / 3), wide = Clouds(random, 9),
               middle = Clouds(random, 31);
    std::vector<float> heights(fine.size());
    // The two coarse layers add at most 0.30, enough to decide in which regions the fine noise
    // passes the limit below.
    for (size_t i = 0; i < fine.size(); ++i)
        heights[i] = fine[i] + 0.30f * (wide[i] * 0.7f + middle[i] * 0.3f);
    // A copy, because nth_element moves values about and `heights` must stay in pixel order.
    std::vector<float> sorted = heights;
    // Of 262144 heights the one at index 257949 is the limit, so at most 4194 pixels lie above it,
    // whatever the noise looks like.
    const auto limit = sorted.begin() + static_cast<ptrdiff_t>(static_cast<double>(sorted.size()) * 0.984);
    std::nth_element(sorted.begin(), limit, sorted.end());
    Image image(GrainSize, GrainSize, PixelFormat::Single);
    // Just above the limit a speck starts at 0.35, stored as 89, and it is full from about 0.054
    // above. All other pixels become 0, which Specks skips.
    for (size_t i = 0; i < heights.size(); ++i)
        image.pixels[i] = static_cast<uint8_t>(Clamp01((heights[i] - *limit) * 12 + 0.35f) *
                                               (heights[i] > *limit ? 255 : 0));
    return image;
}

static const char* const wholeVertex = R"(
    layout(location = 0) in vec3 position;
    void main() { gl_Position = vec4(position, 1); })";

// Walks along the edge both ways until the mean light of the two rows leaves `middle` by more than
// a quarter of the contrast. With one end 0.5 pixels away and the other 5.5, a pixel takes 0.5 -
// 0.5 / 6 = 0.42 of its neighbour, provided the edge turns towards that neighbour's ink at the
// nearer end. An end that is not found counts as 32 away, so with neither found the share is 0.5 -
// 32 / 64 = 0.
static const char* const smoothFragment = R"(
    uniform sampler2D picture;
    uniform int steps;
    uniform vec2 size;
    #define last (ivec2(size) - 1)
    out vec4 color;

    float Light(vec4 c) { return dot(c.rgb, vec3(0.35, 0.5, 0.15)); }
    vec4 At(ivec2 p) { return texelFetch(picture, clamp(p, ivec2(0), last), 0); }

    // An edge runs between this pixel and a neighbour of another ink. Its two ends tell how far it has climbed here,
    // and so how much of the neighbour this pixel should show.
    void main() {
        ivec2 p = ivec2(gl_FragCoord.xy);
        vec4 c = At(p), above = At(p + ivec2(0, 1)), below = At(p - ivec2(0, 1)), right = At(p + ivec2(1, 0)), left = At(p - ivec2(1, 0));
        float m = Light(c);
        vec4 around = vec4(Light(above), Light(below), Light(right), Light(left)), steep = abs(around - m);
        bool isLevel = max(steep.x, steep.y) >= max(steep.z, steep.w);   // the edge runs left to right
        vec2 ways = isLevel ? steep.xy : steep.zw, lights = isLevel ? around.xy : around.zw;
        bool isFirst = ways.x >= ways.y;
        float most = max(ways.x, ways.y), middle = (m + (isFirst ? lights.x : lights.y)) * 0.5, limit = most * 0.25;
        ivec2 across = (isLevel ? ivec2(0, 1) : ivec2(1, 0)) * (isFirst ? 1 : -1), along = isLevel ? ivec2(1, 0) : ivec2(0, 1);

        // A line of one pixel, like a thread of the net, has no stairs to fill.
        bool isThread = min(ways.x, ways.y) > most * 0.5 || abs(Light(At(p + across * 2)) - m) < most * 0.5;
        bool isEdge = most > 0.035 && !isThread;

        // Pixels without an edge are done before they begin. Software drivers leave a loop early, but never an `if`.
        vec2 far = vec2(32), end = vec2(0);
        int i = isEdge ? 1 : steps + 1;
        for (; i <= steps; ++i) {
            int way = i + i * i / 6;   // 1 2 4 6 9 12 15 18 22
            float back = (Light(At(p - along * way)) + Light(At(p - along * way + across))) * 0.5 - middle;
            float ahead = (Light(At(p + along * way)) + Light(At(p + along * way + across))) * 0.5 - middle;
            if (end.x == 0.0 && abs(back) > limit) { end.x = back; far.x = float(way) - 0.5; }
            if (end.y == 0.0 && abs(ahead) > limit) { end.y = ahead; far.y = float(way) - 0.5; }
            if (end.x != 0.0 && end.y != 0.0) break;
        }
        float nearest = min(far.x, far.y);
        bool turnsHere = (m < middle) != ((far.x < far.y ? end.x : end.y) < 0.0);
        float part = turnsHere && isEdge ? 0.5 - nearest / (far.x + far.y) : 0.0;
        if (isEdge && far.x + far.y <= 2.0) part = 0.25;   // stairs as high as wide
        vec4 other = isLevel ? (isFirst ? above : below) : (isFirst ? right : left);
        color = mix(c, other, part);
    })";

// The third coordinate carries the strength of the speck, not a depth, so gl_Position gets 0
// there. Colour and alpha are scaled alike, which keeps the colour multiplied by its alpha.
static const char* const speckVertex = R"(
    uniform vec4 speck;
    layout(location = 0) in vec3 position;
    flat out vec4 ink;
    void main() {
        ink = speck * position.z;
        gl_PointSize = 1.0;
        gl_Position = vec4(position.xy, 0, 1);
    })";
static const char* const speckFragment = R"(
    flat in vec4 ink;
    out vec4 color;
    void main() { color = ink; })";

void PrintEffect::Smooth(const Rect& part) {
    parts.push_back(part);
}

/// Rows of squares become long rectangles: few corners, no pixel twice.
std::vector<Rect> PrintEffect::TakeStrips(int width, int height) {
    const int columns = (width + Square - 1) / Square, rows = (height + Square - 1) / Square;
    std::vector<bool> squares(static_cast<size_t>(columns) * rows);
    const auto at = [&](int column, int row) { return squares[static_cast<size_t>(row) * columns + column]; };
    for (const Rect& part : parts) {
        const auto square = [](float pixel, int most) {
            return std::clamp(static_cast<int>(std::floor(pixel / Square)), 0, most);
        };
        // The end is exclusive. A part from y = 20 to 40 gives floor(20 / 16) = 1 and floor(56 /
        // 16) = 3: rows 1 and 2. A top that lies right on a border takes one more row.
        for (int row = square(part.y, rows); row < square(part.Top() + Square, rows); ++row)
            for (int column = square(part.x, columns); column < square(part.Right() + Square, columns);
                 ++column)
                at(column, row) = true;
    }
    // Emptied before any drawing is tried, so requests do not carry over even if the shader cannot
    // be used.
    parts.clear();

    std::vector<Rect> strips;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            // Columns 2 to 4 marked give one strip from x = 32, 48 wide. The inner loop stops at
            // an unmarked column or at the end, so the outer step skips no marked one.
            const int first = column;
            while (column < columns && at(column, row)) ++column;
            if (column > first)
                strips.push_back({static_cast<float>(first * Square), static_cast<float>(row * Square),
                                  static_cast<float>((column - first) * Square), Square});
        }
    return strips;
}

// Turns pixels into clip space: 0 becomes -1 and the full width 1. The last strip may reach past
// the picture, to 1008 of 1000 pixels, and is clipped there.
static MeshData MeshOf(const std::vector<Rect>& strips, int width, int height) {
    MeshData mesh;
    const auto x = [&](float pixel) { return pixel / static_cast<float>(width) * 2 - 1; };
    const auto y = [&](float pixel) { return pixel / static_cast<float>(height) * 2 - 1; };
    for (const Rect& strip : strips) {
        const auto corner = static_cast<uint32_t>(mesh.positions.size());
        mesh.positions.insert(mesh.positions.end(), {{x(strip.x), y(strip.y), 0},
                                                     {x(strip.x), y(strip.Top()), 0},
                                                     {x(strip.Right()), y(strip.Top()), 0},
                                                     {x(strip.Right()), y(strip.y), 0}});
        mesh.indexes.insert(mesh.indexes.end(),
                            {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
    }
    return mesh;
}

/// With as much around these strips as smoothing reads.
static void CopyAround(const std::vector<Rect>& strips, const RenderTarget& picture,
                       const RenderTarget& copy) {
    // Nine steps look 22 pixels along the edge, and the test for threads 2 across, so 24 covers
    // both. A tenth step would look 26 away and need a larger reach.
    constexpr float reach = 24;   // pixels
    const auto width = static_cast<float>(picture.Width()), height = static_cast<float>(picture.Height());
    Patches patches;
    for (const Rect& strip : strips) {
        const float x = std::max(strip.x - reach, 0.f), y = std::max(strip.y - reach, 0.f);
        patches.Add(
            {x, y, std::min(strip.Right() + reach, width) - x, std::min(strip.Top() + reach, height) - y});
    }
    for (const Rect& patch : patches.All()) picture.CopyTo(copy, patch);
}

/// One point for each speck: they cover a sixtieth of the picture, so everything between them costs nothing.
/// z is how strong it is.
static MeshData Specks(const Image& grain, int width, int height) {
    MeshData mesh{.shape = MeshData::Shape::Points};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const uint8_t strength = *grain.At(x % GrainSize, y % GrainSize);
            if (!strength) continue;
            mesh.indexes.push_back(static_cast<uint32_t>(mesh.positions.size()));
            // The half puts a point on the middle of its pixel, so that size 1 fills exactly this
            // pixel.
            mesh.positions.push_back({(static_cast<float>(x) + 0.5f) / static_cast<float>(width) * 2 - 1,
                                      (static_cast<float>(y) + 0.5f) / static_cast<float>(height) * 2 - 1,
                                      static_cast<float>(strength) / 255});
        }
    return mesh;
}

void PrintEffect::Apply(const RenderTarget& source, const RenderTarget& target, Color grainInk,
                        float strength) {
    const bool isInPlace = &source == &target;
    const std::vector<Rect> strips = TakeStrips(source.Width(), source.Height());
    static Program smooth("smooth edges", wholeVertex, smoothFragment),
        specks("grain", speckVertex, speckFragment);
    static const Image grain = MakeGrain();
    if (!isInPlace) source.CopyTo(target);
    const RenderTarget::Use use(target);
    // Use comes before Set, as uniforms go to the current program. Without a Gpu, or after a
    // failed build, this pass is skipped.
    if (!strips.empty() && smooth.Use()) {
        // Declared outside the inner block because the borrowed picture must last until the strips
        // are drawn.
        std::optional<LentPicture> before;
        // A shader must not read the picture it draws into, so it reads a copy. Each CopyTo puts
        // the target and its viewport back afterwards.
        if (isInPlace) {
            before.emplace(TargetShape{source.Width(), source.Height(), {.depth = false}});
            CopyAround(strips, source, **before);
        }
        ApplyState({.sides = SurfaceState::Sides::Both, .testsDepth = false, .writesDepth = false});
        smooth.Set("picture", *(before ? **before : source).Picture());
        smooth.Set("steps", 9);
        smooth.Set("size", Vec2{static_cast<float>(source.Width()), static_cast<float>(source.Height())});
        Mesh(MeshOf(strips, source.Width(), source.Height())).Draw();
    }
    // Grain comes second, so that smoothing does not take specks for edges.
    if (strength > 0 && specks.Use()) {
        // The points are placed for one size, and finding them visits each pixel, so they are
        // kept. 1920 by 1080 pixels give about 33000 of them.
        if (!points || grainWidth != source.Width() || grainHeight != source.Height()) {
            grainWidth = source.Width(), grainHeight = source.Height();
            points = std::make_unique<Mesh>(Specks(grain, grainWidth, grainHeight));
        }
        ApplyState({.mix = SurfaceState::Mix::Transparent,
                    .sides = SurfaceState::Sides::Both,
                    .testsDepth = false,
                    .writesDepth = false});
        // The colour is multiplied by the strength, which is also the alpha; the ink's own alpha
        // is not used.
        specks.Set("speck",
                   Vec4{grainInk.r * strength, grainInk.g * strength, grainInk.b * strength, strength});
        points->Draw();
    }
}

}   // namespace rt
