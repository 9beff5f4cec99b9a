#pragma once

#include <functional>

namespace rt {

/// The parts of a frame, in their order. Modules hook into those that are theirs.
enum class Step {
    Clocks,         // clocks take their values
    Notices,        // pause, resume, focus, low memory, quit
    Input,          // touches and keys of this frame
    FinishedWork,   // finished unloads, loads, assets, web answers with their callbacks
    PointerEvents,
    Starts,    // `Start` of components that wait for it
    Fixed,     // fixed updates, physics, contacts
    Updates,   // by class order number, then by order of enabling
    Tweens,
    Routines,      // scheduled calls, then routines
    Animation,     // animators, clips, timelines; clip events
    LateUpdates,   // virtual cameras last
    Destruction,   // what was asked to be destroyed goes
    Layout,        // UI: layout, post-layout, graphics
    Cameras,       // in drawing order, then overlay canvases
    EndOfFrame,    // end-of-frame routines, then the second destruction pass
};

class Frame {
public:
    /// Runs one frame. `ClockDriver` decides how long it was.
    static void Run();
    static void Run(double seconds);   // exact length

    /// Calls `work` in every frame, behind the world's own part of that step, in the order of these calls.
    /// Lasts until the game ends; call it where the module's state is made (`rt::Static`).
    static void On(Step step, std::function<void()> work);

    static Step Current();

    /// Tell every component. Called by the window and by tests.
    static void Pause(bool paused);
    static void Focus(bool focused);
    static void Quit();   // every object still exists

    /// Ends the game: all objects, with their callbacks, then all statics. Call it between frames.
    static void End();
};

}   // namespace rt
