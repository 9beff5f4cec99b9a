/*
 * Runs motions in game steps of known length and checks values, callbacks and their order. Count
 * gives a number that runs evenly from 0 to 1, so the expected value is simply the share of time
 * gone. A tween or sequence is set up by chained calls, and nothing moves until the game steps.
 * Frame lengths such as 0.25 are exact in binary, which allows many values to be compared without
 * a tolerance.
 */
#include "runtime/tween/Tween.h"

#include <gtest/gtest.h>

#include "runtime/core/Clock.h"
#include "tests/TestGame.h"

using rt::Ease;

namespace {

/// A motion of a plain number from 0 to 1.
rt::Tween Count(float& value, float seconds) {
    // The lambda keeps a reference, so the number must live as long as the tween runs. Without the
    // linear ease the quarter and half values below would be different.
    return rt::AnimateNumber(nullptr, 0, 1, seconds, [&value](float now) { value = now; })
        .SetEase(Ease::Linear);
}

}   // namespace

TEST(Tween, EndsOnTimeAndTellsItOnce) {
    TestGame game;
    float value = -1;
    int completions = 0;
    Count(value, 0.3f).OnComplete([&] { ++completions; });
    EXPECT_EQ(value, -1);   // never inside the call
    game.Step(2, 0.1);
    EXPECT_NEAR(value, 2 / 3.0, 1e-5);
    // The end is hit exactly, with no rounding left from three steps of 0.1.
    game.Step(1, 0.1);
    EXPECT_EQ(value, 1);
    // Further steps after the end must not call OnComplete again.
    game.Step(5, 0.1);
    EXPECT_EQ(completions, 1);
}

TEST(Tween, WithoutLengthItAppliesInTheNextStep) {
    TestGame game;
    rt::Object& object = rt::Object::Create("Lamp");
    rt::MoveTo(object, {4, 0, 0}, 0);
    EXPECT_EQ(object.Place().LocalPosition().x, 0);
    game.Step();
    EXPECT_EQ(object.Place().LocalPosition().x, 4);
}

TEST(Tween, HowItEndsDecidesWhatRuns) {
    struct Case {
        const char* what;
        // A plain function pointer is enough, as the lambdas capture nothing. Each gets both the
        // tween and its target and uses the one it needs.
        void (*end)(rt::Tween, rt::Object&);
        float value;
        int completions;
    };
    const Case cases[] = {
        {"kill", [](rt::Tween tween, rt::Object&) { tween.Kill(); }, 0.25f, 0},
        {"complete", [](rt::Tween tween, rt::Object&) { tween.Complete(); }, 1, 1},
        {"kill all of the target", [](rt::Tween, rt::Object& target) { rt::Tweens::KillOf(target); }, 0.25f,
         0},
        {"complete all of the target", [](rt::Tween, rt::Object& target) { rt::Tweens::CompleteOf(target); },
         1, 1},
        {"the target ends", [](rt::Tween, rt::Object& target) { target.DestroyNow(); }, 0.25f, 0},
        {"pause", [](rt::Tween tween, rt::Object&) { tween.Pause(); }, 0.25f, 0},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        TestGame game;
        rt::Object& target = rt::Object::Create("Target");
        float value = 0;
        int completions = 0;
        const rt::Tween tween = Count(value, 1).SetTarget(target).OnComplete([&] { ++completions; });
        // The motion stops after a quarter of its second. The two seconds that follow would finish
        // it if it still ran, so 0.25 and no completion show that it stands still.
        game.Step(1, 0.25);
        each.end(tween, target);
        game.Step(8, 0.25);
        EXPECT_EQ(value, each.value);
        EXPECT_EQ(completions, each.completions);
    }
}

TEST(Tween, GameTimeRulesUnlessToldOtherwise) {
    TestGame game;
    float scaled = 0, unscaled = 0;
    Count(scaled, 1);
    Count(unscaled, 1).SetUnscaled();
    rt::Clock::SetTimeScale(0);
    game.Step(2, 0.25);
    EXPECT_LE(scaled, 0.25f);   // a new scale counts from the next frame
    EXPECT_EQ(unscaled, 0.5f);
}

