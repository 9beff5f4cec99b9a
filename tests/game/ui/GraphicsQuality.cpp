#include <gtest/gtest.h>

#include <optional>
#include <vector>

#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/StillWorld.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tests/game/gamedata/CareerGame.h"

using Common::AutoGraphicQuality;

namespace {

/// A game whose processor draws its pictures, of which its display shows ten a second.
struct SoftwareGame : CareerGame {
    SoftwareGame() {
        rt::Profile& profile = rt::Profile::Current();
        profile.memoryMB = 8192, profile.cores = 8, profile.megahertz = 2000;
        profile.gpuName = "llvmpipe (LLVM 15.0.6, 256 bits)";
        rt::Screen::SetWindow(1280, 800);
        rt::Screen::SetDisplayRate(fluent);
    }

    rt::Object& BeginMatch() { return (*this)->Add<rt::Camera>().Owner().Add<AutoGraphicQuality>().Owner(); }
    void Play(int seconds, int pictures) { (*this)->Step(seconds * pictures, 1.0 / pictures); }

    static constexpr int fluent = 10, slow = 4;   // pictures a second
};

}   // namespace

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

TEST(GraphicsQuality, OfASoftwareDriverComesBackAfterABusyTime) {
    SoftwareGame game;
    rt::Object& match = game.BeginMatch();
    game.Play(5, game.fluent);
    const int first = rt::Quality::Level();
    ASSERT_GT(first, 0);
    game.Play(30, game.slow);
    EXPECT_EQ(rt::Quality::Level(), 0);
    EXPECT_LT(rt::Quality::Sharpness(), 1);
    game.Play(40, game.fluent);
    EXPECT_LT(rt::Quality::Sharpness(), 1) << "it may be busy again at once";
    match.Destroy();
    game.BeginMatch();   // which goes on as the last one ended
    game.Play(30, game.fluent);
    EXPECT_EQ(rt::Quality::Sharpness(), 1);
    EXPECT_EQ(rt::Quality::Level(), 0);
    game.Play(600, game.fluent);
    EXPECT_EQ(rt::Quality::Level(), first) << "more is known to be too slow";
}

TEST(GraphicsQuality, StaysWhileTheWorldStandsStill) {
    const auto gpu = rt::Gpu::Offscreen(320, 480);
    if (!gpu) GTEST_SKIP() << "no graphics driver";
    SoftwareGame game;
    game.BeginMatch();
    game.Play(5, game.fluent);
    const int first = rt::Quality::Level();
    ASSERT_GT(first, 0);
    game.Play(2, game.slow);
    std::optional<rt::StillWorld> pause(std::in_place);
    game.Play(30, game.fluent);
    pause.reset();
    game.Play(1, game.fluent);
    EXPECT_EQ(rt::Quality::Level(), first);
}

TEST(GraphicsQuality, OfASoftwareDriverIsTriedMoreAndMoreSeldomInVain) {
    SoftwareGame game;
    game.BeginMatch();
    game.Play(30, game.slow);
    std::vector<int> tries;   // seconds
    bool wasSharp = false;
    for (int second = 0; second < 3600; ++second) {
        const bool isSharp = rt::Quality::Sharpness() == 1;
        if (isSharp && !wasSharp) tries.push_back(second);
        wasSharp = isSharp;
        game.Play(1, isSharp ? game.slow : game.fluent);
    }
    ASSERT_GT(tries.size(), 4u);
    EXPECT_LT(tries.size(), 12u);
    for (size_t next = 2; next < 5; ++next)
        EXPECT_GT(tries[next] - tries[next - 1], (tries[next - 1] - tries[next - 2]) * 5 / 4);
}
