#pragma once

#include "runtime/scene/Component.h"
#include "runtime/tween/Tween.h"

/// The rules of the duel over the lobby. Its children come in one after another; a tap anywhere hides it.
class PvPInfo : public rt::Component {
private:
    void Start() override;
    void Enabled() override;
    void Disabled() override { sequence.Kill(); }

    rt::Tween sequence;
};
