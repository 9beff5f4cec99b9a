/*
 * Plays small made-up cutscenes through LevelTimelineLoader and checks when they start, end and
 * hand over to the next one. The fixture writes down the loader's events as letters, so a text
 * such as "PBLO" holds both their order and their number. Other tests cover what happens to a
 * timeline that several users share: mirrored offsets and muted tracks have to be put back
 * afterwards. The last one checks which cutscene belongs to which situation.
 */
#include "game/level/timeline/LevelTimelineLoader.h"

#include <gtest/gtest.h>

#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/TimelineSelectGroup.h"
#include "game/net/save/EasySave.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Scene.h"
#include "runtime/scene/Template.h"
#include "tests/game/OpenedGame.h"

namespace {

/// A game at its start page with two bare cutscenes, "one" and "two", of 5 s that begin at 1 s. It notes the
/// loader's events by their first letters.
class BareCutscenes : public OpenedGame, public rt::Referable {
public:
    BareCutscenes() {
        ReachStartPage();
        // At scale 1 the seconds that a test waits are the seconds that the cutscene plays.
        rt::Clock::SetTimeScale(1);
        timeline->duration = 5;
        timeline->tracks = {{.name = "a", .offsetPosition = {1, 0, 20}}};
        rt::Assets::Provide("bare.timeline", timeline);
        for (const char* name : {"Bare/one", "Bare/two", "Bare/tifo3"})
            rt::Assets::Provide(
                name, scenes.emplace_back(rt::Template::Read(R"({"children": [{"name": "TimeLineCameras"},
                {"name": "Timeline", "components": [{"type": "Director", "timeline": "bare.timeline", "initialTime": 1}]}]})",
                                                             name)));
        // Added once for the whole game, while Play adds the other four each time. The loader has
        // to let go of those after a cutscene; otherwise a second one would write its letters
        // twice.
        Note(Loader().OnTimeLinePrepare, 'P');
    }

    static LevelTimelineLoader& Loader() { return LevelTimelineLoader::Instance(); }
    // The events are added before Load, because a scene that is already loaded raises them inside
    // that call. The shared options are returned so that a test can see what the loader changes in
    // them.
    std::shared_ptr<TimeLineLoadParameter> Play(const std::string& name, TimeLineLoadParameter options = {}) {
        Note(Loader().OnBeforeStart, 'B');
        Note(Loader().OnTimeLineLoaded, 'L');
        Note(Loader().OnTimeLineOver, 'O');
        Note(Loader().OnTimeLineSkiped, 'S');
        const auto shared = std::make_shared<TimeLineLoadParameter>(options);
        Loader().Load({"Bare/" + name}, shared);
        return shared;
    }
    void Touch() { Tap({20, 1900}); }

    std::string events;
    std::shared_ptr<rt::Timeline> timeline = std::make_shared<rt::Timeline>();

private:
    void Note(TimelineEvent& event, char letter) {
        event.Add({this, [this, letter] { events += letter; }});
    }
    std::vector<std::shared_ptr<rt::Template>> scenes;
};

}   // namespace

TEST(TimelineLoader, ALoadedSceneStartsInsideTheCallAndATapEndsItAfterASecond) {
    BareCutscenes game;
    // With the scene in memory, "PBL" is complete without a frame. A length of 5 s and a start at
    // 1 s leave the 4.00 s in the log.
    rt::Scenes::LoadNow("Bare/one", rt::Scenes::Mode::Additive);
    game.Step();
    game.Play("one");
    EXPECT_EQ(game.events, "PBL");
    EXPECT_EQ(game.Log().Count("load timeline stop on:4.00"), 1);

    // The tap at 0.87 s comes too early and does nothing; the one at about 1.17 s ends the
    // cutscene.
    game.Wait(0.87);
    game.Touch();
    EXPECT_EQ(game.events, "PBL");
    game.Wait(0.3);
    game.Touch();
    EXPECT_FALSE(rt::Scenes::Find("one"));
    // Waits past the natural end, which must not report a second O.
    game.Wait(5);
    EXPECT_EQ(game.events, "PBLO");
}

