#pragma once

#include <string>
#include <string_view>

namespace rt {

/// Arabic and Persian as labels want them: letters joined, each line from right to left, so that drawing the
/// characters in stored order gives the right picture. Other scripts inside keep their direction.
std::string ToDisplayForm(std::string_view text);

}   // namespace rt
