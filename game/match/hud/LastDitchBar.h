#pragma once

#include "runtime/scene/Component.h"

namespace PZ {

class Commentary;

/// Counts down the time that is left to win back a lost ball. It lives on the engine's frames, so it stands
/// while the match does. The words under it wait until the commentator has said how the ball was lost, and
/// do not come back after what he says later.
class LastDitchBar : public rt::Component {
public:
    static void Describe(rt::Fields<LastDitchBar>& saved);

    void Begin();
    void CountFrame();
    void End();

private:
    void LateUpdate() override;

    rt::Ref<rt::Object> words;
    rt::Ref<Commentary> commentary;
    bool areWordsDue = false;
    float duration = 0;         // ms
    float lastDitchTime = -1;   // ms that are left; negative: no phase runs
};

}   // namespace PZ
