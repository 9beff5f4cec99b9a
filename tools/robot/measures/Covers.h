#pragma once

#include <map>
#include <string>
#include <utility>

namespace robot {

class Figures;
class Notes;

/// Notes which parts of the HUD, and which name over a man's head, hide the ball, the goal or a man whom one
/// needs.
class Covers {
public:
    explicit Covers(Notes& notes) : notes(notes) {}

    /// After each frame. Gives the picture's name when something has been hidden for a tenth of a second.
    std::string Watch();

    static void Tell(const std::string& file, Figures& figures);

private:
    using Cover = std::pair<std::string, std::string>;   // what is hidden, and what hides it
    void NoteStretch();

    Notes& notes;
    bool isAsked = false;
    int level = 0;
    int pictures = 0;             // of the present decision, or of the play between two
    std::map<Cover, int> found;   // pictures
};

}   // namespace robot
