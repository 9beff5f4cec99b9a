#pragma once

#include "runtime/core/Delegate.h"

namespace Common {

/// Runs code that may fail without stopping its caller: one broken window must not hold up the others.
template <class Work>
void Guarded(const Work& work) {
    try {
        work();
    } catch (...) {
        rt::detail::LogListenerError();
    }
}

}   // namespace Common
