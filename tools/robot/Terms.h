#pragma once

#include <string>
#include <vector>

namespace robot {

/// How far his evenings bring him in the events that end by a date, from the career's matches alone.
class Terms {
public:
    /// At the end of each.
    void NoteEvening();
    /// A line for each term.
    std::vector<std::string> Told() const;

private:
    struct Term {
        std::string event;
        int id = 0, evenings = 0, got = 0, whole = 0, wholeAfter = 0;   // evenings; 0: never
    };
    std::vector<Term> terms;
};

}   // namespace robot
