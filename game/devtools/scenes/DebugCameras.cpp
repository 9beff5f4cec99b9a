/*
 * Moves two debug cameras by the input of each frame. CustomCamera works out a step from keys,
 * middle button or wheel, turns by the right button, then applies the step; a flight to the target
 * runs on top until FocusToSelection ends it. DebugCamera adds the wheel, one finger's drag and a
 * pinch into a single step.
 */
#include "game/devtools/scenes/DebugCameras.h"

#include <algorithm>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Panels.h"

using rt::Input;
using rt::Key;

void CustomCamera::Describe(rt::Fields<CustomCamera>& saved) {
    saved("focusSpeed", &CustomCamera::focusSpeed);
    saved("panMovement", &CustomCamera::panMovement);
    saved("movementSpeed", &CustomCamera::movementSpeed);
    saved("zMovementSpeed", &CustomCamera::zMovementSpeed);
    saved("rotationalSpeed", &CustomCamera::rotationalSpeed);
    saved("selectedTarget", &CustomCamera::selectedTarget);
}

void CustomCamera::Update() {
    // The pointer being over UI blocks the input only; a flight already begun goes on below.
    if (!rt::Panels::Covers(Input::Pointer()) &&
        std::ranges::none_of(Input::Pointers(), &rt::Touch::isOverUi)) {
        // Once set, the flag stays until the flight ends, so one press is enough. Without a target
        // F does nothing.
        focusSelected |= Input::WentDown(Key::F) && selectedTarget;
        const rt::Vec3 movement = Movement();
        Turn();
        Place().Translate(movement);
        const rt::Cursor wanted = Input::IsHeld(Input::Button::Right)    ? rt::Cursor::Turning
                                  : Input::IsHeld(Input::Button::Middle) ? rt::Cursor::Hand
                                                                         : rt::Cursor::Arrow;
        // The cursor is changed only when the wanted shape differs from the last one.
        if (std::exchange(cursor, wanted) != wanted) rt::ShowCursor(wanted);
    }
    if (focusSelected) FocusToSelection();
}

// The first input that applies wins: keys before panning, panning before the wheel. So two
// directions never add up, and the result is the step for one frame.
rt::Vec3 CustomCamera::Movement() {
    const float speed = Input::IsHeld(Key::Shift) ? 5 * movementSpeed : movementSpeed;
    const auto held = [](Key one, Key other) { return Input::IsHeld(one) || Input::IsHeld(other); };
    if (held(Key::W, Key::Up)) return {0, 0, speed};
    if (held(Key::S, Key::Down)) return {0, 0, -speed};
    if (held(Key::A, Key::Left)) return {speed, 0, 0};   // the picture goes the way of the key
    if (held(Key::D, Key::Right)) return {-speed, 0, 0};
    if (Input::WentDown(Input::Button::Middle)) downPos = Input::Pointer();
    if (Input::IsHeld(Input::Button::Middle)) {
        // downPos moves along with the pointer here, so each frame yields only the newest
        // movement, reversed: from x 100 to 104 gives -4. The clamp limits a sudden jump to
        // panMovement.
        const rt::Vec2 pan = std::exchange(downPos, Input::Pointer()) - Input::Pointer();
        return {std::clamp(pan.x, -panMovement, panMovement), std::clamp(pan.y, -panMovement, panMovement),
                0};
    }
    return {0, 0, Input::Wheel() > 0 ? zMovementSpeed : Input::Wheel() < 0 ? -zMovementSpeed : 0};
}

void CustomCamera::Turn() {
    if (Input::WentDown(Input::Button::Right)) {
        downPos = Input::Pointer();
        rot = Place().LocalEuler();
    }
    if (!Input::IsHeld(Input::Button::Right)) return;
    // Measured from where the drag began and added to the rotation of that moment, so nothing
    // accumulates. At a rotationalSpeed of 0.5, 40 pixels to the right turn the camera by 20
    // degrees.
    const rt::Vec2 dragged = (Input::Pointer() - downPos) * rotationalSpeed;
    Place().SetLocalEuler(rot + rt::Vec3{-dragged.y, dragged.x, 0});
}

void CustomCamera::FocusToSelection() {
    const rt::Vec3 way =
        selectedTarget ? selectedTarget->Place().Position() - Place().Position() : rt::Vec3{};
    // Compares squared lengths, so the flight ends about 21 units from the target. Without a
    // target the way is zero, which also ends here, before the target is used below.
    if (Dot(way, way) < 450) {
        focusSelected = false;
        return;
    }
    Place().LookAt(selectedTarget->Place().Position());
    // Covers a share of the remaining way: 20 * 0.016 s is 0.32 of it, so the flight slows as it
    // nears. The limit of 1 keeps a long frame from overshooting.
    Place().SetPosition(Place().Position() + way * std::min(1.f, focusSpeed * rt::Clock::DeltaTime()));
}

void PZ::DebugCamera::Update() {
    const auto touches = Input::Touches();
    // Lifting a finger forgets the distance, so the next pinch starts from its own.
    if (touches.size() < 2) pinchStart.reset();
    const auto width = static_cast<float>(rt::Profile::Current().screenWidth);
    const auto height = static_cast<float>(rt::Profile::Current().screenHeight);
    rt::Vec3 step{0, 0, -0.02f * Input::Wheel()};
    // Scaled by the screen: a drag over its full width moves the camera 10 units, whatever the
    // resolution.
    if (touches.size() == 1 && !touches[0].isOverUi)
        step += {touches[0].movement.x / width * 10, -touches[0].movement.y / height * 10, 0};
    if (touches.size() == 2) {
        const float apart = Length(touches[0].position - touches[1].position);
        if (!pinchStart) pinchStart = apart;
        // Compared with the start of the pinch, not with the last frame: from 300 to 200 pixels on
        // a screen 1000 wide adds 0.02 in each frame.
        step.z += (*pinchStart - apart) / width * 0.2f;
    }
    Place().SetLocalPosition(Place().LocalPosition() + step);
}
