/*
 * Plays sounds, music, crowd noise and vibration through the shared SoundEffect in an opened game,
 * and checks what is heard after switches, stops and waits. SoundGame brings the game to its start
 * page and silences the music there, so that a test starts from a known state. The button tests go
 * through ClickExtension, which answers presses with sound, scale and a hint. Time passes only
 * through Step and Wait, so the waits decide which limits are crossed.
 */
#include <gtest/gtest.h>

#include <set>

#include "game/ui/controls/ClickExtension.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Script.h"
#include "tests/game/OpenedGame.h"

namespace {

class SoundGame : public OpenedGame {
public:
    SoundGame() {
        ReachStartPage();
        Step(2);
        sounds.StopBgMusic();
    }
    SoundEffect& sounds = SoundEffect::Instance();
};

}   // namespace

TEST(Sounds, EverySoundShips) {
    SoundGame game;
    // Relies on the sound IDs running from 0 without gaps. A clip that cannot be loaded shows up
    // only in the log, so the log is what gets checked.
    for (int sound = 0; sound < soundCount; ++sound)
        game.sounds.Play(static_cast<SoundID>(sound), {.multiple = true});
    EXPECT_EQ(game.Log().Count("failed to load sound"), 0);
    // The names must match the IDs letter for letter, because the path of a clip is built from
    // them.
    EXPECT_EQ(NameOf(SoundID::InGameBg), "InGameBg");
    EXPECT_EQ(NameOf(SoundID::ui_bag_fall), "ui_bag_fall");
}

TEST(Sounds, FollowSwitchesAndRules) {
    SoundGame game;
    SoundEffect& sounds = game.sounds;

    SoundEffect::SetSoundOn(false);
    sounds.Play(SoundID::tap);
    EXPECT_FALSE(sounds.IsSoundPlaying(SoundID::tap));
    SoundEffect::SetSoundOn(true);
    SoundEffect::SetMusicOn(false);
    sounds.Play(SoundID::mus_pvp, {.isBg = true});
    EXPECT_EQ(sounds.CurrentBgSound, SoundID::InGameBg);   // not started: the old one is remembered
    SoundEffect::SetMusicOn(true);

    sounds.PlayBGM();
    sounds.Play(SoundID::InGameBg);   // runs as music: does nothing
    // Filled in by the call: it tells music from an ordinary effect with the same ID.
    bool isMusic = false;
    EXPECT_TRUE(sounds.IsSoundPlaying(SoundID::InGameBg, isMusic));
    EXPECT_TRUE(isMusic);
    sounds.Play(SoundID::rewind, {.loop = true});
    // Ends effects, even looping ones, but leaves the music running.
    sounds.StopSounds();
    EXPECT_FALSE(sounds.IsSoundPlaying(SoundID::rewind));
    EXPECT_TRUE(sounds.IsSoundPlaying(SoundID::InGameBg));
    sounds.Play(SoundID::rewind, {.loop = true});
    sounds.StopBgMusic();   // also what loops
    EXPECT_FALSE(sounds.IsSoundPlaying(SoundID::rewind));
    EXPECT_FALSE(sounds.IsSoundPlaying(SoundID::InGameBg));
}

TEST(Sounds, CrowdGoesOnUntilItIsStopped) {
    SoundGame game;
    game.sounds.PlayEnvironment(false);
    game.Wait(1);
    EXPECT_TRUE(game.sounds.IsEnvironmentPlaying());
    game.Step(200, 0.5);   // longer than any clip
    EXPECT_TRUE(game.sounds.IsEnvironmentPlaying());
    // Ten seconds are allowed for the crowd to fall silent; the test does not ask for an instant
    // stop.
    game.sounds.StopEnvironment();
    game.Step(20, 0.5);
    EXPECT_FALSE(game.sounds.IsEnvironmentPlaying());
}

TEST(Sounds, AMinuteOfAHomeMatchHasAllItsSongs) {
    SoundGame game;
    std::set<SoundID> heard;
    game.sounds.PlayEnvironment(true);
    for (int second = 0; second < 60; ++second) {
        // Looks once a second, so a song counts only if it is playing at one of these moments. The
        // set ignores repeats.
        for (const SoundID song : {SoundID::Play_02_home, SoundID::Play_02_60win, SoundID::Play_02_60lose})
            if (game.sounds.IsSoundPlaying(song)) heard.insert(song);
        game.Wait(1);
    }
    EXPECT_EQ(heard.size(), 3u);
}

TEST(Sounds, TwoBumpsAtOnceAreOneThud) {
    SoundGame game;
    std::vector<bool> isHeard;
    // The second bump comes 0.05 s after the first, within the 0.1 s, and is dropped. The third
    // comes 0.25 s after the first and is heard.
    for (const float wait : {0.f, 0.05f, 0.2f}) {
        game.Wait(wait);
        game.sounds.Play(SoundID::sfx_block_ball, {.apart = 0.1f});
        isHeard.push_back(game.sounds.IsSoundPlaying(SoundID::sfx_block_ball));
        // Stopped each time so that the next check sees only its own call. Stopping does not lift
        // the required gap.
        game.sounds.Stop(SoundID::sfx_block_ball);
    }
    EXPECT_EQ(isHeard, (std::vector{true, false, true}));
}

