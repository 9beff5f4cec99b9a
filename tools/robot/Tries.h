#pragma once

#include <map>
#include <string>

namespace robot {

/// Adds what a run has lost, by level, so that several runs tell how hard each is.
void NoteTries(const std::string& file, const std::map<int, int>& lost);

/// Prints the hardest levels of such a file.
void TellTries(const std::string& file);

}   // namespace robot
