#pragma once

#include <memory>

#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/shading/Material.h"

/// Draws pictures into an active target, in pixels with **y down from the top**. Kits, hair, flags and
/// banners are composed with it. A target must outlive the time it is active.
class GraphicsUtils {
public:
    /// Its own pixels count, until `LoadPixelMatrix`.
    static void SetActiveRenderTexture(rt::RenderTarget& target);
    static void ResetActiveRenderTexture();
    static rt::RenderTarget* ActiveRenderTexture();
    /// What the edges of the active target stand for.
    static void LoadPixelMatrix(float left, float right, float bottom, float top);

    /// Makes a target active while it lives; then the one before is again, with its matrix.
    class Into {
    public:
        explicit Into(rt::RenderTarget& target);
        ~Into();
        Into(const Into&) = delete;

    private:
        rt::RenderTarget* before;
        rt::Rect paperBefore;
    };

    using Picture = std::shared_ptr<const rt::Texture>;
    /// `place`: left, top, width, height. The texture becomes the material's "_MainTex"; without a material
    /// it is drawn as it is.
    static void DrawTexture(const rt::Rect& place, const Picture& texture, rt::Material* material = nullptr);
    /// `source`: shares of the texture from its bottom left.
    static void DrawTexture(const rt::Rect& place, const Picture& texture, const rt::Rect& source,
                            rt::Material* material = nullptr);
    /// Over the whole destination. Afterwards no target is active.
    static void Blit(const Picture& source, rt::RenderTarget* destination);

    static rt::Material* DrawTextureGLMat();
    /// A new material of a shader by name; none when that is missing.
    static std::shared_ptr<rt::Material> NewMaterial(std::string_view shader);
};
