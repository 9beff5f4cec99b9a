/*
 * Grows the object from nothing to its own scale at every enabling, one frame later.
 */
#include "game/ui/tweens/Tween_PromptButton.h"

#include "runtime/tween/Tween.h"

void Tween_PromptButton::Enabled() {
    // Read anew each time, which is why `Disabled` has to restore it: otherwise a half-grown scale
    // would become the next goal.
    localScale = Place().LocalScale();
    Place().SetLocalScale({});
    StartCoroutine(DelayPrompt());
}

rt::Routine Tween_PromptButton::DelayPrompt() {
    co_await rt::NextFrame();
    rt::ScaleTo(Owner(), localScale, DT).SetEase(rt::Ease::OutBack, overshoot).OnComplete([this] {
        // This runs `Disabled` too, which sets the scale already reached.
        if (onlyOnce) SetEnabled(false);
    });
}

void Tween_PromptButton::Disabled() {
    rt::Tweens::PauseOf(Owner());
    Place().SetLocalScale(localScale);
}
