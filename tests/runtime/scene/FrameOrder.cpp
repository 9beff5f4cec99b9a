/*
 * Checks the order of work within one frame and how the clocks move. Components and step hooks
 * append to the shared CallTrace, a test advances the game with Step(frames, seconds), and
 * CallTrace::Take returns the text. Take also empties the trace, so a comparison covers just what
 * came after the one before it.
 */
#include <gtest/gtest.h>

#include "runtime/core/Clock.h"
#include "runtime/scene/Frame.h"
#include "tests/TestGame.h"
#include "tests/runtime/scene/CallTrace.h"

using rt::Clock;
using rt::Object;

namespace {

/// Tells every step it takes part in.
class Stepper : public rt::Component {
public:
    static void Describe(rt::Fields<Stepper>& saved) { saved("updates", &Stepper::updates); }
    int updates = 0;
    std::function<void(Stepper&)> inUpdate;

private:
    void Tell(const char* what) { CallTrace::Add(what, Name()); }
    void Start() override { Tell("start"); }
    void FixedUpdate() override { Tell("fixed"); }
    void Update() override {
        ++updates;
        Tell("update");
        if (inUpdate) inUpdate(*this);
    }
    void LateUpdate() override { Tell("late"); }
};

class Early : public rt::Component {
public:
    // Puts this update ahead of components that set no order: the trace has early before a,
    // although a was added first.
    static void Describe(rt::Fields<Early>& saved) { saved.Order(rt::UpdateOrder::Timers); }

private:
    void Update() override { CallTrace::Add("update", "early"); }
};

// The first stretch runs inside StartRoutine, so "routine begins" precedes the steps of the frame.
// NextFrame resumes it just ahead of the hook of the Routines step, EndOfFrame ahead of the hook
// of the EndOfFrame step.
rt::Routine TellSteps() {
    CallTrace::Add("routine", "begins");
    co_await rt::NextFrame();
    CallTrace::Add("routine", "goes on");
    co_await rt::EndOfFrame();
    CallTrace::Add("end of", "frame");
}

}   // namespace

TEST(Frame, RunsItsStepsInOrder) {
    TestGame game;
    game.Step();
    using enum rt::Step;
    constexpr std::pair<rt::Step, const char*> steps[] = {
        {Clocks, "clocks"},         {Notices, "notices"},
        {Input, "input"},           {FinishedWork, "finished work"},
        {PointerEvents, "pointer"}, {Fixed, "physics"},
        {Updates, "updates"},       {Tweens, "tweens"},
        {Routines, "routines"},     {Animation, "animation"},
        {LateUpdates, "late"},      {Destruction, "destruction"},
        {Layout, "layout"},         {Cameras, "cameras"},
        {EndOfFrame, "end"}};
    for (const auto& [step, name] : steps)
        rt::Frame::On(step, [name = name] { CallTrace::Add("step", name); });

    game.Add<Stepper>("a").inUpdate = [](Stepper& a) {
        // b is born during the updates of this frame: it starts and gets a late update here, but
        // its first fixed and ordinary updates come a frame later. a is destroyed in the second
        // frame and still gets that frame's late update, because destruction comes after it.
        if (a.updates == 1) Object::Create("b").Add<Stepper>();
        if (a.updates == 2) a.Owner().Destroy();
    };
    game.Add<Early>("early");
    rt::StartRoutine(TellSteps());
    game.Step(1, 0.02);
    EXPECT_EQ(
        CallTrace::Take(),
        "routine begins, step clocks, step notices, step input, step finished work, step pointer, start a, "
        "fixed a, step physics, update early, update a, step updates, step tweens, routine goes on, "
        "step routines, step animation, start b, late a, late b, step late, step destruction, step layout, "
        "step cameras, end of frame, step end");
    game.Step(1, 0.02);
    EXPECT_EQ(
        CallTrace::Take(),
        "step clocks, step notices, step input, step finished work, step pointer, fixed a, fixed b, "
        "step physics, update early, update a, update b, step updates, step tweens, step routines, "
        "step animation, late a, late b, step late, step destruction, step layout, step cameras, step end");
}

TEST(Frame, OneFailingUpdateStopsNobody) {
    TestGame game;
    game.ExpectError("offside");
    // Throws in each of the three frames and is logged each time, so a failure does not switch the
    // component off.
    game.Add<Stepper>("a").inUpdate = [](Stepper&) { throw rt::Error("offside"); };
    Stepper& b = game.Add<Stepper>("b");
    game.Step(3);
    EXPECT_EQ(b.updates, 3);
    EXPECT_EQ(game.Log().Count("Stepper on a: offside"), 3);
}

TEST(Frame, ClocksFollowTheirRules) {
    TestGame game;
    const double game0 = Clock::GameTime(), real0 = Clock::RealTime();
    Stepper& updated = game.Add<Stepper>();
    Clock::SetTimeScale(0);
    game.Step(10, 0.1);
    EXPECT_EQ(Clock::GameTime(), game0);
    EXPECT_NEAR(Clock::RealTime() - real0, 1, 1e-9);
    EXPECT_EQ(updated.updates, 10);
    EXPECT_EQ(CallTrace::Take().find("fixed"), std::string::npos);

    Clock::SetTimeScale(1.1f);
    // Real time takes in the gap: 1 + 61 + 0.1 = 62.1. Unscaled time leaves it out: 1 + 0.1 = 1.1.
    // The delta is the frame of 0.1 times the scale of 1.1, so 0.11.
    rt::ClockDriver::AdvanceRealTime(61);   // suspended
    game.Step(1, 0.1);
    EXPECT_NEAR(Clock::RealTime() - real0, 62.1, 1e-9);
    EXPECT_NEAR(Clock::DeltaTime(), 0.11, 1e-6);
    EXPECT_NEAR(Clock::UnscaledTime(), 1.1, 1e-9);

    const double before = Clock::RealTime();
    rt::ClockDriver::SetUtc(Clock::UtcMilliseconds() - 3600 * 1000);
    EXPECT_EQ(Clock::RealTime(), before);

    rt::ClockDriver::SetZone("Europe/Berlin");               // the offset of the moment asked for
    EXPECT_EQ(Clock::ZoneOffsetSeconds(1767225600), 3600);   // 1 January 2026
    EXPECT_EQ(Clock::ZoneOffsetSeconds(1782864000), 7200);   // 1 July 2026
}
