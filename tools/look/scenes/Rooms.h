#pragma once

#include <string>
#include <vector>

#include "runtime/draw/Image.h"

/// "locker" or "journey"; then the match up to which he has played, "full" for one who owns every look, the
/// window's size and the language. The locker room is shown with each of its tabs.
rt::Image DrawRoom(const std::vector<std::string>& words);
