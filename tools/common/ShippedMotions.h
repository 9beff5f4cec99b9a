#pragma once

#include <fstream>
#include <iterator>
#include <string>

#include "football/bodies/Motions.h"

/// Gives the match engine the motions that ship, straight from their source. Without them men still run, but
/// their feet do not get to the ball: call it before the first match.
inline void UseShippedMotions() {
    std::ifstream file(SOURCE_DIR "/assets/motions/players.txt");
    football::UseMotions(football::CompileMotions(std::string(std::istreambuf_iterator<char>(file), {})));
}
