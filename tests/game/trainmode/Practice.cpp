/*
 * Tests practice shooting from the ball's arithmetic up to whole levels played through the screen.
 * The first two tests need no scene: they touch a Ball and compare its predicted path with fixed
 * figures. The others run in a fixture that is the game itself and reaches the Practice scene
 * before the test's body starts. There a robot's hand swipes and steps that same game, so that
 * time passes while it plays, and the tests then look at the level, the scenes and the global
 * settings it leaves.
 */
#include <gtest/gtest.h>

#include "game/app/DirectMatch.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/GameProgress.h"
#include "game/trainmode/ShotSolver.h"
#include "game/trainmode/TrainModeGame.h"
#include "game/trainmode/TrainModeLevelController.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"
#include "runtime/physics/Physics.h"
#include "runtime/ui/UiBox.h"
#include "tests/game/match/PlayedMatch.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Practice.h"

namespace {

using TrainMode::TrainModeGame;
using TrainMode::TrainModeLevelController;
using TrainMode::Vec3;

void ExpectNear(Vec3 is, Vec3 wanted) {
    // The limit is on the distance between the points, not on each axis. The message prints the
    // value that came out, for comparison with the wanted one.
    EXPECT_LT(Distance(is, wanted), 0.008f) << is.x << ", " << is.y << ", " << is.z;
}

class Practice : public testing::Test, public PlayedMatch {
protected:
    Practice() : PlayedMatch({.isPractice = true}) {}
    void SetUp() override { ASSERT_TRUE(Reach("Practice")); }

    // Looked up at each call instead of being kept, so that no reference has to outlive its scene.
    TrainModeLevelController& Level() const { return *Find("Practice").Get<TrainModeLevelController>(); }
    robot::Hand hand{[this] { Step(); }};
};

}   // namespace

TEST(PracticeBall, ForeseesItsFlightWithAndWithoutSpin) {
    TrainMode::Ball ball;
    ball.SetPosition({0, 0, 0.11f});
    ball.Touch({20, 0, 10}, 0, 0, 0, 1);
    ExpectNear(ball.Predict(1000), {17.103f, 0, 4.088f});
    ExpectNear(ball.Predict(5000), {37.144f, 0, 0.498f});
    // Predict does not move the ball, so this touch starts from the same spot as the first. Only
    // the fourth argument is new, and within a second it bends the path by 1.611 towards negative
    // y.
    ball.Touch({20, 0, 10}, 0, 0, -30, 1);
    const Vec3 foreseen = ball.Predict(1000);
    ExpectNear(foreseen, {17.004f, -1.611f, 4.091f});
    // A hundred steps cover the 1000 ms asked of Predict, which makes a step 10 ms. No tolerance
    // is given: foresight and play have to run the same arithmetic, or a shot solved by prediction
    // would miss when played.
    for (int step = 0; step < 100; ++step) ball.Process();
    EXPECT_EQ(ball.GetPosition(), foreseen);
}

// GetShot supplies a first guess and AlterBallTouch corrects it against the predicted flight
// before the ball is touched. In the first shot the correction turns the guessed y of 5.287 into
// 5.661 and lowers z from 6.576 to 6.502.
TEST(PracticeBall, IsSolvedIntoTheGoalOrAgainstThePost) {
    TrainMode::Ball ball;
    const auto shoot = [&](Vec3 target, float angle) {
        ball.SetPosition({44, 0, 0.11f});
        const TrainMode::Shot guess = TrainMode::GetShot(target, ball.GetPosition(), angle);
        AlterBallTouch(ball, true, target, guess);
        return guess;
    };
    const TrainMode::Shot guess = shoot({55, 2, 1.5f}, 0.1f);
    ExpectNear(guess.touchVec, {29.078f, 5.287f, 6.576f});
    ExpectNear({guess.xRot, guess.yRot, guess.zRot}, {1.574f, 8.656f, -15});
    ExpectNear(ball.GetSpatialInfo().momentum, {29.078f, 5.661f, 6.502f});
    // The two questions pin down the step in which the ball is first in the goal: not yet at 42,
    // but at 43.
    EXPECT_TRUE(!ball.GetPrediction(42).ballIsInGoal && ball.GetPrediction(43).ballIsInGoal);
    EXPECT_LT(ball.Predict(2990).x, 58) << "the net holds it";

    shoot({55, 3.73f, 1}, 0);
    EXPECT_TRUE(ball.GetPrediction(44).woodwork);
    EXPECT_FALSE(ball.GetPrediction(299).ballIsInGoal);
}

