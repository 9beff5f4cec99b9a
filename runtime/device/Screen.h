#pragma once

#include <optional>

#include "runtime/math/Vec.h"

namespace rt {

/// Where the game's screen lies in its window.
///
/// The game is made for phones and counts their pixels. So whatever the window, game code sees a portrait
/// screen at least `LeastWidth` wide (`Profile`), and touches scaled to it; only drawing knows the real size.
/// A window beyond the shape of a tablet shows that screen in its middle.
///
/// **A picture of the world goes on beside it**, as far as the window does. Its pixels are the screen's:
/// those to the left of it are negative.
struct Screen {
    static constexpr int LeastWidth = 1080;
    static constexpr float WidestShape = 3.0f / 4, WidestWorld = 2.4f;   // 21:9

    /// Of the window, in real pixels, at its full height.
    struct Part {
        int left = 0, width = 0;
    };

    int windowWidth = 0, windowHeight = 0;   // real pixels; 0 without a window
    Part column;                             // the game's screen
    Part world;                              // a picture of the world
    int width = 0, height = 0;               // what the game sees

    static Screen Fitted(int windowWidth, int windowHeight);
    /// Both from the lower left corner.
    Vec2 ToGame(Vec2 windowPixel) const;
    Vec2 ToWindow(Vec2 gamePixel) const;
    /// A pixel of the game's, also one that lies beside its screen.
    bool IsInWindow(Vec2 pixel) const;

    /// How far a picture of the world goes on to either side of the screen, in the game's pixels.
    float Beside() const;

    static constexpr float TOUCH_EDGE_GAP = 100;   // pixels; hands that hold the screen reach so far
    /// Of a picture of the world.
    static bool IsAwayFromEdges(Vec2 pixel);

    static const Screen& Current();
    /// By whoever owns the window, or the picture that stands for one. Keeps `Profile` up to date.
    static void SetWindow(int width, int height);

    /// What of the window this frame's picture fills: all that a world may, or the screen alone.
    static Part Shown();
    static bool ShowsWorld();
    /// How often that has changed: what is made in between must not stay as it was then.
    static int Turns();
    /// By whoever draws, before the frame is laid out: a camera films the screen in it, or none does.
    static void SetFilmed(bool isFilmed);
    /// While one lives, the picture goes on beside the screen without a camera, too.
    class Widened {
    public:
        Widened();
        ~Widened();
        Widened(const Widened&) = delete;
    };
    /// While one lives, no picture does: for a film of the screen.
    class Upright {
    public:
        Upright();
        ~Upright();
        Upright(const Upright&) = delete;
    };

    /// Pictures a second that its display shows; 0: not known.
    static int DisplayRate();
    static void SetDisplayRate(int pictures);

    /// The window takes this size before the next frame.
    static void RequestSize(int width, int height);
    static std::optional<Vec2> TakeRequestedSize();
};

}   // namespace rt
