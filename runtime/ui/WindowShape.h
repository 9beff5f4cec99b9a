#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/math/Vec.h"

namespace rt {

/// What the UI makes of the window's shape. Pixels are the screen's.
class WindowShape {
public:
    /// Width by height from which pages use the window's sides: below it two halves side by side don't fit.
    static constexpr float Pages = 1.58f;
    /// They do now.
    static bool HasSides();

    /// What hangs on them follows up to this shape: farther out one would miss it.
    static constexpr float Widest = 16.f / 9;
    /// Of what the window shows, up to that shape; of the screen alone while nothing is shown beside it.
    static float WidthTo(float shape);
    /// Whether that pixel lies on a page that uses the window's sides.
    static bool IsOnPage(Vec2 pixel);

    /// Raised when the window has another size, or begins or ends to show a picture beside the screen: once
    /// all boxes have their new sizes, and before they are painted. What a listener changes is laid out in
    /// the same frame. Hidden pages hear it, too.
    static Callbacks<>& Changed();
};

}   // namespace rt
