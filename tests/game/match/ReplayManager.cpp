/*
 * Checks the recorder that keeps the frames of a level for rewinds and for replay clips. The tests
 * feed it small frames whose number is all that matters, mark where inputs end, and compare only
 * the first and last number of what comes back. The recorder is one shared instance, so its state
 * passes from step to step and a new level has to begin with a reset.
 */
#include "game/match/replay/ReplayManager.h"

#include <gmock/gmock.h>

#include "game/gamedata/GameDataEffective.h"
#include "game/remoteconfig/ABTest.h"
#include "tests/game/gamedata/CareerGame.h"
#include "tests/game/match/PlayedMatch.h"

namespace {

using testing::ElementsAre;
using Span = std::pair<int, int>;   // first and last frame; 0, 0 for none

ReplayManager& Recorder() {
    return ReplayManager::Instance();
}

void RecordFrames(int first, int last) {
    for (int number = first; number <= last; ++number) Recorder().Record(FrameOfBall(number));
}

/// Frames from 1 to `last`, with an input that ends behind each of `inputs`.
void RecordLevel(const std::vector<int>& inputs, int last) {
    Recorder().Reset();
    int next = 1;
    for (const int input : inputs) {
        // `next` is handed over as the first frame and then moved behind the input. Inputs {100,
        // 250} and a last frame of 500 give 1 to 100, 101 to 250 and 251 to 500, with a flush
        // after each of the first two.
        RecordFrames(std::exchange(next, input + 1), input);
        Recorder().Flush();
    }
    RecordFrames(next, last);
    // Leaves a touch at the end of the recording, which a later cut has to take away as well.
    Recorder().NoteTouch();
}

Span SpanOf(const std::vector<EngineFrame>& frames) {
    return frames.empty() ? Span() : Span(frames.front().Number(), frames.back().Number());
}

Span SpanOfClip(bool restartsCurrent = false) {
    const auto clip = Recorder().ChooseClip(restartsCurrent);
    return clip ? SpanOf(clip->frames) : Span();
}

}   // namespace

