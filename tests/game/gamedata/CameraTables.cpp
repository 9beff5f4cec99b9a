/*
 * Writes small camera tables into one game's own data folder, then changes remote values and match
 * modes and checks which table and which flags take effect. The steps build on each other: the
 * plan 7 set at the start is still the one that comes back near the end.
 */
#include "game/gamedata/match/CameraTables.h"

#include <gtest/gtest.h>

#include <fstream>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/Register.h"
#include "game/remoteconfig/ABTest.h"
#include "tests/game/gamedata/CareerGame.h"

TEST(CameraTables, FlagsAndModeChooseTheSet) {
    using namespace PZ::GameData;
    using PZ::ABTest;
    CareerGame game;
    RegisterGameData();
    const std::string tables = game.OwnTables();
    std::ofstream(tables + "camara_auto_length7.csv") << "head\n,,,,4,0.1,,,,,-1,,\n,,,,9,0.2,,,,,-2,,\n";
    std::ofstream(tables + "camara_auto_length4.csv") << "head\n,,,,0,0.9,,,,,3,,\n";
    std::ofstream(tables + "pvp_camera_plan.csv")
        << "plan, Camera_Auto_Modified_Plan ,camera_auto_tan\n1,0,\n2,,FALSE\n";

    ABTest::SetRemoteValue("camera_auto_modified_plan", "7");
    EXPECT_TRUE(ReloadCameraAutoLength());
    InitCameraAutoLength();
    // The plan is still 7 and its table is in, so there is nothing to reload.
    EXPECT_FALSE(ReloadCameraAutoLength());
    // A row holds from its own distance up to the next row's: 3.9 lies before the first, 4 and 8.9
    // fall in the row of 4, and the last row has no end.
    for (const auto& [distance, height] : {std::pair{3.9f, 0.f}, {4.f, 0.1f}, {8.9f, 0.1f}, {500.f, 0.2f}})
        EXPECT_EQ(GetCameraH2(distance), height) << distance;

    PZ::GameDataEffective::Now().ScoreMode = true;
    // The -2 is from the second row of table 7. With the daily challenge camera on, the 3 comes
    // from table 4.
    EXPECT_EQ(CameraStartHMAct(), -2);
    ABTest::SetRemoteValue("daily_challenge_camera", "1");
    EXPECT_EQ(CameraStartHMAct(), 3);

    PZ::GameDataEffective::Now().ScoreMode = false;
    EXPECT_EQ(ABTest::CameraAutoModifiedPlan(), 7);
    PZ::GameDataEffective::Now().RealPvP = true;
    EXPECT_EQ(ABTest::CameraAutoModifiedPlan(), 0);
    EXPECT_TRUE(ABTest::CameraAutoTanInMatch());
    ABTest::SetRemoteValue("pvp_camera_plan", "2");
    // Row 2 leaves the modified plan empty, so the remote 7 applies again, while its FALSE turns
    // the tan off.
    EXPECT_EQ(ABTest::CameraAutoModifiedPlan(), 7);
    EXPECT_FALSE(ABTest::CameraAutoTanInMatch());

    // The first part of the text counts: a word gives 1, and 0 is raised to 0.1.
    for (const auto& [text, ratio] : {std::pair("slow,0.5", 1.f), {"0.5,1", 0.5f}, {"0,1", 0.1f}}) {
        ABTest::SetRemoteValue("bullet_time_modifier", text);
        EXPECT_EQ(ABTest::BulletTimeRatio(), ratio) << text;
    }
}
