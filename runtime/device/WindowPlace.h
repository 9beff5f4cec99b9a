#pragma once

#include <span>
#include <string>
#include <string_view>

#include "runtime/math/Vec.h"

namespace rt {

/// How the player has left his window, and how it opens again. In the desktop's units, from the upper left
/// corner of its first screen; the corner is that of the frame around the window.
struct WindowPlace {
    int x = 0, y = 0, width = 0, height = 0;   // width 0: never opened
    bool isMaximized = false;                  // the size is the one before
    bool isFull = false;                       // the whole screen; maximised says what lies below that
    bool operator==(const WindowPlace&) const = default;

    /// On a screen of which `free` is not taken by panels: nine tenths of its height and as wide as a
    /// desktop's screen, or what there is.
    static WindowPlace First(const Rect& free);
    /// The same place on the screens of today, of which each is at least partly free; the first one is the
    /// player's own. What was never opened, or makes no sense, opens as a first one.
    WindowPlace FittedTo(std::span<const Rect> free) const;

    /// "1552x970+184+32 maximized full", as in a file.
    std::string ToText() const;
    static WindowPlace FromText(std::string_view text);
};

}   // namespace rt
