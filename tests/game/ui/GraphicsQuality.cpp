/*
 * Checks which quality level AutoGraphicQuality chooses for a device and how it moves as pictures
 * get slower or faster. A test describes the device in the global Profile, adds the component to a
 * camera and then steps time with pictures of a chosen length, which is the rate the component
 * gets to measure. Moving the camera far in one go acts as a cut, and changes are expected to wait
 * for one. When even level 0 is too slow, Sharpness falls below 1, and it has to recover before
 * the level rises.
 */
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

// The tests set the profile and the display's rate before they call this, so that the component
// meets them when it starts.
rt::Object& FilmedWithQuality(CareerGame& game) {
    return game->Add<rt::Camera>().Owner().Add<AutoGraphicQuality>().Owner();
}

// A jump of 20 units between two pictures is more than a moving camera would make, and the
// component takes it for a cut.
void Cut(rt::Object& camera) {
    camera.Place().SetPosition(camera.Place().Position() + rt::Vec3{20, 0, 0});
}

/// A game whose processor draws its pictures, of which its display shows ten a second.
struct SoftwareGame : CareerGame {
    // The base class is built first, so these values replace whatever it has set up.
    SoftwareGame() {
        rt::Profile& profile = rt::Profile::Current();
        profile.memoryMB = 8192, profile.cores = 8, profile.megahertz = 2000;
        profile.gpuName = "llvmpipe (LLVM 15.0.6, 256 bits)";
        rt::Screen::SetWindow(1280, 800);
        rt::Screen::SetDisplayRate(fluent);
    }

    void BeginMatch() { match = FilmedWithQuality(*this); }
    /// With a cut every 8 s.
    void Play(int seconds, int pictures) {
        for (int second = 0; second < seconds; ++second) {
            // The count runs on through later calls and new matches, so cuts stay 8 s apart
            // however the time is divided: after Play(5), the next comes in the third second of
            // the following call.
            if (++played % 8 == 0) Cut(*match);
            (*this)->Step(pictures, 1.0 / pictures);
        }
    }

    static constexpr int fluent = 10, slow = 4;   // pictures a second
    rt::Ref<rt::Object> match;
    int played = 0;
};

}   // namespace

// The last device equals the second but for its system level, and falls from 3 to 0 by that alone.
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

TEST(GraphicsQuality, FallsWithTheCutAfterThreeSlowSamplesAndRisesWithTimeToSpare) {
    CareerGame game;
    rt::Profile& profile = rt::Profile::Current();
    profile.memoryMB = 8192, profile.cores = 8, profile.megahertz = 2000;
    rt::Object& camera = FilmedWithQuality(game);
    game->Step(6 * 40, 1.0 / 40);   // samples at 3 s and 5 s
    Cut(camera);
    // The third slow sample comes at about 7 s, a second after this cut, so the fall has to wait
    // for the next one.
    game->Step(2 * 40, 1.0 / 40);
    EXPECT_EQ(rt::Quality::Level(), 2) << "within a shot it would be seen";
    Cut(camera);
    game->Step(1, 1.0 / 40);
    EXPECT_EQ(rt::Quality::Level(), 1);
    EXPECT_EQ(rt::Quality::OwnShadows(), rt::Quality::Shadows::None);
    // Time to spare shows during this wait, yet the level may rise only with a cut, just as it
    // fell.
    game->Wait(4);   // pictures take no time here
    EXPECT_EQ(rt::Quality::Level(), 1);
    Cut(camera);
    game->Wait(0.1);
    EXPECT_EQ(rt::Quality::Level(), 2);
}

TEST(GraphicsQuality, DrawsTheWorldSmallerBelowTheLowestLevel) {
    CareerGame game;
    rt::Profile::Current().memoryMB = 1024;
    rt::Object& camera = FilmedWithQuality(game);
    // 20 s at 45 pictures and then a cut, at which a blur would have appeared if that rate called
    // for one. The 12 s at 30 do call for it, but it shows only after the second cut.
    game->Step(20 * 45, 1.0 / 45);
    Cut(camera);
    game->Step(12 * 30, 1.0 / 30);
    EXPECT_EQ(rt::Quality::Sharpness(), 1);   // 45 were not so slow that it were worth a blur
    Cut(camera);
    game->Step(1, 1.0 / 30);
    EXPECT_LT(rt::Quality::Sharpness(), 1);
    // Several waits with a cut after each, because recovery goes in stages: full sharpness has to
    // return before the level can leave 0.
    for (int shot = 0; shot < 3; ++shot) {
        game->Wait(10);   // pictures take no time here
        Cut(camera);
    }
    game->Wait(0.1);
    EXPECT_EQ(rt::Quality::Sharpness(), 1);
    EXPECT_GT(rt::Quality::Level(), 0);
}

