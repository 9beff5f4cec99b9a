#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// A cutscene's own ball, made below its object: the one that the next match is played with.
class TimelineBall : public rt::Component {
public:
    static void Describe(rt::Fields<TimelineBall>& saved) {
        saved("castsShadow", &TimelineBall::castsShadow);
    }

private:
    void Created() override;

    bool castsShadow = true;   // a poster has no grass for it
};
