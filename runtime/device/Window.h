#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/assets/KeptFile.h"
#include "runtime/device/DisplayWatch.h"
#include "runtime/device/WindowPlace.h"
#include "runtime/math/Vec.h"

struct SDL_Window;
union SDL_Event;

namespace rt {

struct Image;

struct WindowOptions {
    std::string title = "Goalrush";
    /// 0: as the player has left it, or as `WindowPlace::First` says.
    int width = 0, height = 0;
    /// The file that keeps how he has it; none: nothing does. A given size is never kept.
    std::string memory;
};

/// The game's one window. Turns what the desktop sends into `InputFeed` and `AppLife` and keeps `Screen` up
/// to date.
///
/// The graphics context belongs to drawing: the window is made for OpenGL ES 3.1 through EGL, so drawing
/// calls `SDL_GL_CreateContext(window.Handle())` and shows a picture with `SDL_GL_SwapWindow`.
class Window {
public:
    /// None when there is no display, or no driver to draw with; `whyNot` gets the reason.
    static std::unique_ptr<Window> Open(const WindowOptions& options, std::string& whyNot);
    ~Window();

    void SetIcon(const Image& icon);   // with four channels

    /// Takes everything the desktop has sent, without waiting. Once a frame, before it.
    void TakeEvents();
    /// While the game is away no frames run: waits for the next event.
    void WaitForEvent();

    void Hide();

    /// False when its display has died. Then nothing may be drawn, and the game ends.
    bool CanShow() const { return !display.IsLost(); }

    SDL_Window* Handle() const { return handle; }
    /// Pixels of the drawing area.
    int Width() const { return width; }
    int Height() const { return height; }

private:
    Window(SDL_Window* handle, const WindowPlace& place, const std::string& memory);
    void Take(const SDL_Event& event);
    void ToggleFullScreen();
    void TakeWindowEvent(int kind);
    void TakeFinger(const SDL_Event& event);
    bool IsOfFinger(const SDL_Event& click) const;
    void LetFingersGo();
    void ReadSize();
    void ReadDisplayRate();
    void ReadPlace();
    void SettlePlace();
    void KeepPlace();
    void MindScreenSaver();
    void TellCaret();
    void ReadSight();
    Vec2 ToPixels(float x, float y) const;   // from window units, top left, to the game's screen

    SDL_Window* handle;
    DisplayWatch display;
    int width = 0, height = 0;
    int sizeChanges = 0;
    Rect toldCaret;                   // in window units, from the top left
    WindowPlace place;                // as the player means it
    WindowPlace seenPlace;            // of the last frame, perhaps in the middle of a change
    uint32_t seenSince = 0;           // ms
    bool isToggling = false;          // to the full screen or back; until that has settled
    std::optional<KeptFile> memory;   // of `place`
    bool knowsPlace = true;
    bool isUnseen = false;
    std::vector<int64_t> fingers;   // on the screen; its place is the touch id, -1 = free
    uint32_t lastFinger = 0;        // ms; when one came down
};

}   // namespace rt
