#pragma once

#include <string>

namespace content {

/// Events roll with the months, and each round needs rows of its own. A row with a cell such as `1..240`
/// stands for one row for each of these numbers; `2..240/4` takes every fourth. Other rows stay as they are.
std::string RepeatRounds(const std::string& table);

}   // namespace content
