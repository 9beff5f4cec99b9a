#pragma once

#include "runtime/draw/View.h"

namespace robot {

/// What the pictures of a replay show, while it is filmed. docs/films.md has the figures.
class FilmNotes {
public:
    void Watch();   // after each frame
    void Print() const;

private:
    int pictures = 0, withLargeMan = 0, withMuchLawn = 0, withBall = 0, cuts = 0;
    float men = 0, lawn = 0;   // sums of shares of the picture
    int sinceCut = 0, longest = 0;
    rt::View last;
};

}   // namespace robot
