#pragma once

#include "runtime/scene/Component.h"

namespace PZ {

/// Counts down the time that is left to win back a lost ball. It lives on the engine's frames, so it stands
/// while the match does.
class LastDitchBar : public rt::Component {
public:
    void Begin();
    void CountFrame();
    void End();

private:
    float duration = 0;         // ms
    float lastDitchTime = -1;   // ms that are left; negative: no phase runs
};

}   // namespace PZ
