#pragma once

#include "runtime/motion/Director.h"

namespace rt {
class Template;
}

/// A placeholder in a cutscene: an empty node that stands for a man.
///
/// In a match one of its players takes its place, so a body is made only for those that are left over.
class TimelineFigure : public rt::Component {
public:
    static void Describe(rt::Fields<TimelineFigure>& saved);
    /// What bodies are copied from; none when it is missing. It is read anew unless somebody holds it.
    static std::shared_ptr<rt::Template> Model();

    /// Replaces this object by a player's model with the same name, tag and tracks, not yet dressed. The
    /// model carries a `TimelineFigure` too, which stays as it is.
    rt::Object& Embody(rt::Director& director);

    bool isCoach = false;   // never bound, and in clothes of his own
    bool castsShadow = true;

private:
    bool hasBody = false;
};
