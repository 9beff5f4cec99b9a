/*
 * Lays out one text, draws it in the style of a `Parameter` into a render target of fitting size,
 * and hands back the picture. The static `GetTexture` forwards to the component that last stored
 * itself in `Created`; `GetATexture` does the drawing and uses the shared defaults when it gets no
 * parameter.
 */
#include "game/avatar/dressing/RenderTextToTexture.h"

#include <algorithm>
#include <cmath>

#include "runtime/core/Statics.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/text/TextDraw.h"

static rt::Static<RenderTextToTexture::Parameter> defaultParameter;
static rt::Static<rt::Ref<RenderTextToTexture>> inst;

// Handed out by mutable reference, so a change made through it shows in each later text drawn
// without a parameter.
RenderTextToTexture::Parameter& RenderTextToTexture::Parameter::Default() {
    return *defaultParameter;
}

void RenderTextToTexture::Describe(rt::Fields<RenderTextToTexture>& saved) {
    saved("regularFont", &RenderTextToTexture::regularFont);
    saved("sloganFont", &RenderTextToTexture::sloganFont);
    saved("upperCase", &RenderTextToTexture::upperCase);
}

void RenderTextToTexture::Created() {
    *inst = this;
}

std::shared_ptr<rt::Texture> RenderTextToTexture::GetTexture(std::string_view text,
                                                             const Parameter* parameter) {
    return *inst ? (*inst)->GetATexture(text, parameter) : nullptr;
}

std::shared_ptr<rt::Texture> RenderTextToTexture::GetATexture(std::string_view text,
                                                              const Parameter* parameter) const {
    const Parameter& wanted = parameter ? *parameter : Parameter::Default();
    const float size = static_cast<float>(wanted.fontSize);
    const rt::TextLayout layout(text, {.font = wanted.sloganFont ? sloganFont : regularFont,
                                       .size = size,
                                       .wrap = false,
                                       .upperCase = upperCase});
    const bool isBold = wanted.FontStyle == Style::Bold || wanted.FontStyle == Style::BoldAndItalic;
    // Sideways shift per unit of height: a slanted text 40 high becomes 8 wider, which `words`
    // adds below.
    const float lean =
        wanted.FontStyle == Style::Italic || wanted.FontStyle == Style::BoldAndItalic ? 0.2f : 0;
    // Absolute values, so that a distance of {-2, 1} still adds 2 at the left and right and 1
    // above and below.
    const rt::Vec2 rim = wanted.EnableOutLine ? rt::Vec2{std::abs(wanted.OutlineDistance.x),
                                                         std::abs(wanted.OutlineDistance.y)}
                                              : rt::Vec2{};
    const rt::Vec2 words = text.empty() ? rt::Vec2{} : layout.Size() + rt::Vec2{layout.Size().y * lean, 0};
    const rt::Vec2 whole = words + rim * 2;

    rt::RenderTarget target(std::max(static_cast<int>(whole.x), 8), std::max(static_cast<int>(whole.y), 8),
                            {.depth = false, .mips = wanted.sloganFont});   // banners are seen from far
    target.Clear(wanted.BgColor);
    // The layout's bounds need not begin at zero; taking off their corner puts the text just
    // inside the rim.
    const rt::TextPlace place{.origin = rim - rt::Vec2{layout.Bounds().x, layout.Bounds().y},
                              .up = {lean, 1}};
    const float weight = isBold ? size / 50 : 0;
    rt::Batch batch;
    // The outline is the same text drawn fatter and first, so that the real text covers its
    // middle. Bold at size 25 has weight 0.5, and a distance of {1, 1} makes that 1.5 for this
    // pass.
    if (wanted.EnableOutLine)
        DrawText(batch, layout, place,
                 {.color = wanted.OutlineColor,
                  .outline = weight + std::max(rim.x, rim.y),
                  .outlineColor = wanted.OutlineColor});
    DrawText(batch, layout, place,
             {.color = wanted.TextColor, .outline = weight, .outlineColor = wanted.TextColor});
    batch.Draw(target);
    if (wanted.sloganFont) target.UpdateMips();
    return target.Picture();
}
