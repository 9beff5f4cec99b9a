#pragma once

#include "runtime/ui/UiImage.h"

/// A sliced image whose left and right ends grow with its height, so that they keep their shape.
class SliceScaleCornerImage : public rt::UiImage {
public:
    static void Describe(rt::Fields<SliceScaleCornerImage>& saved);

    /// In canvas units; borders that do not fit meet exactly.
    rt::SpriteBorder GetAdjustedBorders(const rt::Sprite& shown, rt::Vec2 size) const;
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;

    bool fillsCenter = true;
};
