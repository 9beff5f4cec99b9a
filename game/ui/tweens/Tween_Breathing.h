/*
 * Declares a pulse that starts with a shrink at every enabling.
 */
#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// A slow pulse without end.
class Tween_Breathing : public rt::Component {
public:
    static void Describe(rt::Fields<Tween_Breathing>& saved);

private:
    void Start() override;
    void Enabled() override { Shrink(); }
    void Disabled() override;
    void Shrink();
    void Grow();

    // Factors of the object's own scale until `Start` multiplies them, absolute scales afterwards.
    float max = 1, min = 0.95f;
    // `bigDur` is for growing, `littleDur` for shrinking: one pulse takes 3.4 s.
    float bigDur = 1.4f, littleDur = 2;   // seconds
    rt::Vec3 scale{1, 1, 1};
};
