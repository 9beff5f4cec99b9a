#pragma once

#include "runtime/ui/UiImage.h"

/// An image that repeats or shifts its sprite, or shows the piece of another image that lies under it.
class TilingOffsetImage : public rt::UiImage {
public:
    enum class UvSourceMode { Manual, ReferenceImageCoverage };

    static void Describe(rt::Fields<TilingOffsetImage>& saved);

    void SetUv(rt::Vec2 tiling, rt::Vec2 offset);
    /// Takes the reference's sprite now; otherwise at the end of the frame.
    void RefreshUv();
    void UseParentImage() { ReferenceImage = nullptr; }
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;

    UvSourceMode SourceMode = UvSourceMode::Manual;
    rt::Vec2 UvTiling{1, 1}, UvOffset;
    bool ClampUvToSprite = true;
    rt::Ref<rt::UiImage> ReferenceImage;   // none: the nearest image above
    bool SyncReferenceSprite = true;
    bool ClipToReferenceRect = true;

private:
    void LateUpdate() override { RefreshUv(); }
    const rt::UiImage* Reference() const;
    void ShiftUv(rt::UiMesh& mesh) const;
    void Cover(rt::UiMesh& mesh, const rt::UiImage& reference) const;
};
