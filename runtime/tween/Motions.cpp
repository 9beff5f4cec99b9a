/*
 * Builds ready-made motions for the place of an object, such as ways to a goal, turns, punches and
 * shakes, and one for a plain number. In Displace, MoveAlong and RotateTo a first callback notes
 * the start when the motion begins, and a second one sets the value for each share; what both need
 * lives behind a shared pointer. Punches, shakes and Turn go through Displace and differ in the
 * value they move and the offset they give.
 */
#include <cmath>
#include <cstdint>
#include <memory>
#include <numbers>
#include <vector>

#include "runtime/scene/Object.h"
#include "runtime/tween/Tween.h"

namespace rt {

namespace {

/// Moves one value of an object's place away from where it was, by what `offset` gives for each share of the
/// way.
template <class Get, class Set, class Offset>
Tween Displace(Object& object, float seconds, Get get, Set set, Offset offset) {
    // Filled when the motion begins, not here. Each step sets the origin with an offset and never
    // builds on the current value, so errors do not pile up.
    const auto origin = std::make_shared<decltype(get(object.Place()))>();
    // The object is also the target: once it is gone the motion ends, and the captured reference
    // to its place is not used again. The ease is linear because `offset` shapes the way itself.
    return Tweens::Start(
               &object, seconds, [&place = object.Place(), origin, get] { *origin = get(place); },
               [&place = object.Place(), origin, set, offset](float share) {
                   set(place, *origin, offset(share));
               })
        .SetEase(Ease::Linear);
}

Vec3 PositionOf(const Transform& place) {
    return place.LocalPosition();
}
Vec3 ScaleOf(const Transform& place) {
    return place.LocalScale();
}
Quat RotationOf(const Transform& place) {
    return place.LocalRotation();
}
void SetMoved(Transform& place, Vec3 origin, Vec3 offset) {
    place.SetLocalPosition(origin + offset);
}
void SetScaled(Transform& place, Vec3 origin, Vec3 offset) {
    place.SetLocalScale(origin + offset);
}
void SetTurned(Transform& place, Quat origin, Vec3 degrees) {
    place.SetLocalRotation(origin * Quat::Euler(degrees));
}

/// A swing that dies away: full strength first, at rest at the end.
auto Swing(Vec3 strength, int swings, float elasticity) {
    return [=](float share) {
        // `swings` counts half waves: with 2, a share of 0.25 gives 0.75 of the strength, and a
        // share of 0.75 gives -0.25 of it, times the elasticity. An elasticity of 0 keeps the
        // swing on one side.
        const float wave = std::sin(std::numbers::pi_v<float> * float(swings) * share) * (1 - share);
        return strength * (wave < 0 ? wave * elasticity : wave);
    };
}

/// -1 to 1, the same for the same number: the game's own random numbers stay untouched by mere looks.
float Scatter(uint32_t number) {
    number = (number ^ 61) ^ (number >> 16);
    number *= 9;
    number ^= number >> 4;
    number *= 0x27d4eb2d;
    number ^= number >> 15;
    // The lowest 16 bits, 0 to 65535, are spread over -1 to 1.
    return float(number & 0xffff) / 32767.5f - 1;
}

auto Tremble(Vec3 strength, int swings) {
    return [=](float share) {
        // Two steps a swing. With 10 swings a share of 0.33 is time 6.6: step 6, and 0.6 of the
        // way to its target.
        const float time = share * float(swings) * 2;
        const auto step = static_cast<uint32_t>(time);
        const float part = time - float(step);
        const auto along = [&](uint32_t axis) {
            // The target of one step has the same number as the beginning of the next, so nothing
            // jumps; the first step begins at 0, where the object stands. Each axis has a number
            // of its own.
            const float from = step == 0 ? 0 : Scatter(step * 3 + axis);
            return Lerp(from, Scatter((step + 1) * 3 + axis), part) * (1 - share);
        };
        return Vec3{strength.x * along(0), strength.y * along(1), strength.z * along(2)};
    };
}

}   // namespace

Tween AnimateNumber(const Referable* target, float from, float to, float seconds,
                    std::function<void(float)> set) {
    return Tweens::Start(target, seconds, {},
                         [from, to, set = std::move(set)](float share) { set(Lerp(from, to, share)); });
}

Tween MoveTo(Object& object, Vec3 local, float seconds) {
    return Animate(
        object, [](Object& moved) { return moved.Place().LocalPosition(); },
        [](Object& moved, Vec3 value) { moved.Place().SetLocalPosition(value); }, local, seconds);
}

Tween MoveWorldTo(Object& object, Vec3 world, float seconds) {
    return Animate(
        object, [](Object& moved) { return moved.Place().Position(); },
        [](Object& moved, Vec3 value) { moved.Place().SetPosition(value); }, world, seconds);
}

Tween MoveAlong(Object& object, std::span<const Vec3> localPoints, float seconds) {
    // Place 0 is kept for the position the object has when the motion begins; the path is then
    // built anew from there. Without further points the object stays where it is.
    std::vector<Vec3> points{{}};
    points.insert(points.end(), localPoints.begin(), localPoints.end());
    const auto path = std::make_shared<Path>(points);
    return Tweens::Start(
        &object, seconds,
        [&place = object.Place(), points, path]() mutable {
            points[0] = place.LocalPosition();
            *path = Path(points);
        },
        [&place = object.Place(), path](float share) { place.SetLocalPosition(path->At(share)); });
}

Tween ScaleTo(Object& object, Vec3 scale, float seconds) {
    return Animate(
        object, [](Object& scaled) { return scaled.Place().LocalScale(); },
        [](Object& scaled, Vec3 value) { scaled.Place().SetLocalScale(value); }, scale, seconds);
}

// Slerp knows only the two rotations, so whole rounds in `euler` are lost: 370 degrees lead to the
// same rotation as 10.
Tween RotateTo(Object& object, Vec3 euler, float seconds) {
    const auto from = std::make_shared<Quat>();
    return Tweens::Start(
        &object, seconds, [&place = object.Place(), from] { *from = place.LocalRotation(); },
        [&place = object.Place(), from, to = Quat::Euler(euler)](float share) {
            place.SetLocalRotation(Slerp(*from, to, share));
        });
}

// The share scales the degrees before they become a rotation, so 720 goes round twice. The ease
// set here replaces the linear one from Displace.
Tween Turn(Object& object, Vec3 degrees, float seconds) {
    return Displace(object, seconds, RotationOf, SetTurned,
                    [degrees](float share) { return degrees * share; })
        .SetEase(Ease::OutQuad);
}

Tween PunchPosition(Object& object, Vec3 strength, float seconds, int swings, float elasticity) {
    return Displace(object, seconds, PositionOf, SetMoved, Swing(strength, swings, elasticity));
}
Tween PunchScale(Object& object, Vec3 strength, float seconds, int swings, float elasticity) {
    return Displace(object, seconds, ScaleOf, SetScaled, Swing(strength, swings, elasticity));
}
Tween PunchRotation(Object& object, Vec3 degrees, float seconds, int swings, float elasticity) {
    return Displace(object, seconds, RotationOf, SetTurned, Swing(degrees, swings, elasticity));
}
// Scatter depends on nothing but step and axis, so equal arguments shake alike each time.
Tween ShakePosition(Object& object, Vec3 strength, float seconds, int swings) {
    return Displace(object, seconds, PositionOf, SetMoved, Tremble(strength, swings));
}
Tween ShakeRotation(Object& object, Vec3 degrees, float seconds, int swings) {
    return Displace(object, seconds, RotationOf, SetTurned, Tremble(degrees, swings));
}

}   // namespace rt
