#pragma once

#include <string>

namespace robot {

class Figures;
class Notes;

/// Notes what the picture behind each offer to rewind shows. What it ought to show is read from the recorded
/// ball and bodies, and not from the messages that the picture is made of.
class Misses {
public:
    explicit Misses(Notes& notes) : notes(notes) {}

    /// After each frame. Gives the picture's name as soon as it is complete, else nothing.
    std::string Watch();

    static void Tell(const std::string& file, Figures& figures);

private:
    Notes& notes;
    int seen = 0, frames = 0;   // id of the picture's object, and for how long it has been there
    bool hadTail = false;
};

}   // namespace robot
