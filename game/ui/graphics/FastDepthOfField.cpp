/*
 * Blurs what lies behind the focus in three passes and lets the quality index switch the effect
 * off. Each frame the lens values come first, because they also yield the share of the picture
 * that is sharp, and that bounds all later drawing. The frame is shrunk into a mip chain, the
 * chain is blended into a small veil, and the veil is drawn over the frame before it is copied to
 * the target. A component registers with the manager before it hooks its effect into the camera,
 * since registering may switch it off.
 */
#include "game/ui/graphics/FastDepthOfField.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/shading/Material.h"

namespace Common {

static bool AffordsDepthOfField() {
    return AutoGraphicQuality::CurQualityIndex() > 1;
}

class FastDepthOfField::Effect : public rt::ImageEffect {
public:
    Effect(FastDepthOfField& settings, std::shared_ptr<rt::Shader> shader)
        : settings(settings), dofMaterial(std::move(shader)) {}

private:
    enum class DOFShaderPass { MipmapGeneration, DepthOfField, DepthOfField_Debug, Hang };
    static constexpr int veilStep = 4;   // pixels of the frame to one of the veil

    void Apply(const rt::RenderTarget& source, const rt::RenderTarget& target,
               const rt::Camera& camera) override {
        // Must run before any draw: it fills the material values that the passes share.
        const float sharpBelow = SetLens(camera.Seen().In({float(source.Width()), float(source.Height())}));
        if (sharpBelow < 1) {
            DrawVeil(source, sharpBelow);
            // Into the source, whose depth keeps the veil behind the men.
            Draw(DOFShaderPass::Hang, *veil, source, {1, 1}, sharpBelow);
            dofMaterial.values.Remove("_MainTex");
        }
        source.CopyTo(target);
    }

    /// What is soft needs few pixels: all but the last blend happens in small pictures.
    void DrawVeil(const rt::RenderTarget& source, float sharpBelow) {
        // Each side is rounded on its own: with the closest rule 1920 x 1080 works as 2048 x 1024,
        // and the texture made below is 1024 x 512.
        const int width = WorkingSide(source.Width(), settings->renderTextureSize),
                  height = WorkingSide(source.Height(), settings->renderTextureSize);
        // Level 0 would be as sharp as the frame, so it is never made.
        Provide(dofRenderTexture, width / 2, height / 2, {.depth = false, .mips = true, .blendsMips = false});
        const rt::Vec2 scale{std::max(float(width) / float(source.Width()), 1.f),
                             std::max(float(height) / float(source.Height()), 1.f)};
        // Two texels of the blurriest level, as a share of the height: level 4 and height 1024
        // give 32 / 1024, about 0.03. The shrunken picture starts that much lower, so that the
        // blur just above the edge finds pixels of this frame under it.
        const float reachOfBlur = std::exp2(settings->maxTexLOD + 1) / float(height);
        Draw(DOFShaderPass::MipmapGeneration, source, *dofRenderTexture, scale,
             sharpBelow / scale.y - reachOfBlur);
        // The smaller levels are made from what was just drawn, so this belongs between the two
        // draws.
        dofRenderTexture->UpdateMips();

        Provide(veil, source.Width() / veilStep, source.Height() / veilStep, {.depth = false});
        // The veil is reused from frame to frame and the next draw fills only the part above
        // sharpBelow, so the old picture has to go first.
        veil->Clear({0, 0, 0, 0});
        dofMaterial.values.SetTexture("_CameraDepthTexture", source.Depth());
        Draw(settings->debug ? DOFShaderPass::DepthOfField_Debug : DOFShaderPass::DepthOfField,
             *dofRenderTexture, *veil, {1 / scale.x, 1 / scale.y}, sharpBelow);
        // The last pass draws into the source, and its depth must not be bound for reading while
        // it is tested against.
        dofMaterial.values.Remove("_CameraDepthTexture");
    }

    // Keeps the target while its size fits, so nothing is allocated in a steady frame. Options are
    // not compared: each target must be asked for with the same ones every time.
    static void Provide(std::unique_ptr<rt::RenderTarget>& target, int width, int height,
                        rt::RenderTargetOptions options) {
        if (!target || target->Width() != width || target->Height() != height)
            target = std::make_unique<rt::RenderTarget>(width, height, options);
    }

