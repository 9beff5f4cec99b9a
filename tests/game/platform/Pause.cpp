/*
 * Plays real matches through ControlledMatch and interrupts them, first with the pause window and
 * its question about leaving, then with the recorder that films a goal after a win. Each case
 * waits until the match can be decided before it touches a window. The pause cases follow sound
 * and visibility while windows lie over one another. The recorder case runs one path against
 * several scripted service answers and expects the same end state from all of them.
 */
#include <gmock/gmock.h>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/match/WindowID.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Files.h"
#include "runtime/device/AppLife.h"
#include "runtime/services/Script.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace WindowID = Common::WindowID;

TEST(Pause, MusicThatWasSwitchedOffIsOffAtTheNextStart) {
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(2);
    // The first round switches the music off and resumes, the second leaves. The choice thus has
    // to survive a resumed match before the game is quit.
    for (const char* way : {"Resume", "Leave"}) {
        game.PressBack();
        ASSERT_TRUE(game.ReachWindow(WindowID::Win_InGameSettingSimple));
        if (way == std::string("Resume")) game.Press(WindowID::Win_InGameSettingSimple, "Music");
        game.Picture("pause");
        game.Press(WindowID::Win_InGameSettingSimple, way);
        game.Wait(1);
    }
    // Leaving does not end the match at once; this question comes in between and needs its own
    // press.
    ASSERT_TRUE(game.ReachWindow(WindowID::Win_QuitLevelConfirmSeasonAward)) << "it is his first try";
    game.Picture("pause_first_try");
    game.Press(WindowID::Win_QuitLevelConfirmSeasonAward, "Leave");
    game.Wait(1);
    EXPECT_FALSE(PZ::Match::GetMatch());
    // Quitting is announced and followed by two steps, and only then is the file read.
    rt::AppLife::Quit();
    game.Step(2);
    // A missing file becomes an empty text, so it fails the match instead of throwing. The pattern
    // allows any number of spaces before the 0.
    EXPECT_THAT(rt::Files::Read(rt::Folders::Config() + "/settings.json").value_or(""),
                testing::ContainsRegex("\"music\": *0"));
}

TEST(Pause, ComesBackWhenItsQuestionHasGone) {
    ControlledMatch game({.scene = 9});
    ASSERT_TRUE(game.ReachDecision());
    game.PressBack();
    ASSERT_TRUE(game.ReachWindow(WindowID::Win_InGameSettingSimple));
    game.Press(WindowID::Win_InGameSettingSimple, "Leave");
    ASSERT_TRUE(game.ReachWindow(WindowID::Win_QuitLevelConfirmSeasonAward));
    const Common::ViewManager& windows = Common::ViewManager::Instance();
    // The reference turns false once the window is destroyed, which is what ends the loop below.
    const rt::Ref<Common::WindowBase> question = windows.GetCurrentWindow();
    // The pause window is fetched by its id because the question is the current window now.
    const auto* pause = windows.GetWindow(WindowID::Win_InGameSettingSimple);
    const rt::Object& sheet = *pause->Owner().FindBelow("Bg");
    game.Press(WindowID::Win_QuitLevelConfirmSeasonAward, "Stay");
    // The sheet is checked at each step while the question still exists, including its closing
    // animation; one step after it has gone the sheet must be back.
    for (; question; game.Step()) ASSERT_FALSE(sheet.IsActiveInScene()) << "both can be read";
    game.Step();
    EXPECT_TRUE(sheet.IsActiveInScene());
}

TEST(Pause, TheCrowdIsHeardWheneverSoundIsOn) {
    ControlledMatch game({.scene = 10});
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(2);
    game.PressBack();
    ASSERT_TRUE(game.ReachWindow(WindowID::Win_InGameSettingSimple));
    const SoundEffect& sounds = SoundEffect::Instance();
    // The presses build on each other: music is already off when sound is switched, which shows
    // that the crowd follows the sound button and not the music. All of it happens with the pause
    // window open.
    for (const auto& [button, isHeard] :
         {std::pair{"Vibration", true}, {"Music", true}, {"Sound", false}, {"Sound", true}}) {
        game.Press(WindowID::Win_InGameSettingSimple, button);
        EXPECT_EQ(sounds.IsEnvironmentPlaying(), isHeard) << button;
        EXPECT_EQ(sounds.IsSoundPlaying(SoundID::Play_01_crowd), isHeard) << button;
    }
}

