#pragma once

#include "runtime/core/Delegate.h"

namespace rt {

class Window;

/// Leaving, coming back and ending. The window and tests report what happened; the game hears of it in the
/// notices step of the next frame, through the components' `Paused`, `Focused` and `Quitting`.
///
/// Leaving is focus lost, then pause; coming back is resume, then focus gained. Another window in front takes
/// the focus only, and the game goes on; but some desktops tell of one that covers all of it as of leaving.
class AppLife {
public:
    // What happened outside
    static void Leave();   // minimised, locked or out of sight: no frames run until `Return`
    static void Return();
    static void LoseFocus();
    static void GainFocus();   // the first one after start is not told
    static void ReportLowMemory();

    /// The next frame tells it and is the last.
    static void Quit();
    /// The player has closed the window, which ends the game. Whoever hears `Closing` may keep it open, to
    /// tell him first what that costs. The second half of a double click closes nothing.
    static void CloseWindow();
    static void KeepOpen();
    static Callbacks<>& Closing();
    /// Tells it at once: there will be no frame.
    static void EndNow();

    static bool IsAway();
    static bool IsInFront();   // has the focus; without a desktop nobody takes it
    static bool HasEnded();    // every object has heard of the end

    static Callbacks<>& LowMemory();
    /// Before the objects hear of the end, which may take seconds: nobody needs to see it.
    static Callbacks<>& Ending();

    /// While this is on and the window in front, the desktop neither dims nor locks the screen.
    static void KeepLit(bool lit);
    static bool IsKeptLit();
    /// While this is on, others wait for the player: out of sight the game goes on.
    static void KeepAwake(bool awake);
    static bool IsKeptAwake();

    /// 60 unless changed. Never changes game time.
    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);

    /// The next frame, and the wait for its time; while the game is away only that. Without a window it keeps
    /// the frame rate by itself. Throws after the end: a tool's own loop may not see it.
    static void RunFrame(Window* window);
};

}   // namespace rt
