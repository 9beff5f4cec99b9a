#pragma once

#include "runtime/core/Clock.h"
#include "runtime/motion/VirtualCamera.h"

/// What a virtual camera looks at in place of a man: it glides after him, so the picture does not jerk.
class CameraTargetAdaptor : public rt::Component {
public:
    void SetupTarget(rt::VirtualCamera& camera, rt::Object& target) {
        _target = target;
        camera.lookAt = Owner();
    }

private:
    void Update() override {
        if (!_target) return;
        const float share = rt::Clamp01(rt::Clock::DeltaTime() * 10);
        Place().SetPosition(rt::Lerp(Place().Position(), _target->Place().Position(), share));
    }

    rt::Ref<rt::Object> _target;
};
