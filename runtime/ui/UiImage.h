#pragma once

#include <memory>

#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/Sprite.h"
#include "runtime/ui/UiGraphic.h"

namespace rt {

/// Shows a sprite; without one a plain rectangle in its colour.
class UiImage : public UiGraphic, public LayoutSource {
public:
    enum class Mode { Simple, Sliced, Tiled, Filled };
    enum class FillDirection { LeftToRight, RightToLeft, Upwards, Downwards, Clockwise, CounterClockwise };

    static void Describe(Fields<UiImage>& saved);

    const std::shared_ptr<rt::Sprite>& Sprite() const { return sprite; }
    void SetSprite(std::shared_ptr<rt::Sprite> value) { sprite = std::move(value); }
    void SetNativeSize();

    Mode mode = Mode::Simple;
    bool keepsAspect = false;                          // simple and filled ones
    FillDirection fill = FillDirection::LeftToRight;   // turns begin at the top
    float fillAmount = 1;
    bool goesOn = false;   // beside the screen, mirrored at its sides: a crowd has no end

    bool IsHit(Vec2 local) const override;
    bool GoesOn() const override { return goesOn; }

protected:
    void FillMesh(UiMesh& mesh, float pixelsPerUnit) override;
    const Texture* Picture() const override { return sprite ? sprite->Picture().get() : nullptr; }

private:
    LayoutSize PreferredSize(int axis) const override;
    Rect Shown() const;

    std::shared_ptr<rt::Sprite> sprite;
};

/// Shows a whole texture or a part of it: portraits, photos, rendered pictures.
class UiRawImage : public UiGraphic {
public:
    static void Describe(Fields<UiRawImage>& saved);

    void SetTexture(std::shared_ptr<Texture> value) { texture = std::move(value); }
    const std::shared_ptr<Texture>& ShownTexture() const { return texture; }

    Rect uv{0, 0, 1, 1};

protected:
    void FillMesh(UiMesh& mesh, float pixelsPerUnit) override;
    const Texture* Picture() const override { return texture.get(); }

private:
    std::shared_ptr<Texture> texture;
};

}   // namespace rt
