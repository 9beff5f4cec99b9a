// Escape, double taps and a window that is left, at any moment of a match.
#include <gtest/gtest.h>

#include "game/foundation/windows/WindowID.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/input/BallDestInput.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Random.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Input.h"
#include "runtime/services/Script.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiBox.h"
#include "tests/game/match/controller/ControlledMatch.h"
#include "tools/robot/Eyes.h"
#include "tools/robot/Footballer.h"

namespace {

constexpr const char* pauseMenu = Common::WindowID::Win_InGameSettingSimple;
constexpr const char* readyButton = "Menu/SavePenaltyPrepare";

// A hand acts at random until the driver reaches Replay. The callback it is given steps the game
// and checks the rules, so they are tested all along the way and not only at the end.
TEST(Impatience, ThePauseAloneStopsTheMatchAndTheWinCountsOnce) {
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(game.ReachMatch());
    int framesStopped = 0;
    robot::Hand hand([&] {
        game.Step();
        const bool mayStand = game.IsOpen(pauseMenu) || LevelTimelineLoader::Instance().IsBusy();
        // The count falls back to 0 in each frame in which the match runs, the pause menu is open
        // or a timeline is busy. Only 60 frames in a row without such a reason fail.
        framesStopped = game.Match().Running() || mayStand ? 0 : framesStopped + 1;
        ASSERT_FALSE(game.IsOpen(pauseMenu) && game.Match().Running());
        ASSERT_LT(framesStopped, 60);
    });
    const auto tapTwice = [&](std::string_view name) {
        // The name stands in the condition of the inner loop, so a control with another name gets
        // no tap at all.
        for (const robot::Pressable& control : robot::Pressables())
            for (int tap = 0; tap < 2 && control.name == name; ++tap) hand.Tap(control.place);
    };
    robot::Footballer footballer(hand, bots::Habit::Skilful, 1);
    rt::Random chance(1);

    for (int action = 0; game.Driver().GamePhase != PZ::GamePhase::Replay; ++action) {
        // An ASSERT inside the callback returns only from the callback. HasFailure carries its
        // failure out here; without it the loop would go on to 5000 actions.
        ASSERT_TRUE(action < 5000 && !HasFailure());
        const int roll = chance.Int(0, 100);
        // Rolls below 20 press Escape and 20 to 23 leave the window and return. The others answer
        // what is on the screen: a window first, then a question of the running match.
        if (roll < 20) {
            hand.PressBack();
        } else if (roll < 24) {
            rt::AppLife::Leave();
            hand.Step();
            rt::AppLife::Return();
        } else if (!robot::WindowName().empty()) {
            tapTwice(game.IsOpen(pauseMenu) ? "Resume" : "Rewind");
        } else if (game.Match().Running() && robot::Footballer::IsAsked()) {
            footballer.Answer();
        }
        hand.Wait(chance.Float(0.02f, 0.2f));
    }

    EXPECT_EQ(GameProgress::Progress(), 10);
    EXPECT_EQ(EasySave::GetInt("team_goals", 0), 2);
}

TEST(Impatience, AKeeperWhoIsReadyAtOnceGetsHisPenaltyAndItsRewind) {
    ControlledMatch game({.scene = 3, .levels = {11000, 31001}}, "remote_sub_level_result_gk=1;5");
    ASSERT_TRUE(game.ReachDecision());
    ASSERT_TRUE(game.WinLevel());

    const auto getReady = [&] {
        ASSERT_TRUE(game.WaitUntil([&] { return game.HudShows(readyButton) && !game.HudShows("Fade"); }));
        // Both taps must be over before the match has moved on, so the frame is noted first, and
        // what was sent earlier is forgotten to leave only the taps to look at.
        const int before = game.Match().FrameCount;
        game.ForgetSent();
        const auto corners = rt::UiBox::Of(*game.View().Owner().Find(readyButton)).WorldCorners();
        const rt::Vec3 button = (corners[0] + corners[2]) / 2;
        for (int tap = 0; tap < 2; ++tap) game.Tap({button.x, button.y});
        EXPECT_TRUE(game.Sent(OpCode::CsPzInput).empty()) << "a double tap is no dive";
        ASSERT_TRUE(game.WaitUntil([&] { return game.Match().FrameCount > std::max(before, 60); }, 1));
    };
    getReady();

    rt::InputFeed::TouchDown(0, {540, 1000});   // a dive that the pause breaks off
    game.Step(2);
    game.PressBack();
    rt::InputFeed::TouchUp(0, {900, 1000});
    game.Step(2);
    EXPECT_FALSE(game.Match().Running());
    ASSERT_TRUE(game.ReachWindow(pauseMenu));
    game.Press(pauseMenu, "Resume");
    game.Wait(0.3);

    // The drag goes against the sign of the shot: a positive one gives -300 and ends at x = 240,
    // any other ends at 840.
    const float side = game.Match().GetMatchConfig().shootparam(0) > 0 ? -300 : 300;   // the wrong one
    game.Drag({540, 1000}, {540 + side, 1000});
    ASSERT_TRUE(game.ReachWindow(Common::WindowID::Win_RewindConfirmSimple, 10));
    game.Press(Common::WindowID::Win_RewindConfirmSimple, "Rewind");
    getReady();

    ASSERT_TRUE(game.WinLevel());
    std::vector<std::string> told;
    for (const auto& [service, text] : rt::ServiceScript::Calls())
        if (text.find("sub_level_result_gk") != std::string::npos) told.push_back(text);
    // The lost penalty and its repeat are expected to give one call each, and the second has to
    // carry the success.
    ASSERT_EQ(told.size(), 2u);
    EXPECT_NE(told[1].find(" result=1 "), std::string::npos) << told[1];
}

TEST(Impatience, WhoClicksOnWhileTheBallFliesGivesNoAttemptUp) {
    const auto isOffered = [] { return robot::WindowName().starts_with("RewindConfirm"); };
    for (const double pause : {0.3, 0.9}) {
        SCOPED_TRACE(pause);
        ControlledMatch game({.scene = 9});
        ASSERT_TRUE(game.ReachDecision());
        game.KickOutOfPlay();
        const float width = rt::Canvas::ScreenSize().x;
        const rt::Vec2 startOver{width / 2, 100 * width / 1242};
        // A whole round is added even if the offer opened in the middle of it. So seen may run
        // ahead of the true time, and the last tap still falls within the three seconds.
        for (double seen = 0, waited = 0; seen < 2.9; waited += pause) {   // after 3 s a click is meant
            ASSERT_LT(waited, 30);
            game.Tap(startOver);
            game.Wait(pause);
            ASSERT_TRUE(seen == 0 || isOffered());
            if (isOffered()) seen += pause + 2 * TestGame::frameLength;   // those of the tap
        }
        // With pauses of 0.9 s, seen can be about one round too high: 2.9 - 0.9 + 1.6 is still
        // about 3.6 s, late enough for a tap that counts.
        game.Wait(1.6);
        game.Tap(startOver);
        game.Wait(0.5);
        EXPECT_FALSE(isOffered());
    }
}

}   // namespace
