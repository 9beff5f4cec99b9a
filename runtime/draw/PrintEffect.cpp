#include "runtime/draw/PrintEffect.h"

#include <GLES3/gl31.h>

#include <algorithm>
#include <cmath>

#include "runtime/core/Random.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/Material.h"
#include "runtime/draw/Mesh.h"

namespace rt {

static constexpr int Square = 16, GrainSize = 512;

/// Value noise that repeats at the edges of the tile.
static std::vector<float> Clouds(Random& random, int cells) {
    std::vector<float> knots(static_cast<size_t>(cells) * cells);
    for (float& knot : knots) knot = random.Float();
    std::vector<float> clouds(static_cast<size_t>(GrainSize) * GrainSize);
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
static Texture MakeGrain() {
    Random random(7);
    const auto fine = Clouds(random, GrainSize * 2 / 3), wide = Clouds(random, 9),
               middle = Clouds(random, 31);
    std::vector<float> heights(fine.size());
    for (size_t i = 0; i < fine.size(); ++i)
        heights[i] = fine[i] + 0.30f * (wide[i] * 0.7f + middle[i] * 0.3f);
    std::vector<float> sorted = heights;
    const auto limit = sorted.begin() + static_cast<ptrdiff_t>(static_cast<double>(sorted.size()) * 0.984);
    std::nth_element(sorted.begin(), limit, sorted.end());
    Image image(GrainSize, GrainSize, PixelFormat::Single);
    for (size_t i = 0; i < heights.size(); ++i)
        image.pixels[i] = static_cast<uint8_t>(Clamp01((heights[i] - *limit) * 12 + 0.35f) *
                                               (heights[i] > *limit ? 255 : 0));
    return Texture(std::move(image), {.filter = Filter::Nearest, .wrap = Wrap::Repeat, .isData = true});
}

static const char* const vertexShader = R"(
    layout(location = 0) in vec3 position;
    void main() { gl_Position = vec4(position, 1); })";

static const char* const fragmentShader = R"(
    uniform sampler2D picture, grain;
    uniform vec4 speck;
    uniform int steps;
    out vec4 color;

    float Light(vec3 c) { return dot(c, vec3(0.35, 0.5, 0.15)); }
    vec3 At(ivec2 p) { return texelFetch(picture, p, 0).rgb; }

    void main() {
        ivec2 p = ivec2(gl_FragCoord.xy);
        vec3 c = At(p);
    #ifdef SMOOTH
        // An edge runs between this pixel and a neighbour of another ink. Both its ends tell how far it has climbed
        // here, and so how much of the neighbour this pixel should show.
        float m = Light(c);
        vec4 around = vec4(Light(At(p + ivec2(0, 1))), Light(At(p - ivec2(0, 1))), Light(At(p + ivec2(1, 0))), Light(At(p - ivec2(1, 0))));
        vec4 steep = abs(around - m);
        bool isFlat = max(steep.x, steep.y) >= max(steep.z, steep.w);   // the edge runs left to right
        float up = isFlat ? steep.x : steep.z, down = isFlat ? steep.y : steep.w;
        float most = max(up, down);
        if (most > 0.035) {
            ivec2 across = (isFlat ? ivec2(0, 1) : ivec2(1, 0)) * (up >= down ? 1 : -1);
            ivec2 along = isFlat ? ivec2(1, 0) : ivec2(0, 1);
            float other = m + (up >= down ? (isFlat ? around.x : around.z) : (isFlat ? around.y : around.w)) - m;
            float middle = (m + other) * 0.5, limit = most * 0.25;
            float left = float(steps), right = float(steps), leftEnd = 0.0, rightEnd = 0.0;
            for (int i = 1; i <= steps; ++i) {
                if (leftEnd == 0.0) {
                    float d = (Light(At(p - along * i)) + Light(At(p - along * i + across))) * 0.5 - middle;
                    if (abs(d) > limit) { leftEnd = d; left = float(i) - 0.5; }
                }
                if (rightEnd == 0.0) {
                    float d = (Light(At(p + along * i)) + Light(At(p + along * i + across))) * 0.5 - middle;
                    if (abs(d) > limit) { rightEnd = d; right = float(i) - 0.5; }
                }
                if (leftEnd != 0.0 && rightEnd != 0.0) break;
            }
            float end = left < right ? leftEnd : rightEnd;
            bool turnsHere = (m < middle) != (end < 0.0);
            float part = turnsHere ? 0.5 - min(left, right) / (left + right) : 0.0;
            c = mix(c, At(p + across), part);
        }
    #endif
        color = vec4(mix(c, speck.rgb, texelFetch(grain, p & 511, 0).x * speck.a), 1);
    })";

void PrintEffect::Smooth(const Rect& part) {
    parts.push_back(part);
}

/// Rows of squares become long rectangles: few corners, no pixel twice.
static MeshData Strips(const std::vector<bool>& isSmooth, bool wanted, int columns, int rows, int width,
                       int height) {
    MeshData mesh;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns;) {
            const auto at = [&](int c) { return isSmooth[static_cast<size_t>(row) * columns + c] == wanted; };
            if (!at(column)) {
                ++column;
                continue;
            }
            const int first = column;
            while (column < columns && at(column)) ++column;
            const auto x = [&](int c) {
                return static_cast<float>(c * Square) / static_cast<float>(width) * 2 - 1;
            };
            const auto y = [&](int r) {
                return static_cast<float>(r * Square) / static_cast<float>(height) * 2 - 1;
            };
            const auto corner = static_cast<uint32_t>(mesh.positions.size());
            mesh.positions.insert(mesh.positions.end(), {{x(first), y(row), 0},
                                                         {x(first), y(row + 1), 0},
                                                         {x(column), y(row + 1), 0},
                                                         {x(column), y(row), 0}});
            mesh.indexes.insert(mesh.indexes.end(),
                                {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
        }
    return mesh;
}

void PrintEffect::Apply(const RenderTarget& source, const RenderTarget& target, Color grainInk,
                        float strength) {
    const int columns = (source.Width() + Square - 1) / Square,
              rows = (source.Height() + Square - 1) / Square;
    isSmooth.assign(static_cast<size_t>(columns) * rows, false);
    for (const Rect& part : parts) {
        const auto square = [](float pixel, int most) {
            return std::clamp(static_cast<int>(std::floor(pixel / Square)), 0, most);
        };
        for (int row = square(part.y, rows); row < square(part.Top() + Square, rows); ++row)
            for (int column = square(part.x, columns); column < square(part.Right() + Square, columns);
                 ++column)
                isSmooth[static_cast<size_t>(row) * columns + column] = true;
    }
    parts.clear();

    static Shader shader("print", vertexShader, fragmentShader);
    static const Texture grain = MakeGrain();
    const RenderTarget::Use use(target);
    for (const bool smooth : {false, true}) {
        Program& program = smooth ? shader.WithKeywords({"SMOOTH"}) : shader.WithKeywords({});
        if (!program.Use()) return;
        ApplyState({.sides = SurfaceState::Sides::Both, .testsDepth = false, .writesDepth = false});
        program.Set("picture", *source.Picture());
        program.Set("grain", grain);
        program.Set("speck", Vec4{grainInk.r, grainInk.g, grainInk.b, strength});
        program.Set("steps", 22);
        const Mesh strips(Strips(isSmooth, smooth, columns, rows, source.Width(), source.Height()));
        strips.Draw();
    }
}

}   // namespace rt
