#pragma once

#include <cstdint>

namespace rt::detail {

/// Moves with every change that may give a box another size: whoever has looked at them all needs no second
/// look before that.
uint32_t BoxChanges();

}   // namespace rt::detail
