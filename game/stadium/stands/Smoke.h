#pragma once

#include <vector>

#include "runtime/scene/Component.h"

/// Coloured smoke in the stands: its children, as the match's dressing says. Smoke near the camera, or behind
/// a tifo, is hidden.
class Smoke : public rt::Component {
public:
    /// Of the ground that is shown.
    static Smoke* Instance();

    /// Looks for the camera now. Happens twice a second by itself.
    void CheckSmoke();

private:
    void Enabled() override;
    void Disabled() override;
    void Update() override;

    std::vector<rt::Ref<rt::Object>> smokes;
    float dt = 0;   // since the last check
};
