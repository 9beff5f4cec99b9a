#pragma once

#include <string>

namespace robot {

/// Notes what the picture behind each offer to rewind shows, one line a miss. What it ought to show is read
/// from the recorded ball and bodies, and not from the messages that the picture is made of.
class Misses {
public:
    explicit Misses(std::string file) : file(std::move(file)) {}   // empty: it notes nothing

    /// After each frame. Gives the picture's name as soon as it is complete, else nothing.
    std::string Watch();

    /// Prints the figures of such a file.
    static void Tell(const std::string& file);

private:
    std::string file;
    int seen = 0, frames = 0;   // id of the picture's object, and for how long it has been there
};

}   // namespace robot
