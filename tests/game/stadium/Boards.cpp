/*
 * Sets up a ground, picks a billboard plan by remote value and reads back from the renderers'
 * textures and tiling what the boards display. Plan and sheet index are set through static calls,
 * so they are in place before the ground is built. Board changes are read only after simulated
 * time has passed, and moving sheets are followed through the offset part of the tiling vector.
 * The score board alone is checked by drawing it, which needs a GPU.
 */
#include <gtest/gtest.h>

#include "game/remoteconfig/ABTest.h"
#include "game/stadium/boards/AdBoardEffect.h"
#include "game/stadium/boards/AdPlacement.h"
#include "game/stadium/boards/ScoreBoard3D.h"
#include "tests/game/stadium/GroundGame.h"

/// "own sheet_1", or "placement".
static std::string Showing(const Stage& stage) {
    const rt::MeshRenderer& own = RendererOf(stage, "AD_2/north_2/board_1");
    // An inactive board is not yet proof of a placement. If that is off as well the answer is
    // "nothing", which matches no expected value and so fails the case.
    if (!own.Owner().IsActive())
        return PartOf(stage, "AD_2/north_2/placement_1").IsActive() ? "placement" : "nothing";
    const std::string& path = own.materials.front()->values.GetTexture("_MainTex")->Path();
    const size_t start = path.rfind('/') + 1;
    // A still has its play and goal pictures in one texture, so only the tiling tells them apart:
    // full width, half the height, no offset.
    const bool isLowerHalf =
        own.materials.front()->values.Vector("_MainTexTiling") == rt::Vec4{1, 0.5f, 0, 0};
    return path.substr(start, path.find('.') - start) + (isLowerHalf ? " goal" : "");
}

TEST(Boards, FollowTheirPlanThroughLevelsAndGoals) {
    const struct {
        const char *plan, *ground;
        // Sheets and goal pictures wrap separately. Under plan 4 index 3 gives sheet_1 but goal_2,
        // as 3 % 3 = 0 and 3 % 2 = 1 would, and -1 gives the first of both.
        int index;
        const char *inPlay, *atGoal;
    } cases[] = {
        {"1", "s2", 0, "still_1", "still_1 goal"},  {"3", "s2", 0, "placement", "still_1 goal"},
        {"4", "s2", -1, "sheet_1", "goal_1"},       {"4", "s2", 1, "sheet_2", "goal_2"},
        {"4", "s2", 3, "sheet_1", "goal_2"},        {"6", "s2", 3, "sheet_4", "goal_2"},
        {"7", "s2", 0, "sheet_1", "goal_1"},   // the placements are empty
        {"3", "beach", 1, "sheet_beach", "goal_1"},
    };
    GroundGame game;
    for (const auto& [plan, ground, index, inPlay, atGoal] : cases) {
        SCOPED_TRACE(testing::Message() << plan << " " << ground << " " << index);
        PZ::ABTest::SetRemoteValue("celebration_change_billboards", plan);
        AdBoardEffect::Index() = index;
        Stage stage({.ground = ground});
        auto& boards = *PartOf(stage, "AD_2/north_2").Get<AdBoardEffect>();
        boards.Refresh();
        stage.Wait(0.7f);
        EXPECT_EQ(Showing(stage), inPlay);
        boards.CelebrationEffect();
        stage.Wait(0.7f);
        EXPECT_EQ(Showing(stage), atGoal);
        boards.ResetCelebrationEffect();
        stage.Wait(0.7f);
        EXPECT_EQ(Showing(stage), inPlay);
        // Once a placement has a picture it must take over from the sheet, without another
        // Refresh.
        if (plan[0] != '7') continue;
        PartOf(stage, "AD_2/north_2/placement_1").Get<AdPlacement>()->Show(rt::Texture::White());
        stage.Wait(0.7f);
        EXPECT_EQ(Showing(stage), "placement");
    }
}

TEST(Boards, ScrollATenthOfASheetASecond) {
    GroundGame game;
    PZ::ABTest::SetRemoteValue("celebration_change_billboards", "4");
    const Stage stage({});
    const auto tiling = [&](const char* board) {
        return RendererOf(stage, board).materials.front()->values.Vector("_MainTexTiling");
    };
    game.Step(1, 2);
    // Two seconds at a tenth of a sheet take 0.2 off each offset. The second board runs half a
    // sheet ahead of the first, hence 1.5 against 1.
    EXPECT_NEAR(tiling("AD_2/north_2/board_1").z, 1 - 0.2f, 0.001f);
    EXPECT_NEAR(tiling("AD_2/north_2/board_2").z, 1.5f - 0.2f, 0.001f);
    EXPECT_EQ(tiling("AD_2/north_2/board_2").x, 0.5f);
}

TEST(Boards, OnTheTrainingFenceStepThroughTheirSheet) {
    GroundGame game;
    Stage stage({.ground = "city_training"});
    const rt::ShaderValues& values = RendererOf(stage, "fence_boards/board_5").materials.front()->values;
    // The waits add up, so the offsets are read 4.5, 10.5, 16.5 and 25.5 seconds after the start.
    for (const auto& [seconds, offset] :
         {std::pair{4.5f, rt::Vec2{0, 0}}, {6.f, {-0.5f, 0}}, {6.f, {-0.5f, -0.5f}}, {9.f, {-0.5f, 0}}}) {
        stage.Wait(seconds);
        EXPECT_EQ((rt::Vec2{values.Vector("_MainTexTiling").z, values.Vector("_MainTexTiling").w}), offset);
    }
}

TEST(Boards, TheScoreReadsBelowTheRoof) {
    GroundGame game(true);
    if (!game.Draws()) GTEST_SKIP() << "no OpenGL ES driver";
    ScoreBoard3D::SetHomeScore(3);   // there is none yet
    Stage stage({.ground = "s1_new"});
    const auto half = [&](float left) {
        // half(2) looks at z = -20 and half(-2) at z = -24. A new home score may change the first
        // view only.
        const float z = left - 22;
        return *stage.Take(Towards({50, 6.4f, z}, {61, 6.4f, z}, 11, {64, 64}))->Read();
    };
    const rt::Image left = half(2), right = half(-2);
    ScoreBoard3D::SetHomeScore(1);
    EXPECT_GT(DifferentPixels(left, half(2)), 200);
    EXPECT_EQ(DifferentPixels(right, half(-2)), 0);
}
