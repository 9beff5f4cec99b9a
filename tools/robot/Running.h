#pragma once

#include <fstream>
#include <string>

namespace robot {

/// Notes each picture of play that runs from one decision to the next, in a file beside that of `Views`.
class Running {
public:
    explicit Running(const std::string& views);   // empty: it notes nothing

    /// The present picture, if it shows play. `isAsked`: the first one of a decision.
    void Note(bool isAsked);

    static void Tell(const std::string& views);

private:
    std::ofstream lines;
    double notedAt = -1;
};

}   // namespace robot
