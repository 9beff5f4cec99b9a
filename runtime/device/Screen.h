#pragma once

#include <optional>

#include "runtime/math/Vec.h"

namespace rt {

/// Where the game's screen lies in its window.
///
/// The game is made for phones and counts their pixels. So whatever the window, game code sees a portrait
/// screen at least `LeastWidth` wide (`Profile`), and touches scaled to it; only drawing knows the real size.
/// A window beyond the shape of a tablet shows that screen in its middle.
struct Screen {
    static constexpr int LeastWidth = 1080;
    static constexpr float WidestShape = 3.0f / 4;

    int windowWidth = 0, windowHeight = 0;   // real pixels; 0 without a window
    int left = 0, shownWidth = 0;            // the part of them that the game fills, at full height
    int width = 0, height = 0;               // what the game sees

    static Screen Fitted(int windowWidth, int windowHeight);
    /// Both from the lower left corner.
    Vec2 ToGame(Vec2 windowPixel) const;
    /// A pixel of the game's, also one that lies beside its screen.
    bool IsInWindow(Vec2 pixel) const;

    static const Screen& Current();
    /// By whoever owns the window, or the picture that stands for one. Keeps `Profile` up to date.
    static void SetWindow(int width, int height);

    /// Pictures a second that its display shows; 0: not known.
    static int DisplayRate();
    static void SetDisplayRate(int pictures);

    /// The window takes this size before the next frame.
    static void RequestSize(int width, int height);
    static std::optional<Vec2> TakeRequestedSize();
};

}   // namespace rt
