#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <utility>

#include "runtime/math/Quat.h"
#include "runtime/scene/Ref.h"
#include "runtime/tween/Ease.h"

namespace rt {

class Object;
class Transform;

/// Handle of a running motion. Copies mean the same motion; when it has ended, calls do nothing.
///
///     rt::MoveTo(panel, {0, 120, 0}, 0.3f).SetEase(rt::Ease::OutBack).OnComplete([this] { Unlock(); });
///
/// Motion begins in the tween step of the frame, never inside the call, also with 0 s. It starts from the
/// value found then, after the delay. A motion ends silently with its target. Completions pay coins and
/// unblock screens: `Kill` drops them, `Complete` runs them.
class Tween {
public:
    enum class Loop { Restart, BackAndForth };

    Tween() = default;

    Tween SetEase(Ease ease, float overshoot = defaultOvershoot);   // OutQuad unless set
    Tween SetEase(Curve curve);
    Tween SetLoops(int count, Loop loop = Loop::Restart);   // -1 = endless
    Tween SetDelay(float seconds);
    Tween SetUnscaled(bool isUnscaled = true);   // goes on while game time stands
    Tween SetTarget(const Referable& target);

    Tween OnComplete(std::function<void()> callback);
    Tween OnUpdate(std::function<void()> callback);

    /// Stops where it is. Completion never runs.
    void Kill();
    /// Final value, then completion, inside the call. An endless loop goes on instead.
    void Complete();
    void Pause();
    void Play();

    bool IsAlive() const;
    bool IsPlaying() const;   // alive and not paused
    float Duration() const;   // of one turn

    friend bool operator==(Tween, Tween) = default;

private:
    friend class Tweens;
    friend class Sequence;
    Tween(uint32_t index, uint32_t generation) : index(index), generation(generation) {}

    uint32_t index = 0;
    uint32_t generation = 0;
};

/// Motions one after another or together. Settle delay, loops and ease before adding one: from then on the
/// sequence drives it. Going back and forth, callbacks run on the way forth only.
class Sequence : public Tween {
public:
    Sequence();

    Sequence& Append(Tween tween);
    Sequence& Join(Tween tween);   // starts with the one appended last
    Sequence& Insert(float seconds, Tween tween);
    Sequence& AppendPause(float seconds);
    Sequence& AppendCallback(std::function<void()> callback);
    Sequence& InsertCallback(float seconds, std::function<void()> callback);

private:
    float lastStart = 0;
};

/// All motions. Those of an object include the motions of its components.
class Tweens {
public:
    /// `begin` runs once when the motion begins; `apply` gets the share of the way after easing.
    static Tween Start(const Referable* target, float seconds, std::function<void()> begin,
                       std::function<void(float)> apply);

    static void KillOf(const Referable& target);
    static void CompleteOf(const Referable& target);
    static void PauseOf(const Referable& target);
};

/// Moves any value that has `Lerp`. `get` and `set` may be member functions of the target:
///
///     rt::Animate(*image, &Image::Color, &Image::SetColor, rt::Color{1, 1, 1, 0}, 0.2f);
template <class Target, class Get, class Set, class Value>
Tween Animate(Target& target, Get get, Set set, Value to, float seconds) {
    struct State {
        Ref<Target> target;
        Value from;
        Value to;
    };
    const auto state = std::make_shared<State>(State{target, to, to});
    return Tweens::Start(
        &target, seconds,
        [state, get] { state->from = static_cast<Value>(std::invoke(get, *state->target)); },
        [state, set](float share) { std::invoke(set, *state->target, Lerp(state->from, state->to, share)); });
}

/// Moves a plain number from one value to another.
Tween AnimateNumber(const Referable* target, float from, float to, float seconds,
                    std::function<void(float)> set);

// Places of objects. Local values; turns in degrees.
Tween MoveTo(Object& object, Vec3 local, float seconds);
Tween MoveWorldTo(Object& object, Vec3 world, float seconds);
Tween MoveAlong(Object& object, std::span<const Vec3> localPoints, float seconds);   // from where it is
Tween ScaleTo(Object& object, Vec3 scale, float seconds);
inline Tween ScaleTo(Object& object, float scale, float seconds) {
    return ScaleTo(object, Vec3{scale, scale, scale}, seconds);
}
Tween RotateTo(Object& object, Vec3 euler, float seconds);   // the short way
Tween Turn(Object& object, Vec3 degrees, float seconds);     // as far as it says, full turns included

/// Out by `strength`, then swinging back to the start. `elasticity` 0: never beyond the start.
Tween PunchPosition(Object& object, Vec3 strength, float seconds, int swings = 10, float elasticity = 1);
Tween PunchScale(Object& object, Vec3 strength, float seconds, int swings = 10, float elasticity = 1);
Tween PunchRotation(Object& object, Vec3 degrees, float seconds, int swings = 10, float elasticity = 1);
/// Trembles about the start and calms down.
Tween ShakePosition(Object& object, Vec3 strength, float seconds, int swings = 10);
Tween ShakeRotation(Object& object, Vec3 degrees, float seconds, int swings = 10);

}   // namespace rt
