/*
 * Checks meshes and materials by drawing into an offscreen screen of 200 x 200 and reading single
 * pixels back. The fixture clears the screen and sets the scene's values, which all shaders share,
 * before each test. With the empty matrix the view runs from -1 to 1, so a unit is 100 pixels and
 * the unit square fills one quarter. Compute kernels and the joining of meshes are checked by
 * their numbers instead, the latter without any driver.
 */
#include <gtest/gtest.h>

#include "runtime/core/Log.h"
#include "runtime/draw/Mesh.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Compute.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/shading/Material.h"

namespace rt {

static constexpr Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1};

struct Materials : testing::Test {
    std::unique_ptr<Gpu> gpu = Gpu::Offscreen(200, 200);

    void SetUp() override {
        // Skipping here keeps the test's body from running, so the tests may use gpu without
        // asking.
        if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
        gpu->Screen().Clear({0, 0, 0});
        SceneValues().SetMatrix("worldToClip", {});
        SceneValues().SetVector("sun", {0, 0, -1, 0});
    }
    // The target counts its rows from the bottom: 0 from the top is row 199.
    Color8 At(int x, int yFromTop) { return gpu->Screen().Read(x, 199 - yFromTop, 1, 1)->Pixel(0, 0); }
};

/// A square that faces the viewer, one unit wide, from the lower left corner on.
static MeshData Square() {
    return {.positions = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}},
            .normals = std::vector<Vec3>(4, Vec3{0, 0, -1}),
            .indexes = {0, 1, 2, 0, 2, 3}};
}

TEST_F(Materials, BlocksOverrideOneSharedMaterial) {
    const Mesh mesh(Square());
    Material material(Shader::TwoTone());
    material.values.SetColor("ink", red);
    ShaderValues block;
    block.SetColor("ink", green);
    const RenderTarget::Use screen(gpu->Screen());
    DrawMesh(mesh, 0, material, Matrix::Place({-1, 0, 0}, {}, {1, 1, 1}));
    DrawMesh(mesh, 0, material, {}, &block);
    // Changes the shared material and the sun after two drawings, which must keep the values they
    // were drawn with.
    material.values.SetColor("shade", blue);
    SceneValues().SetVector("sun", {0, 0, 1, 0});   // from behind
    DrawMesh(mesh, 0, material, Matrix::Place({-1, -1, 0}, {}, {1, 1, 1}));
    // The squares lie at the upper left, upper right and lower left. The block's green holds for
    // its own drawing only, and the last square shows the shade because the sun is behind it.
    EXPECT_EQ(At(50, 50), Color8(red));
    EXPECT_EQ(At(150, 50), Color8(green));
    EXPECT_EQ(At(50, 150), Color8(blue));
    EXPECT_EQ(At(150, 150), Color8(0, 0, 0));
}

TEST_F(Materials, ClockwiseTrianglesAreFronts) {
    MeshData back = Square();
    // Turns 0, 1, 2 into 0, 2, 1, and the second triangle likewise, so the viewer sees only backs,
    // which are not drawn.
    std::swap(back.indexes[1], back.indexes[2]);
    std::swap(back.indexes[4], back.indexes[5]);
    Material material(Shader::TwoTone());
    material.values.SetColor("ink", red);
    const RenderTarget::Use screen(gpu->Screen());
    DrawMesh(Mesh(back), 0, material, {});
    EXPECT_EQ(At(150, 50), Color8(0, 0, 0));
}

TEST_F(Materials, PixelDrawingCountsFromTheTopLeft) {
    Image image(1, 2);   // green above red
    image.SetPixel(0, 0, red);
    image.SetPixel(0, 1, green);
    const Texture texture(std::move(image), {.filter = Filter::Nearest});
    {
        PixelDrawing drawing(gpu->Screen());
        drawing.Add(texture, {60, 100, 10, 20});
        // The last rectangle cuts out the upper half of the image, so even the lowest row at 9, 9
        // is green. The whole image above shows red there.
        drawing.Add(texture, {0, 0, 10, 10}, {0, 0.5f, 1, 0.5f});
    }
    EXPECT_EQ(At(60, 100), Color8(green));
    EXPECT_EQ(At(69, 119), Color8(red));
    EXPECT_EQ(At(59, 100), Color8(0, 0, 0));
    EXPECT_EQ(At(9, 9), Color8(green));
}

TEST_F(Materials, ABrokenShaderIsToldOnceAndDrawsNothing) {
    const Log::Capture log;
    Material material(
        std::make_shared<Shader>("wrong", "void main() { gl_Position = nothing; }", "void main() {}"));
    const Mesh mesh(Square());
    // The shader fails at its first use. The second drawing must neither try the log again nor
    // stop the game.
    DrawMesh(mesh, 0, material, {});
    DrawMesh(mesh, 0, material, {});
    EXPECT_EQ(log.Count("Shader wrong"), 1);
}

TEST_F(Materials, KernelsComputeAndAreReadBack) {
    ComputeShader shader("double", {R"(
        layout(local_size_x = 4) in;
        layout(std430, binding = 0) buffer Numbers { int numbers[]; };
        uniform float factor;
        void main() { numbers[gl_GlobalInvocationID.x] *= int(factor); })"});
    const auto buffer = std::make_shared<ComputeBuffer>(8, sizeof(int));
    const int numbers[] = {1, 2, 3, 4, 5, 6, 7, 8};
    buffer->Write(std::span<const int>(numbers));
    shader.SetBuffer(0, buffer);
    shader.values.SetNumber("factor", 3);
    // Two groups of four make eight calls, one for each number. The last, 8 * 3 = 24, shows that
    // the second group ran as well.
    ASSERT_TRUE(shader.Dispatch(0, 2));
    const auto bytes = buffer->Read();
    EXPECT_EQ(reinterpret_cast<const int*>(bytes.data())[7], 24);
}

TEST(Meshes, JoinAndFollowNewPositions) {
    MeshData joined = Square();
    MeshData plain = Square();
    plain.normals.clear();
    plain.uv.assign(4, {1, 1});
    joined.Append(plain, Matrix::Place({5, 0, 0}, {}, {2, 2, 2}));
    EXPECT_EQ(joined.parts.size(), 2u);
    // Only the appended mesh has uv, so the first one's corners are filled with zeros to keep the
    // lists equally long.
    EXPECT_EQ(joined.uv[0], Vec2{});
    // The appended indexes move up by the four corners already there: 0 becomes 4.
    EXPECT_EQ(joined.indexes[6], 4u);
    Mesh mesh(std::move(joined));
    // The appended square is doubled and moved by 5: 5 + 2 * 1 = 7.
    EXPECT_EQ(mesh.Extent().most, (Vec3{7, 2, 0}));

    std::vector<Vec3> positions = mesh.Data().positions;
    for (Vec3& position : positions) position = {position.x, 0, position.y};   // laid down: faces upwards
    mesh.SetPositions(positions);
    EXPECT_EQ(mesh.Extent().most, (Vec3{7, 0, 2}));
    // The normals pointed to -z before, so they have to be worked out again from the new
    // positions.
    EXPECT_LT(Length(mesh.Data().normals[0] - Vec3{0, 1, 0}), 1e-5f);
}

}   // namespace rt
