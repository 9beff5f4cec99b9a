/*
 * Prints a new sprite from a mask and a palette and shows it in the image in place of the mask.
 * Setters change the state and end in Apply, which settles the mask and prints; a running fade
 * makes Update do so each frame. A fade is on exactly while fadeDuration is above zero, and
 * paletteIndex already holds its goal.
 */
#include "game/ui/images/ColorPaletteImage.h"

#include <algorithm>

#include "runtime/core/Clock.h"
#include "runtime/scene/Fields.h"

void ColorPaletteImage::Describe(rt::Fields<ColorPaletteImage>& saved) {
    saved("maskSprite", &ColorPaletteImage::maskSprite);
    saved("paletteTexture", &ColorPaletteImage::paletteTexture);
    saved("paletteIndex", &ColorPaletteImage::paletteIndex);
    saved("maskFormat", &ColorPaletteImage::maskFormat);
    saved("applyMaskSprite", &ColorPaletteImage::applyMaskSprite);
    saved("animatePaletteTransitions", &ColorPaletteImage::animatePaletteTransitions);
    saved("paletteTransitionDuration", &ColorPaletteImage::paletteTransitionDuration);
    saved("outputBilinear", &ColorPaletteImage::outputBilinear);
}

void ColorPaletteImage::SetMaskSprite(std::shared_ptr<rt::Sprite> sprite) {
    maskSprite = std::move(sprite);
    Apply();
}

void ColorPaletteImage::SetPaletteTexture(std::shared_ptr<rt::Texture> texture) {
    paletteTexture = std::move(texture);
    // A fade between rows of the old palette has no meaning in the new one.
    fadeDuration = 0;
    Apply();
}

int ColorPaletteImage::Clamped(int index) const {
    // Without a palette the count is 0 and the result is 0.
    return std::clamp(index, 0, std::max(0, PaletteCount() - 1));
}

void ColorPaletteImage::SetPaletteIndex(int index, bool animate) {
    SetPaletteIndex(index, animate ? paletteTransitionDuration : 0.f);
}

void ColorPaletteImage::SetPaletteIndex(int index, float transitionDuration) {
    index = Clamped(index);
    // Asking again for the goal of a running fade must not restart it.
    if (transitionDuration > 0 && IsFading() && index == paletteIndex) return;
    // A fade that is interrupted starts from the palette it is nearer to. At 0.3 of the way from 1
    // to 2, a wish for 3 fades from 1, and a wish for 1 goes there at once.
    const int nearer = IsFading() && GetPaletteTransitionProgress() < 0.5f ? fromIndex : paletteIndex;
    if (transitionDuration <= 0 || index == nearer) return SetPaletteIndexImmediate(index);
    fromIndex = nearer;
    paletteIndex = index;
    fadeElapsed = 0;
    fadeDuration = std::max(0.0001f, transitionDuration);
    Apply();
}

void ColorPaletteImage::SetPaletteIndexImmediate(int index) {
    if (!IsFading() && Clamped(index) == paletteIndex) return;
    paletteIndex = index;
    fadeDuration = 0;
    Apply();
}

float ColorPaletteImage::GetPaletteTransitionProgress() const {
    return IsFading() ? rt::Clamp01(fadeElapsed / fadeDuration) : 0;
}

void ColorPaletteImage::Update() {
    if (!IsFading()) return;
    fadeElapsed += rt::Clock::UnscaledDeltaTime();
    // Ended before printing, so that the last print is the pure goal.
    if (fadeElapsed >= fadeDuration) fadeDuration = 0;
    Apply();
}

void ColorPaletteImage::Disabled() {
    fadeDuration = 0;
    // Puts the mask back only if the print is still shown; a sprite set by others since then
    // stays.
    if (auto* image = Get<rt::UiImage>(); image && printed && image->Sprite() == printed)
        image->SetSprite(shownMask);
}

rt::Image ColorPaletteImage::Print(const rt::Sprite& mask, const rt::Image& palette) const {
    const auto mixed = [share = IsFading() ? GetPaletteTransitionProgress() : 1](uint8_t from, uint8_t to) {
        return static_cast<uint8_t>(rt::Lerp(from, to, share) + 0.5f);
    };
    std::vector<rt::Color8> inks;
    for (int column = 0; column < palette.width; ++column) {
        // Pixel rows count from the bottom, palettes from the top: of 4 rows, palette 0 is row 3.
        // Only fromIndex is clamped here, as Apply has already clamped the other.
        const rt::Color8 from = palette.Pixel(column, palette.height - 1 - Clamped(fromIndex));
        const rt::Color8 to = palette.Pixel(column, palette.height - 1 - paletteIndex);
        inks.emplace_back(mixed(from.r, to.r), mixed(from.g, to.g), mixed(from.b, to.b), mixed(from.a, to.a));
    }
    const rt::Image& values = *mask.Picture()->Pixels();
    const rt::Rect area = mask.Area();
    rt::Image print(static_cast<int>(area.width), static_cast<int>(area.height));
    for (int y = 0; y < print.height; ++y)
        for (int x = 0; x < print.width; ++x) {
            const rt::Color8 value = values.Pixel(static_cast<int>(area.x) + x, static_cast<int>(area.y) + y);
            // Red spreads evenly over the columns and stays in range: with 4 colours, 63 picks 0,
            // 64 picks 1 and 255 picks 3.
            rt::Color8 ink = inks[value.r * inks.size() / 256];
            if (maskFormat == PaletteMaskFormat::Blend) ink.a = static_cast<uint8_t>(ink.a * value.a / 255);
            print.SetPixel(x, y, ink);
        }
    return print;
}

void ColorPaletteImage::Apply() {
    paletteIndex = Clamped(paletteIndex);
    auto* image = Get<rt::UiImage>();
    if (!image) return;
    // The image's own sprite counts as the mask only if it is not our print, or the next print
    // would recolour a recoloured picture.
    if (applyMaskSprite && maskSprite)
        shownMask = maskSprite;
    else if (image->Sprite() != printed)
        shownMask = image->Sprite();
    if (!shownMask || !shownMask->IsThere()) return;
    const rt::Image* palette = paletteTexture ? paletteTexture->Pixels() : nullptr;
    // Without readable pixels on both sides the mask is shown as it is.
    if (!shownMask->Picture()->Pixels() || !palette) return image->SetSprite(shownMask);

    const rt::TextureOptions options{.filter = outputBilinear ? rt::Filter::Linear : rt::Filter::Nearest,
                                     .readable = true};
    printed =
        std::make_shared<rt::Sprite>("ColorPaletteImage (" + Name() + ")",
                                     std::make_shared<rt::Texture>(Print(*shownMask, *palette), options),
                                     rt::Rect{0, 0, shownMask->Area().width, shownMask->Area().height});
    // Border and scale are carried over, so that the print is sliced and sized like the mask.
    printed->border = shownMask->border;
    printed->pixelsPerUnit = shownMask->pixelsPerUnit;
    image->SetSprite(printed);
}
