/*
 * Plays short matches and checks where their stars are placed, when those places are kept or drawn
 * anew, and what the collected stars add to the saved totals. The tests play up to the first
 * decision, then either call HeroStarManager directly or move the ball and tell the match of a
 * goal. Places come from a saved StarPlan, so a test can spoil or clear that plan and generate the
 * level again to see which source wins. The manager is one shared instance, so collected stars and
 * the plan carry over from one generation to the next until they are cleared.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>
#include <filesystem>

#include "game/avatar/PlayerInfo.h"
#include "game/engine/LoadLevelData.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/StarPlan.h"
#include "game/match/state/MatchLevels.h"
#include "game/match/windows/result/Win_Debriefing.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/game.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Random.h"
#include "runtime/services/RemoteConfig.h"
#include "runtime/ui/UiBox.h"
#include "tests/game/match/PlayedMatch.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace {

/// A league match of one level that has no designed star.
class Stars : public testing::Test, public PlayedMatch {
protected:
    Stars() : PlayedMatch({.scene = 12, .levels = {11000}}) {}
    void SetUp() override { ASSERT_TRUE(ReachDecision()); }

    static HeroStarManager& Manager() { return HeroStarManager::Instance(); }
    // The step after generating also lets a ball that lies within reach collect a star, so a test
    // has to move the ball away first if it wants none taken.
    void StartLevelAgain() {
        Manager().GenerateForLevel(Match());
        Step();
    }
    // Gathers the stars below the match's object wherever they hang, so the one in the goal and
    // the one over the hero are among them.
    std::vector<HeroStar*> OnPitch() const { return Match().Owner().AllBelow<HeroStar>(); }
    // Throws when no star has this place, so callers may use the reference without a check. It
    // refers to a live object: fetch it again after each generation.
    HeroStar& At(StarPlace place) const {
        for (HeroStar* star : OnPitch())
            if (star->mode == place) return *star;
        throw rt::Error("no such star");
    }
    // Books the collected stars as a win does: apply, then save, then clear. The total is read
    // after the clearing, so the difference holds only what was really added, and the next call
    // starts with nothing collected.
    int GainOfAWin() {
        const int before = Manager().GetTotalCollection();
        Manager().ApplyCollection();
        Manager().SaveCollection();
        Manager().ClearCollection();
        return Manager().GetTotalCollection() - before;
    }
};

}   // namespace

TEST_F(Stars, KeepTheirPlacesUntilTheMatchIsWon) {
    ASSERT_EQ(OnPitch().size(), 2u);
    EXPECT_TRUE(At(StarPlace::Player).StickToPlayer->IsHero);
    EXPECT_EQ(At(StarPlace::Player).position, (rt::Vec3{0, 2.5f, 0}));
    // Only the star in the goal is drawn at random. Its x is fixed, y lies between 0.6 and 2.01,
    // and z may fall on either side of the middle, which is why its absolute value is tested.
    const rt::Vec3 inGoal = At(StarPlace::Goal).position;
    EXPECT_EQ(inGoal.x, 55);
    EXPECT_THAT(inGoal.y, testing::AllOf(testing::Ge(0.6f), testing::Le(2.01f)));
    EXPECT_THAT(std::abs(inGoal.z), testing::AllOf(testing::Ge(2.33125f), testing::Le(3.23f)));

    // Without a clearing the second generation must reuse the plan, so the place is compared
    // exactly and not by range.
    StartLevelAgain();
    EXPECT_EQ(At(StarPlace::Goal).position, inGoal);

    Manager().ClearGeneration();   // as a win does
    StartLevelAgain();
    EXPECT_NE(At(StarPlace::Goal).position, inGoal);
}

TEST_F(Stars, CountWithOneForFinishing) {
    // Collecting goes by player id: an id that belongs to no star must be refused, and the hero's
    // must be accepted. The index is an output that this test does not look at.
    const auto heroTouchesBall = [&] {
        int index = 0;
        const auto hero = At(StarPlace::Player).StickToPlayer;
        EXPECT_FALSE(Manager().TryCollect(-7, index));
        EXPECT_TRUE(Manager().TryCollect(static_cast<int>(hero->PlayerData->playerid()), index));
    };
    TakeOverEngine();
    heroTouchesBall();
    // The ball lies 1.4 before the star here and 1.6 before it in the second round, so the reach
    // must end between the two. The gain is 3 for two stars and one for finishing, then 2 for one
    // star and one for finishing.
    Match().SetBallPos(At(StarPlace::Goal).position - rt::Vec3{1.4f, 0, 0});
    Step();
    EXPECT_EQ(GainOfAWin(), 3);

    // The star returns to the same place, so a ball left 1.4 before it would collect it again
    // during the step of StartLevelAgain.
    Match().SetBallPos({});
    StartLevelAgain();
    heroTouchesBall();
    Match().SetBallPos(At(StarPlace::Goal).position - rt::Vec3{1.6f, 0, 0});
    Step();
    EXPECT_EQ(GainOfAWin(), 2);
}

TEST_F(Stars, ArePlannedAnewWhenTheSavedListsDoNotFit) {
    // With an empty list saved there is nothing to take the places from, yet the level must still
    // get both of its stars.
    LocalDataBase::SetHeroStarPositions({});
    StartLevelAgain();
    EXPECT_EQ(OnPitch().size(), 2u);
}

/// Match 27: its only level to play had one designed star, and the other hung over a mate.
TEST(DesignedStars, AreTakenFromTheLevelWhenAnUpdateHasMovedThem) {
    PlayedMatch game({.scene = 27, .levels = {11043}});
    ASSERT_TRUE(game.ReachDecision());
    // Looks the star up anew at each call, because generating the level replaces what was found
    // before.
    const auto other = [&]() -> const HeroStar* {
        for (const HeroStar* star : game.Match().Owner().AllBelow<HeroStar>())
            if (star->mode != StarPlace::Goal) return star;
        return nullptr;
    };
    const rt::Vec3 designed = other()->position;
    // The saved plan is rewritten to claim that the extra star of level 11043 hangs over a player.
    // The generation must notice that this no longer agrees with the level and go back to the
    // designed place on the pitch.
    StarPlan old = StarPlan::Load();
    old.extra = {11043, static_cast<int>(StarPlace::Player), {{3, {0, 2.5f, 0}}}};
    old.Save();
    HeroStarManager::Instance().GenerateForLevel(game.Match());
    game.Step();
    EXPECT_EQ(other()->mode, StarPlace::Pitch);
    EXPECT_EQ(other()->position, designed);
}

TEST(StarsOfALostMatch, StandInTheSamePlacesAfterAKill) {
    namespace fs = std::filesystem;
    const auto inGoal = [](const PlayedMatch& game) {
        for (const HeroStar* star : game.Match().Owner().AllBelow<HeroStar>())
            if (star->mode == StarPlace::Goal) return star->position;
        throw rt::Error("no star in the goal");
    };
    const DirectMatch match{.scene = 12, .levels = {11000}};
    // Declared outside the block, so the copied save outlives the first game and can be given to
    // the second.
    const rt::TemporaryFolder disk;
    rt::Vec3 first;
    {
        ControlledMatch game(match);
        ASSERT_TRUE(game.ReachDecision());
        first = inGoal(game);
        // Forgetting what was sent makes the wait below answer to a new StartMatch and not to the
        // one that began the match.
        game.ForgetSent();
        game.KickOutOfPlay();
        ASSERT_TRUE(game.WaitUntil([&] { return !game.Sent(OpCode::StartMatch).empty(); }, 45));
        ASSERT_TRUE(game.ReachDecision());
        EXPECT_EQ(inGoal(game), first);
        fs::copy(game.Folder(), disk.path, fs::copy_options::recursive);   // without the save of a proper end
    }
    PlayedMatch game(match);
    // The save has to be in place before the match is reached, since the plan is read on the way
    // there. Overwriting is needed because the new game may have written files of its own.
    fs::copy(disk.path, game.Folder(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    // Set after the copy and before the match starts, so an equal place has to come from the saved
    // files and not from a draw that happens to repeat.
    rt::Random::FixSeedForTest(99);
    ASSERT_TRUE(game.ReachDecision());
    EXPECT_EQ(inGoal(game), first);
}

// Puts the ball exactly on the star and steps once, so that it is collected. With no star in the
// goal it only steps, and the caller's counts then fail.
static void PutBallOnStarInGoal(ControlledMatch& game) {
    for (const HeroStar* star : game.Match().Owner().AllBelow<HeroStar>())
        if (star->mode == StarPlace::Goal) game.Match().SetBallPos(star->position);
    game.Step();
}

TEST(LateStar, IsAddedToTheWinThatTheGoalHasBooked) {
    ControlledMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    // In this order: career progress, goals of the team, stars recorded for scene 12, and stars in
    // total.
    const auto paid = [] {
        return std::array{GameProgress::Progress(), EasySave::GetInt("team_goals", 0),
                          PZ::Utils::GetLevelStarRecordCount(12), HeroStarManager::GetTotalCollection()};
    };
    const int before = HeroStarManager::GetTotalCollection();
    game.TellGoal();
    game.Step();
    // The goal alone wins scene 12: progress moves to 13, and one goal and one star for finishing
    // are booked. The late star then raises only the last two numbers.
    EXPECT_EQ(paid(), (std::array{13, 1, 1, before + 1}));

    PutBallOnStarInGoal(game);
    EXPECT_EQ(paid(), (std::array{13, 1, 2, before + 2}));
    // The late star must be written out at once, not left waiting for a later save.
    EXPECT_FALSE(PlayerSetting::IsDirty());
}

TEST(LateStar, IsOneMoreCoinOfADailyMatch) {
    ControlledMatch game({.scene = 20, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    // Switched to the daily challenge after the match has begun, so the goal below is booked as a
    // daily win.
    ASSERT_TRUE(PZ::GameDataEffective::SetupForDailyChallenge(false, 3, true));
    const auto coins = [] { return EasySave::GetInt(saveKey::dailyChallengeUncollectCoins, 0); };
    int index = 0;
    for (const HeroStar* star : game.Match().Owner().AllBelow<HeroStar>())
        if (star->StickToPlayer)
            (void)HeroStarManager::Instance().TryCollect(
                static_cast<int>(star->StickToPlayer->PlayerData->playerid()), index);
    game.TellGoal();
    game.Step();
    EXPECT_EQ(coins(), 1);
    // 22 coins and the 2 still uncollected make the 24 at which the next reward stands.
    EasySave::SetInt(saveKey::dailyChallengeCoins, 22);   // of 24 for the next reward
    PutBallOnStarInGoal(game);
    EXPECT_EQ(coins(), 2);

    // The new event id reaches the coins when the daily flags are read, so only the call below
    // matters and its result is dropped.
    PZ::ABTest::SetRemoteValue("daily_challenge_event_id", "10007");
    (void)PZ::DailyFlags::DailyChallenge();
    EXPECT_EQ(coins(), 6) << "the month has ended, and he has reached a reward of the next one instead";
}

TEST(SingleStar, IsAlwaysPlaced) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    rt::RemoteConfig::SetValues({{"simple_star_rule", std::to_string(int(PZ::ABTest::SimpleStar::Single))}});
    ASSERT_TRUE(game.ReachDecision());
    for (int draw = 0; draw < 12; ++draw) {
        // Without the clearing the first plan would be kept, and the twelve rounds would test a
        // single draw.
        HeroStarManager::Instance().ClearGeneration();
        HeroStarManager::Instance().GenerateForLevel(game.Match());
        EXPECT_EQ(game.Match().Owner().AllBelow<HeroStar>().size(), 1u);
    }
}

// Draws plans directly, without placing anything. Three levels must give three entries each time,
// and the draws are repeated because one lucky draw would prove little.
TEST(DailyCoins, LieInEveryLevelHoweverOftenTheyAreDrawn) {
    PlayedMatch game({.scene = 12, .levels = {11000, 11001, 11002}});
    ASSERT_TRUE(game.ReachDecision());
    for (int draw = 0; draw < 12; ++draw)
        EXPECT_EQ(StarPlan::Draw(PZ::MatchLevels::LevelDataList(), {.isDaily = true}).levelStars.size(), 3u);
}

TEST(ExtraStars, WaitWhereTheyCanBeReachedWhenTheMatchBeginsWithAPenaltyToSave) {
    PlayedMatch game({.scene = 12, .levels = {11000}});
    ASSERT_TRUE(game.ReachDecision());
    std::vector<LevelView> levels;
    // The penalty to save is put first, so a plan that simply took the first level would fail.
    // Both the extra star and the buff must go to 11000.
    for (const int level : {31000, 11000}) levels.push_back(LoadLevelData::LoadLevel(level));
    const StarPlan plan = StarPlan::Draw(levels, {.withBuff = true});
    EXPECT_EQ(std::pair(plan.extra.levelId, plan.buff.levelId), std::pair(11000, 11000));
}

TEST(NewStarRule, MakesTheFirstGoalAStarOfItsOwn) {
    PlayedMatch game({.scene = 12, .levels = {11006}});   // a penalty
    rt::RemoteConfig::SetValues({{"new_star_rule", "true"}});
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(2);
    game.SwipeTo({55, 1, 2.8f});
    EXPECT_TRUE(game.WaitUntil([] { return HeroStarManager::Instance().BonusStarGenerated; }, 20));
}

TEST(Result, ShowsTheStarsThatWereSavedAndLeadsOnOnce) {
    PlayedMatch game({.scene = 12, .levels = {11006}});   // a penalty
    ASSERT_TRUE(game.ReachDecision());
    const int before = HeroStarManager::GetTotalCollection();
    game.Wait(2);
    game.SwipeTo({55, 1, 2.8f});
    // Gives null while another window is in front, so it serves both as the condition to wait for
    // and as the way to the window.
    const auto result = [] {
        return dynamic_cast<Win_Debriefing*>(Common::ViewManager::Instance().GetCurrentWindow());
    };
    ASSERT_TRUE(game.WaitUntil(result, 40));
    game.Wait(4);
    int shown = 0;
    for (const char* star : {"Left", "Middle", "Right"})
        shown += result()->Owner().Find("Foot/Stars")->Find(star)->IsActiveInScene();
    EXPECT_GE(shown, 1);
    // The win has been paid, so the saved plan no longer belongs to a scene.
    EXPECT_EQ(StarPlan::Load().sceneId, 0);

    const std::string next = result()->Owner().Path() + "/Foot/Buttons/Next";
    // Worked out before the first tap, because the button may be gone at the second. The middle is
    // the mean of two opposite corners: x values of 100 and 300 give 200.
    const auto corners = rt::UiBox::Of(game.Find(next)).WorldCorners();
    for (int tap = 0; tap < 2; ++tap)
        game.Tap({(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2});
    EXPECT_TRUE(game.WaitUntil([] { return !PZ::Match::GetMatch(); }));
    // Two taps must lead on once: progress is 13 after scene 12, not 14.
    EXPECT_EQ(GameProgress::Progress(), 13);
    EXPECT_EQ(HeroStarManager::GetTotalCollection(), before + shown);
}
