#pragma once

#include <map>
#include <string>
#include <vector>

#include "runtime/draw/Image.h"

namespace robot {

/// Looks for what leaps into place after a window or a screen has been seen: a man, a portrait, a line. A
/// motion changes some pictures in a row, and a breathing man many; a leap only one.
class Leaps {
public:
    /// A frame has shown this; none: the screen has kept its picture. `sight` names what is open. True when
    /// something has leapt there from `before` to `after`.
    bool See(const rt::Image* picture, const std::string& sight);
    void Print() const;

    rt::Image before, after;

private:
    bool HasLeapt() const;

    std::string sight;
    rt::Image shown;                    // none until something of this sight was
    std::vector<double> changes;        // since then, as shares of the picture
    std::map<std::string, int> leaps;   // of each sight that was met
};

}   // namespace robot
