/*
 * Renders small scenes offscreen and compares single pixels or whole pictures with what the layout
 * predicts. Box and Ink supply a flat square and a plain coloured material; the tests place them
 * before a Camera, call Render by hand and read its target back. Tests that draw hold a Gpu for
 * their whole body and skip themselves when none can be made, while the visibility and skinning
 * tests do without one.
 */
#include <gtest/gtest.h>

#include "runtime/draw/Batch.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/PrintEffect.h"
#include "runtime/draw/Renderer.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/text/TextMesh.h"
#include "tests/TestGame.h"

namespace rt {

// A 2 x 2 square round the origin, with normals facing a camera that looks along +z. Corners run
// lower left, upper left, upper right, lower right; the skinning test hands out its bone weights
// in that order.
static std::shared_ptr<Mesh> Box(std::vector<BoneWeights> bones = {}) {
    MeshData data{.positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}},
                  .normals = std::vector<Vec3>(4, Vec3{0, 0, -1}),
                  .bones = std::move(bones),
                  .indexes = {0, 1, 2, 0, 2, 3}};
    return std::make_shared<Mesh>(std::move(data));
}

static std::shared_ptr<Material> Ink(Color color) {
    auto material = std::make_shared<Material>(Shader::TwoTone());
    material->SetKeyword("FLAT", true);
    material->values.SetColor("ink", color);
    return material;
}

namespace {
struct Watcher : Component {
    int seen = 0, lost = 0;
    void BecameVisible() override { ++seen; }
    void BecameInvisible() override { ++lost; }
};
}   // namespace

TEST(Cameras, TellWhoIsSeenWithoutAPicture) {
    TestGame game;
    auto& camera = game.Add<Camera>();
    auto& ball = game.Add<MeshRenderer>("Ball");
    ball.mesh = Box();
    auto& watcher = ball.Owner().Add<Watcher>();
    ball.Place().SetPosition({0, 0, 10});
    game.Step(2);
    EXPECT_EQ(watcher.seen, 1);
    EXPECT_TRUE(ball.IsVisible());
    const Vec3 pixel = camera.WorldToPixels({0, 0, 10});
    EXPECT_NEAR(pixel.x, 540, 0.01f);   // the test's phone is 1080 x 1920
    EXPECT_NEAR(pixel.y, 960, 0.01f);

    ball.Place().SetPosition({0, 0, -10});
    game.Step(2);
    EXPECT_EQ(watcher.lost, 1);
    // Moving back and hiding the layer both come before the next step, so no frame sees the ball
    // with its layer still shown.
    ball.Place().SetPosition({0, 0, 10});
    camera.layers = ~1;
    game.Step();
    EXPECT_EQ(watcher.seen, 1);   // its layer is hidden
}

TEST(Cameras, DrawLayersBlocksAndEffects) {
    TestGame game;
    const auto gpu = Gpu::Offscreen(100, 100);
    if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
    auto& camera = game.Add<Camera>();
    // Half the picture's height is 4 units, so 100 pixels span 8 units at 12.5 pixels each. Boxes
    // at x = -2.5, 0 and 2.5 thus have their middles near pixels 19, 50 and 81.
    camera.orthographicSize = 4;
    camera.target = std::make_shared<RenderTarget>(100, 100);
    const auto shared = Ink({1, 0, 0});
    MeshRenderer* boxes[3];
    for (int i = 0; i < 3; ++i) {
        boxes[i] = &game.Add<MeshRenderer>();
        boxes[i]->mesh = Box();
        boxes[i]->materials = {shared};
        boxes[i]->Place().SetPosition({static_cast<float>(i - 1) * 2.5f, 0, 5});
    }
    // Two ways to recolour one of the boxes that share a material: a block on the renderer, or a
    // material of its own. Neither may reach shared, from which the first box must still draw red.
    boxes[1]->block.SetColor("ink", {0, 1, 0});
    boxes[2]->OwnMaterial().values.SetColor("ink", {0, 0, 1});
    std::vector<std::string> order;
    camera.BeforeCull.Add({&camera, [&](Camera&) { order.push_back("cull"); }});
    camera.AfterRender.Add({&camera, [&](Camera&) { order.push_back("after"); }});
    camera.Render();

    const auto at = [&](int x) { return camera.target->Read(x, 50, 1, 1)->Pixel(0, 0); };
    EXPECT_EQ(at(19), Color8(255, 0, 0));
    EXPECT_EQ(at(50), Color8(0, 255, 0));
    EXPECT_EQ(at(81), Color8(0, 0, 255));
    EXPECT_EQ(order, (std::vector<std::string>{"cull", "after"}));

    struct Mirror : ImageEffect {
        void Apply(const RenderTarget& source, const RenderTarget& target, const Camera&) override {
            Batch batch;
            // The last rectangle starts at u = 1 and has width -1, so the source is read from
            // right to left.
            batch.Quad(source.Picture().get(), {0, 0, 100, 100}, {}, {1, 0, -1, 1});
            batch.Draw(target);
        }
    };
    camera.effects = {std::make_shared<Mirror>()};
    camera.Render();
    EXPECT_EQ(at(19), Color8(0, 0, 255));
    // A second mirror takes the first one's result as its source and turns it back, so red returns
    // to the left; if both read the bare scene, blue would stay.
    camera.effects.push_back(std::make_shared<Mirror>());
    camera.Render();
    EXPECT_EQ(at(19), Color8(255, 0, 0));
}

