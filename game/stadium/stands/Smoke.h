#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Camera;
}   // namespace rt

/// Coloured smoke in the stands: its children, as the match's dressing says. Smoke near the camera, or behind
/// a tifo, is hidden.
class Smoke : public rt::Component {
    void Enabled() override;
    void Disabled() override;
    void Update() override;
    void MakeRoomFor(const rt::Camera* camera);

    std::vector<rt::Ref<rt::Object>> smokes;
};
