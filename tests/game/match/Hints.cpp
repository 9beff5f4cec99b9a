/*
 * Plays levels in which a hand shows the beginner what to draw, and checks that following it pays
 * off and that the advice after a miss agrees with it. The hint's path is turned into screen
 * points and fed in as a touch, so the whole way from finger to kick is used. Other tests set the
 * last kick by hand and ask Miss for its lesson, or follow when hints and plot lines come and go.
 */
#include <gtest/gtest.h>

#include <functional>

#include "game/level/Court.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/game.pb.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Random.h"
#include "runtime/device/Input.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/services/RemoteConfig.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiText.h"
#include "tests/game/match/PlayedMatch.h"

namespace {

/// Draws what the hand shows. The way ends where it returns.
rt::Vec2 FollowHint(PlayedMatch& game, const PZ::TutorialHint& hint) {
    // Thirteen points from PointAt(0) to PointAt(1). They are all worked out before the finger
    // goes down, so neither the hint nor the camera is asked once the game reacts.
    std::vector<rt::Vec2> swipe;
    for (int step = 0; step <= 12; ++step) {
        const rt::Vec3 seen = game.Match().PlayCamera()->WorldToPixels(hint.PointAt(step / 12.f));
        swipe.push_back({seen.x, seen.y});
    }
    rt::InputFeed::TouchDown(0, swipe[0]);
    // A frame passes before each move, so the game sees the swipe as a movement over time and not
    // as one jump.
    for (const rt::Vec2& point : swipe) game.Step(), rt::InputFeed::TouchMove(0, point);
    game.Step();
    rt::InputFeed::TouchUp(0, swipe.back());
    return swipe.back();
}

/// Hands over each, with its first decision and the hand that shows it.
void PlayTrainingLevels(const std::function<void(PlayedMatch&, const PZ::TutorialHint&)>& play) {
    // Two settings times eight scenes make sixteen games. A failed ASSERT leaves this function, so
    // the scenes after it are not played.
    for (const char* through : {"false", "true"})
        for (int scene = 1; scene <= 8; ++scene) {
            SCOPED_TRACE(rt::Format("scene {0}, through {1}", scene, through));
            PlayedMatch game({.scene = scene});
            rt::RemoteConfig::SetValues({{"tutorial_through", through}});
            ASSERT_TRUE(game.ReachDecision());
            // Looks the hint up anew at each call, because it may appear some time after the
            // decision.
            const auto hint = [&] { return game.Match().Owner().GetBelow<PZ::TutorialHint>(); };
            ASSERT_TRUE(game.WaitUntil([&] { return hint() != nullptr; }));
            play(game, *hint());
        }
}

}   // namespace

// A beginner who draws what the hand shows must be rewarded: by a goal, or by the next decision.
TEST(Hints, LeadOnInEveryTrainingLevel) {
    PlayTrainingLevels([](PlayedMatch& game, const PZ::TutorialHint& hint) {
        bool won = false, lost = false;
        game.Match().OnLevelSucceedEvent.AddListener({nullptr, [&](const int&) { won = true; }});
        game.Match().OnLevelFailedEvent.AddListener({nullptr, [&](const int&) { lost = true; }});
        EXPECT_TRUE(rt::Screen::IsAwayFromEdges(FollowHint(game, hint)));

        // A sequence number above 0 means that the player has been asked again, so the first kick
        // arrived.
        const auto leadsOn = [&] { return won || game.Match().ballDestInput->InputSequenceId() > 0; };
        // Losing ends the wait as well. If none of the three happens in 20 s, the kick was not
        // accepted, which the message tells apart from a lost level.
        EXPECT_TRUE(game.WaitUntil([&] { return leadsOn() || lost; }, 20)) << "the kick is refused";
        EXPECT_FALSE(lost);
    });
}

