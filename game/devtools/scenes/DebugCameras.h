#pragma once

#include <optional>

#include "runtime/device/Cursor.h"
#include "runtime/scene/Component.h"

/// A free camera for mouse and keys: W A S D or the arrows move it, faster with Shift; the wheel too. The
/// middle button pans, the right one turns; F flies to its target.
class CustomCamera : public rt::Component {
public:
    static void Describe(rt::Fields<CustomCamera>& saved);

    void FocusToSelection();   // one step

private:
    void Update() override;
    rt::Vec3 Movement();
    void Turn();

    float focusSpeed = 20, panMovement = 10, movementSpeed = 0.1f, zMovementSpeed = 5, rotationalSpeed = 0.5f;
    rt::Ref<rt::Object> selectedTarget;   // may be none

    rt::Cursor cursor = rt::Cursor::Arrow;
    bool focusSelected = false;
    rt::Vec2 downPos;   // of the pointer, where the drag began
    rt::Vec3 rot;       // of the camera then
};

namespace PZ {

/// A free camera for fingers: one moves it across, two or the wheel along.
class DebugCamera : public rt::Component {
private:
    void Update() override;

    std::optional<float> pinchStart;   // pixels
};

}   // namespace PZ