TEST(Recorder, FilmsTheGoalAndAlwaysGivesTheResultBack) {
    struct Case {
        const char *what, *script;
        bool hasVideo;
    };
    // The cases differ in how starting and stopping end. Just the first yields a file and so a
    // preview; the other four must lead back to the result without one.
    for (const auto& [what, script, hasVideo] :
         {Case{"recorded",
               "recorder.start: started after 0.3 worker\nrecorder.stop: stopped path=goal.mp4 worker", true},
          {"refused", "recorder.start: failed", false},
          {"no answer", "recorder.start: silence", false},
          {"given up", "recorder.start: started", false},
          {"no file", "recorder.start: started\nrecorder.stop: failed", false}}) {
        SCOPED_TRACE(what);
        ControlledMatch game({.scene = 9, .levels = {11003}}, "share_level=1");
        // These two lines are common to all cases: a recorder exists and a film can be prepared.
        game.Script(std::string("recorder.available: yes\nvideo.prepare: prepared\n") + script);
        ASSERT_TRUE(game.ReachDecision());
        game.TellGoal();
        ASSERT_TRUE(game.WinLevel());
        ASSERT_TRUE(game.ReachWindow(WindowID::Win_MatchRecorder, 60));
        auto& views = Common::ViewManager::Instance();
        // Both objects are held from here on, because the result is hidden during the film and
        // must be the same one that returns.
        const rt::Object& result = views.GetWindow(WindowID::Win_DebriefingNew)->Owner();
        const rt::Object& preview = *views.GetWindow(WindowID::Win_MatchRecorder)->Owner().Find("Preview");
        if (hasVideo) game.Picture("record");
        game.Press(WindowID::Win_MatchRecorder, "Save");
        EXPECT_EQ(game.Driver().GamePhase, PZ::GamePhase::Replay) << "whatever cutscene was on";
        game.Step(3);
        // Equality covers both courses: a refused start may have brought the result back already,
        // while otherwise the result and the button are hidden together.
        EXPECT_EQ(game.HudShows("SwitchReplay"), result.IsActive()) << "no button lies over the film";
        if (what == std::string_view("given up")) {
            game.Wait(1);
            ASSERT_FALSE(result.IsActive());
            // The back key during the film must bring the result within two steps, not after the
            // long wait allowed below.
            game.PressBack();
            game.Step(2);
            EXPECT_TRUE(result.IsActive()) << "at once";
        }
        // Whichever comes first ends the wait; the next check decides whether it was the right
        // one.
        ASSERT_TRUE(game.WaitUntil([&] { return preview.IsActive() || result.IsActive(); }, 60));
        ASSERT_EQ(preview.IsActive(), hasVideo);
        if (hasVideo) {
            game.Step(5);
            game.Picture("preview");
            // While the preview is open the match stands still and the result stays hidden.
            // Closing the preview undoes both.
            EXPECT_FALSE(game.Match().Running() || result.IsActive());
            for (const char* button : {"Play", "Share", "Close"})
                game.Press(WindowID::Win_MatchRecorder, button);
            EXPECT_EQ(rt::ServiceScript::Count("recorder.share"), 1);
        }
        EXPECT_TRUE(result.IsActive() && game.Match().Running() && game.HudShows("SwitchReplay"));
        // The recorder's window belongs to the result and has to disappear with it.
        views.CloseWindow(WindowID::Win_DebriefingNew, false);
        EXPECT_FALSE(game.IsOpen(WindowID::Win_MatchRecorder));
    }
}
