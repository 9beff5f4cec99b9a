#pragma once

#include "runtime/motion/Director.h"

/// A placeholder in a cutscene: an empty node that stands for a man.
///
/// In a match one of its players takes its place, so a body is made only for those that are left over.
class TimelineFigure : public rt::Component {
public:
    static void Describe(rt::Fields<TimelineFigure>& saved);

    /// Replaces this object by a player's model with the same name, tag and tracks, not yet dressed. The
    /// model carries a `TimelineFigure` too, which stays as it is.
    rt::Object& Embody(rt::Director& director);

    bool isCoach = false;   // never bound, and in clothes of his own
    bool castsShadow = true;

private:
    bool hasBody = false;
};