// The rate is judged against what the display can show. All 50 pictures on a display of 50 are as
// good as it gets, while the same 50 on one of 144 are too few. 58 of 144 are enough, so the whole
// rate of a fast display is not demanded.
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
        rt::Object& camera = FilmedWithQuality(game);
        game->Step(8 * pictures, 1.0 / pictures);
        Cut(camera);
        game->Step(1, 1.0 / pictures);
        EXPECT_EQ(rt::Quality::Level() < 2, falls) << pictures << " of " << display;
    }
}

TEST(GraphicsQuality, ComesBackSoonAfterABusyTime) {
    SoftwareGame game;
    game.BeginMatch();
    game.Play(5, game.fluent);
    const int first = rt::Quality::Level();
    ASSERT_GT(first, 0);
    game.Play(120, game.slow);
    EXPECT_EQ(rt::Quality::Level(), 0);
    EXPECT_LT(rt::Quality::Sharpness(), 1);
    // Each 30 s consist of 26 fluent and 4 slow ones, so the quality has to climb in spite of
    // short stalls. Seconds are used up in whole rounds: 120 make four.
    const auto playOn = [&game](int seconds) {   // each new level costs some pictures
        for (; seconds > 0; seconds -= 30) game.Play(26, game.fluent), game.Play(4, game.slow);
    };
    playOn(30);
    // The new component has to take over what the old one had learnt. Starting afresh from the
    // device's estimate would forget both the blur and the levels that proved too slow.
    game.match->Destroy();
    game.BeginMatch();   // which goes on as the last one ended
    playOn(30);
    EXPECT_EQ(rt::Quality::Sharpness(), 1);
    playOn(120);
    EXPECT_EQ(rt::Quality::Level(), first) << "more is known to be too slow";
}

// 30 pictures on a display of 60 bring the blur. 48 are enough to end it but not enough to leave
// level 0, so the two decisions have different limits.
TEST(GraphicsQuality, IsSharpAgainOnceThereAreEnoughPictures) {
    SoftwareGame game;
    rt::Screen::SetDisplayRate(60);
    game.BeginMatch();
    game.Play(60, 30);
    EXPECT_LT(rt::Quality::Sharpness(), 1);
    game.Play(60, 48);
    EXPECT_EQ(rt::Quality::Sharpness(), 1);
    EXPECT_EQ(rt::Quality::Level(), 0);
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
    // Held in an optional so that the pause can be ended in the middle of the test. While it
    // lasts, pictures are quick because the world is not drawn anew, and they must not pass for
    // time to spare, although four cuts fall into these 30 s.
    std::optional<rt::StillWorld> pause(std::in_place);
    game.Play(30, game.fluent);
    pause.reset();
    game.Play(1, game.fluent);
    EXPECT_EQ(rt::Quality::Level(), first);
}

// Closes the loop between quality and speed: a sharp picture makes the next second slow, a blurred
// one makes it fluent. Every return to sharpness is therefore in vain, and the waits between such
// tries have to grow.
TEST(GraphicsQuality, OfASoftwareDriverIsTriedMoreAndMoreSeldomInVain) {
    SoftwareGame game;
    game.BeginMatch();
    game.Play(30, game.slow);
    std::vector<int> tries;   // seconds
    bool wasSharp = false;
    for (int second = 0; second < 3600; ++second) {
        const bool isSharp = rt::Quality::Sharpness() == 1;
        // Notes the second in which sharpness comes back, not those in which it lasts, so each try
        // is listed once.
        if (isSharp && !wasSharp) tries.push_back(second);
        wasSharp = isSharp;
        game.Play(1, isSharp ? game.slow : game.fluent);
    }
    ASSERT_GT(tries.size(), 4u);
    EXPECT_LT(tries.size(), 12u);
    // Compares neighbouring waits among the first five tries, which the assertion above guarantees
    // to exist. Each has to be more than a quarter longer than the last: after 40 s the next must
    // exceed 50.
    for (size_t next = 2; next < 5; ++next)
        EXPECT_GT(tries[next] - tries[next - 1], (tries[next - 1] - tries[next - 2]) * 5 / 4);
}
