/*
 * Plays small JSON clips on objects through ClipPlayer and Animator, and checks the values they
 * leave behind and the events they call. Tracks and events address things by text: a node by its
 * name, a field or method by what Fader::Describe lists. Events write to CallTrace, and taking the
 * trace empties it, so a check sees just what came since the last one.
 */
#include <gtest/gtest.h>

#include "runtime/motion/Animator.h"
#include "runtime/motion/ClipPlayer.h"
#include "tests/TestGame.h"
#include "tests/runtime/scene/CallTrace.h"

namespace {

class Fader : public rt::Component {
public:
    static void Describe(rt::Fields<Fader>& saved) {
        saved("alpha", &Fader::alpha);
        saved.Method("Covered", &Fader::Covered);
        saved.Method("Over", &Fader::Over);
    }
    float alpha = 0;

private:
    void Covered() { CallTrace::Add("covered", Name()); }
    void Over(int number) { CallTrace::Add("over", std::to_string(number)); }
};

std::shared_ptr<rt::Clip> Load(std::string_view name, std::string_view text) {
    const auto clip = rt::Clip::Read(text, name);
    rt::Assets::Provide(name, clip);
    return clip;
}

// A key is its time followed by the values. An empty node means the object that plays. The events
// are listed latest first, yet must come in order of time.
constexpr const char* fadeText = R"({"length": 1,
    "tracks": [{"node": "", "property": "Fader.alpha", "keys": [[0, 0], [0.5, 1], [1, 0]]},
               {"node": "Logo", "property": "position", "keys": [[0, 0, 0, 0], [1, 0, 4, 0]]}],
    "events": [{"time": 1, "method": "Over", "number": 7}, {"time": 0.5, "method": "Covered"}]})";

constexpr const char* runText = R"({"length": 0.5, "loops": true,
    "tracks": [{"node": "", "property": "position", "keys": [[0, 0, 0, 0], [0.5, 0, 0, 2]]}],
    "events": [{"time": 0.25, "method": "Covered"}]})";

}   // namespace

TEST(Clips, EveryEventComesOnceHoweverLongTheFrame) {
    // 2 s in all, twice the clip's length, cut into 1, 20 or 7 steps. A single step jumps over
    // both events and still has to raise them in order, the one at the very end included.
    for (const int frames : {1, 20, 7}) {
        SCOPED_TRACE(frames);
        TestGame game;
        rt::Register<Fader>("Fader");
        const auto fade = Load("motions/fade.json", fadeText);
        rt::Object& screen = rt::Object::Create("screen");
        rt::Object& logo = rt::Object::Create("Logo", screen);
        Fader& fader = screen.Add<Fader>();
        auto& player = screen.Add<rt::ClipPlayer>();
        player.clips = {fade};
        EXPECT_EQ(player.Length("missing"), -1);
        EXPECT_FALSE(player.Play("missing"));
        // Found by file name alone, without the folder and extension that Load was given.
        EXPECT_TRUE(player.Play("fade"));
        game.Step(frames, 2.0 / frames);
        EXPECT_EQ(CallTrace::Take(), "covered screen, over 7");
        EXPECT_FALSE(player.IsPlaying());
        EXPECT_EQ(fader.alpha, 0);
        EXPECT_EQ(logo.Place().LocalPosition(), (rt::Vec3{0, 4, 0}));

        player.Restart();
        // Halfway to the key at 0.5 s, so alpha is 0.5; Stop leaves it there rather than resetting
        // it.
        game.Step(1, 0.25);
        EXPECT_NEAR(fader.alpha, 0.5f, 1e-5);
        player.Stop();
        game.Step(1, 1);
        EXPECT_NEAR(fader.alpha, 0.5f, 1e-5);
        EXPECT_EQ(CallTrace::Take(), "");
    }
}

TEST(Clips, AnimatorsTellTheirStates) {
    TestGame game;
    rt::Register<Fader>("Fader");
    rt::Object& player = rt::Object::Create("player");
    player.Add<Fader>();
    auto& animator = player.Add<rt::Animator>();
    // The last number is the speed: Fade, 1 s long at speed 2, gets to 0.6 after 0.3 s below. Play
    // takes the state's name, ClipLength the clip's.
    animator.states = {{"Run", Load("run", runText), 0, 1}, {"Fade", Load("fade", fadeText), 0, 2}};
    animator.movesByRoot = true;
    EXPECT_TRUE(animator.Play("Run"));
    EXPECT_FALSE(animator.Play("Dance"));
    EXPECT_EQ(animator.ClipLength("run"), 0.5f);
    EXPECT_EQ(animator.ClipLength("dance"), -1);
    // 1.2 s over a length of 0.5 is 2.4 loops. Covered comes at 0.25 and 0.75 s; the third, at
    // 1.25 s, is still ahead.
    game.Step(3, 0.4);
    EXPECT_NEAR(animator.StateOf().normalizedTime, 2.4f, 1e-4);
    EXPECT_NEAR(player.Place().Position().z, 4.8f, 1e-4);   // the way adds up over the loops
    EXPECT_EQ(CallTrace::Take(), "covered player, covered player");

    animator.firesEvents = false;
    animator.CrossFade("Fade", 0.5f);   // over half of the run's length
    EXPECT_TRUE(animator.StateOf().isInTransition);
    game.Step(3, 0.1);
    EXPECT_FALSE(animator.StateOf().isInTransition);
    EXPECT_EQ(animator.StateOf().name, "Fade");
    EXPECT_NEAR(animator.StateOf().normalizedTime, 0.6f, 1e-5);
    game.Step(10, 0.1);
    EXPECT_EQ(CallTrace::Take(), "");
}

TEST(Clips, RefuseBrokenFiles) {
    // In turn: a negative length, no keys, a key without a value, times that run backwards, and
    // keys with differing numbers of values.
    for (const char* text :
         {R"({"length": -1})", R"({"tracks": [{"keys": []}]})", R"({"tracks": [{"keys": [[0]]}]})",
          R"({"tracks": [{"keys": [[1, 0], [0, 1]]}]})", R"({"tracks": [{"keys": [[0, 1], [1, 1, 2]]}]})"})
        EXPECT_THROW(rt::Clip::Read(text, "clip"), rt::DataError) << text;
}
