#pragma once

#include "runtime/scene/Component.h"

/// Knows whether any camera sees the renderer on its object.
class CheckVisable : public rt::Component {   // sic
public:
    bool Visable = false;

private:
    void BecameVisible() override { Visable = true; }
    void BecameInvisible() override { Visable = false; }
};
