#pragma once

#include <map>
#include <string>
#include <utility>

namespace robot {

/// Notes which parts of the HUD, and which name over a man's head, hide the ball, the goal or a man whom one
/// needs, in a file beside that of `Views`.
class Covers {
public:
    explicit Covers(std::string views) : views(std::move(views)) {}   // empty: it notes nothing

    /// After each frame. Gives the picture's name when something has been hidden for a tenth of a second.
    std::string Watch();

    static void Tell(const std::string& views);

private:
    using Cover = std::pair<std::string, std::string>;   // what is hidden, and what hides it
    void NoteStretch();

    std::string views;
    bool isAsked = false;
    int level = 0;
    int pictures = 0;             // of the present decision, or of the play between two
    std::map<Cover, int> found;   // pictures
};

}   // namespace robot
