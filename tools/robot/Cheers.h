#pragma once

#include <string>

namespace robot {

/// Notes how well the picture after each goal shows the scorer, one line a goal, in a file beside that of
/// `Views`.
class Cheers {
public:
    explicit Cheers(std::string views) : views(std::move(views)) {}   // empty: it notes nothing

    /// After each frame. Gives the picture's name five times a second, else nothing.
    std::string Watch();

    static void Tell(const std::string& views);

private:
    void NoteGoal();

    std::string views;
    int level = 0;
    int pictures = 0, withoutFace = 0, behindFrame = 0;   // of the present goal
    float covered = 0;                                    // the most of any of them
    int mates = 0;                                        // in the latest
};

}   // namespace robot
