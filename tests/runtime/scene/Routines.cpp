/*
 * Checks when suspended routines go on and what ends them early. Runner's coroutines leave a
 * number in `reached` to show how far they got; a test starts one with StartCoroutine, advances
 * time with game.Step and reads the number. StartCoroutine runs a routine up to its first real
 * wait before it returns, and later stretches run inside Step.
 */
#include <gtest/gtest.h>

#include "runtime/core/Clock.h"
#include "runtime/scene/Routine.h"
#include "tests/TestGame.h"

using rt::Routine;

namespace {

class Runner : public rt::Component {
public:
    // Assignments mark a stage, while the += 10 and += 100 of the waiting routines add up, so one
    // number shows who went on.
    int reached = 0;
    int calls = 0;
    bool condition = false;

    Routine Close(float delay) {
        co_await rt::Seconds(delay);
        co_await rt::NextFrame();
        reached = 1;
    }
    Routine WaitReal(float delay) {
        co_await rt::RealSeconds(delay);
        reached = 2;
    }
    Routine WaitForOther(float delay) {
        co_await Close(delay);
        reached += 10;
    }
    Routine WaitForHandle(rt::RoutineHandle other) {
        co_await other;
        reached += 100;
    }
    Routine WaitForCondition() {
        co_await rt::Until([this] { return condition; });
        reached = 3;
    }
    Routine Fail() {
        co_await rt::NextFrame();
        throw rt::Error("post");
    }
    Routine AfterFailure() {
        co_await Fail();
        reached = 4;
    }
    // Seconds(0) does not cost a frame, so without the limit of 10000 waits this loop would never
    // leave StartCoroutine.
    Routine Endless() {
        for (;;) co_await rt::Seconds(0);
    }
    Routine StopItself() {
        // This wait lets StartCoroutine return and the test store the handle in `self`; before
        // that there is nothing to stop.
        co_await rt::NextFrame();
        self.Stop();
        reached = 5;   // the present stretch goes on to its next wait
        co_await rt::Seconds(0);
        reached = 6;
    }
    Routine HideItself() {
        co_await rt::NextFrame();
        Owner().SetActive(false);
        reached = 7;
        co_await rt::NextFrame();
        reached = 8;
    }
    void Call() { ++calls; }

    rt::RoutineHandle self;
};

}   // namespace

TEST(Routine, ResumesInTheRightFrame) {
    TestGame game;
    Runner& runner = game.Add<Runner>();
    game.Step(10, 0.04);
    // Starts at 0.40 and is due at 0.55: frame 13 ends at 0.52, frame 14 at 0.56, and the
    // NextFrame in Close moves the result to frame 15.
    runner.StartCoroutine(runner.Close(0.15f));
    for (int frame = 11; frame < 15; ++frame) {
        game.Step(1, 0.04);
        EXPECT_EQ(runner.reached, 0) << frame;
    }
    game.Step(1, 0.04);
    EXPECT_EQ(runner.reached, 1);

    // Whole frames, whose sums are never exact.
    for (int frames = 1; frames <= 30; ++frames) {
        runner.reached = 0;
        // The steps may add up to slightly less than the delay, and the wait must still end in the
        // last of these frames, not one later. The extra step is for the NextFrame in Close.
        runner.StartCoroutine(runner.Close(float(frames) * 0.1f));
        game.Step(frames, 0.1);
        EXPECT_EQ(runner.reached, 0);
        game.Step(1, 0.1);
        EXPECT_EQ(runner.reached, 1) << frames;
    }
}

TEST(Routine, EndsWithItsObjectButNotWithItsSwitch) {
    struct Case {
        const char* what;
        void (*action)(Runner&);
        int reached;
    };
    // Disabling the component leaves its routines running. Hiding the object ends them for good,
    // so showing it again brings nothing back. Unhindered, Close(0.5) is through in the sixth of
    // the ten frames.
    const Case cases[] = {
        {"disabled", [](Runner& r) { r.SetEnabled(false); }, 1},
        {"hidden", [](Runner& r) { r.Owner().SetActive(false); }, 0},
        {"hidden and shown",
         [](Runner& r) {
             r.Owner().SetActive(false);
             r.Owner().SetActive(true);
         },
         0},
        {"stopped", [](Runner& r) { r.StopAllCoroutines(); }, 0},
        {"time stands", [](Runner&) { rt::Clock::SetTimeScale(0); }, 0},
    };
    for (auto [what, action, reached] : cases) {
        SCOPED_TRACE(what);
        TestGame game;
        Runner& runner = game.Add<Runner>();
        game.Step();
        runner.StartCoroutine(runner.Close(0.5f));
        action(runner);
        game.Step(10, 0.1);
        EXPECT_EQ(runner.reached, reached);
    }
}

