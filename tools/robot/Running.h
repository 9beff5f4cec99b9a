#pragma once

#include <fstream>
#include <optional>
#include <string>

namespace PZ {
class Match;
}

namespace robot {

/// Notes each picture of play that runs from one decision to the next, in a file beside that of `Views`.
class Running {
public:
    explicit Running(const std::string& views);   // empty: it notes nothing

    /// The present picture, if it shows play. `isAsked`: the first one of a decision.
    void Note(bool isAsked);

    static void Tell(const std::string& views);

private:
    /// Keeper or frame have turned away the last shot, and nobody has touched the ball since.
    bool IsReturned(const PZ::Match& match);

    std::ofstream lines;
    double notedAt = -1;
    std::optional<size_t> touchesBefore;   // of the ball, until it came back
};

}   // namespace robot
