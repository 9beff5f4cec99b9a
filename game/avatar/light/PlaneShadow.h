#pragma once

#include "runtime/scene/Component.h"

/// Keeps a flat shadow object on the grass below its hovering parent, away from the light.
class PlaneShadow : public rt::Component {
public:
    static void Describe(rt::Fields<PlaneShadow>& saved);

    /// A player's shadow is placed once, beside his feet. A light without an upward part throws none.
    void Init(rt::Vec3 light, bool isPlayer);

private:
    void LateUpdate() override;

    rt::Vec3 lightDir{0, 1, 0};
    bool bPlayer = false;
};
