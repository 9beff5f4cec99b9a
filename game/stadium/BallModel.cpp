/*
 * Draws a ball with dark plates and the flat shadow it throws. Meshes, plates and shaders are
 * built at the first call and kept in statics, while view, sun, colours and place come in with
 * every call. The pattern is worked out for each pixel in the ball's own space and so turns with
 * it; the light is worked out in world space and stays with the sun.
 */
#include "game/stadium/BallModel.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "runtime/draw/Material.h"
#include "runtime/draw/Mesh.h"

using rt::Vec3;

static constexpr float ShownRadius = 0.125f;

// A unit sphere; DrawBall scales it to `ShownRadius`. The last column repeats the place of the
// first, so there are 15 × 23 vertices and the indexes need no wrap.
static rt::MeshData SphereMesh() {
    constexpr int rows = 14, columns = 22;
    rt::MeshData mesh;
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            // Runs from pole to pole: row 0 gives a quarter turn down, row 7 the equator, row 14 a
            // quarter turn up.
            const float up = 3.14159265f * (static_cast<float>(row) / rows - 0.5f);
            const float turn = 6.28318531f * static_cast<float>(column) / columns;
            const Vec3 out{std::cos(up) * std::sin(turn), std::sin(up), std::cos(up) * std::cos(turn)};
            mesh.positions.push_back(out);
            mesh.normals.push_back(out);
        }
    for (uint32_t row = 0; row < rows; ++row)
        for (uint32_t column = 0; column < columns; ++column) {
            // `b` lies one row above `a`. Row 1, column 2 gives a = 25 and b = 48, hence the
            // triangles 25, 26, 49 and 25, 49, 48.
            const uint32_t a = row * (columns + 1) + column, b = a + columns + 1;
            mesh.indexes.insert(mesh.indexes.end(), {a, a + 1, b + 1, a, b + 1, b});
        }
    return mesh;
}

/// Middles of the twelve dark plates.
static std::array<rt::Vec4, 12> Plates() {
    // With the golden ratio, the points built from 0, ±1 and ±1.618 are the corners of an
    // icosahedron, spread evenly about the centre.
    const float golden = (1 + std::sqrt(5.f)) / 2;
    std::array<rt::Vec4, 12> plates;
    int count = 0;
    for (const float a : {-1.f, 1.f})
        for (const float b : {-golden, golden})
            for (const Vec3 corner : {Vec3{0, a, b}, Vec3{a, b, 0}, Vec3{b, 0, a}}) {
                // Unit length, so that the shader's dot product is the cosine of an angle.
                const Vec3 out = rt::Normalized(corner);
                plates[count++] = {out.x, out.y, out.z, 0};
            }
    return plates;
}

// `onBall` is left unturned for the pattern. `direction` takes the turn but not the position, and
// the scale left in it goes when the fragment shader normalises it.
static const char* const vertexShader = R"(
    uniform mat4 toWorld, worldToClip;
    layout(location = 0) in vec3 position;
    out vec3 onBall, direction;
    void main() {
        onBall = position;
        direction = mat3(toWorld) * position;
        gl_Position = worldToClip * toWorld * vec4(position, 1);
    })";

// The four nearest are updated from the last to the first, since each takes over the old value of
// the one before it. At the middle of a plate the two nearest cosines are 1 and 0.447, below the
// limit of 0.715, so it is dark. Halfway between two plates both are 0.851, above the limit of
// 0.648, so it is light.
static const char* const fragmentShader = R"(
    uniform vec4 plates[12], ink, shade, dark, darkShade;
    uniform vec3 sun;
    in vec3 onBall, direction;
    out vec4 color;
    void main() {
        vec3 p = normalize(onBall);
        vec4 near = vec4(-1);   // cosines of the angles to the four nearest plates
        for (int i = 0; i < 12; ++i) {
            float c = dot(p, plates[i].xyz);
            near.w = max(near.w, min(c, near.z));
            near.z = max(near.z, min(c, near.y));
            near.y = max(near.y, min(c, near.x));
            near.x = max(near.x, c);
        }
        // A plate has a straight edge towards each of its neighbours. Two light fields meet where the third and the
        // fourth plate are equally far.
        bool isPlate = near.y < 0.268 + 0.447 * near.x;
        bool isSeam = !isPlate && near.z - near.w < 0.045;
        bool isLit = dot(normalize(direction), sun) > 0.1;
        color = isPlate ? (isLit ? dark : darkShade) : isSeam ? shade : isLit ? ink : shade;
    })";

// `sun` points towards the light and should have length 1, as the shader compares its dot product
// with a fixed 0.1.
void DrawBall(const rt::View& view, Vec3 sun, const Ink& ink, Vec3 position, rt::Quat rotation) {
    static rt::Shader shader("ball", vertexShader, fragmentShader);
    static const rt::Mesh sphere(SphereMesh());
    static const auto plates = Plates();
    rt::Program& program = shader.WithKeywords({});
    if (!program.Use()) return;
    rt::ApplyState({});
    program.Set("worldToClip", view.WorldToClip());
    program.Set("toWorld", rt::Matrix::Place(position, rotation, {ShownRadius, ShownRadius, ShownRadius}));
    program.Set("plates", plates.data(), 12);
    program.Set("ink", ink.color);
    program.Set("shade", ink.shade);
    program.Set("dark", inks::Night.color);
    program.Set("darkShade", inks::Night.shade);
    program.Set("sun", sun);
    sphere.Draw();
}

void DrawBallShadow(const rt::View& view, Vec3 sun, rt::Color ink, Vec3 position) {
    constexpr int sides = 20;
    static const rt::Mesh disc([] {
        rt::MeshData mesh{.positions = {{0, 0, 0}}};
        for (uint32_t i = 0; i < sides; ++i) {
            const float turn = 6.28318531f * static_cast<float>(i) / sides;
            mesh.positions.push_back({std::sin(turn), 0, std::cos(turn)});
            // The remainder closes the fan: the last triangle is 0, 20, 1.
            mesh.indexes.insert(mesh.indexes.end(), {0, i + 1, (i + 1) % sides + 1});
        }
        return mesh;
    }());
    static const rt::Material paint(rt::Shader::Flat());
    // A ball throws an oval, longer the lower the sun.
    const Vec3 along = rt::Normalized(Vec3{-sun.x, 0, -sun.z});
    // Needs `sun.y` above 0. For a sun of {0.6, 0.8, 0} the half length is 0.125 / 0.8, about
    // 0.156, and a ball at height 1 has its shadow moved 0.75 away from the sun. A ball below the
    // ground counts as lying on it.
    const float height = std::max(position.y, 0.f), length = ShownRadius / sun.y;
    const Vec3 at = Vec3{position.x, 0.009f, position.z} - Vec3{sun.x, 0, sun.z} * (height / sun.y);
    rt::ShaderValues scene;
    scene.SetMatrix("worldToClip", view.WorldToClip());
    scene.SetColor("ink", ink);
    // The rotation turns the disc's z axis along the light, which is why `length` is the z scale.
    DrawMesh(disc, 0, paint, rt::Matrix::Place(at, rt::Quat::LookRotation(along), {ShownRadius, 1, length}),
             &scene);
}
