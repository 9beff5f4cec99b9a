/*
 * Each frame compares a recipe of everything that shapes the glow with the one last baked, and
 * bakes again when they differ. A bake draws the letters into a borrowed mask, runs the material
 * over it into a picture of its own, and shows that picture on a generated image beside the label.
 * `FollowLabel` then copies the label's place, turn and scale to the image, so movement costs no
 * new bake. Enabling drops the recipe, which forces a bake that also switches the image back on.
 */
#include "game/ui/texts/RainbowGlowBehindText.h"

#include <algorithm>
#include <cmath>

#include "game/ui/graphics/AutoRecycleRenderTexturePool.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/ui/Canvas.h"

namespace Common {

void RainbowGlowBehindText::Describe(rt::Fields<RainbowGlowBehindText>& saved) {
    using Glow = RainbowGlowBehindText;
    saved("glowMaterial", &Glow::glowMaterial);
    saved("marginX", &Glow::marginX);
    saved("marginY", &Glow::marginY);
    saved("horizontalBlur", &Glow::horizontalBlur);
    saved("glowDensity", &Glow::glowDensity);
    saved("glowOpacity", &Glow::glowOpacity);
    saved("bakeResolutionScale", &Glow::bakeResolutionScale);
    saved("rampWidthFraction", &Glow::rampWidthFraction);
    saved("rampLeftFraction", &Glow::rampLeftFraction);
    saved("rampStart", &Glow::rampStart);
    saved("rampMid", &Glow::rampMid);
    saved("rampEnd", &Glow::rampEnd);
    saved("rampColorStart", &Glow::rampColorStart);
    saved("rampColorMid", &Glow::rampColorMid);
    saved("rampColorEnd", &Glow::rampColorEnd);
    saved("glowImageParent", &Glow::glowImageParent);   // on no template
}

void RainbowGlowBehindText::Created() {
    _text = Get<rt::UiText>();
}

void RainbowGlowBehindText::Enabled() {
    Rebake();
}

void RainbowGlowBehindText::Disabled() {
    // The image is not a child of the label's object, so it has to be hidden here and destroyed in
    // `Destroyed` explicitly.
    if (_glowImage) _glowImage->SetEnabled(false);
}

void RainbowGlowBehindText::Destroyed() {
    if (_glowImage) _glowImage->Owner().Destroy();
}

float RainbowGlowBehindText::ScaleFactor() const {
    const rt::Canvas* canvas = rt::Canvas::Above(Owner());
    return canvas ? canvas->Scale() : 1;
}

void RainbowGlowBehindText::WarnOnce(std::string_view about, const std::string& warning) {
    // The set keeps views, not copies, so `about` must outlive the component; string literals do.
    if (warned.insert(about).second) rt::Log::Warning("[RainbowGlow] {0}", warning);
}

RainbowGlowBehindText::Recipe RainbowGlowBehindText::CurrentRecipe() const {
    return {_text->Text(),
            _text->Style(),
            _text->LaidOut().Bounds(),
            _text->Box().Size(),
            {ScaleFactor(), marginX, marginY, horizontalBlur, glowDensity, glowOpacity, bakeResolutionScale,
             rampWidthFraction, rampLeftFraction, rampStart, rampMid, rampEnd},
            {rampColorStart, rampColorMid, rampColorEnd}};
}

void RainbowGlowBehindText::LateUpdate() {
    if (!_text) return;
    // The recipe is kept only after a successful bake, so a failed one is tried again in the next
    // frame. A kept recipe also means that the image exists, which `FollowLabel` relies on.
    if (Recipe wanted = CurrentRecipe(); _baked != wanted && Bake()) _baked = std::move(wanted);
    if (_baked) FollowLabel();
}

/// Round the middle of the label's box, wide enough for the letters wherever they stand in it.
rt::Vec2 RainbowGlowBehindText::GlowArea() const {
    const rt::TextLayout& letters = _text->LaidOut();
    const rt::Vec2 middle = _text->Box().Size() / 2;
    rt::Vec2 reach{2, 2};
    for (const rt::TextCharacter& letter : letters.Characters()) {
        if (!letter.isVisible) continue;
        // The larger distance from the middle counts for both sides, which keeps the area centred
        // on the box even when the letters stand at one end.
        reach.x = std::max({reach.x, middle.x - letters.Bounds().x, letters.Bounds().Right() - middle.x});
        reach.y = std::max({reach.y, middle.y - letter.quad.y, letter.quad.Top() - middle.y});
    }
    // In a box 200 wide with letters from 50 to 190, the reach is 90; with a margin of 20 the area
    // is 220 wide.
    return (reach + rt::Vec2{marginX, marginY}) * 2;
}

void RainbowGlowBehindText::SetBakeValues(rt::Vec2 area) {
    if (horizontalBlur > marginX)
        WarnOnce("blur",
                 rt::Format("horizontalBlur ({0}) is larger than marginX ({1}), so the smear is clamped to "
                            "marginX and the glow will not reach as far as asked.",
                            horizontalBlur, marginX));
    // Clamped first, then sorted, while the colours keep their order: 0.9, 0.6 and 1.2 become 0.6,
    // 0.9 and 1.
    std::array stops{rt::Clamp01(rampStart), rt::Clamp01(rampMid), rt::Clamp01(rampEnd)};
    if (!std::ranges::is_sorted(stops))
        WarnOnce("stops",
                 "the rainbow stops (rampStart/rampMid/rampEnd) must be non-decreasing and within 0..1; they "
                 "were out "
                 "of order and have been sorted. Fix the fields rather than leaving them reversed.");
    std::ranges::sort(stops);
    const rt::Rect bounds = _text->LaidOut().Bounds();
    // The lower limits keep the divisions by `rampWidth` below from meeting zero when the text or
    // the fraction is empty.
    const float textWidth = std::max(bounds.width, 1.f), rampLeft = bounds.x + textWidth * rampLeftFraction,
                rampWidth = std::max(textWidth * rampWidthFraction, 0.0001f);

    rt::ShaderValues& values = _bakeMat->values;
    values.SetNumber("_BlurWidth", std::min(horizontalBlur, marginX) / area.x);
    values.SetNumber("_GlowDensity", std::max(glowDensity, 0.f));
    values.SetNumber("_GlowOpacity", rt::Clamp01(glowOpacity));
    values.SetNumber("_RampStart", stops[0]);
    values.SetNumber("_RampMid", stops[1]);
    values.SetNumber("_RampEnd", stops[2]);
    values.SetColor("_GoalColorStart", rampColorStart);
    values.SetColor("_GoalColorMid", rampColorMid);
    values.SetColor("_GoalColorEnd", rampColorEnd);
    values.SetNumber("_GoalUvScale", area.x / rampWidth);
    // With the scale, this turns a share of the picture's width into a share of the ramp. A
    // picture 140 wide in a box of 200 begins at x 30. For a ramp from 86 that is 36 wide, the
    // bias is -56 / 36 and the scale 140 / 36, so the picture's middle gives 14 / 36, which is x
    // 100.
    values.SetNumber("_GoalUvBias", ((_text->Box().Size().x - area.x) / 2 - rampLeft) / rampWidth);
}

bool RainbowGlowBehindText::Bake() {
    if (!glowMaterial) WarnOnce("material", "no glowMaterial assigned; nothing will render.");
    if (!rt::Canvas::Above(Owner()))
        WarnOnce("canvas", "no Canvas found; the glow needs the canvas scale factor.");
    if (!glowMaterial || ScaleFactor() <= 0) return false;
    // A copy, so the values set for this label do not land on the assigned material, which others
    // may share.
    _bakeMat = std::make_unique<rt::Material>(*glowMaterial);
    _bakeMat->name += " (bake)";
    const rt::Vec2 area = GlowArea();
    SetBakeValues(area);

    const auto texels = [this](float length) {
        // 140 units at a canvas scale of 1.5 and a resolution of 0.5 make 105 texels. Tiny areas
        // still get `MinRtSize`.
        return std::max(MinRtSize, static_cast<int>(std::ceil(ScaleFactor() * length *
                                                              std::max(bakeResolutionScale, 0.f))));
    };
    const rt::TargetShape shape{texels(area.x), texels(area.y), {.depth = false}};
    if (!_glowRt || _glowRt->Shape() != shape) _glowRt = std::make_unique<rt::RenderTarget>(shape);
    _glowRt->Picture()->SetName("RainbowGlowBaked");

    auto& pool = CommonAutoRecycleRenderTexturePool::Instance();
    const auto mask = pool.GetRenderTextureManual(shape);
    // A pooled texture may still hold an earlier picture.
    mask->Clear({0, 0, 0, 0});
    // Taken from the finished shape, since rounding up and the minimum can make the two axes
    // differ slightly from the canvas scale.
    const rt::Vec2 scale{float(shape.width) / area.x, float(shape.height) / area.y};
    rt::Batch batch;
    DrawText(batch, _text->LaidOut(), {(area - _text->Box().Size()) / 2 * scale, {scale.x, 0}, {0, scale.y}});
    batch.Draw(*mask);
    _bakeMat->values.SetTexture("_MainTex", mask->Picture());
    rt::PixelDrawing(*_glowRt, {0, 0, 1, 1}).Add(*_bakeMat, {0, 0, 1, 1});
    // The mask goes back to the pool next, so the material must let go of it first.
    _bakeMat->values.Remove("_MainTex");
    pool.Release(mask);

    if (!_glowImage) {
        rt::Object& image = rt::Object::Create("RainbowGlow (generated)",
                                               glowImageParent ? glowImageParent.Get() : Owner().Parent());
        image.SetLayer(Owner().Layer());
        // Taking the label's own index moves the label one further under a common parent, so the
        // image is drawn before it and lies behind.
        image.SetSiblingIndex(Owner().SiblingIndex());
        image.Add<rt::UiBox>();
        _glowImage = image.Add<rt::UiRawImage>();
        _glowImage->takesRays = false;
    }
    _glowImage->Box().SetSize(area);
    _glowImage->SetTexture(_glowRt->Picture());
    _glowImage->SetEnabled(true);
    return true;
}

/// Every frame: headlines slide and pop in.
void RainbowGlowBehindText::FollowLabel() {
    // The mean of two opposite corners is the middle of the box whatever its pivot, and `GlowArea`
    // is centred there too.
    const auto corners = _text->Box().WorldCorners();
    _glowImage->Place().SetPositionAndRotation((corners[0] + corners[2]) / 2, Place().Rotation());
    _glowImage->Place().SetLocalScale(Place().LocalScale());
}

}   // namespace Common
