#pragma once

#include "runtime/scene/Component.h"

/// Keeps the label beside it on the time that the player has left for the jigsaw.
class UI_JigsawRemain : public rt::Component {
    void Start() override;
    void RefreshRemain();
};
