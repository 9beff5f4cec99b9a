#pragma once

#include <vector>

#include "runtime/math/Shapes.h"
#include "runtime/scene/Component.h"

namespace rt {
class Camera;
}   // namespace rt

/// Hides the props that the match's camera is within 5 m of, and those that stand between it and the pitch.
class HideOnNearByCamera : public rt::Component {
public:
    static void Describe(rt::Fields<HideOnNearByCamera>& saved);

private:
    void Enabled() override;
    void Disabled() override;
    void Start() override;
    void MakeRoomFor(const rt::Camera* camera);

    std::vector<rt::Ref<rt::Object>> _objs;
    std::vector<rt::Bounds> _objBounds;   // with the 5 m
};