TEST(Hints, NoAdviceAfterAMissContradictsTheHand) {
    PlayTrainingLevels([](PlayedMatch& game, const PZ::TutorialHint& hint) {
        // The goal line lies at x = pitchHalfW. A hand that ends short of it shows a pass, one
        // that reaches it shows a shot.
        const bool drawsPass = hint.PointAt(1).x < Court::pitchHalfW;
        // Enters a shot at the middle of the goal and then sets its start 30 m out, whatever the
        // hand has shown. The advice to pass must then appear exactly where the hand drew a pass.
        game.Match().ballDestInput->HitTest(true, {Court::pitchHalfW, 1, 0}, {});
        game.Match().ballDestInput->LastHitBallPos = {Court::pitchHalfW - 30, 0, 0};
        PZ::Miss miss;
        miss.EndLevel(game.Match());
        EXPECT_EQ(miss.advice == PZ::Miss::Advice::Pass, drawsPass);
    });
}

TEST(Hints, AMissTellsWhatWouldHaveHelped) {
    using enum OpCode;
    constexpr int marked = 3;   // offside, when he was asked
    // Distance, aim and call decide together. A shot caught from 30 m should have been a pass;
    // from 22 m, aimed 1 m off the middle, it should have gone to a corner; aimed 3 m off and
    // deflected, it earns no lesson. A lost long pass has a lesson only if another mate was free,
    // and offside only if the culprit was already offside when the player was asked.
    const struct {
        EngineMessages::InputFunction kick;
        float way, aside;   // m: from the goal, and of the aim from its middle
        OpCode call;
        int culprit;
        const char* lesson;
        bool isAlone = false;   // no mate was free
    } cases[] = {{EngineMessages::SHOT, 30, 3, ScCommCatch, 0, "Lesson_PassFirst"},
                 {EngineMessages::SHOT, 30, 3, ScCommMissNear, 0, "Lesson_PassFirst"},
                 {EngineMessages::SHOT, 22, -1, ScCommCatch, 0, "Lesson_Corner"},
                 {EngineMessages::SHOT, 22, -3, ScCommDeflect, 0, ""},   // he did all that he could
                 {EngineMessages::SHOT, 18, 0, ScCommMissNear, 0, ""},
                 {EngineMessages::SHOT, 18, 0, ScCommInterception, 0, "Lesson_Curve"},
                 {EngineMessages::LONGPASS, 30, 0, ScCommInterception, 0, "Lesson_Room"},
                 {EngineMessages::LONGPASS, 30, 0, {}, 0, "Lesson_Room"},   // nobody has reached it
                 {EngineMessages::LONGPASS, 30, 0, ScCommInterception, 0, "", true},
                 {EngineMessages::LONGPASS, 30, 0, ScCommOffside, marked, "Lesson_Offside"},
                 {EngineMessages::LONGPASS, 30, 0, ScCommOffside, marked + 1, ""}};
    PlayedMatch game({.scene = 9});
    ASSERT_TRUE(game.ReachDecision());
    PZ::BallDestInput& input = *game.Match().ballDestInput;
    // A copy that the test may change. The input keeps pointing at the same object, so the target
    // set in each case below is seen there without assigning it again.
    auto asked = std::make_shared<EngineMessages::PzInput>(*input.CurrentInput);
    asked->add_offsideplayers(marked);
    asked->set_func(EngineMessages::LONGPASS);
    input.CurrentInput = asked;
    for (const auto& [kick, way, aside, call, culprit, lesson, isAlone] : cases) {
        SCOPED_TRACE(testing::Message() << way << " m, " << aside << ", call " << int(call));
        // -1 stands for no free mate. Otherwise the target is number 4, who is not the one listed
        // as offside.
        asked->set_targetid(isAlone ? -1 : marked + 1);
        input.LastInput->set_func(kick);
        // The numbers are appended, so those of the case before must go first. The aim is then x
        // on the goal line, the distance aside, and a height of 1.
        input.LastInput->clear_vec();
        for (const float number : {Court::pitchHalfW, aside, 1.f}) input.LastInput->add_vec(number);
        input.LastHitBallPos = {Court::pitchHalfW - way, 0, 0};
        PZ::Miss miss;
        miss.call = call;
        miss.FailObjId = culprit;
        miss.EndLevel(game.Match());
        // An empty name expects no lesson at all, so the text table is not asked for it.
        EXPECT_EQ(miss.lesson, *lesson ? StringLoader::Instance().GetString(lesson) : "");
    }
}

