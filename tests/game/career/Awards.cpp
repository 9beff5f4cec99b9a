/*
 * Plays matches of a career against small tables written for the test, and checks which season
 * awards are won, stored and handed out. The fixture writes the tables into the game's own folder
 * and loads them; Begin and Win then go through the steps of a match, and Win tells whether a
 * prize is due. Scores come from the records of goals, stars and runs, and targets are kept as
 * text in the save, so the tests set both directly.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/State.h"
#include "game/gamedata/awards/MissedSettlement.h"
#include "game/gamedata/awards/SeasonAwardConfig.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/awards/SeasonAwardSave.h"
#include "game/gamedata/awards/SeasonAwardScore.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "tests/game/gamedata/CareerGame.h"
#include "tests/game/match/WonMatch.h"

namespace {

using Awards = PZ::SeasonAwardManager;
using AwardConfig = PZ::SeasonAwardConfig;
using AwardSave = PZ::SeasonAwardSave;

/// A player in season 2, which is all league matches and ends with the title.
class SeasonAwards : public testing::Test {
protected:
    SeasonAwards() : game({.progress = 21, .season = 2, .club = "Club_EnglishA_HarwickTown"}) {
        for (PZ::GameData::Scene& scene : PZ::GameData::Own().tables.Scenes)
            if (scene.SeasonId == 2) {
                scene.MatchType = PZ::GameData::MatchType::league;
                // Only scene 40 ends in first place, so the title and its 5 points hang on the
                // last match.
                scene.SeasonRank = scene.Id == 40 ? 1 : 2;
                scene.CompId.clear();
                scene.ClubOrderId = 1;
            }
        Table("GoldenGlobeScore",
              "ScoreType,ScoreValue\nHeroGoal,2\nStar3,1\nFirstClear,1\nFirstClearStreak3,3\n");
        Table("TeamHonorScore", "CompetitionID,ScoreValue\nDefaultTeamHonor,5\n");
        AwardConfig::Init();
    }

    void Table(const std::string& name, const std::string& text) {
        ASSERT_TRUE(rt::Files::Write(game.OwnTables() + name + ".csv", text));
    }
    void Targets(const std::string& rows) {
        Table("SeasonAwardTarget",
              "SeasonID,GoldenBootBaseTarget,GoldenBootMinTarget,GoldenBootMaxTarget,GoldenGlobeBaseTarget,"
              "GoldenGlobeMinTarget,GoldenGlobeMaxTarget\n" +
                  rows);
    }
    static void SetGoals(int goals) {
        // The whole record is replaced: one entry holds the goals and the rest are zero, so
        // calling this again does not add up.
        std::vector<int> byScene(40);
        byScene[25] = goals;
        LocalDataBase::SetHeroGoalRecords(byScene);
    }
    static void Begin(int scene) {
        ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(scene));
        PZ::GameDataEffective::Now().SnapshotMatchMode();
        Awards::BeginAttempt(scene);
    }
    /// In the order of a real match. True when the award night follows.
    static bool Win(int scene) {
        Awards::OnSceneFinished();
        Awards::OnSceneCompleted();
        // Only the match at the front moves progress on; a replay of 25 with progress at 26 leaves
        // it there.
        if (GameProgress::RawProgress() == scene) GameProgress::SetProgress(scene + 1);
        return Awards::SettleSeasonAndCheckPrize();
    }
    static std::vector<std::string> Cups() {
        // The dummy entry shows that the call replaces the list: with nothing pending it must come
        // back empty.
        std::vector<std::string> cups{"left over"};
        Awards::TakePendingPrizeCups(cups);
        return cups;
    }

    CareerGame game;
};

}   // namespace

TEST_F(SeasonAwards, CountTheLastMatchsTrophyAndAreWonOnce) {
    EasySave::SetString("season_award_target_2", "5;40;40");
    SetGoals(6);
    LocalDataBase::SetLevelStarRecords(std::vector(40, 3));
    AwardSave::SetStreak(38, 1);
    AwardSave::SetStreak(39, 2);
    GameProgress::SetProgress(40);

    Begin(40);
    EXPECT_TRUE(Win(40));

    EXPECT_EQ(AwardSave::GetStreak(40), 3);
    // Six goals give 12, twenty matches with three stars 20, the title 5, and the runs of 1, 2 and
    // 3 give 1, 1 and 3: 42 together. Without the title and run of the last match it would be 34,
    // short of 40.
    EXPECT_EQ(Awards::GetProgress(2).globeScore, 42);
    EXPECT_THAT(Cups(), testing::ElementsAre("GoldenGlobe", "cup_goldenboot"));
    EXPECT_FALSE(Awards::SettleSeasonAndCheckPrize());
    EXPECT_THAT(Cups(), testing::IsEmpty());
    for (const int trophy : {4, -2, -3}) {
        EXPECT_TRUE(Awards::TakePendingTrophyDrop(2, trophy)) << trophy;
        EXPECT_FALSE(Awards::TakePendingTrophyDrop(2, trophy)) << trophy;
    }
}

TEST_F(SeasonAwards, CountTheGoalsAndAssistsOfAWonMatchEachForWhatTheyAre) {
    // Unequal values show a mix-up: one goal and two assists give 100 and 20, but swapped they
    // would give 200 and 10.
    Table("GoldenGlobeScore", "ScoreType,ScoreValue\nHeroGoal,100\nHeroAssist,10\n");
    AwardConfig::Init();
    Begin(21);
    PZ::MatchLevels::ForgetHeroCounts();
    PZ::MatchLevels::CountForHero(1, 2);
    WinMatch(3);
    const auto score = PZ::SeasonAwardScore::Compute(2);
    EXPECT_EQ(std::pair(score.GoalCount, score.AssistCount), std::pair(1, 2));
    EXPECT_EQ(std::pair(score.GoalScore, score.AssistScore), std::pair(100, 20));
}

TEST_F(SeasonAwards, AreNotLostWhenTheGameIsClosedOnTheLastResult) {
    EasySave::SetString("season_award_target_2", "5;17;17");   // 12 for the goals, 5 for the title
    SetGoals(6);
    GameProgress::SetProgress(40);
    EXPECT_EQ(PZ::SettleMissedSeason(), 0);   // one match is still to be won

    GameProgress::SetProgress(41);
    // Returns the season it settled, or 0 when there is nothing to settle, as on the repeated
    // call.
    EXPECT_EQ(PZ::SettleMissedSeason(), 2);
    for (const int trophy : {4, -2, -3}) EXPECT_TRUE(Awards::TakePendingTrophyDrop(2, trophy)) << trophy;
    EXPECT_EQ(PZ::SettleMissedSeason(), 0);
}

TEST_F(SeasonAwards, RunsAreMadeOfFirstPlaysAndAReplaySettlesTheSeason) {
    EasySave::SetString("season_award_target_2", "5;400;400");
    AwardSave::SetStreak(20, 6);   // last season's run
    SetGoals(5);
    for (int scene = 21; scene <= 25; ++scene) {
        Begin(scene);
        EXPECT_TRUE(Awards::ShouldPromptFirstClearLoss());
        if (scene == 23) Begin(scene);                  // left and entered again
        if (scene == 25) Awards::InvalidateAttempt();   // started over
        // Five goals already meet the target of 5, yet these first plays do not settle the season.
        EXPECT_FALSE(Win(scene));
    }
    // Scene 21 starts at 1 in spite of the 6 before it. Entering 23 twice ends the old run but
    // begins a new one, while the attempt called off in 25 counts for nothing.
    for (const auto& [scene, streak] : {std::pair{21, 1}, {22, 2}, {23, 1}, {24, 2}, {25, 0}})
        EXPECT_EQ(AwardSave::GetStreak(scene), streak) << scene;

    Begin(25);
    EXPECT_FALSE(Awards::SettleSeasonAndCheckPrize());   // not won
    // The replay settles with the same goals. Only the boot is won, as the globe asks for 400.
    EXPECT_TRUE(Win(25));
    EXPECT_EQ(AwardSave::GetStreak(25), 1);
    EXPECT_THAT(Cups(), testing::ElementsAre("cup_goldenboot"));

    PZ::ABTest::SetRemoteValue("season_award_mode", "0");
    EXPECT_FALSE(Awards::IsActivated(2));
    EXPECT_EQ(Awards::GetFirstClearFlag(), -1);
}

TEST_F(SeasonAwards, TargetsCarryThePlayersStandingIntoTheNextSeason) {
    // The stored text holds the boot target, the globe target to reach and the globe target to
    // carry on; with two parts the second serves for both.
    struct Case {
        const char *what, *stored;
        int goals;
        const char* next;
    };
    // Ahead: boot 9 is 1 above its base of 8, and 15 goals beat it by 6, worth 2, so 10 + 1 + 2 =
    // 13. The globe carries 48, 8 above 40, but 30 points miss 45, which costs 10: 50 + 8 - 10 =
    // 48.
    const Case cases[] = {
        {"no season before", "", 9, "10;50;50"},
        {"ahead", "9;45;48", 15, "13;48;48"},
        {"kept within the limits", "30;90;90", 60, "20;80;80"},
        {"eased and met: back to the base", "6;12;30", 6, "10;50;50"},
        {"eased and missed", "6;30", 2, "7;30;30"},
    };
    // The limits cut 10 + 22 + 2 to 20 and 50 + 50 + 5 to 80. A missed boot of 6 gives 10 - 2 - 1
    // = 7, whereas a lowered target that was met returns to the base.
    Targets("2,8,1,99,40,1,99\n3,10,6,20,50,30,80\n");
    Table("GoldenBootDynamicAdjust", "GapMin,GapMax,TargetAdjust\n-2,-1,-1\n0,4,0\n5,9,2\n");
    Table("GoldenGlobeDynamicAdjust", "GapMin,GapMax,TargetAdjust\n-9,-1,-10\n0,9,0\n10,100,5\n");
    Table("GoldenGlobeClubAdjust", "TargetAdjust,ClubID_1\n");
    AwardConfig::Init();
    for (const auto& [what, stored, goals, next] : cases) {
        EasySave::DeleteString("season_award_target_2");
        EasySave::DeleteString("season_award_target_3");
        if (*stored) EasySave::SetString("season_award_target_2", stored);
        SetGoals(goals);
        Awards::InitSeasonAward(3);
        // Without the goals a fresh reckoning could come out lower, so an unchanged text shows
        // that the stored target was kept.
        SetGoals(0);
        Awards::InitSeasonAward(3);   // fixed once
        EXPECT_EQ(AwardSave::GetTargetRaw(3), next) << what;
    }

    game->ExpectError("存档格式错误");
    EasySave::SetString("season_award_target_2", "many");
    EXPECT_TRUE(Awards::IsActivated(2));
    EXPECT_FALSE(Awards::SettleSeason(2).isNewRule);
}

TEST_F(SeasonAwards, FaultsInTheTablesAreReportedAndOutlived) {
    Targets("2,12,5,10,40,1,99\n2,1,1,1,1,1,1\n , ,\nx,1,1,1,1,1,1\n5,7,5,10,40,1,99\n");
    Table("GoldenGlobeScore_2", " scoretype ,ScoreValue\nstar3,1\nStar3,6\nCount,3\nHeader,9\n");
    Table("TeamHonorScore", "CompetitionID\nDefaultTeamHonor\n");
    Table("GoldenGlobeClubAdjust", "TargetAdjust,ClubID_1,clubid_2\n3,Club_A,Club_B\n7,,club_a\n");
    Table("GoldenBootDynamicAdjust", "GapMax,GapMin,TargetAdjust\n100,5,4\n-1,-100,-2\n2,0,1\n");
    for (const char* error : {"BaseTarget=12", "赛季重复配置: 2", "SeasonID='x'", "ScoreType 重复配置: Star3",
                              "'Header'", "缺少必需列 ScoreValue", "俱乐部跨档重复配置", "之间缺 3"})
        game->ExpectError(error);

    PZ::ABTest::SetRemoteValue("award_config_variant", "2");

    EXPECT_FALSE(AwardConfig::IsEnabled(1));
    // The base of 12 is cut to its maximum of 10, and the second row for season 2 is ignored.
    EXPECT_EQ(AwardConfig::GetTargetRow(2)->GoldenBootBaseTarget, 10);
    EXPECT_FALSE(AwardConfig::GetTargetRow(4));
    // A season after the last row uses that row, while 4, before it, has none.
    EXPECT_EQ(AwardConfig::GetTargetRow(9)->SeasonId, 5);
    // Five stars earn the score for three. Names match whatever their case, and the later row
    // wins, 6 over 1.
    EXPECT_EQ(PZ::SeasonAwardScore::StarScoreOf(5), 6);
    EXPECT_EQ(AwardConfig::GetTeamHonor("Comp_EnglishCup"), 0);
    EXPECT_EQ(AwardConfig::GetClubAdjust("Club_A"), 7);
    // Gaps outside the table take the nearest row, so -900 gives -2 and 500 gives 4; 3 lies in a
    // hole between two rows and changes nothing.
    for (const auto& [gap, adjust] : {std::pair{-900, -2}, {2, 1}, {3, 0}, {500, 4}})
        EXPECT_EQ(AwardConfig::GetDynamicAdjust(true, gap), adjust) << gap;
}
