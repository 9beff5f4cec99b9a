/*
 * Adds up the frame time since the component began and writes the curve's value at that moment, as
 * a percentage, to one blend shape of each listed mesh.
 */
#include "game/level/effects/MorphAnimation.h"

#include "runtime/core/Clock.h"
#include "runtime/tween/Ease.h"

void MorphAnimation::Describe(rt::Fields<MorphAnimation>& saved) {
    saved("animationCurve", &MorphAnimation::animationCurve);
    saved("_morph", &MorphAnimation::_morph);
    saved("_morphWeightIndex", &MorphAnimation::_morphWeightIndex);
}

void MorphAnimation::Update() {
    _time += rt::Clock::DeltaTime();
    rt::Curve curve;
    for (const auto [time, weight] : animationCurve) curve.keys.push_back({time, weight});
    // Clamped before scaling, so a key of 1.2 still gives 100.
    for (const rt::Ref<rt::SkinnedMeshRenderer>& mesh : _morph)
        if (mesh) mesh->SetShapeWeight(_morphWeightIndex, 100 * rt::Clamp01(curve.At(_time)));
}
