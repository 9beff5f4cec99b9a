#pragma once

#include <memory>

#include "runtime/draw/Texture.h"
#include "runtime/ui/UiImage.h"

/// Recolours the image beside it. The mask's red picks a column of the palette, whose rows are the
/// palettes, the first on top. A change of palette may fade.
///
/// The UI is drawn without materials, so the picture is printed anew at each change: keep masks small. Both
/// pictures must be readable ("x.png?readable").
class ColorPaletteImage : public rt::Component {
public:
    enum class PaletteMaskFormat { Blend /* has an alpha of its own */, R8 };
    static constexpr float DefaultPaletteTransitionDuration = 0.25f;

    static void Describe(rt::Fields<ColorPaletteImage>& saved);

    void SetMaskSprite(std::shared_ptr<rt::Sprite> sprite);
    void SetPaletteTexture(std::shared_ptr<rt::Texture> texture);
    int ColorCount() const { return paletteTexture ? paletteTexture->Width() : 0; }
    int PaletteCount() const { return paletteTexture ? paletteTexture->Height() : 0; }

    int PaletteIndex() const { return paletteIndex; }   // during a fade: where it leads
    void SetPaletteIndex(int index) { SetPaletteIndex(index, animatePaletteTransitions); }
    void SetPaletteIndex(int index, bool animate);
    void SetPaletteIndex(int index, float transitionDuration);
    void SetPaletteIndexImmediate(int index);
    float GetPaletteTransitionProgress() const;
    /// After a change of the fields below.
    void Apply();

    PaletteMaskFormat maskFormat = PaletteMaskFormat::Blend;
    bool applyMaskSprite = true;   // else, and without one, the image's own sprite is the mask
    bool animatePaletteTransitions = false;
    float paletteTransitionDuration = DefaultPaletteTransitionDuration;
    bool outputBilinear = false;

private:
    void Enabled() override { Apply(); }
    void Disabled() override;
    void Update() override;
    int Clamped(int index) const;
    bool IsFading() const { return fadeDuration > 0; }
    rt::Image Print(const rt::Sprite& mask, const rt::Image& palette) const;

    std::shared_ptr<rt::Sprite> maskSprite;
    std::shared_ptr<rt::Texture> paletteTexture;
    std::shared_ptr<rt::Sprite> shownMask, printed;   // the image shows the second in place of the first
    int paletteIndex = 0;
    int fromIndex = 0;
    float fadeElapsed = 0, fadeDuration = 0;   // real seconds
};
