#pragma once

#include "game/ui/sound/SoundEffect.h"
#include "runtime/scene/Component.h"

/// Vibrates when its object appears.
class AutoVibrate : public rt::Component {
    void Enabled() override { SoundEffect::Instance().MiddleVibrate(); }
};
