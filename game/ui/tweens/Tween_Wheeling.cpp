/*
 * Repeats a full turn at even speed without end, so the tween has to be killed at disabling.
 */
#include "game/ui/tweens/Tween_Wheeling.h"

void Tween_Wheeling::Enabled() {
    tween = rt::Turn(Owner(), {0, 0, -360}, speed).SetEase(rt::Ease::Linear).SetLoops(-1);
}

void Tween_Wheeling::Disabled() {
    tween.Kill();
}
