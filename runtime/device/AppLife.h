#pragma once

#include <functional>

namespace rt {

/// Leaving, coming back and ending. The window and tests report what happened; the game hears of it in the
/// app notices step of the next frame: all components (`Paused`, `Focused`, `Quitting`) and the listeners
/// here.
///
/// Leaving is focus lost, then pause; coming back is resume, then focus gained. Another window in front takes
/// the focus only, and the game goes on.
class AppLife {
public:
    // What happened outside
    static void Leave();   // minimised or locked: no frames run until Return
    static void Return();
    static void LoseFocus();
    static void GainFocus();   // the first one after start is not told
    static void ReportLowMemory();
    /// Ends the game after this frame: quit notices run while every object still exists.
    static void Quit();

    static bool IsAway();
    static bool IsQuitting();
    static bool HasFocus();

    static void OnLowMemory(std::function<void()> listener);

    /// 60 unless changed. Never changes game time.
    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);

    /// Delivers what was reported; the frame calls it.
    static void DeliverNotices();
};

}   // namespace rt
