#include "game/level/effects/Tween_BallMark.h"

#include "runtime/core/Clock.h"

void Tween_BallMark::Describe(rt::Fields<Tween_BallMark>& saved) {
    saved("spriteRenderer", &Tween_BallMark::spriteRenderer);
}

void Tween_BallMark::Enabled() {
    SetAlpha(1);
    const auto fade = [this](float from, float to, rt::Ease ease) {
        return rt::AnimateNumber(this, from, to, 1.5f, [this](float alpha) { SetAlpha(alpha); })
            .SetEase(ease);
    };
    rt::Sequence pulse;
    pulse.Append(fade(1, 0, rt::Ease::InExpo)).Append(fade(0, 1, rt::Ease::OutExpo));
    seq = pulse.SetLoops(-1).SetTarget(*this);
}

void Tween_BallMark::Disabled() {
    seq.Kill();
    SetAlpha(1);
}

void Tween_BallMark::SetAlpha(float alpha) {
    if (!spriteRenderer || spriteRenderer->materials.empty()) return;
    rt::Color color = spriteRenderer->materials[0]->values.GetColor("_Color");
    color.a = alpha;
    spriteRenderer->block.SetColor("_Color", color);
}

void Tween_BallMark2::Update() {
    Place().Rotate({0, 360 * rt::Clock::DeltaTime(), 0});
}
