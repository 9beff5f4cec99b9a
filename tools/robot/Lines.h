#pragma once

#include <fstream>
#include <map>
#include <string>

namespace robot {

/// Notes each line that the game says beside the moment in which it says it, for one who reads whether it is
/// true. Names are put back into braces, so that `sort` brings the moments of one line together.
class Lines {
public:
    explicit Lines(const std::string& file) : notes(file, std::ios::app) {}

    /// After each frame.
    void Watch();

private:
    std::ofstream notes;
    int frame = 0;
    std::map<std::string, int> seen;   // the frame in which each was last on the screen
};

}   // namespace robot
