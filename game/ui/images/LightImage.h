#pragma once

#include <memory>

#include "runtime/ui/Sprite.h"
#include "runtime/ui/UiGraphic.h"

/// The lawn of the career map: a sprite in whole tiles, or a small one stretched, under a veil of light.
class LightImage : public rt::UiGraphic {
public:
    static void Describe(rt::Fields<LightImage>& saved);

    const std::shared_ptr<rt::Sprite>& Sprite() const { return sprite; }
    /// One whose sides are 128 pixels together, or more, is tiled.
    void SetSprite(std::shared_ptr<rt::Sprite> value);
    void FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) override;

    rt::Color lightColor{0, 0, 0, 0};
    bool RepeatTexture = true;

protected:
    const rt::Texture* Picture() const override;
    void PaintWhole(rt::UiPaint& paint) override;

private:
    void FillLight(rt::UiMesh& mesh, const rt::Rect& area) const;

    std::shared_ptr<rt::Sprite> sprite;
    bool paintsLight = false;   // the second of its two coats
};