TEST(Tween, LoopsTurnRoundAndEndWhereTheyShould) {
    struct Case {
        int loops;
        rt::Tween::Loop loop;
        float after250ms, after1250ms, atTheEnd;
    };
    // After 1250 ms the second turn is a quarter done: a restarted one shows 0.25, one that runs
    // back 1 - 0.25 = 0.75. Back and forth, an even number of turns ends at 0 and an odd one at 1.
    const Case cases[] = {
        {2, rt::Tween::Loop::Restart, 0.25f, 0.25f, 1},
        {2, rt::Tween::Loop::BackAndForth, 0.25f, 0.75f, 0},
        {3, rt::Tween::Loop::BackAndForth, 0.25f, 0.75f, 1},
    };
    for (const Case& each : cases) {
        TestGame game;
        float value = 0;
        Count(value, 1).SetLoops(each.loops, each.loop);
        game.Step(1, 0.25);
        EXPECT_EQ(value, each.after250ms);
        game.Step(4, 0.25);
        EXPECT_EQ(value, each.after1250ms);
        game.Step(20, 0.25);
        EXPECT_EQ(value, each.atTheEnd);
    }
}

TEST(Sequence, PlaysItsPartsInOrderAlsoInOneLongFrame) {
    for (const double frame : {0.05, 2.0}) {
        TestGame game;
        float a = 0, b = 0, c = 0;
        std::string told;
        rt::Sequence sequence;
        // The plan is a from 0 to 0.5, b beside it until 0.2, a pause until 0.6, "!" at 0.6, c
        // until 0.7 and "3" at 0.3.
        sequence.Append(Count(a, 0.5f).OnComplete([&] { told += "a"; }))
            .Join(Count(b, 0.2f).OnComplete([&] { told += "b"; }))
            .AppendPause(0.1f)
            .AppendCallback([&] { told += "!"; })
            .Append(Count(c, 0.1f).OnComplete([&] { told += "c"; }))
            .InsertCallback(0.3f, [&] { told += "3"; });
        sequence.OnComplete([&] { told += "."; });
        if (frame < 1) {
            game.Step(6, frame);
            EXPECT_EQ(told, "b3");
            EXPECT_EQ(c, 0);
        }
        // With short frames this goes on past 0.7 s; with the long one it is a single step,
        // int(0.375) + 1.
        game.Step(int(0.75 / frame) + 1, frame);
        // Short frames tell the parts as they end: b at 0.2, "3" at 0.3, a at 0.5. One long frame
        // passes all of them at once and goes by their starts, so a comes before b.
        EXPECT_EQ(told, frame < 1 ? "b3a!c." : "ab3!c.");
        EXPECT_EQ(a + b + c, 3);
    }
}

TEST(Sequence, EveryTurnBeginsAnew) {
    TestGame game;
    rt::Object& object = rt::Object::Create("Lamp");
    int turns = 0;
    rt::Sequence sequence;
    sequence.Append(rt::MoveTo(object, {4, 0, 0}, 1).SetEase(Ease::Linear)).AppendCallback([&] { ++turns; });
    sequence.SetLoops(-1);
    game.Step(9, 0.25);
    EXPECT_EQ(turns, 2);
    // After 2.25 s the third turn is a quarter done, 4 * 0.25 = 1. A turn that began where the
    // last one ended would stay at 4.
    EXPECT_NEAR(object.Place().LocalPosition().x, 1, 1e-4);
    sequence.Complete();   // endless: goes on
    game.Step(1, 0.25);
    EXPECT_NEAR(object.Place().LocalPosition().x, 2, 1e-4);
}

TEST(Tween, AFailingCallbackStopsNoOther) {
    TestGame game;
    game.ExpectError("broken");
    float value = 0;
    // Started before the other tween, so its exception has to be caught for the second one to move
    // on in the same step.
    rt::AnimateNumber(nullptr, 0, 1, 1, [](float) { throw rt::Error("broken"); });
    Count(value, 1);
    game.Step(3, 0.1);
    EXPECT_NEAR(value, 0.3, 1e-5);
    EXPECT_EQ(game.Log().Count("broken"), 1);   // it ends with its first failure
}

TEST(Ease, RunsFromStartToEndAndMirrors) {
    // Relies on InOutBack being the last value of the enum; an ease added behind it would not be
    // tested.
    for (int ease = 0; ease <= int(Ease::InOutBack); ++ease) {
        EXPECT_NEAR(rt::Eased(Ease(ease), 0), 0, 1e-3) << ease;
        EXPECT_NEAR(rt::Eased(Ease(ease), 1), 1, 1e-3) << ease;
    }
    // 1 - (1 - 0.5)^2 = 0.75.
    EXPECT_FLOAT_EQ(rt::Eased(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_LT(rt::Eased(Ease::InBack, 0.3f), 0);    // swings back first
    EXPECT_GT(rt::Eased(Ease::OutBack, 0.7f), 1);   // and beyond the end
    EXPECT_FLOAT_EQ(rt::Eased(Ease::InOutCubic, 0.5f), 0.5f);
}
