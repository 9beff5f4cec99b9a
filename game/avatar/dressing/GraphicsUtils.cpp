/*
 * Keeps one active target with a pixel rectangle, and draws textured rectangles into it through a
 * material. Both live in one static record shared by these calls, so a target has to be set before
 * DrawTexture. Into saves and restores the pair for nested drawing, while Blit sets its own target
 * and leaves none active.
 */
#include "game/avatar/dressing/GraphicsUtils.h"

#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/PixelDrawing.h"

namespace {
struct ActiveDrawing {
    rt::RenderTarget* target = nullptr;
    rt::Rect paper;
    std::shared_ptr<rt::Material> plain;
};
rt::Static<ActiveDrawing> activeDrawing;
}   // namespace

void GraphicsUtils::SetActiveRenderTexture(rt::RenderTarget& target) {
    activeDrawing->target = &target;
    activeDrawing->paper = {0, 0, static_cast<float>(target.Width()), static_cast<float>(target.Height())};
}

void GraphicsUtils::ResetActiveRenderTexture() {
    activeDrawing->target = nullptr;
}

rt::RenderTarget* GraphicsUtils::ActiveRenderTexture() {
    return activeDrawing->target;
}

void GraphicsUtils::LoadPixelMatrix(float left, float right, float bottom, float top) {
    // Top is the origin and the height grows downwards: (0, 1024, 512, 0) gives the rectangle 0,
    // 0, 1024, 512.
    activeDrawing->paper = {left, top, right - left, bottom - top};
}

GraphicsUtils::Into::Into(rt::RenderTarget& target)
    : before(activeDrawing->target), paperBefore(activeDrawing->paper) {
    // The initialisers have saved the old target and matrix by now; this call overwrites both.
    SetActiveRenderTexture(target);
}

GraphicsUtils::Into::~Into() {
    // Written directly, since the earlier target may be null and SetActiveRenderTexture would
    // replace its matrix with the full size.
    activeDrawing->target = before;
    activeDrawing->paper = paperBefore;
}

std::shared_ptr<rt::Material> GraphicsUtils::NewMaterial(std::string_view shader) {
    const auto found = rt::Shader::Find(shader);
    return found ? std::make_shared<rt::Material>(found) : nullptr;
}

rt::Material* GraphicsUtils::DrawTextureGLMat() {
    // Created on first use and kept; after a failed lookup the next call tries again.
    if (!activeDrawing->plain) activeDrawing->plain = NewMaterial("Hidden/BlitCopy");
    if (!activeDrawing->plain)
        rt::Log::Error("[GraphicsUtils] DrawTexture: Cannot find shader 'Hidden/BlitCopy'.");
    return activeDrawing->plain.get();
}

void GraphicsUtils::DrawTexture(const rt::Rect& place, const Picture& texture, rt::Material* material) {
    DrawTexture(place, texture, {0, 0, 1, 1}, material);
}

void GraphicsUtils::DrawTexture(const rt::Rect& place, const Picture& texture, const rt::Rect& source,
                                rt::Material* material) {
    if (!texture) return rt::Log::Error("[GraphicsUtils] DrawTexture: texture is null.");
    rt::Material* used = material ? material : DrawTextureGLMat();
    if (!used) return rt::Log::Error("[GraphicsUtils] DrawTexture: material is null.");
    RT_ASSERT(activeDrawing->target);
    used->values.SetTexture("_MainTex", texture);
    rt::PixelDrawing(*activeDrawing->target, activeDrawing->paper).Add(*used, place, source);
    if (!material) used->values.Remove("_MainTex");   // it would keep the texture alive
}

void GraphicsUtils::Blit(const Picture& source, rt::RenderTarget* destination) {
    if (!source || !destination) {
        rt::Log::Error("[GraphicsUtils] Blit - src or dst is null.");
    } else {
        try {
            SetActiveRenderTexture(*destination);
            destination->Clear({0, 0, 0, 0});
            // The rectangle is the whole destination here, because SetActiveRenderTexture has just
            // set it.
            DrawTexture(activeDrawing->paper, source);
        } catch (const std::exception& error) {
            rt::Log::Error("[GraphicsUtils] Blit - Exception: {0}", error.what());
        }
    }
    // Reached after an error or exception as well, so the destination does not stay active.
    ResetActiveRenderTexture();
}
