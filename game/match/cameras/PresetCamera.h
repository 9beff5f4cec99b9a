#pragma once

#include "runtime/scene/Component.h"

/// Keeps a camera that is turned freely within limits.
class PresetCamera : public rt::Component {
public:
    static void Describe(rt::Fields<PresetCamera>& saved);

private:
    void Update() override;

    // Degrees: down, and to the right
    int xRotMin = -5, xRotMax = 90;
    int yRotMin = -180, yRotMax = 180;
};