TEST(Hints, TheFirstPenaltyToSaveTellsWhereToDive) {
    int saved = 0;
    for (int penalty = 0; penalty < 3; ++penalty) {   // the best dive misses one in sixteen
        PlayedMatch game({.scene = 27, .levels = {31000}});
        rt::RemoteConfig::SetValues({{"plot_text", "true"}, {"camera_gk_pos", "1"}});
        // Seeds 0, 1 and 2 make the three penalties differ from one another but repeat from run to
        // run.
        rt::Random::FixSeedForTest(penalty);
        ASSERT_TRUE(game.ReachDecision());
        rt::Object& hud = game.Match().gameView->Owner();
        const auto hint = [&] { return game.Match().Owner().GetBelow<PZ::TutorialHint>(); };
        // Long enough to show that the hint waits for the button and not merely for time.
        game.Wait(4);
        EXPECT_FALSE(hint()) << "before he is ready";

        hud.FindBelow("SavePenaltyPrepare")->Get<rt::Button>()->Click();
        game.Step();
        EXPECT_TRUE(hud.FindBelow("Plot")->IsActive());
        ASSERT_TRUE(game.WaitUntil([&] { return hint() != nullptr; }, 5));
        game.Wait(1);
        game.Picture("hint_dive");
        game.Match().OnLevelSucceedEvent.AddListener({nullptr, [&](const int&) { ++saved; }});
        EXPECT_TRUE(rt::Screen::IsAwayFromEdges(FollowHint(game, *hint())));
        game.Wait(0.2);
        EXPECT_FALSE(hint() || hud.FindBelow("Plot")->IsActive());
        // Leaves time for the save to be counted. The counter is declared outside the loop and
        // adds up over the three games.
        game.Wait(8);
    }
    EXPECT_GE(saved, 2);
}

TEST(Hints, TheFirstLeagueMatchTellsOfStarsThenOfTurningTheView) {
    PlayedMatch game({.scene = 9});
    rt::RemoteConfig::SetValues({{"plot_text", "true"}, {"slide_zoom_tutorial", "true"}});
    ASSERT_TRUE(game.ReachDecision());
    const auto hint = [&] { return game.Match().Owner().GetBelow<PZ::TutorialHint>(); };
    const rt::Object& line = *game.Match().gameView->Owner().FindBelow("Plot");
    // Gives an empty text while the line is hidden, so that old words left in it do not count.
    const auto told = [&] { return line.IsActive() ? line.GetBelow<rt::UiText>()->Text() : ""; };
    EXPECT_EQ(told().substr(0, 5), "Stars");
    EXPECT_FALSE(hint());

    // Ends the first level at once, since the hand for turning the view is due after it.
    game.Match().gameView->OnQuickWin();
    ASSERT_TRUE(game.WaitUntil([&] { return hint() != nullptr; }, 30));
    game.Wait(0.5);
    game.Picture("hint_turn");
    EXPECT_EQ(hint()->Type, PZ::TutorialHint::SlideCamera);
    // Three pixels are too few to count as a drag, so hand and text must stay. The 600 pixels
    // further down do turn the view.
    game.Drag({900, 1300}, {903, 1300});
    EXPECT_TRUE(hint()) << "a tap turns nothing";
    EXPECT_EQ(told().substr(0, 4), "Drag");
    game.Drag({900, 1300}, {300, 1300});
    EXPECT_FALSE(hint());
    EXPECT_EQ(told(), "");
    EXPECT_EQ(EasySave::GetInt(PZ::BallDestInput::TurnedView, 0), 1) << "never again";
}
