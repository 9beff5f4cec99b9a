#pragma once

#include "runtime/scene/Component.h"

/// The name over the hero's head: square to the match's camera, small even from near, and whole on the
/// screen. While the player aims it is gone.
class HeroNamePlate : public rt::Component {
    void LateUpdate() override;
};
