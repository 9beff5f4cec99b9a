#pragma once

#include "runtime/core/Delegate.h"

namespace rt {

/// What the UI hears of the window's shape.
class WindowShape {
public:
    /// Raised when the window has another size, or begins or ends to show a picture beside the screen: once
    /// all boxes have their new sizes, and before they are painted. What a listener changes is laid out in
    /// the same frame. Also hidden pages hear it.
    static Callbacks<>& Changed();
};

}   // namespace rt
