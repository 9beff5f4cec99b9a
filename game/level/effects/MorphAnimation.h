#pragma once

#include <vector>

#include "runtime/draw/Renderer.h"

/// Drives one blend shape of some meshes along a curve, once from its start.
class MorphAnimation : public rt::Component {
public:
    static void Describe(rt::Fields<MorphAnimation>& saved);

private:
    void Update() override;

    std::vector<rt::Vec2> animationCurve;   // seconds and weight, 0 to 1
    std::vector<rt::Ref<rt::SkinnedMeshRenderer>> _morph;
    int _morphWeightIndex = 0;
    float _time = 0;
};
