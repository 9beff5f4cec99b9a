/*
 * Draws small worlds into an offscreen window and checks what appears there and in which frames. A
 * step of the game draws the cameras' pictures; `Present` then puts the interface on top and tells
 * whether there was anything new to show. The tests therefore step first, present next and read
 * the pixels last. Only the last test has no presenter: it looks at the cameras' picture before
 * the interface covers it. Without a graphics driver each test is skipped.
 */
#include <gtest/gtest.h>

#include "runtime/draw/Camera.h"
#include "runtime/draw/PageTurn.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/Renderer.h"
#include "runtime/draw/StillWorld.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tests/runtime/ui/UiWorld.h"

namespace {

// The parameter tells whether the window keeps its picture from one frame to the next. If not, a
// change needs more than its own part painted again.
class Presenting : public testing::TestWithParam<bool> {};

TEST_P(Presenting, ShowsEveryChangeAtOnceAndThenRests) {
    const auto gpu = rt::Gpu::Offscreen(320, 480);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    gpu->abilities.keepsWindow = GetParam();
    rt::Presenter presenter(*gpu);
    UiWorld game(320, 480);
    rt::Object& sheet = game.Box("Sheet", {100, 100, 1000, 1600});
    sheet.Add<rt::UiMask>();
    auto& dot = *game.Box("Dot", {50, 50, 90, 90}, &sheet).Get<rt::UiImage>();
    dot.SetColor({1, 0, 0, 0.5f});
    const auto texture = std::make_shared<rt::Texture>(2, 2, rt::PixelFormat::Rgba);
    rt::RenderTarget target(8, 8);
    // One picture is a plain texture, the other belongs to a render target, so that later changes
    // reach them from behind, without a call on the component that shows them. The box's own image
    // is switched off to leave only the raw one.
    for (const auto& [shown, y] : {std::pair{texture, 900.f}, {target.Picture(), 1400.f}}) {
        rt::Object& picture = game.Box("Picture", {800, y, 200, 200});
        picture.Get<rt::UiImage>()->SetEnabled(false);
        picture.Add<rt::UiRawImage>().SetTexture(shown);
    }
    rt::Image blue(1, 1);
    blue.SetPixel(0, 0, {0, 0, 255});
    rt::Camera& camera = rt::Object::Create("Eye").Add<rt::Camera>();
    camera.background = {0, 1, 0};

    // The changes build on each other, so their order counts: the camera is gone from the first
    // one on, and the later moves start from where the earlier ones left the dot.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the camera goes", [&] { camera.SetEnabled(false); }},
        {"a move",
         [&] {
             dot.Box().SetAnchoredPosition({600, 300});
         }},
        {"a colour",
         [&] {
             dot.SetColor({1, 1, 0, 0.5f});
         }},
        {"a part of a texture", [&] { texture->SetPart(0, 0, blue); }},
        {"a move out of the mask",
         [&] {
             // The dot is 90 wide and the sheet 1000, so at 950 its last 40 units stick out and
             // have to be cut off.
             dot.Box().SetAnchoredPosition({950, 300});
         }},
        {"a drawn picture",
         [&] {
             target.Clear({1, 0, 1});
         }},
        {"a solid cover",
         [&] {
             game.Box("Cover", {0, 0, 1242, 700});
         }},
        {"a move from behind it",
         [&] {
             // Inside the sheet, which stands at 100, the dot now reaches from 660 to 750. The
             // cover ends at 700, so only its upper part comes out.
             dot.Box().SetAnchoredPosition({500, 560});
         }},
        {"something goes", [&] { dot.Owner().SetActive(false); }},
        {"the window was covered", [&] { rt::Presenter::ShowAgain(); }},
    };
    for (const auto& [what, change] : changes) {
        SCOPED_TRACE(what);
        game.Step(3);
        presenter.Present();
        game.Step();
        // With nothing changed there must be nothing to present, except while the camera is on,
        // which counts as new in each frame.
        EXPECT_EQ(presenter.Present(), camera.IsEnabled());

        change();
        // A loud colour stands for the lost picture: whatever the presenter fails to paint again
        // differs from the comparison below.
        if (!GetParam()) gpu->Screen().Clear({0, 1, 1});
        game.Step();
        EXPECT_TRUE(presenter.Present());
        // The same interface painted in full on an empty target is the measure, and every pixel
        // has to match.
        rt::RenderTarget whole(320, 480, {.opaque = true});
        whole.Clear({0, 0, 0});
        rt::Ui::Paint(whole);
        EXPECT_TRUE(gpu->Screen().Read()->pixels == whole.Read()->pixels);
    }

    game.Step(3);   // the target of the comparison was a new texture
    presenter.Present();
    // The dot ends at 240 in the sheet's surroundings, far below the cover's edge at 700.
    dot.Box().SetAnchoredPosition({50, 50});
    dot.Owner().SetActive(true);
    game.Step();
    EXPECT_FALSE(presenter.Present()) << "it lies behind the cover";
}
INSTANTIATE_TEST_SUITE_P(InAWindow, Presenting, testing::Bool(), [](const auto& keeps) {
    return keeps.param ? "ThatKeepsItsPicture" : "ThatLosesIt";
});

