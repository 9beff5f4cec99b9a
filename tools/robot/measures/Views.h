#pragma once

#include <memory>
#include <string>

#include "tools/robot/measures/Running.h"

namespace robot {

class Figures;

/// Notes what the player has before him when he is asked, and the pictures of play between two decisions.
class Views {
public:
    explicit Views(Notes& notes);
    ~Views();

    /// After each frame: a swipe may have become possible.
    void Watch();
    /// The camera stands, and nothing has been touched.
    void NoteRest();

    static void Tell(const std::string& file, Figures& figures);

private:
    struct Open;
    Notes& notes;
    std::unique_ptr<Open> open;   // a decision whose camera has not come to rest
    bool wasOpen = false;
    Running running{notes};
};

}   // namespace robot
