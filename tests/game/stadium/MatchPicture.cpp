/*
 * Compares what is drawn of a match with something known: a whole picture with a stored one, and
 * single bones with the pose the engine computes. The first comparison works on a reduced picture
 * and allows small differences, as drivers do not draw alike. The second needs no GPU and follows
 * one frame from the engine through the writer into the picture.
 */
#include "game/stadium/MatchPicture.h"

#include <gtest/gtest.h>

#include "football/Match.h"
#include "football/link/Frame.h"
#include "football/link/Samples.h"
#include "football/world/World.h"
#include "game/foundation/Extentions.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "tools/look/scenes/Scenes.h"

/// Squares of 8 pixels become one: letters and edges may differ a little between machines.
static rt::Image Reduced(const rt::Image& picture) {
    // A picture of 720 by 1280 becomes 90 by 160. Rows or columns left over by the division would
    // be dropped.
    rt::Image small(picture.width / 8, picture.height / 8, rt::PixelFormat::Rgb);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            int sum[3] = {};
            for (int i = 0; i < 64; ++i) {
                const uint8_t* pixel = picture.At(x * 8 + i % 8, y * 8 + i / 8);
                for (int channel = 0; channel < 3; ++channel) sum[channel] += pixel[channel];
            }
            for (int channel = 0; channel < 3; ++channel)
                small.At(x, y)[channel] = static_cast<uint8_t>(sum[channel] / 64);
        }
    return small;
}

/// A mirrored goal, a sun from the wrong side or a man without legs fail no other test. After a wished change
/// look at `build/dev/aim_now.png`, then copy it over the known picture.
TEST(MatchPicture, LooksAsItDid) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
    DrawAim();
    const rt::Image now = Reduced(*gpu->Screen().Read());
    const auto known = rt::LoadImage(SOURCE_DIR "/tests/game/stadium/aim.png");
    // Saved before the known picture is checked, so the new one is there to look at even if the
    // known one is absent or has another size.
    ASSERT_TRUE(rt::SavePng(now, BUILD_DIR "/aim_now.png"));
    ASSERT_TRUE(known && known->width == now.width && known->height == now.height);
    int different = 0;
    for (size_t i = 0; i < now.pixels.size(); i += 3) {
        int distance = 0;
        for (size_t channel = 0; channel < 3; ++channel)
            distance += abs(now.pixels[i + channel] - known->pixels[i + channel]);
        // The differences of red, green and blue are added up, so 20 in each channel makes 60 and
        // still passes.
        different += distance > 60;
    }
    // Fewer than one pixel in a hundred may differ: 143 of the 14,400 at most.
    EXPECT_LT(different, now.width * now.height / 100);
}

TEST(MatchPicture, BonesStandWhereTheMatchEnginePutThem) {
    football::Match match;
    football::FrameWriter writer;
    match.Start(football::MakeSample(football::Samples()[0], 3));
    writer.Begin(match.Now(), match.Settings());
    for (int frame = 0; frame < 40; ++frame) match.Step();
    const auto frame = writer.Write(match.Now(), match.Settings());

    MatchPicture picture(Harwick());
    AddTeams(picture);
    picture.Show(frame);
    for (const int man : {5, 14}) {
        // The pose is computed afresh from the match, not taken from the written frame, so a loss
        // in writing or reading shows as a distance.
        const football::Joints joints(PosePlayer(match.Now(), match.Settings(), man), 1.8f);
        // Bone 0 is left out of the comparison.
        for (int bone = 1; bone < BoneCount; ++bone) {
            const rt::Vec3 expected = Common::Extentions::ToSceneVector(joints.at[bone]);
            EXPECT_LT(rt::Length(picture.men.BonePosition(man, static_cast<Bone>(bone)) - expected), 0.002f)
                << bone;
        }
    }
}
