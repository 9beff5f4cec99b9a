/*
 * Draws two aids for aiming and checks them from outside, one by counting pixels and the other by
 * watching which scene object is shown. The sector test needs no match: an orthographic camera
 * looks straight down on the grass mask, so covered area can be compared with a formula. The hint
 * test plays a real match, hands the touch input a level target built in memory, and then does
 * what the hint teaches to see it go.
 */
#include <gtest/gtest.h>

#include "game/match/input/BallDestInput.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/input/marks/SectorGrass.h"
#include "game/match/input/marks/SectorRadiusMaskController.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/draw/Image.h"
#include "tests/game/match/PlayedMatch.h"

TEST(AimSector, CoversAsMuchGrassAsItsAngleAndRadiusSay) {
    const auto gpu = rt::Gpu::Offscreen(64, 64);
    if (!gpu) GTEST_SKIP() << "no driver";
    TestGame game;
    rt::Folders::SetData(BUILD_DIR "/content");
    auto& camera = game.Add<rt::Camera>();
    camera.orthographicSize = 32;   // a pixel is a metre
    camera.Place().SetPositionAndRotation({0, 10, 0}, rt::Quat::Euler(90, 0, 0));
    auto& mask = game.Add<SectorGrass>().Owner().Add<SectorRadiusMaskController>();
    mask.SetOutsideRadiusEnabled(true);
    rt::SceneValues().SetColor("grassInk", rt::Color::Hex(0x1E9159));

    const struct {
        // A half angle of 35 makes a sector of 70 degrees, and inverting it leaves 360 - 70 = 290.
        // A half angle of 200 would make 400, so the full circle of 360 is expected there.
        float halfAngle, radius;
        bool isInverted;
        float degrees;
    } cases[] = {{35, 30, false, 70}, {35, 15, false, 70}, {200, 20, false, 360}, {35, 20, true, 290}};
    for (const auto& [halfAngle, radius, isInverted, degrees] : cases) {
        mask.SetHalfAngle(halfAngle);
        mask.SetOutsideRadius(radius);
        mask.SetInvertSector(isInverted);
        game.Step();
        const rt::Image picture = gpu->Screen().Read().value();
        int covered = 0;
        for (int pixel = 0; pixel < 64 * 64; ++pixel)
            covered += picture.Pixel(pixel % 64, pixel / 64).g > 100;
        // For 35 and 30 this gives 3.1416 * 900 * 70 / 360, about 550 pixels, with 27 allowed
        // either way for the ragged edge.
        const float area = 3.1416f * radius * radius * degrees / 360;
        EXPECT_NEAR(covered, area, area * 0.05f) << halfAngle << " " << radius;
        // This pixel lies 10 m from the centre, inside the smallest radius of 15, so the direction
        // of the sector alone decides whether it is lit.
        EXPECT_EQ(picture.Pixel(42, 32).g > 100, !isInverted);   // along +x
    }
}

TEST(TutorialHint, EachKindShowsItsPictureAndEndsWithWhatItTeaches) {
    using Hint = PZ::TutorialHint;
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    PZ::ABTest::SetRemoteValue("slide_zoom_tutorial", "true");
    PZ::BallDestInput& touch = *game.Match().ballDestInput;
    // A copy, because the same question is put again for both hints. The wheel comes first, as it
    // answers nothing, while an answered question would not count again without a rewind.
    const EngineMessages::PzInput request = *touch.CurrentInput;
    const rt::Vec3 ahead = game.Match().GetBallPos() + rt::Vec3{10, 0, 5};

    const struct {
        Hint::HintType type;
        const char* picture;
        rt::Vec3 target;
        std::function<void()> learn;
    } cases[] = {
        {Hint::Zoom, "Zoom", {0.5f, 0.5f, 1}, [] { rt::InputFeed::MouseWheel(1); }},
        {Hint::Normal, "Hand", ahead, [&] { game.SwipeTo(ahead); }},
    };
    for (const auto& [type, picture, target, learn] : cases) {
        SCOPED_TRACE(picture);
        flatbuffers::FlatBufferBuilder bytes;
        const PZLevel::Vector3 place(target.x, target.y, target.z);
        bytes.Finish(PZLevel::CreateLevelTarget(bytes, 11000, &place, type, 0.8f, 1));
        touch.Init(flatbuffers::GetRoot<PZLevel::LevelTarget>(bytes.GetBufferPointer()), 11000);
        touch.WaitInput(request);
        const rt::Object& shown = *game.Match().Owner().Find(std::string("AimAids/Hints/") + picture);
        game.Wait(0.8);
        EXPECT_FALSE(shown.IsActive());
        game.Wait(1.7);
        EXPECT_TRUE(shown.IsActive());
        game.Picture(std::string("hint_") + picture);
        learn();
        game.Wait(0.3);
        EXPECT_FALSE(shown.IsActive());
        // GetRoot points into the builder's own buffer, which dies with this pass of the loop, so
        // the target is taken away first.
        touch.Init(nullptr, 11000);
    }
}
