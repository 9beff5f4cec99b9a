/*
 * Runs one frame as a fixed sequence of steps: the clock moves on, then the work of world and
 * routines alternates with the hooks added through `On`. The shared `hooks` hold those functions,
 * the current step and the game time still owed to fixed updates. `Pause`, `Focus` and `Quit`
 * stand outside the sequence and call the components at once.
 */
#include "runtime/scene/Frame.h"

#include <array>
#include <deque>

#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Statics.h"
#include "runtime/scene/RoutineScheduler.h"
#include "runtime/scene/SceneLoader.h"
#include "runtime/scene/World.h"

namespace rt {

namespace {

struct Hooks {
    // `EndOfFrame` has to stay the last step, as it gives the size. A hook may add to the list
    // that is running: `push_back` on a deque leaves the function being called where it is.
    std::array<std::deque<std::function<void()>>, static_cast<size_t>(Step::EndOfFrame) + 1> steps;
    Step current = Step::Clocks;
    double fixedRest = 0;   // game time that the fixed steps have not covered yet
};
Static<Hooks> hooks;

/// Sums of frame lengths miss a round number by less than this.
constexpr double fixedSlack = 0.000001;

void RunHooks(Step step) {
    hooks->current = step;
    auto& works = hooks->steps[static_cast<size_t>(step)];
    for (size_t place = 0; place < works.size(); ++place) {   // one may add others
        try {
            works[place]();
        } catch (...) {
            // One that throws is logged and the rest still run.
            detail::LogListenerError();
        }
    }
}

void RunFixedSteps(World& world) {
    hooks->current = Step::Fixed;
    hooks->fixedRest += double(Clock::DeltaTime());
    // With a fixed step of 0.02 and frames of 0.05, the first frame runs two steps and keeps 0.01;
    // the next has 0.06 and runs three. The slack saves that third step when rounding leaves the
    // sum just short.
    while (hooks->fixedRest + fixedSlack >= double(Clock::FixedDeltaTime())) {
        hooks->fixedRest -= double(Clock::FixedDeltaTime());
        world.RunStarts();   // nobody is updated before its start
        world.RunUpdates(World::Fixed);
        RunHooks(Step::Fixed);
    }
}

void RunSteps() {
    World& world = World::Get();
    RoutineScheduler& routines = RoutineScheduler::Get();

    LockStep::Settle();   // what was given between two frames
    RunHooks(Step::Clocks);
    RunHooks(Step::Notices);
    RunHooks(Step::Input);
    SceneLoader::Get().FinishWork();
    RunHooks(Step::FinishedWork);
    RunHooks(Step::PointerEvents);
    world.RunStarts();
    RunHooks(Step::Starts);
    RunFixedSteps(world);
    // The fixed steps may have made new components, which need their `Start` before the update
    // below.
    world.RunStarts();
    // `RunHooks` would set this only after the updates, and they may already ask for `Current`.
    hooks->current = Step::Updates;
    world.RunUpdates(World::Plain);
    RunHooks(Step::Updates);
    RunHooks(Step::Tweens);
    hooks->current = Step::Routines;
    routines.RunCalls();
    routines.RunRoutines();
    RunHooks(Step::Routines);
    RunHooks(Step::Animation);
    world.RunStarts();
    hooks->current = Step::LateUpdates;
    world.RunUpdates(World::Late);
    RunHooks(Step::LateUpdates);
    // Comes before layout and cameras, so what was destroyed during the updates is gone by then.
    world.DestructionPass();
    RunHooks(Step::Destruction);
    RunHooks(Step::Layout);
    RunHooks(Step::Cameras);
    routines.RunEndOfFrame();
    RunHooks(Step::EndOfFrame);
    // Takes what was destroyed since the first pass, in layout, cameras or the end of the frame.
    world.DestructionPass();
    LockStep::Settle();
}

}   // namespace

void Frame::Run() {
    ClockDriver::NextFrame();
    RunSteps();
}

// Moves the clock by the given length, so a frame can be repeated exactly in samples.
void Frame::Run(double seconds) {
    ClockDriver::NextFrame(seconds);
    RunSteps();
}

void Frame::On(Step step, std::function<void()> work) {
    // Hooks of one step run in the order they were added, in every frame from then on.
    hooks->steps[static_cast<size_t>(step)].push_back(std::move(work));
}

Step Frame::Current() {
    return hooks->current;
}

void Frame::Pause(bool paused) {
    if (paused)
        World::Get().CallAll([](Component& component) { component.Paused(true); });
    else
        World::Get().CallAll([](Component& component) { component.Paused(false); });
}

void Frame::Focus(bool focused) {
    if (focused)
        World::Get().CallAll([](Component& component) { component.Focused(true); });
    else
        World::Get().CallAll([](Component& component) { component.Focused(false); });
}

void Frame::Quit() {
    World::Get().CallAll([](Component& component) { component.Quitting(); });
}

void Frame::End() {
    // The world goes first, as components that end here may still use the statics.
    World::Get().Clear();
    Statics::DestroyAll();
}

}   // namespace rt