TEST_F(Practice, IsLostAndWonBySwipesAndLeavesTheGameAsItWas) {
    EXPECT_FALSE(robot::PlayPracticeLevel(hand, true));
    EXPECT_EQ(TextOf("Practice/View/Shots/Number"), "0");
    rt::InputFeed::TouchDown(1, {20, 900});   // the other hand holds the screen
    // Each round begins by leaving the result of the one before. After the loss that leads to
    // level 1, after a win to the next level.
    for (int level = 1; level <= 7; ++level) {
        robot::LeavePracticeResult(hand);
        ASSERT_EQ(Level().GetLevel(), level);
        ASSERT_TRUE(robot::PlayPracticeLevel(hand)) << "level " << level;
        // The planks are looked up on level 2 alone, as the first condition ends the expression on
        // the others. One that has fallen lies with its position below 0.5.
        for (const char* plank : {"PlankLeft", "PlankMiddle", "PlankRight"})
            EXPECT_TRUE(level != 2 || Level().FindTarget(plank)->Place().Position().y < 0.5f)
                << plank << " stands";
        // The button is expected as long as another level follows, so it has to be missing after
        // the seventh.
        EXPECT_EQ(robot::CanPress("Yes"), level < 7);
    }

    const SoundEffect& sound = SoundEffect::Instance();
    EXPECT_TRUE(sound.IsSoundPlaying(SoundID::Play_01_crowd));
    GameProgress::SetProgress(3);
    PressBack();
    ASSERT_TRUE(Reach("Tour"));
    EXPECT_FALSE(sound.IsSoundPlaying(SoundID::Play_01_crowd));
    EXPECT_TRUE(sound.IsSoundPlaying(SoundID::InGameBg));
    // What practice changes outlasts its scene unless it is put back: the physics mode and the
    // fixed time step are global, and a match would run on them. Starting a real match at the end
    // shows that it still plays up to a decision.
    Step(3);
    EXPECT_FALSE(rt::Object::FindInScenes("EntityRoot"));
    EXPECT_TRUE(rt::Physics::IsAutomatic());
    EXPECT_EQ(rt::Clock::FixedDeltaTime(), 0.02f);
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(3));
    SceneHelper::StartMatch();
    EXPECT_TRUE(ReachDecision());
}

TEST_F(Practice, EveryShotEndsAndARestartTakesAKickBack) {
    TrainModeGame& game = TrainModeGame::Instance();
    Wait(1.5);
    const auto isListOpen = [&] { return Find("Practice/View/Level").Find("List")->IsActive(); };
    Click("Practice/View/Level");
    EXPECT_TRUE(isListOpen());
    Wait(0.2);
    Picture("practice_levels");
    // Corner 2 is the upper right and corner 0 the lower left, so the top of the open list has to
    // stay below the bottom of the task.
    EXPECT_LT(rt::UiBox::Of(Find("Practice/View/Level/List")).WorldCorners()[2].y,
              rt::UiBox::Of(Find("Practice/View/Task")).WorldCorners()[0].y)
        << "the task is read first";
    // This tap has to do no more than close the list; were it taken for a swipe, the game would no
    // longer be waiting for one.
    Tap(hand.Screen() / 2);
    EXPECT_TRUE(game.IsWaitingForSwipe());
    EXPECT_FALSE(isListOpen()) << "it lies over the goal";

    game.FinishInput({55, 3, 1}, 0);
    Wait(0.3);
    // Three restarts without a step between them, while the ball is in flight. They have to cancel
    // the kick and still leave a single level loaded, not one for each call.
    for (int restart = 0; restart < 3; ++restart) Level().RestartCurrentLevel();
    Wait(2);
    EXPECT_FALSE(game.HaveShoot);
    EXPECT_EQ(rt::Scenes::Count(), 3) << "practice, ground, one level";

    // Targets at the limits: the ball's own position, which gives no direction, then one far
    // overhead, one far to the side and a low one short of the goal's x of 55.
    for (const Vec3 target :
         {game.GetBall().GetPosition(), Vec3{55, 0, 30}, Vec3{39.2f, 30, 0.2f}, Vec3{53, 0, 0.3f}}) {
        Level().RestartCurrentLevel();
        Wait(0.2);
        game.FinishInput(target, 0.39f);
        // Two very long steps right after the kick imitate a stall. The shot still has to end, in
        // the goal or with the game waiting for the next swipe.
        Step(1, 3);
        Step(1, 3);
        EXPECT_TRUE(WaitUntil([&] { return game.IsWaitingForSwipe() || game.IsBallInGoal(); }, 30))
            << target.x << " " << target.y;
    }
}
