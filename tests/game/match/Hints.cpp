#include <gtest/gtest.h>

#include "game/match/input/BallDestInput.h"
#include "game/match/input/marks/TutorialHint.h"
#include "game/net/save/EasySave.h"
#include "runtime/device/Input.h"
#include "runtime/draw/Camera.h"
#include "runtime/services/RemoteConfig.h"
#include "tests/game/match/PlayedMatch.h"

// A beginner who draws what the hand shows must be rewarded: by a goal, or by the next decision.
TEST(Hints, LeadOnInEveryTrainingLevel) {
    for (const char* through : {"false", "true"})
        for (int scene = 1; scene <= 8; ++scene) {
            SCOPED_TRACE(rt::Format("scene {0}, through {1}", scene, through));
            PlayedMatch game({.scene = scene});
            rt::RemoteConfig::SetValues({{"tutorial_through", through}});
            ASSERT_TRUE(game.ReachDecision());
            const auto hint = [&] { return game.Match().Owner().GetBelow<PZ::TutorialHint>(); };
            ASSERT_TRUE(game.WaitUntil([&] { return hint() != nullptr; }));

            std::vector<rt::Vec2> swipe;
            for (int step = 0; step <= 12; ++step) {
                const rt::Vec3 seen = game.Match().PlayCamera()->WorldToPixels(hint()->PointAt(step / 12.f));
                swipe.push_back({seen.x, seen.y});
            }
            EXPECT_TRUE(PZ::BallDestInput::IsAwayFromEdges(swipe.back(), {1080, 1920}));
            bool won = false, lost = false;
            game.Match().OnLevelSucceedEvent.AddListener({nullptr, [&](const int&) { won = true; }});
            game.Match().OnLevelFailedEvent.AddListener({nullptr, [&](const int&) { lost = true; }});
            rt::InputFeed::TouchDown(0, swipe[0]);
            for (const rt::Vec2& point : swipe) game.Step(), rt::InputFeed::TouchMove(0, point);
            game.Step();
            rt::InputFeed::TouchUp(0, swipe.back());

            const auto leadsOn = [&] { return won || game.Match().ballDestInput->InputSequenceId() > 0; };
            EXPECT_TRUE(game.WaitUntil([&] { return leadsOn() || lost; }, 20)) << "the kick is refused";
            EXPECT_FALSE(lost);
        }
}

TEST(Hints, TheFirstLeagueMatchShowsThatTheViewCanBeTurned) {
    PlayedMatch game({.scene = 9, .levels = {11009}});
    rt::RemoteConfig::SetValues({{"slide_zoom_tutorial", "true"}});
    ASSERT_TRUE(game.ReachDecision());
    const auto hint = [&] { return game.Match().Owner().GetBelow<PZ::TutorialHint>(); };
    ASSERT_TRUE(game.WaitUntil([&] { return hint() != nullptr; }));
    game.Wait(0.5);
    game.Picture("hint_turn");
    EXPECT_EQ(hint()->Type, PZ::TutorialHint::SlideCamera);
    game.Drag({900, 1300}, {300, 1300});
    EXPECT_FALSE(hint());
    EXPECT_EQ(EasySave::GetInt(PZ::BallDestInput::TurnedView, 0), 1) << "never again";
}
