#include "game/ui/graphics/FastDepthOfField.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Material.h"
#include "runtime/draw/PixelDrawing.h"

namespace Common {

static bool AffordsDepthOfField() {
    return AutoGraphicQuality::CurQualityIndex() > 1;
}

class FastDepthOfField::Effect : public rt::ImageEffect {
public:
    Effect(FastDepthOfField& settings, std::shared_ptr<rt::Shader> shader)
        : settings(settings), dofMaterial(std::move(shader)) {}

private:
    enum class DOFShaderPass { MipmapGeneration, DepthOfField, DepthOfField_Debug };

    void Apply(const rt::RenderTarget& source, const rt::RenderTarget& target,
               const rt::Camera& camera) override {
        rt::View view = camera.Seen();
        view.size = {float(source.Width()), float(source.Height())};
        const float sharpBelow = SetLens(view);
        source.CopyTo(target);
        if (sharpBelow >= 1) return;

        const int width = WorkingSide(source.Width(), settings->renderTextureSize),
                  height = WorkingSide(source.Height(), settings->renderTextureSize);
        if (!dofRenderTexture || dofRenderTexture->Width() != width || dofRenderTexture->Height() != height)
            dofRenderTexture = std::make_unique<rt::RenderTarget>(
                width, height, rt::RenderTargetOptions{.depth = false, .mips = true, .blendsMips = false});
        const rt::Vec2 scale{std::max(float(width) / view.size.x, 1.f),
                             std::max(float(height) / view.size.y, 1.f)};
        const float reachOfBlur = std::exp2(settings->maxTexLOD + 1) / float(height);
        Draw(DOFShaderPass::MipmapGeneration, source, *dofRenderTexture, scale,
             sharpBelow / scale.y - reachOfBlur);
        dofRenderTexture->UpdateMips();

        dofMaterial.values.SetTexture("_CameraDepthTexture", source.Depth());
        Draw(settings->debug ? DOFShaderPass::DepthOfField_Debug : DOFShaderPass::DepthOfField,
             *dofRenderTexture, target, {1 / scale.x, 1 / scale.y}, sharpBelow);
        for (const char* picture : {"_MainTex", "_CameraDepthTexture"}) dofMaterial.values.Remove(picture);
    }

    /// Returns the share of the picture's height below which even the grass is in focus: nothing is done
    /// there.
    float SetLens(const rt::View& view) {
        const auto fall = [&](rt::Vec2 share) {
            return view.position.y - view.ToWorld(share * view.size, 1).y;
        };
        const float atOrigin = fall({0, 0}), across = fall({1, 0}) - atOrigin,
                    upwards = fall({0, 1}) - atOrigin;
        const float eyeHeight = std::max(view.position.y - rt::SceneLight::Current().ground, 0.01f);
        rt::ShaderValues& values = dofMaterial.values;
        values.SetNumber("_FocusDistance", settings->focusDistance);
        values.SetNumber("_FocusRange", std::max(settings->focusRange, 0.01f));
        values.SetNumber("_MaxTexLOD", settings->maxTexLOD);
        values.SetVector("clipPlanes", {view.near, view.far, eyeHeight, 0});
        values.SetVector("rayFall", {across, upwards, atOrigin, 0});
        if (settings->debug || upwards >= 0) return 0;
        const float atFocus = eyeHeight / std::max(settings->focusDistance + settings->focusRange, 0.01f);
        return rt::Clamp01((atFocus - atOrigin - std::min(across, 0.f)) / upwards);
    }

    void Draw(DOFShaderPass pass, const rt::RenderTarget& from, const rt::RenderTarget& to, rt::Vec2 scale,
              float bottom) {
        dofMaterial.SetKeyword("DOF_MIPMAP_GENERATION", pass == DOFShaderPass::MipmapGeneration);
        dofMaterial.SetKeyword("DOF_DEBUG", pass == DOFShaderPass::DepthOfField_Debug);
        dofMaterial.values.SetTexture("_MainTex", from.Picture());
        dofMaterial.values.SetVector("_UVScale", {scale.x, scale.y, 0, 0});
        rt::PixelDrawing(const_cast<rt::RenderTarget&>(to), {0, 0, 1, 1})
            .Add(dofMaterial, {0, 0, 1, 1 - bottom}, {0, bottom, 1, 1 - bottom});
    }

    rt::Ref<FastDepthOfField> settings;
    rt::Material dofMaterial;
    std::unique_ptr<rt::RenderTarget> dofRenderTexture;
};

void FastDepthOfField::Describe(rt::Fields<FastDepthOfField>& saved) {
    saved("focusDistance", &FastDepthOfField::focusDistance);
    saved("focusRange", &FastDepthOfField::focusRange);
    saved("maxTexLOD", &FastDepthOfField::maxTexLOD);
    saved("renderTextureSize", &FastDepthOfField::renderTextureSize);
    saved("debug", &FastDepthOfField::debug);
}

int FastDepthOfField::WorkingSide(int frameSide, RenderTextureSize rule) {
    const auto next = [](int side) { return static_cast<int>(std::bit_ceil(static_cast<unsigned>(side))); };
    if (rule == RenderTextureSize::PreviousPowerOfTwo) return next(frameSide / 2);
    const int above = next(frameSide);
    return rule == RenderTextureSize::NextPowerOfTwo || above - frameSide <= frameSide - above / 2
               ? above
               : above / 2;
}

void FastDepthOfField::Enabled() {
    FastDepthOfFieldManager::Instance().Register(*this);
    auto* camera = Get<rt::Camera>();
    if (!IsEnabled() || !camera) return;
    if (const auto shader = effect ? nullptr : rt::Shader::Find("Hidden/FastDepthOfField"))
        effect = std::make_shared<Effect>(*this, shader);
    if (effect) camera->effects.insert(camera->effects.begin(), effect);   // only the first has the depth
}

void FastDepthOfField::Disabled() {
    FastDepthOfFieldManager::Instance().Unregister(*this);
    if (auto* camera = Get<rt::Camera>()) std::erase(camera->effects, effect);
}

void FastDepthOfFieldManager::Register(FastDepthOfField& effect) {
    Unregister(effect);
    DepthOfFieldList.emplace_back(effect);
    effect.SetEnabled(AffordsDepthOfField());
}

void FastDepthOfFieldManager::Unregister(FastDepthOfField& effect) {
    std::erase_if(DepthOfFieldList, [&](const auto& each) { return !each || each == &effect; });
}

void FastDepthOfFieldManager::Refresh() {
    for (const auto& effect : std::vector(DepthOfFieldList))   // one that goes off leaves the list
        if (effect) effect->SetEnabled(AffordsDepthOfField());
}

}   // namespace Common
