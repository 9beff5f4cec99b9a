/*
 * Checks the drawing files from bytes and text to pixels. Damaged meshes, shaders and materials
 * must be refused with a DataError. A small scene is then read through a content reader that
 * serves files from a map, and a camera draws it into a target whose pixels show which materials
 * and keywords took part. The same scene also shows when shader programs leave the driver and that
 * they come back.
 */
#include <gtest/gtest.h>

#include <map>

#include "runtime/draw/Camera.h"
#include "runtime/draw/MeshFile.h"
#include "runtime/draw/Renderer.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Template.h"
#include "tests/TestGame.h"

namespace rt {

static MeshData FiledSquare() {
    return {.positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}},
            .indexes = {0, 1, 2, 0, 2, 3},
            .shapes = {{.name = "same", .positions = std::vector<Vec3>(4)}}};
}

TEST(DrawnFiles, BrokenOnesAreRefused) {
    TestGame game;
    const std::string bytes = EncodeMesh(FiledSquare());
    EXPECT_EQ(EncodeMesh(DecodeMesh(bytes, "whole")), bytes);
    // Every shorter length is tried, from the empty file to one with a single byte missing.
    for (size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THROW(DecodeMesh(bytes.substr(0, length), "cut"), DataError) << length;
    MeshData astray = FiledSquare();
    // Four corners are numbered 0 to 3, so 4 is the first index that points outside.
    astray.indexes[0] = 4;
    EXPECT_THROW(DecodeMesh(EncodeMesh(astray), "astray"), DataError);

    for (const char* text : {"mix Stirred\n#vertex\nx\n#fragment\nx", "#vertex\nx"})
        EXPECT_THROW(Shader::Read(text, "shader"), DataError) << text;
    // In turn: no shader, a key that is not known, and a colour that cannot be read.
    for (const char* text :
         {"{}", R"({"shader": "flat", "qeue": 1})", R"({"shader": "flat", "values": {"ink": "#red"}})"})
        EXPECT_THROW(Material::Read(text, "material"), DataError) << text;
}

TEST(DrawnFiles, AnExtraMaterialDrawsTheMeshAgainAndKeywordsHoldForOneRenderer) {
    const auto gpu = Gpu::Offscreen(80, 20);
    if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
    TestGame game;
    const std::map<std::string, std::string> files{
        {"square.mesh", EncodeMesh(FiledSquare())},
        {"red.mat", R"({"shader": "Light", "values": {"ink": "#FF0000"}})"},
        {"green.mat", R"({"shader": "Light", "values": {"ink": [0, 1, 0]}})"},
        {"Assets/Shaders/Place.glsl",
         "uniform mat4 toWorld, worldToClip; layout(location = 0) in vec4 position;"},
        {"Assets/Shaders/Light.shader",
         "mix Add\n#vertex\n#include \"Place\""
         R"(

            void main() { gl_Position = worldToClip * toWorld * position; }
            #fragment
            uniform vec4 ink;
            out vec4 color;
            void main() {
                color = ink;
            #ifdef BLUE
                color.b = 1.0;
            #endif
            })"}};
    SetContentReader([&files](const std::string& path) { return files.at(path); });
    const Object& scene = Template::Read(R"({"children": [
        {"position": [0, 0, -5], "components": [{"type": "Camera", "orthographicSize": 1}]},
        {"position": [-2, 0, 0], "components": [{"type": "MeshRenderer", "mesh": "square.mesh", "materials": ["red"]}]},
        {"position": [0, 0, 0], "components": [{"type": "MeshRenderer", "mesh": "square.mesh", "materials": ["red", "green"]}]},
        {"position": [2, 0, 0], "components": [{"type": "MeshRenderer", "mesh": "square.mesh", "materials": ["red"]}]}]})",
                                         "scene")
                              ->Copy();
    // Child 0 is the camera, so this is the square on the right. The others share its material and
    // must stay without blue.
    scene.Child(3).Get<Renderer>()->SetKeyword("BLUE", true);
    Camera& camera = *scene.GetBelow<Camera>();
    camera.target = std::make_shared<RenderTarget>(80, 20);
    camera.Render();

    const Image picture = *camera.target->Read();
    // The camera shows 2 units on 20 pixels, so the squares at -2, 0 and 2 have their middles at
    // 20, 40 and 60. Under "mix Add" the second material adds green to red, which gives yellow.
    EXPECT_EQ(picture.Pixel(20, 10), Color8(255, 0, 0));
    EXPECT_EQ(picture.Pixel(40, 10), Color8(255, 255, 0));
    EXPECT_EQ(picture.Pixel(60, 10), Color8(255, 0, 255));

    const int inDriver = GpuObject::Count();
    Shader::ForgetUnused();
    // The first call follows a drawing and keeps everything; the second, with no drawing in
    // between, lets the two programs go.
    EXPECT_EQ(GpuObject::Count(), inDriver);
    Shader::ForgetUnused();
    EXPECT_EQ(GpuObject::Count(), inDriver - 2);   // with the keyword and without
    camera.Render();
    EXPECT_EQ(camera.target->Read()->pixels, picture.pixels);
}

}   // namespace rt
