#pragma once

#include "runtime/scene/Component.h"

/// A cutscene's own ball, made below its object: the one that the next match is played with.
class TimelineBall : public rt::Component {
private:
    void Created() override;
};
