#pragma once

#include "runtime/scene/Component.h"

/// Lets a tap end the cutscene that is playing. The loader puts it beside the director.
class SkipTimeline : public rt::Component {
public:
    float MinSkipTime = 1;   // game seconds in which taps do nothing

    /// A finger or the left button has lifted in this frame.
    static bool IsTapped();

private:
    void Update() override;

    float _timer = 0;
};
