#pragma once

#include <optional>
#include <string>

namespace PZ {
class Match;
}

namespace robot {

class Figures;
class Notes;

/// Notes each picture of play that runs from one decision to the next.
class Running {
public:
    explicit Running(Notes& notes) : notes(notes) {}

    /// The present picture, if it shows play. `isAsked`: the first one of a decision.
    void Note(bool isAsked);

    static void Tell(const std::string& file, Figures& figures);

private:
    /// Keeper or frame have turned away the last shot, and nobody has touched the ball since.
    bool IsReturned(const PZ::Match& match);

    Notes& notes;
    double notedAt = -1;
    std::optional<size_t> touchesBefore;   // of the ball, until it came back
};

}   // namespace robot
