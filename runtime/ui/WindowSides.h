#pragma once

#include "runtime/ui/UiBox.h"

namespace rt {

/// On a box that fills the screen: where a picture of the world fills the window, its sides are the window's.
/// What hangs on them moves out of the picture's way, and is touched there.
class WindowSides : public Component {
public:
    static void Describe(Fields<WindowSides>& saved);

    /// Shape up to which the sides follow the window: farther from play one would miss what hangs there. 0: the
    /// box stays where it is, and is touched there, be it beside the screen.
    float widest = 16.f / 9;

private:
    void Created() override { Follow(); }
    void Update() override { Follow(); }
    void Follow();
    /// From the screen's edge, in pixels.
    float Way() const;

    float way = 0;   // so far to either side, in units
};

}   // namespace rt