TEST(Cameras, PrintTheSamePictureWhereverItIsDrawn) {
    TestGame game;
    const auto gpu = Gpu::Offscreen(100, 100);
    if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
    struct Print : ImageEffect {
        explicit Print(bool isInPlace) : isInPlace(isInPlace) {}
        bool WorksInPlace() const override { return isInPlace; }
        void Apply(const RenderTarget& source, const RenderTarget& target, const Camera&) override {
            effect.Smooth({40, 10, 8, 30});
            effect.Apply(source, target, {}, 0);
        }
        const bool isInPlace;
        PrintEffect effect;
    };
    auto& camera = game.Add<Camera>();
    camera.orthographicSize = 2;
    // The near box is yellow, the far one green, and the near one is added first: painted in that
    // order with no regard to depth, the middle would end up green. Turns of 15 and 25 degrees
    // give slanted edges for the smoothing to change.
    for (const float distance : {3.f, 5.f}) {
        auto& box = game.Add<MeshRenderer>();
        box.mesh = Box();
        box.materials = {Ink({distance == 3 ? 1.f : 0.f, 1, 0})};
        box.Place().SetPosition({0, 0, distance});
        box.Place().SetRotation(Quat::Euler(0, 0, distance * 5));
    }
    // Makes a new target per call and returns the picture by value, so earlier results outlive the
    // target they came from.
    const auto draw = [&](bool hasDepth, std::vector<std::shared_ptr<ImageEffect>> effects) {
        camera.target = std::make_shared<RenderTarget>(100, 100, RenderTargetOptions{.depth = hasDepth});
        camera.effects = std::move(effects);
        camera.Render();
        return *camera.target->Read();
    };
    const Image rough = draw(true, {}), smooth = draw(true, {std::make_shared<Print>(false)});
    EXPECT_EQ(rough.Pixel(50, 50), Color8(255, 255, 0)) << "the near one";
    EXPECT_NE(rough.pixels, smooth.pixels);
    EXPECT_EQ(draw(false, {}).pixels, rough.pixels);
    for (const bool hasDepth : {true, false})
        EXPECT_EQ(draw(hasDepth, {std::make_shared<Print>(true)}).pixels, smooth.pixels) << hasDepth;
}

TEST(TextMeshes, StandInTheWorldBehindWhatIsNearer) {
    TestGame game;
    const auto gpu = Gpu::Offscreen(200, 200);
    if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
    auto& camera = game.Add<Camera>();
    camera.target = std::make_shared<RenderTarget>(200, 200);
    camera.orthographicSize = 1;
    auto& label = game.Add<TextMesh>();
    label.SetText("III");
    label.size = 1.5f;
    label.Place().SetPosition({0, 0, 5});
    auto& wall = game.Add<MeshRenderer>();
    wall.mesh = Box();
    wall.materials = {Ink({1, 0, 0})};
    // At 100 pixels per unit the wall covers x from -2 to 0, which fills the left half of the
    // picture, columns 0 to 99. The text is centred on x = 0 behind it, so its white may show only
    // from column 100 on.
    wall.Place().SetPosition({-1, 0, 3});
    camera.Render();
    const Image picture = *camera.target->Read();
    const auto whiteBetween = [&](int from, int to) {
        int count = 0;
        for (int x = from; x < to; ++x) count += picture.Pixel(x, 100) == Color8(255, 255, 255);
        return count;
    };
    EXPECT_EQ(whiteBetween(0, 100), 0);
    EXPECT_GT(whiteBetween(100, 200), 10);
    EXPECT_NEAR(label.WorldBounds().Center().x, 0, 0.01f);
}

TEST(SkinnedMeshes, BakedCornersLieWhereTheyAreShown) {
    TestGame game;
    auto& body = Object::Create("Body");
    auto& hip = Object::Create("Hip", body);
    auto& knee = Object::Create("Knee", hip);
    knee.Place().SetLocalPosition({0, -1, 0});
    body.Place().SetPosition({5, 0, 0});
    body.SetActive(false);   // bones are read when the component is created
    auto& skin = body.Add<SkinnedMeshRenderer>();
    const BoneWeights ofHip{{0}, {255}}, ofKnee{{1}, {255}};
    // Copied out, since the mesh made by Box ends with this statement. The lower corners 0 and 3
    // hang on the knee, the upper two on the hip.
    MeshData data = Box({ofKnee, ofHip, ofHip, ofKnee})->Data();
    data.shapes = {{.name = "wide", .positions = {{-1, 0, 0}, {}, {}, {1, 0, 0}}}};
    skin.mesh = std::make_shared<Mesh>(std::move(data));
    skin.bones = {hip, knee};
    body.SetActive(true);

    knee.Place().SetLocalRotation(Quat::Euler(0, 0, 90));
    // Weight 200 applies the shape twice: corner 0 goes from x = -1 to -1 - 2 * 1 = -3. Corner 1
    // has no shift and follows the unturned hip, so it stays at (-1, 1, 0) in the body, which is
    // (4, 1, 0) in the world.
    skin.SetShapeWeight(0, 200);
    const MeshData baked = skin.Bake();
    const auto shown = [&](int corner) { return body.Place().TransformPoint(baked.positions[corner]); };
    // 3 to the left of the knee at (5, -1, 0), turned a quarter: 3 below it.
    EXPECT_LT(Length(shown(0) - Vec3{5, -4, 0}), 1e-4f);
    EXPECT_LT(Length(shown(1) - Vec3{4, 1, 0}), 1e-4f);
}

}   // namespace rt
