#pragma once

#include <string>

namespace robot {

class Figures;
class Notes;

/// Notes how well the picture after each goal shows the scorer.
class Cheers {
public:
    explicit Cheers(Notes& notes) : notes(notes) {}

    /// After each frame. Gives the picture's name five times a second, else nothing.
    std::string Watch();

    static void Tell(const std::string& file, Figures& figures);

private:
    void NoteGoal();

    Notes& notes;
    int level = 0;
    int pictures = 0, withoutFace = 0, behindFrame = 0;   // of the present goal
    float covered = 0;                                    // the most of any of them
    int mates = 0;                                        // in the latest
};

}   // namespace robot
