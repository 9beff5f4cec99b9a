#pragma once

#include "runtime/scene/Component.h"

/// Tells on the label beside it why the level was lost.
class UI_MissHeadline : public rt::Component {
    void Start() override;
};
