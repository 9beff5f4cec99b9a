#pragma once

#include <memory>
#include <vector>

#include "game/foundation/Singleton.h"
#include "runtime/scene/Component.h"

namespace Common {

/// Softens what its camera sees behind the focus, by reading the frame from a blurrier mip level.
///
/// Below quality 2 it switches itself off, and stays off until somebody switches it on again.
class FastDepthOfField : public rt::Component {
public:
    /// Of the working picture, from the frame's size.
    enum class RenderTextureSize { ClosestPowerOfTwo, NextPowerOfTwo, PreviousPowerOfTwo };
    static void Describe(rt::Fields<FastDepthOfField>& saved);
    static int WorkingSide(int frameSide, RenderTextureSize rule);

    float focusDistance = 10;   // m along the view
    float focusRange = 3;       // m behind it that stay sharp; the blur grows over three times as much
    float maxTexLOD = 4;
    RenderTextureSize renderTextureSize = RenderTextureSize::ClosestPowerOfTwo;
    bool debug = false;   // shows the blur as grey

private:
    class Effect;

    void Enabled() override;
    void Disabled() override;

    std::shared_ptr<Effect> effect;
};

/// Keeps the effects that are on in step with the quality level.
class FastDepthOfFieldManager : public Singleton<FastDepthOfFieldManager> {
public:
    void Init() {}
    void Register(FastDepthOfField& effect);
    void Unregister(FastDepthOfField& effect);
    void Refresh();

private:
    std::vector<rt::Ref<FastDepthOfField>> DepthOfFieldList;
};

}   // namespace Common