    /// Returns the share of the picture's height below which even the grass is in focus: nothing is done
    /// there.
    float SetLens(const rt::View& view) {
        // How far a ray drops for each metre along the view. It changes evenly over the picture,
        // so three corners describe it everywhere: atOrigin + across * x + upwards * y.
        const auto fall = [&](rt::Vec2 share) {
            return view.position.y - view.ToWorld(share * view.size, 1).y;
        };
        const float atOrigin = fall({0, 0}), across = fall({1, 0}) - atOrigin,
                    upwards = fall({0, 1}) - atOrigin;
        // Kept above zero for a camera at or under the ground, as the focus row is derived from
        // it.
        const float eyeHeight = std::max(view.position.y - rt::SceneLight::Current().ground, 0.01f);
        rt::ShaderValues& values = dofMaterial.values;
        values.SetNumber("_FocusDistance", settings->focusDistance);
        values.SetNumber("_FocusRange", std::max(settings->focusRange, 0.01f));
        values.SetNumber("_MaxTexLOD", settings->maxTexLOD);
        values.SetVector("clipPlanes", {view.near, view.far, eyeHeight, 0});
        values.SetVector("rayFall", {across, upwards, atOrigin, 0});
        // Never nearer than the near plane, which keeps the depth below from turning negative.
        const float sharpUpTo = std::max(settings->focusDistance + settings->focusRange, view.near);
        // Perspective depth of the end of the focus, 0 at the near plane and 1 at the far one.
        // Near 1, far 101 and 13 m give 12 / 13 * 1.01, about 0.93; the next line stretches that
        // to -1..1, about 0.86. Debug takes -1, the near plane, so that nothing stands before the
        // veil.
        const float stored = rt::Clamp01((1 - view.near / sharpUpTo) * view.far / (view.far - view.near));
        values.SetNumber("veilDepth", settings->debug ? -1 : 2 * stored - 1);
        // If rays do not flatten towards the top, no row parts sharp from soft, so the whole
        // picture is treated. This also rules out a division by zero below.
        if (settings->debug || upwards >= 0) return 0;
        const float atFocus = eyeHeight / sharpUpTo;
        // A ray meets the ground at eyeHeight / fall, so it is in focus while its fall is at least
        // atFocus. The row is solved for the side where rays fall least, hence the min. Eye height
        // 6.5 and focus up to 13 give 0.5; with atOrigin 1, across 0 and upwards -1 the lower half
        // is sharp.
        return rt::Clamp01((atFocus - atOrigin - std::min(across, 0.f)) / upwards);
    }

    void Draw(DOFShaderPass pass, const rt::RenderTarget& from, const rt::RenderTarget& to, rt::Vec2 scale,
              float bottom) {
        // All three keywords are written each time because the passes share one material; Hang is
        // the pass with none of them on.
        dofMaterial.SetKeyword("DOF_MIPMAP_GENERATION", pass == DOFShaderPass::MipmapGeneration);
        dofMaterial.SetKeyword("DOF_VEIL", pass == DOFShaderPass::DepthOfField);
        dofMaterial.SetKeyword("DOF_DEBUG", pass == DOFShaderPass::DepthOfField_Debug);
        dofMaterial.values.SetTexture("_MainTex", from.Picture());
        dofMaterial.values.SetVector("_UVScale", {scale.x, scale.y, 0, 0});
        rt::PixelDrawing(const_cast<rt::RenderTarget&>(to), {0, 0, 1, 1})
            .Add(dofMaterial, {0, 0, 1, 1 - bottom}, {0, bottom, 1, 1 - bottom});
    }

    rt::Ref<FastDepthOfField> settings;
    rt::Material dofMaterial;
    std::unique_ptr<rt::RenderTarget> dofRenderTexture, veil;
};

void FastDepthOfField::Describe(rt::Fields<FastDepthOfField>& saved) {
    saved("focusDistance", &FastDepthOfField::focusDistance);
    saved("focusRange", &FastDepthOfField::focusRange);
    saved("maxTexLOD", &FastDepthOfField::maxTexLOD);
    saved("renderTextureSize", &FastDepthOfField::renderTextureSize);
    saved("debug", &FastDepthOfField::debug);
}

// The previous rule rounds half the side up: 1080 gives 540, then 1024. The closest rule compares
// the distances to both neighbours, and a tie goes up: 1536 becomes 2048.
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
    // Asked only after registering, which may just have switched this component off.
    if (!IsEnabled() || !camera) return;
    // The effect outlives being switched off, so the shader is looked up once; if it is not found,
    // the next enabling tries again.
    if (const auto shader = effect ? nullptr : rt::Shader::Find("Hidden/FastDepthOfField"))
        effect = std::make_shared<Effect>(*this, shader);
    if (effect) camera->effects.insert(camera->effects.begin(), effect);   // only the first has the depth
}

void FastDepthOfField::Disabled() {
    FastDepthOfFieldManager::Instance().Unregister(*this);
    if (auto* camera = Get<rt::Camera>()) std::erase(camera->effects, effect);
}

void FastDepthOfFieldManager::Register(FastDepthOfField& effect) {
    // Taking it out first keeps each effect in the list once. It must be back in the list before
    // SetEnabled, so that switching off can remove it.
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
