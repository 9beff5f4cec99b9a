#pragma once

#include <string>

#include "tools/robot/Running.h"

namespace robot {

/// Notes what the player has before him when he is asked, one line a decision. docs/aiming.md has the
/// figures.
class Views {
public:
    explicit Views(std::string file) : file(std::move(file)) {}   // empty: it notes nothing

    /// After each frame: a swipe may have become possible.
    void Watch();
    /// The camera stands, and nothing has been touched.
    void NoteRest();

    /// Prints the figures of such a file.
    static void Tell(const std::string& file);

private:
    std::string file, atFirst;   // what is noted of the open decision
    bool wasOpen = false;
    Running running{file};
};

}   // namespace robot
