#pragma once

#include <map>
#include <string>

#include "runtime/math/Vec.h"

namespace PZ {
class Match;
}

namespace robot {

class Figures;
class Notes;
class Overlay;

/// Notes what lies under anything drawn over the picture in the moments that count: the ball is in the net, a
/// penalty is held, the scorer runs, the men celebrate, the match has ended.
class Climaxes {
public:
    explicit Climaxes(Notes& notes) : notes(notes) {}

    /// After each frame. Gives the picture's name when the words of the moment stand.
    std::string Watch();

    static void Tell(const std::string& file, Figures& figures);

private:
    struct Sum {
        int looks = 0, points = 0, hidden = 0;
        std::map<std::string, int> by;
    };
    std::string MomentOf(const PZ::Match& match) const;
    void Look(const PZ::Match& match);
    void NoteMoment(const std::string& next);

    Notes& notes;
    std::string moment;   // empty: none of them
    int level = 0, frames = 0;
    std::map<std::string, Sum> seen;   // by what one wants to see
};

}   // namespace robot