TEST(Routine, WaitsForWhatItIsTold) {
    TestGame game;
    Runner& runner = game.Add<Runner>();
    rt::Clock::SetTimeScale(0);
    runner.StartCoroutine(runner.WaitReal(2));
    game.Step(19, 0.1);
    EXPECT_EQ(runner.reached, 0);
    game.Step(1, 0.1);
    EXPECT_EQ(runner.reached, 2);
    rt::Clock::SetTimeScale(1);

    runner.StartCoroutine(runner.WaitForCondition());
    game.Step();
    runner.condition = true;
    EXPECT_EQ(runner.reached, 2);
    game.Step();
    EXPECT_EQ(runner.reached, 3);
    runner.reached = 0;
    runner.StartCoroutine(runner.WaitForCondition());   // true already: costs no frame
    EXPECT_EQ(runner.reached, 3);

    // Two wait for one: both go on inside the call that ends it.
    runner.reached = 0;
    // In the sixth frame Close sets 1, its waiter adds 10, and the end of that one lets both
    // handle waiters add 100: 1 + 10 + 200 = 211. In another order the assignment would wipe out
    // what was added before.
    const rt::RoutineHandle first = runner.StartCoroutine(runner.WaitForOther(0.5f));
    runner.StartCoroutine(runner.WaitForHandle(first));
    runner.StartCoroutine(runner.WaitForHandle(first));
    game.Step(5, 0.1);
    EXPECT_EQ(runner.reached, 0);
    game.Step(1, 0.1);
    EXPECT_EQ(runner.reached, 211);
}

TEST(Routine, FailsAndStopsCleanly) {
    TestGame game;
    game.ExpectError("waited 10000 times");
    game.ExpectError("on an inactive object");
    game.ExpectError("Runner on Test: post");
    Runner& runner = game.Add<Runner>();

    // The error ends both the failing routine and the one awaiting it, and is logged once.
    rt::RoutineHandle waiter = runner.StartCoroutine(runner.AfterFailure());
    game.Step(2);
    EXPECT_EQ(runner.reached, 0);
    EXPECT_FALSE(waiter);
    EXPECT_EQ(game.Log().Count("Runner on Test: post"), 1);

    runner.StartCoroutine(runner.Endless());
    EXPECT_EQ(game.Log().Count("10000 times"), 1);

    runner.self = runner.StartCoroutine(runner.StopItself());
    game.Step(3);
    EXPECT_EQ(runner.reached, 5);

    rt::RoutineHandle other = runner.StartCoroutine(runner.Close(1));
    waiter = runner.StartCoroutine(runner.WaitForHandle(other));
    other.Stop();
    other.Stop();
    EXPECT_FALSE(waiter);   // a stopped routine has no follow-up

    runner.StartCoroutine(runner.HideItself());
    game.Step(3);
    EXPECT_EQ(runner.reached, 7);
    // HideItself has left the object inactive, so the start is refused with a logged error and an
    // empty handle.
    EXPECT_FALSE(runner.StartCoroutine(runner.Close(0)));   // inactive
}

TEST(Routine, ScheduledCallsFollowGameTime) {
    TestGame game;
    Runner& runner = game.Add<Runner>();
    runner.Schedule(&Runner::Call, 0);
    EXPECT_EQ(runner.calls, 0);   // never inside the call
    game.Step();
    EXPECT_EQ(runner.calls, 1);

    // First after 0.3, then every 0.2. Unlike routines, scheduled calls outlast the hiding of
    // their object.
    runner.Schedule(&Runner::Call, 0.3f, 0.2f);
    runner.Owner().SetActive(false);   // they go on
    game.Step(2, 0.1);
    EXPECT_EQ(runner.calls, 1);
    game.Step(5, 0.1);   // at 0.3, 0.5 and 0.7
    EXPECT_EQ(runner.calls, 4);
    EXPECT_TRUE(runner.IsScheduled(&Runner::Call));
    runner.CancelSchedule(&Runner::Call);
    game.Step(5, 0.1);
    EXPECT_EQ(runner.calls, 4);

    runner.Schedule(&Runner::Call, 0.1f, 0.1f);
    runner.Destroy();
    game.Step(5, 0.1);   // ends with the component; no crash is the test
}
