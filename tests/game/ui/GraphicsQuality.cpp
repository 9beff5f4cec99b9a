#include <gtest/gtest.h>

#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "tests/game/gamedata/CareerGame.h"

using Common::AutoGraphicQuality;

TEST(GraphicsQuality, IsEstimatedFromTheDevice) {
    const struct {
        int memory, cores, megahertz, width, height, system, level;
    } devices[] = {{4096, 8, 2000, 720, 1600, 34, 2},
                   {12288, 8, 3200, 1080, 2400, 34, 3},
                   {3072, 4, 1800, 720, 1520, 34, 1},
                   {12288, 8, 3200, 1080, 2400, 27, 0}};
    for (const auto& device : devices) {
        TestGame game;
        rt::Profile& profile = rt::Profile::Current();
        profile.memoryMB = device.memory, profile.cores = device.cores, profile.megahertz = device.megahertz;
        profile.screenWidth = device.width, profile.screenHeight = device.height,
        profile.systemLevel = device.system;
        EXPECT_EQ(AutoGraphicQuality::EstimateQualityLevel(), device.level) << device.memory;
    }
}

TEST(GraphicsQuality, FallsAfterThreeSlowSamplesAndRisesWithTimeToSpare) {
    CareerGame game;
    rt::Profile& profile = rt::Profile::Current();
    profile.memoryMB = 8192, profile.cores = 8, profile.megahertz = 2000;
    game->Add<rt::Camera>().Owner().Add<AutoGraphicQuality>();
    game->Step(6 * 40, 1.0 / 40);   // samples at 3 s and 5 s
    EXPECT_EQ(rt::Quality::Level(), 2);
    game->Step(2 * 40, 1.0 / 40);
    EXPECT_EQ(rt::Quality::Level(), 1);
    EXPECT_EQ(rt::Quality::OwnShadows(), rt::Quality::Shadows::None);
    game->Wait(4);   // pictures take no time here
    EXPECT_EQ(rt::Quality::Level(), 2);
}

TEST(GraphicsQuality, DrawsTheWorldSmallerBelowTheLowestLevel) {
    CareerGame game;
    rt::Profile::Current().memoryMB = 1024;
    game->Add<rt::Camera>().Owner().Add<AutoGraphicQuality>();
    game->Step(20 * 45, 1.0 / 45);
    EXPECT_EQ(rt::Quality::Level(), 0);
    EXPECT_EQ(rt::Quality::Sharpness(), 1);   // not so slow that it were worth a blur
    game->Step(8 * 30, 1.0 / 30);
    EXPECT_LT(rt::Quality::Sharpness(), 1);
    game->Wait(30);   // pictures take no time here
    EXPECT_EQ(rt::Quality::Sharpness(), 1);
    EXPECT_GT(rt::Quality::Level(), 0);
}

TEST(GraphicsQuality, StaysWhereTheDisplayShowsNoMorePictures) {
    const struct {
        int display, pictures;   // a second
        bool falls;
    } cases[] = {{50, 50, false}, {50, 40, true}, {30, 29, false}, {144, 58, false}, {144, 50, true}};
    for (const auto& [display, pictures, falls] : cases) {
        CareerGame game;
        rt::Profile& profile = rt::Profile::Current();
        profile.memoryMB = 8192, profile.cores = 8, profile.megahertz = 2000;
        rt::Screen::SetDisplayRate(display);
        game->Add<rt::Camera>().Owner().Add<AutoGraphicQuality>();
        game->Step(8 * pictures, 1.0 / pictures);
        EXPECT_EQ(rt::Quality::Level() < 2, falls) << pictures << " of " << display;
    }
}
