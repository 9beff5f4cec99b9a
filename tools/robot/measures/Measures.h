#pragma once

#include <string>

#include "tools/robot/measures/Cheers.h"
#include "tools/robot/measures/Climaxes.h"
#include "tools/robot/measures/Covers.h"
#include "tools/robot/measures/Flights.h"
#include "tools/robot/measures/Lessons.h"
#include "tools/robot/measures/Misses.h"
#include "tools/robot/measures/Notes.h"
#include "tools/robot/measures/Rewinds.h"
#include "tools/robot/measures/RunUps.h"
#include "tools/robot/measures/Views.h"

namespace robot {

/// Judges the pictures of a match by what they show. It only looks: a run goes the same way without it.
class Measures {
public:
    Measures(const std::string& file, NotedWindow window);

    /// After each frame. Gives the name of a picture that is worth keeping, else nothing.
    std::string Watch();
    /// The camera stands before a decision, and nothing has been touched.
    void NoteRest() { views.NoteRest(); }
    void NoteKick() { rewinds.NoteKick(); }
    void NoteLoss() { lessons.NoteLoss(); }

    /// Prints what such a file comes to. False when a figure breaks its limit.
    static bool Tell(const std::string& file);

private:
    Notes notes;
    Views views{notes};
    Cheers cheers{notes};
    Covers covers{notes};
    Climaxes climaxes{notes};
    Flights flights{notes};
    RunUps runUps{notes};
    Misses misses{notes};
    Lessons lessons{notes};
    Rewinds rewinds{notes};
};

}   // namespace robot
