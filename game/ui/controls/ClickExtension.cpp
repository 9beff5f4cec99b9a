/*
 * Gives a control its touch feedback: a press shrinks the target, a release restores it, and a
 * click brings sound, vibration and any waiting actions. PointerDown stores the scale that
 * PointerUp compares with and restores. Update notes once a frame whether the control accepts
 * input, for PointerClick to use.
 */
#include "game/ui/controls/ClickExtension.h"

#include <utility>

#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/sound/SoundEffect.h"

void ClickExtension::Describe(rt::Fields<ClickExtension>& saved) {
    saved("hasSFX", &ClickExtension::hasSFX);
    saved("middleVib", &ClickExtension::middleVib);
    saved("hasScale", &ClickExtension::hasScale);
    saved("soundId", &ClickExtension::soundId);
    saved("target", &ClickExtension::target);
    saved("scaleRatio", &ClickExtension::scaleRatio);
}

void ClickExtension::Created() {
    selectable = Get<rt::Control>();
    if (!target) target = Owner();
}

void ClickExtension::Update() {
    interactable = !selectable || selectable->IsInteractable();
}

void ClickExtension::PointerDown(rt::PointerEvent&) {
    if (!target) return;
    localScale = target->Place().LocalScale();
    if (!hasScale || !selectable || !selectable->IsInteractable()) return;
    // At ratio 0.95 a scale of 1, 1, 1 becomes 0.95, 0.95, 1.
    target->Place().SetLocalScale(PressedScale());
}

/// Also for a button that was switched off meanwhile, but not when a motion has given it another size.
void ClickExtension::PointerUp(rt::PointerEvent&) {
    if (target && target->Place().LocalScale() == PressedScale()) target->Place().SetLocalScale(localScale);
}

void ClickExtension::PointerClick(rt::PointerEvent&) {
    SoundEffect& sounds = SoundEffect::Instance();
    if (hasSFX) sounds.Play(soundId);
    middleVib ? sounds.MiddleVibrate() : sounds.Vibrate();
    // Uses the last frame's state, so a control switched off by this very click does not count as
    // off.
    if (uninteractiveAction && !interactable) uninteractiveAction();
    // Emptied before it runs, so it runs once and may itself set a new action.
    if (const auto action = std::exchange(LoadClickhint::AllClickAction(), nullptr)) action();
}
