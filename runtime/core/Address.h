#pragma once

#include <string_view>

namespace rt {

/// "localhost", or an address of the loopback in either family.
bool IsThisMachine(std::string_view host);

}   // namespace rt
