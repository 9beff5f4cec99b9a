#pragma once

#include "runtime/scene/Component.h"

/// A curve or a power shot that lies on the pitch until the ball comes near.
class BuffTool : public rt::Component {
public:
    static void Describe(rt::Fields<BuffTool>& saved);

    bool TryCollect(rt::Vec3 ball);

private:
    void LateUpdate() override;

    rt::Ref<rt::Object> sign;   // faces the camera
};
