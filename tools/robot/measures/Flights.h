#pragma once

#include <string>

namespace robot {

class Figures;
class Notes;

/// Notes whom the lower edge cuts off while a shot flies and while a lost ball rolls on.
class Flights {
public:
    explicit Flights(Notes& notes) : notes(notes) {}

    /// After each frame. Gives the picture's name ten times a second, else nothing.
    std::string Watch();

    static void Tell(const std::string& file, Figures& figures);

private:
    enum class Kind { None, Shot, Lost };
    Kind Shown();
    void NoteFlight();

    Notes& notes;
    Kind kind = Kind::None;
    int level = 0;
    std::ptrdiff_t touches = 0;          // of the ball, before the shot
    float manHeight = 0;                 // where the ball was in the last picture
    int pictures = 0, withoutBall = 0;   // of the present one
    int cut = 0, heads = 0;              // pictures with a man without feet; with no more than head and chest
    int things = 0, stars = 0;           // with a thing right before the eye; with a star that an edge cuts
    int beside = 0;                      // that look along a stand
};

}   // namespace robot
