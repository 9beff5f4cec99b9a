#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/core/Statics.h"

namespace Common {

/// Raised with true when any window opens, and with false when one has closed.
inline rt::Callbacks<bool>& MenuModeChanged() {
    static rt::Static<rt::Callbacks<bool>> listeners;
    return *listeners;
}

}   // namespace Common