TEST(StillWorld, KeepsItsPictureBelowWhatMoves) {
    const auto gpu = rt::Gpu::Offscreen(320, 480);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    rt::Presenter presenter(*gpu);
    UiWorld game(320, 480);
    rt::UiBox& dot = rt::UiBox::Of(game.Box("Dot", {0, 0, 300, 300}));
    auto& camera = rt::Object::Create("Eye").Add<rt::Camera>();
    const auto colourAt = [&](int y) { return gpu->Screen().Read(10, y, 1, 1)->Pixel(0, 0); };
    const rt::Color8 white{255, 255, 255}, green{0, 255, 0}, red{255, 0, 0};
    camera.background = {0, 1, 0};
    game.Step();
    {
        const rt::StillWorld still;
        // This step comes before the new background, so the picture that is kept is the green one.
        game.Step();
        camera.background = {1, 0, 0};
        // A unit is 320/1242 of a pixel here: 1200 units begin near row 309, so row 310 is just
        // inside the dot, while row 10 lies where it was.
        dot.SetAnchoredPosition({0, 1200});
        game.Step();
        EXPECT_TRUE(presenter.Present());
        EXPECT_EQ(colourAt(10), green) << "the dot has moved away";
        EXPECT_EQ(colourAt(310), white);
        game.Step();
        // The camera is still on, which would otherwise ask for a new picture in each frame.
        EXPECT_FALSE(presenter.Present()) << "nothing has moved";
    }
    game.Step();
    EXPECT_EQ(colourAt(10), red);
}

TEST(PageTurn, KeepsTheScreenUntilThePageIsReady) {
    const auto gpu = rt::Gpu::Offscreen(320, 480);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    rt::Presenter presenter(*gpu);
    UiWorld game(320, 480);
    rt::UiBox& sheet = rt::UiBox::Of(game.Box("Sheet", {0, 0, 300, 300}));
    game.Step();
    EXPECT_TRUE(presenter.Present());
    constexpr int forEver = 99, quarterSecond = 15;
    // Pairs of the frames in which the page still waits and those that must stay unseen. Even a
    // page that waits for nothing is held for one frame. With 4, the frames 0 to 3 are held and
    // frame 4 is shown. One that never gets ready is shown after a quarter of a second, give or
    // take a frame.
    for (const auto& [missingFrames, unseen] : {std::pair(0, 1), {4, 4}, {forEver, quarterSecond + 1}}) {
        sheet.SetAnchoredPosition(sheet.AnchoredPosition() + rt::Vec2{100, 0});
        rt::PageTurn::Begin();
        int frames = 0;
        for (;; ++frames) {
            if (frames < missingFrames) rt::PageTurn::Wait();
            game.Step();
            if (presenter.Present()) break;
        }
        EXPECT_NEAR(frames, unseen, missingFrames == forEver) << missingFrames;
    }
    sheet.SetAnchoredPosition({0, 0});
    // A wait without a turn that has begun must not hold the screen.
    rt::PageTurn::Wait();   // no page has come
    game.Step();
    EXPECT_TRUE(presenter.Present());
}

/// A red world on green ground, and a plate that moves: where it stands in this very frame the ground stays.
TEST(Covers, SpareTheCamerasWhatLiesBehindThem) {
    const auto gpu = rt::Gpu::Offscreen(320, 480);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    UiWorld game(320, 480);
    rt::UiImage& plate = *game.Box("Plate", {100, 100, 1000, 700}).Get<rt::UiImage>();
    auto& camera = rt::Object::Create("Eye").Add<rt::Camera>();
    camera.background = {0, 1, 0};
    auto& wall = rt::Object::Create("Wall").Add<rt::MeshRenderer>();
    wall.mesh = std::make_shared<rt::Mesh>(
        rt::MeshData{.positions = {{-99, -99, 5}, {-99, 99, 5}, {99, 99, 5}, {99, -99, 5}},
                     .normals = std::vector<rt::Vec3>(4, rt::Vec3{0, 0, -1}),
                     .indexes = {0, 1, 2, 0, 2, 3}});
    wall.materials = {std::make_shared<rt::Material>(rt::Shader::TwoTone())};
    wall.materials[0]->SetKeyword("FLAT", true);
    wall.materials[0]->values.SetColor("ink", {1, 0, 0});
    bool isDrawnBelow = false, isDrawnAbove = false;
    // The colour is read as soon as the camera has drawn. After the step the white plate would lie
    // on top, and its red is 255 as well.
    camera.AfterRender.Add({&camera, [&](rt::Camera&) {
                                const auto isRed = [&](int y) {
                                    return gpu->Screen().Read(160, y, 1, 1)->Pixel(0, 0).r == 255;
                                };
                                isDrawnBelow = isRed(120), isDrawnAbove = isRed(360);
                            }});
    game.Step(2);
    // At 320/1242 pixels to a unit the plate covers rows 26 to 206, so row 120 lies behind it and
    // row 360 above it. Moved to 1100 it covers about 283 to 464, and the two change places.
    EXPECT_TRUE(!isDrawnBelow && isDrawnAbove);
    plate.Box().SetAnchoredPosition({100, 1100});
    game.Step();
    EXPECT_TRUE(isDrawnBelow && !isDrawnAbove) << "it has moved";
    plate.SetAlpha(0.9f);
    game.Step();
    EXPECT_TRUE(isDrawnBelow && isDrawnAbove) << "one sees through it";
    plate.SetAlpha(1);
    game.Step(2);
    plate.Owner().SetActive(false);
    game.Step();
    EXPECT_TRUE(isDrawnBelow && isDrawnAbove) << "it is gone";
}

}   // namespace
