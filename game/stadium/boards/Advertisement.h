#pragma once

#include <memory>

#include "runtime/scene/Component.h"

namespace rt {
class Material;
}

/// A board that steps through a sheet of pictures: each stands for 5 s, then the next slides in from the
/// side, from above, or is wiped in. It moves the shared material, and so every board that has it.
class Advertisement : public rt::Component {
public:
    enum class Motion { Horizontal, Vertical, HorizontalFadeIn, None };

private:
    void Enabled() override;
    void Update() override;
    void BeginStep();
    void SetOffset(rt::Vec2 offset);

    std::shared_ptr<rt::Material> material;
    rt::Vec2 textureScale;
    rt::Vec2 currentOffset, nextOffset;
    Motion scheduleMotion = Motion::None;
    float time = 0;   // within this step
    float dt = 0;     // length of its motion
    int index = 0;    // steps begun
};