TEST(ReplayManager, NumbersRiseByOneWhateverArrives) {
    TestGame game;
    game.ExpectError("Record idx error");
    // The second 11 and the late 9 are dropped, and the gap between 11 and 14 is filled, so
    // readers may rely on numbers without holes.
    for (const int number : {10, 11, 11, 14, 9}) Recorder().Record(FrameOfBall(number));
    std::vector<int> numbers;
    for (const EngineFrame& frame : Recorder().GetBuffer()) numbers.push_back(frame.Number());
    EXPECT_THAT(numbers, ElementsAre(10, 11, 12, 13, 14));

    // A gap of this size must not be filled frame by frame; the old recording goes and only the
    // new frame stays.
    Recorder().Record(FrameOfBall(2'000'000'000));
    EXPECT_EQ(Recorder().GetBuffer().size(), 1u) << "a wrong number starts the recording anew";
}

TEST(ReplayManager, ARewindTakesTheFramesSinceAnInputAndTheEnginesAnswerCutsThem) {
    struct Case {
        const char* what;
        std::vector<int> inputs;
        int steps, tick;
        Span rewound;
        int standsAt;   // 0: nothing is shown
        Span nextRewind;
    };
    // In the first row one step back from 500 goes to the input that ended at 400, so 401 to 500
    // are rewound. The engine's answer of 400 cuts the rest, and the next rewind begins behind
    // 250. More steps than inputs lead back to the first frame, and an answer of 251, past the
    // mark at 250, cuts nothing.
    const Case cases[] = {
        {"one of three", {100, 250, 400}, 1, 400, {401, 500}, 400, {251, 400}},
        {"two of three", {100, 250, 400}, 2, 250, {251, 500}, 250, {101, 250}},
        {"two of one", {100}, 2, 100, {101, 500}, 100, {1, 100}},
        {"the engine stayed behind the mark", {100, 250}, 1, 251, {251, 500}, 0, {251, 500}},
        {"before any input", {}, 1, 0, {1, 500}, 0, {}},
        {"lost before any input", {}, 1, 1, {1, 500}, 1, {1, 1}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        TestGame game;
        RecordLevel(c.inputs, 500);
        EXPECT_EQ(SpanOf(Recorder().GetBuffer(c.steps)), c.rewound);
        const EngineFrame shown = Recorder().ClearBufferByStep(c.steps, c.tick);
        // An empty frame counts as false and has no number to ask for, so it is compared as 0.
        EXPECT_EQ(shown ? shown.Number() : 0, c.standsAt);
        EXPECT_EQ(SpanOf(Recorder().GetBuffer()), c.nextRewind);
        for (const auto& touch : Recorder().Touches())
            EXPECT_LE(touch.frame, c.nextRewind.second) << "it was taken back";
    }
}

TEST(ReplayManager, RewindsByTwoGoBackWithTheEngineHoweverManyFollow) {
    CareerGame game;
    PZ::ABTest::SetRemoteValue("rewind_steps", "2");
    std::vector<int> answered = {100, 200, 300, 400, 500, 600, 700, 800};   // the engine forgets none
    RecordLevel(answered, 900);
    for (int miss = 0; miss < 10; ++miss) {
        const int steps = Recorder().StepsBack();
        const int asked = answered.at(answered.size() - steps);
        // The test keeps the engine's own list of inputs. With two steps back, eight inputs lose
        // 800 and 700, play stands at 700, and the repeated input is added again. Each miss so
        // shortens the list by one, until a single input is left and only one step is possible.
        answered.resize(answered.size() - steps);
        EXPECT_EQ(Recorder().GetBuffer(steps).at(0).Number(), asked + 1);
        const EngineFrame shown = Recorder().ClearBufferByStep(steps, asked);
        ASSERT_EQ(shown ? shown.Number() : 0, asked) << "after " << miss << " others";
        // Marks the end of the repeated input at the frame where play stands; without it the
        // recorder would hold one input fewer than the engine.
        Recorder().Flush();
        answered.push_back(asked);
        RecordFrames(asked + 1, asked + 90);
    }
}

TEST(ReplayManager, AnInputInSlowMotionEndsAtItsOwnFrameButNotInTheNextLevel) {
    TestGame game;
    RecordLevel({}, 10);
    // Three more frames still belong to the input: 11, 12 and 13. What a rewind takes therefore
    // begins at 14.
    Recorder().SetRemainCount(3);
    RecordFrames(11, 20);
    EXPECT_EQ(SpanOf(Recorder().GetBuffer()), Span(14, 20));

    Recorder().SetRemainCount(3);
    // The reset inside has to drop the count that was just set, or the recording would begin at
    // frame 4 and not at 1.
    RecordLevel({}, 10);
    EXPECT_EQ(SpanOf(Recorder().GetBuffer()), Span(1, 10));
}

TEST(ReplayManager, ClipsTakeTurnsAndLastUntilTheScorerHasCelebrated) {
    CareerGame game;
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(1));
    const auto win = [](int levelIndex, const std::vector<int>& inputs, int goal) {
        RecordLevel(inputs, goal);
        Recorder().MarkGoalTime();
        // Goes on for 600 frames after the goal, more than a clip keeps, so that the end of the
        // clip is set by its own limit and not by the lack of frames.
        RecordFrames(goal + 1, goal + 600);
        Recorder().SaveClip(nullptr, {}, levelIndex);
    };
    EXPECT_EQ(SpanOfClip(), Span());
    win(1, {10}, 50);
    win(3, {20, 100, 200}, 260);
    win(1, {45}, 90);   // played again

    // The second win in level 1 has replaced the first: its goal at 90 and 400 frames more end the
    // clip at 490. In level 3 the clip starts behind the last input but one, at 101, and ends at
    // 260 + 400 = 660.
    EXPECT_EQ(SpanOfClip(), Span(1, 490));
    EXPECT_EQ(Recorder().CurrentReplayClip(), 1);
    EXPECT_EQ(SpanOfClip(), Span(101, 660));
    // Restarting the current clip gives the same one again and does not use up a turn, so level 1
    // follows next.
    EXPECT_EQ(SpanOfClip(true), Span(101, 660));
    EXPECT_EQ(Recorder().CurrentReplayClip(), 3);
    EXPECT_EQ(SpanOfClip(), Span(1, 490));

    RecordLevel({100, 200, 300, 400}, 900);   // a duel's level, lost: there is no goal
    Recorder().SaveClip(nullptr, {}, 3);
    EXPECT_EQ(SpanOfClip(), Span(301, 700));
}
