#pragma once

#include <string>

namespace robot {

/// Notes whom the lower edge cuts off while a shot flies and while a lost ball rolls on, one line each, in a
/// file beside that of `Views`.
class Flights {
public:
    explicit Flights(std::string views) : views(std::move(views)) {}   // empty: it notes nothing

    /// After each frame. Gives the picture's name ten times a second, else nothing.
    std::string Watch();

    static void Tell(const std::string& views);

private:
    enum class Kind { None, Shot, Lost };
    Kind Shown();
    void NoteFlight();

    std::string views;
    Kind kind = Kind::None;
    int level = 0;
    std::ptrdiff_t touches = 0;          // of the ball, before the shot
    float manHeight = 0;                 // where the ball was in the last picture, in pixels
    int pictures = 0, withoutBall = 0;   // of the present one
    int cut = 0, heads = 0;              // pictures with a man without feet; with no more than head and chest
};

}   // namespace robot
