/*
 * Lets the mark pulse by tweening its scale from 1 to 0 and back, 1.5 seconds each way, while the
 * component is enabled; a second component turns its object by 360 degrees a second.
 */
#include "game/level/effects/Tween_BallMark.h"

#include "runtime/core/Clock.h"

void Tween_BallMark::Describe(rt::Fields<Tween_BallMark>& saved) {
    saved("spriteRenderer", &Tween_BallMark::spriteRenderer);
}

void Tween_BallMark::Enabled() {
    SetShare(1);
    const auto go = [this](float from, float to, rt::Ease ease) {
        return rt::AnimateNumber(this, from, to, 1.5f, [this](float share) { SetShare(share); })
            .SetEase(ease);
    };
    rt::Sequence pulse;
    pulse.Append(go(1, 0, rt::Ease::InExpo)).Append(go(0, 1, rt::Ease::OutExpo));
    seq = pulse.SetLoops(-1).SetTarget(*this);
}

void Tween_BallMark::Disabled() {
    // Killed first, so that no later tween step overwrites the full size.
    seq.Kill();
    SetShare(1);
}

/// Printed ink does not fade: the mark shrinks instead.
void Tween_BallMark::SetShare(float share) {
    if (spriteRenderer) spriteRenderer->Place().SetLocalScale({share, share, share});
}

void Tween_BallMark2::Update() {
    Place().Rotate({0, 360 * rt::Clock::DeltaTime(), 0});
}
