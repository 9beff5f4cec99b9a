#pragma once

#include <optional>
#include <string>

#include "runtime/math/Vec.h"
#include "tools/robot/measures/Picture.h"

namespace robot {

class Figures;
class Notes;

/// Notes whether the picture holds still after the swipe, while somebody runs up to a ball that lies.
class RunUps {
public:
    explicit RunUps(Notes& notes) : notes(notes) {}

    /// After each frame. Gives the picture's name ten times a second, until the ball has flown for a second.
    std::string Watch();

    static void Tell(const std::string& file, Figures& figures);

private:
    struct Aimed {
        rt::Vec3 ball;
        float manHeight = 0;   // where the ball lies
        float goalWidth = 0;   // 0: it was not whole, or seen from its side
    };
    void NoteStrike();

    Notes& notes;
    std::optional<Aimed> aimed;          // the last picture before the swipe
    int pictures = 0;                    // since then
    bool isStruck = false;               // by then the picture is the ball's
    float leastMan = 1, leastGoal = 1;   // shares of what they were
};

}   // namespace robot
