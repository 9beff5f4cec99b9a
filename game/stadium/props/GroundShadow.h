#pragma once

#include "runtime/scene/Component.h"

/// Gives the prop on its object the shadows of the day, each time that its ground is shown: a ground stays
/// loaded from a match in the sun to one under floodlights.
class GroundShadow : public rt::Component {
private:
    void Enabled() override;
};