TEST(TimelineLoader, ItEndsByGameTimeAndALoopOnlyWhenTold) {
    BareCutscenes game;
    // At half speed the 4 s take 8 s, that is 80 steps of 0.1. After those it is still running,
    // and two more end it.
    rt::Clock::SetTimeScale(0.5f);
    game.Play("one");
    game.Step(80, 0.1);
    EXPECT_EQ(game.events, "PBL");
    game.Step(2, 0.1);
    // Takes the letters and empties the text, so the next part starts from nothing.
    EXPECT_EQ(std::exchange(game.events, ""), "PBLO");

    for (const bool byForce : {true, false}) {
        game.Play("one", {.DirectorWrapMode = rt::Director::Wrap::Loop});
        // Neither 30 s, nor a tap, nor a stop without force ends a loop.
        game.Step(30, 1);
        game.Touch();
        game.Loader().StopTimeLine(false);
        EXPECT_EQ(game.events, "PBL");
        // The forced stop is over at once and gets no further step. Cancelling the loop lets the
        // current round play out, which the nine steps allow for.
        byForce ? game.Loader().StopTimeLine(true) : game.Loader().CancelDirectorLoop();
        game.Step(byForce ? 0 : 9, 1);
        EXPECT_EQ(std::exchange(game.events, ""), "PBLO");
    }
}

TEST(TimelineLoader, OneThatNeverStartsIsOverAllTheSame) {
    BareCutscenes game;
    game.ExpectError("Bare/missing");
    game.ExpectError("zero playerdirector");
    // A scene that cannot be found still ends with O, though L never comes: whoever waits for the
    // end must not wait forever.
    game.Play("missing");
    game.Step(2);
    EXPECT_EQ(std::exchange(game.events, ""), "PBO");

    game.Play("one");
    // Stopped before its first frame, it has not even begun, so B is missing too. The scene that
    // was on its way must not turn up later.
    game.Loader().StopTimeLine(true);
    game.Step(3);
    EXPECT_EQ(std::exchange(game.events, ""), "PO");
    EXPECT_FALSE(rt::Scenes::Find("one"));

    game.Play("two");   // nothing of theirs is left over
    game.Step();
    EXPECT_EQ(game.events, "PBL");
}

TEST(TimelineLoader, TheNextOneTakesOverCleanly) {
    BareCutscenes game;
    // Without unloading, the scene stands there after its end. Six steps of 1 s are enough for the
    // 4 s to run out.
    game.Play("one", {.AutoUnLoad = false});
    game.Step(6, 1);
    game.Play("one");   // the scene that was left standing is played again
    game.Step(3, 1);
    EXPECT_EQ(std::exchange(game.events, ""), "PBLOPBL");
    EXPECT_TRUE(game.Loader().CurrentDirector()->IsActiveAndEnabled());

    // Drops the callbacks of the cutscene still running, so that the letters that follow belong to
    // the next one.
    game.Loader().ClearCallback(false);
    game.Play("two");   // a second before the first would end
    game.Step(3, 1);
    EXPECT_TRUE(game.events.ends_with('L')) << game.events;
    EXPECT_FALSE(rt::Scenes::Find("one"));
    game.Step(3, 1);
    EXPECT_TRUE(game.events.ends_with("LO")) << game.events;
}

