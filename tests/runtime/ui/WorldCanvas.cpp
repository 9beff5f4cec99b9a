/*
 * Puts a canvas with a size of its own into the scene and checks where it is touched and drawn
 * through the main camera. Sign builds the camera, the canvas and a red button, and both tests
 * step the game before they tap or read pixels. It is made after TestGame, and after the offscreen
 * Gpu where one is needed.
 */
#include <gtest/gtest.h>

#include "runtime/draw/Camera.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tests/runtime/ui/UiWorld.h"

namespace {

/// A sign of 2 x 1 metres, ten metres before the camera and 3 to the right.
struct Sign {
    Sign() {
        rt::Profile::Current().screenWidth = rt::Profile::Current().screenHeight = 600;
        rt::Object& eye = rt::Object::Create("Eye");
        eye.SetTag("MainCamera");
        camera = &eye.Add<rt::Camera>();
        camera->orthographicSize = 6;   // 50 pixels per metre

        rt::Object& sign = rt::Object::Create("Sign");
        auto& box = sign.Add<rt::UiBox>();
        canvas = &sign.Add<rt::Canvas>();
        canvas->mode = rt::Canvas::Mode::World;   // from now on it has its own size
        box.SetSizeDelta({200, 100});
        sign.Place().SetPosition({3, 0, 10});
        sign.Place().SetLocalScale({0.01f, 0.01f, 0.01f});
        rt::Object& face = rt::Object::Create("Face", &sign);
        face.Add<rt::UiBox>().Fill();
        face.Add<rt::UiImage>().SetColor({1, 0, 0});
        button = &face.Add<rt::Button>();
    }
    rt::Ref<rt::Camera> camera;
    rt::Ref<rt::Canvas> canvas;
    rt::Ref<rt::Button> button;
};

}   // namespace

TEST(UiInTheWorld, IsTouchedThroughTheMainCamera) {
    TestGame game;
    Sign sign;
    int clicks = 0;
    sign.button->Clicked.Add(rt::Delegate<>(nullptr, [&] { ++clicks; }));
    game.Step();
    // The sign's scale of 0.01 times 50 pixels per metre makes one canvas unit half a pixel.
    EXPECT_FLOAT_EQ(sign.canvas->Scale(), 0.5f);
    // The middle lies at 300 + 3 * 50 = 450 across, and 200 x 100 units cover 100 x 50 pixels, so
    // 45 is within the half width of 50 and 55 is not.
    game.Tap({300 + 150 + 45, 300 - 20});
    EXPECT_EQ(clicks, 1);
    game.Tap({300 + 150 + 55, 300 - 20});   // beside it
    game.Tap({3, 0});                       // where its own numbers would put it on the screen
    EXPECT_EQ(clicks, 1);
}

TEST(UiInTheWorld, IsSeenWhereItStands) {
    TestGame game;
    const auto gpu = rt::Gpu::Offscreen(600, 600);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    Sign sign;
    game.Step(2);
    const auto picture = gpu->Screen().Read();
    ASSERT_TRUE(picture);
    const auto red = [&](int x, int y) { return picture->At(x, y)[0]; };
    EXPECT_EQ(red(450, 300), 255);
    // Just inside the corner, which is 50 and 25 pixels from the middle.
    EXPECT_EQ(red(450 + 48, 300 + 23), 255);
    EXPECT_EQ(red(450 + 52, 300), 0);
    EXPECT_EQ(red(300, 300), 0);
}
