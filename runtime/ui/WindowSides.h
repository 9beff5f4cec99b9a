#pragma once

#include "runtime/ui/UiBox.h"

namespace rt {

/// On a box that fills the screen: where a picture of the world fills the window, its sides are the window's.
/// What hangs on them moves out of the picture's way, and is touched there. So far from play that one would
/// miss it nothing moves: beyond 16:9 the sides stay.
class WindowSides : public Component {
public:
    /// From the screen's edge, in pixels.
    static float Way();

private:
    void Created() override { Follow(); }
    void Update() override { Follow(); }
    void Follow();

    float way = 0;   // so far to either side, in units
};

}   // namespace rt