TEST(Sounds, MusicIsReadWhileItPlays) {
    SoundGame game;
    const auto samplesOf = [](SoundID sound) {
        const std::string path = SoundEffect::SoundDir(sound) + std::string(NameOf(sound)) + ".wav";
        const auto clip = rt::Assets::FindLoaded(typeid(rt::AudioClip), path);
        // -1 means that the clip is not loaded at all, so a 0 below proves that it is loaded but
        // holds no samples in memory.
        return clip ? static_cast<int64_t>(clip->Bytes()) : -1;
    };
    game.sounds.PlayBGM();
    game.sounds.PlayEnvironment(false);
    game.sounds.Play(SoundID::tap);
    game.Step(2);
    EXPECT_EQ(samplesOf(SoundID::InGameBg), 0);
    EXPECT_EQ(samplesOf(SoundID::Play_02_away), 0);
    EXPECT_GT(samplesOf(SoundID::tap), 0);
}

TEST(Vibration, IsRareAndFollowsTheDevice) {
    struct Case {
        const char* what;
        int memoryMB;
        double pause;
        int64_t clockStep;   // somebody changes the clock of the machine
        int vibrations;
    };
    // The pauses of 0.3 and 0.6 s lie on either side of the 0.5 passed to MiddleVibrate. The last
    // case must still give two: the gap may not be measured by the clock that was set back.
    const Case cases[] = {
        {"small device: off", 3072, 1, 0, 0},
        {"twice", 4096, 0.6, 0, 2},
        {"too soon", 4096, 0.3, 0, 1},
        {"clock set back by an hour", 4096, 0.6, -3600, 2},
    };
    for (auto [what, memoryMB, pause, clockStep, vibrations] : cases) {
        SCOPED_TRACE(what);
        SoundGame game;
        rt::Profile::Current().memoryMB = memoryMB;
        // Without a stored choice the memory of the device decides, so a setting left behind must
        // not get in the way.
        rt::Settings::Delete("vibrate");
        // Only the difference counts, as earlier calls may already be in the total.
        const int before = rt::ServiceScript::Count("phone.vibrate");
        game.sounds.MiddleVibrate(0.5f);
        rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() + clockStep * 1000);
        game.Wait(pause);
        game.sounds.MiddleVibrate(0.5f);
        EXPECT_EQ(rt::ServiceScript::Count("phone.vibrate") - before, vibrations);
    }
}

TEST(ClickFeedback, AnswersButtonsThatAreOff) {
    SoundGame game;
    auto& button = *game.Find("StartPage/Kick off").Get<rt::Button>();
    auto& feedback = *button.Get<ClickExtension>();
    int told = 0;
    feedback.uninteractiveAction = [&] { ++told; };
    // Clicks on a button that is off must still reach the feedback, which calls the action and
    // plays the sound.
    button.SetInteractable(false);
    game.Step();
    game.Picture("button_off");
    game.Click("StartPage/Kick off");
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(game.sounds.IsSoundPlaying(SoundID::LevelStartConfirm));
}

TEST(ClickFeedback, AButtonGetsItsSizeBackWhateverHappensWhileItIsHeld) {
    SoundGame game;
    rt::Object& object = rt::Object::Create("Held");
    auto& button = object.Add<rt::Button>();
    auto& feedback = object.Add<ClickExtension>();
    rt::PointerEvent finger;
    feedback.PointerDown(finger);
    EXPECT_LT(object.Place().LocalScale().x, 1);
    // Switched off between press and release, the button must not stay shrunk.
    button.SetInteractable(false);
    feedback.PointerUp(finger);
    EXPECT_EQ(object.Place().LocalScale().x, 1);

    button.SetInteractable(true);
    object.Place().SetLocalScale({0.4f, 0.4f, 1});
    // The press happens at a scale of 0.4, but by the release the object has reached 1. Going back
    // to the scale found at the press would leave the button small for good.
    feedback.PointerDown(finger);   // while it pops in
    object.Place().SetLocalScale({1, 1, 1});
    feedback.PointerUp(finger);
    EXPECT_EQ(object.Place().LocalScale().x, 1);
}

TEST(ClickFeedback, HintGoesWithTheNextClick) {
    SoundGame game;   // the page itself shows one after 2 s
    const auto isHintShown = [] {
        return rt::Object::FindInScenes("StartPage/Kick off/ClickHint(Clone)") != nullptr;
    };
    EXPECT_FALSE(isHintShown());
    game.Wait(2.1);
    EXPECT_TRUE(isHintShown());
    game.Click("StartPage/Kick off");
    game.Step();
    EXPECT_FALSE(isHintShown());
}
