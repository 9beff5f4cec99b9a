#pragma once

#include <string>

namespace robot {

class Figures;
class Notes;

/// Notes for each lost level whether the player is told what would have helped, and of which kick.
class Lessons {
public:
    explicit Lessons(Notes& notes) : notes(notes) {}

    void NoteLoss();

    static void Tell(const std::string& file, Figures& figures);

private:
    Notes& notes;
};

}   // namespace robot
