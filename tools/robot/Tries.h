#pragma once

#include <map>
#include <string>

namespace robot {

/// What a run has met of one level.
struct Tries {
    int lost = 0;
    bool wonAtOnce = false;
};

/// Adds a line "level, lost, won at once" for each, so that several runs tell how hard it is.
void NoteTries(const std::string& file, const std::map<int, Tries>& tries);

/// Prints the hardest levels of such a file.
void TellTries(const std::string& file);

}   // namespace robot
