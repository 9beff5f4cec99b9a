#pragma once

#include <string_view>

#include "runtime/core/Log.h"

namespace Common {

/// Stands where a feature will be called that does not exist yet. Whoever builds it puts the real call here.
template <class... Values>
void Later(std::string_view call, const Values&... values) {
    std::string text(call);
    ((text += " " + rt::Format("{0}", values)), ...);
    rt::Log::Info("later: {0}", text);
}

}   // namespace Common
