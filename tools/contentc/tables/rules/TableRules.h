#pragma once

#include <vector>

#include "tools/contentc/frame/Check.h"

namespace content {

/// What the design tables must satisfy together, so that no career gets stuck. Read with the game's own
/// readers.
std::vector<Rule> TableRules();

}   // namespace content
