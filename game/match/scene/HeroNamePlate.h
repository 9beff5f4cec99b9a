#pragma once

#include "runtime/scene/Component.h"

/// The name over the hero's head: square to the match's camera, small even from near, and whole on the
/// screen. It is gone while it would cover the mate whom he should pass to.
class HeroNamePlate : public rt::Component {
    void LateUpdate() override;
};
