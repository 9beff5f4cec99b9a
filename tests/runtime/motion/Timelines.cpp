/*
 * Builds one short timeline and plays it through a Director, by setting the time or by stepping
 * the game, to check cuts, offsets, markers and what happens at the end. TwoRuns passes its
 * timeline through Write and Read, so the tests work on what the file format kept.
 */
#include <gtest/gtest.h>

#include "runtime/core/Error.h"
#include "runtime/motion/Director.h"
#include "tests/TestGame.h"

namespace {

/// 2 s along x at 3 m/s, with a cut back to the start after 1 s and a marker at 0.5 s.
std::shared_ptr<rt::Timeline> TwoRuns() {
    std::vector<rt::Timeline::Channel::Value> places;
    // 30 samples a second, 61 with both ends. x is sample / 10 and drops by 3 from sample 30, so
    // it runs 0 to 2.9 and then 0 to 3.
    for (int sample = 0; sample <= 60; ++sample)
        places.push_back({float(sample - (sample < 30 ? 0 : 30)) / 10});
    rt::Timeline timeline;
    timeline.duration = 2;
    // The half turn about y makes x negative, and the offset puts z at 5. The cut is given as a
    // sample index, the marker in seconds.
    timeline.tracks.push_back({.name = "runner",
                               .offsetPosition = {0, 0, 5},
                               .offsetRotation = rt::Quat::Euler(0, 180, 0),
                               .channels = {{rt::Timeline::Channel::Kind::Position, "", places}},
                               .cuts = {30},
                               .markers = {{0.5f, "Hear", std::string("whistle")}}});
    return rt::Timeline::Read(timeline.Write(), "two runs");
}

struct MarkerEar : rt::Component {
    static void Describe(rt::Fields<MarkerEar>& saved) { saved.Method("Hear", &MarkerEar::Hear); }
    void Hear(const std::string& sound) { heard.push_back(sound); }
    std::vector<std::string> heard;
};

}   // namespace

TEST(Timeline, NothingBlendsOverACutAndTheOffsetMovesItAll) {
    TestGame game;
    auto& director = game.Add<rt::Director>();
    rt::Object& runner = rt::Object::Create("runner");
    director.timeline = TwoRuns();
    director.Bind(0, &runner);
    // 0.99 s is sample 29.7. It has to carry on from 2.9 to 2.97, as blending with sample 30,
    // which is 0 again, would give 0.87. 9 s is past the end and stays at the last sample.
    for (const auto& [time, x] : {std::pair{0.25f, -0.75f}, {0.99f, -2.97f}, {1.f, 0.f}, {9.f, -3.f}}) {
        director.SetTime(time);
        director.Evaluate();
        EXPECT_NEAR(runner.Place().Position().x, x, 0.002f) << time;
        EXPECT_NEAR(runner.Place().Position().z, 5, 0.002f);
    }
    runner.DestroyNow();
    director.Evaluate();   // what it is bound to may end
}

TEST(Timeline, AtItsEndItHoldsLoopsOrStops) {
    using Wrap = rt::Director::Wrap;
    // Expected after 2.8 s of a 2 s timeline: a loop is at 0.8 and has passed the 0.5 s marker
    // twice, Linger lets the time run on, and a muted track raises no marker.
    const struct {
        Wrap wrap;
        bool isMuted;
        float time;
        bool plays;
        size_t markers;
    } cases[] = {{Wrap::Hold, false, 2, true, 1},
                 {Wrap::Loop, false, 0.8f, true, 2},
                 {Wrap::None, false, 2, false, 1},
                 {Wrap::Linger, false, 2.8f, true, 1},
                 {Wrap::Loop, true, 0.8f, true, 0}};
    for (const auto& [wrap, isMuted, time, plays, markers] : cases) {
        TestGame game;
        auto& director = game.Add<rt::Director>();
        const auto& ear = director.Owner().Add<MarkerEar>();
        director.timeline = TwoRuns();
        director.TrackAt(0).isMuted = isMuted;
        director.wrap = wrap;
        director.Play();
        game.Step(2, 1.4);
        EXPECT_NEAR(director.Time(), time, 1e-4);
        EXPECT_EQ(director.IsPlaying(), plays);
        EXPECT_EQ(ear.heard.size(), markers);
    }
}

TEST(Timeline, ThatLingersSwaysWithinItsLastSecondAndNeverHalts) {
    TestGame game;
    auto& director = game.Add<rt::Director>();
    rt::Object& runner = rt::Object::Create("runner");
    director.timeline = TwoRuns();
    director.wrap = rt::Director::Wrap::Linger;
    director.Bind(0, &runner);
    director.Play();
    game.Step(15, 0.1);   // as far as it runs at full speed
    float before = runner.Place().Position().x;
    for (int step = 0; step < 40; ++step) {
        game.Step(3, 0.1);
        const float x = runner.Place().Position().x;
        EXPECT_GT(x, -3.01f);
        EXPECT_LT(x, 0.01f) << "before the cut";
        // Compared over 0.3 s; a runner held at the end would show a difference of 0.
        EXPECT_GT(std::abs(x - before), 0.01f) << step;
        before = x;
    }
}

TEST(Timeline, AFileThatIsCutAnywhereIsRefused) {
    // TwoRuns has already read the whole text back, so a failure below is due to the missing tail,
    // down to a single last character.
    const std::string whole = TwoRuns()->Write();
    for (size_t length = 0; length < whole.size(); ++length)
        EXPECT_THROW(rt::Timeline::Read(whole.substr(0, length), "cut"), rt::DataError) << length;
}
