/*
 * Two scale tweens start each other as they complete: `Shrink` goes to `min`, `Grow` to `max`,
 * until the component is disabled or gone.
 */
#include "game/ui/tweens/Tween_Breathing.h"

#include "runtime/tween/Tween.h"

void Tween_Breathing::Describe(rt::Fields<Tween_Breathing>& saved) {
    saved("max", &Tween_Breathing::max);
    saved("min", &Tween_Breathing::min);
    saved("bigDur", &Tween_Breathing::bigDur);
    saved("littleDur", &Tween_Breathing::littleDur);
}

void Tween_Breathing::Start() {
    scale = Place().LocalScale();
    // Turns the factors into absolute scales, by x alone: at a scale of 2, 1 and 0.95 become 2 and
    // 1.9.
    max *= scale.x;
    min *= scale.x;
}

void Tween_Breathing::Shrink() {
    // The tween can outlast the component; the `Ref` is then empty and the chain ends.
    rt::ScaleTo(Owner(), min, littleDur).OnComplete([self = rt::Ref<Tween_Breathing>(this)] {
        if (self && self->IsActiveAndEnabled()) self->Grow();
    });
}

void Tween_Breathing::Grow() {
    rt::ScaleTo(Owner(), max, bigDur).OnComplete([self = rt::Ref<Tween_Breathing>(this)] {
        if (self && self->IsActiveAndEnabled()) self->Shrink();
    });
}

void Tween_Breathing::Disabled() {
    // Stops the pulse first, or two tweens would set the scale at once. The last one has no
    // follower, so the object comes to rest at `max`.
    rt::Tweens::PauseOf(Owner());
    rt::ScaleTo(Owner(), max, 0.2f);
}
