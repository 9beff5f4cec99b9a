#pragma once

#include "runtime/scene/Component.h"

/// Keeps the camera on its object looking at a ball, never lower than the crossbar.
class CineCamera : public rt::Component {
public:
    static void Describe(rt::Fields<CineCamera>& saved);

    void Init(rt::Object& ball);

private:
    void Enabled() override { SetNear(2); }
    void Disabled() override { SetNear(5); }
    void LateUpdate() override;
    void SetNear(float metres);

    rt::Ref<rt::Object> ballTransform;   // none: the centre spot
};
