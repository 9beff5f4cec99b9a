#pragma once

#include <string>
#include <vector>

/// What can be counted of the words that the player has before him, one line each: those that leave the
/// screen or the plate on which they stand, that are cut or covered, that lie on others, or that have shrunk
/// below their least size. Scrolled lists may cut theirs.
std::vector<std::string> TextFaults();