TEST(TimelineLoader, OnTheOtherSideOffsetsAreMirroredOrTheSecondHalfPlays) {
    BareCutscenes game;
    const rt::Timeline::Track& track = game.timeline->tracks[0];
    const auto options = game.Play("one", {.zFlip = true});
    game.Step();
    // Mirroring turns z from 20 to -20, and the rotation faces the other way. The track belongs to
    // a shared timeline, so both offset and option are back to normal after the end.
    EXPECT_EQ(track.offsetPosition, (rt::Vec3{1, 0, -20}));
    EXPECT_NEAR((track.offsetRotation * rt::Vec3{0, 0, 1}).z, -1, 1e-4);
    game.Step(5, 1);
    EXPECT_EQ(track.offsetPosition, (rt::Vec3{1, 0, 20}));
    EXPECT_FALSE(options->zFlip);

    // This one is not mirrored but starts in the middle, at 2.5 of 5 s. That leaves 2.5 s: it is
    // busy after 2.4 and done after 2.6.
    game.Play("tifo3", {.zFlip = true});
    game.Step();
    EXPECT_EQ(track.offsetPosition.z, 20);
    EXPECT_NEAR(game.Loader().CurrentDirector()->Time(), 2.5, 0.02);
    game.Wait(2.4);
    EXPECT_TRUE(game.Loader().IsBusy());
    game.Wait(0.2);
    EXPECT_FALSE(game.Loader().IsBusy());
}

TEST(TimelineGroups, OnlyTheChosenPlayAndTheSharedTimelineIsLeftUnmuted) {
    BareCutscenes game;
    // One track in each of two groups and one in none. In the text a dash is a muted track and an
    // x one that plays.
    game.timeline->tracks = {{.group = "wait"}, {.group = "walk"}, {}};
    const auto mutes = [&] {
        std::string text;
        for (const rt::Timeline::Track& track : game.timeline->tracks) text += track.isMuted ? '-' : 'x';
        return text;
    };
    auto& director = game.Add<rt::Director>();
    director.timeline = game.timeline;
    // TimelineSelectGroup mutes just the other groups, so the track without a group goes on.
    // TimelineSelectOneGroup below mutes that one as well.
    director.Owner().Add<TimelineSelectGroup>().SetActiveGroup("walk");
    EXPECT_EQ(mutes(), "-xx");
    director.Owner().Add<TimelineSelectOneGroup>().SetActiveGroup("wait");
    EXPECT_EQ(mutes(), "x--");
    // Destroying the owner must undo the muting, since the timeline outlives it and others play
    // it.
    director.Owner().DestroyNow();
    EXPECT_EQ(mutes(), "xxx");
}

TEST(TimelineConfig, EachSituationHasItsCutscene) {
    using Config = LevelTimeLineConfig;
    OpenedGame game;
    game.ReachStartPage();
    EasySave::SetInt("penalty_tl_index", 5);
    // A braced list is evaluated from left to right, so the three penalty calls run in this order
    // and each gets the next cutscene, starting from the stored index 5. For free kicks, -30 still
    // belongs to the middle and -30.1 to the left.
    const std::pair<std::string, const char*> cases[] = {
        {Config::GetAdmissionTimeLine(2), "coach_teaching"},
        {Config::GetAdmissionTimeLine(4), "coach_teaching_2"},
        {Config::GetAdmissionTimeLine(1), "trial"},
        {Config::GetAdmissionTimeLine(12), "admission_1"},
        {Config::GetFreekickTimeline(30.1f), "freekick_gk"},
        {Config::GetFreekickTimeline(-30), "freekick_gk_middle"},
        {Config::GetFreekickTimeline(-30.1f), "freekick_gk_left"},
        {Config::GetPenaltyKickTimeLine(), "penalty_foul"},
        {Config::GetPenaltyKickTimeLine(), "penalty_kick"},
        {Config::GetPenaltyKickTimeLine(), "var"},
        {Config::GetOlympicMedalTimeline(2), ""},
        {Config::GetMainMenuTimelineBySeason(2).first, "menu_season2"},
        {Config::GetMainMenuTimelineBySeason(0).first, "menu_season3"},
        {Config::GetMainMenuTimelineBySeason(99).first, "menu_legendary"},
    };
    // Compares the part after the last slash. For the empty path rfind finds nothing, and adding 1
    // to npos wraps to 0, so the whole empty text is compared.
    for (const auto& [path, name] : cases) EXPECT_EQ(path.substr(path.rfind('/') + 1), name);
}
