#pragma once

#include <array>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/shading/Material.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

namespace Common {

/// Lays three colours behind the label on its object, in the shape of its letters smeared sideways. That is
/// baked into a picture whenever text, size or a setting changes, and shown by an image of its own just
/// before the label. Lengths are canvas units.
class RainbowGlowBehindText : public rt::Component {
public:
    static void Describe(rt::Fields<RainbowGlowBehindText>& saved);

    std::shared_ptr<rt::Material> glowMaterial;   // gets the letters, white on nothing, as "_MainTex"
    float marginX = 20, marginY = 2;
    float horizontalBlur = 20;   // at most `marginX`
    float glowDensity = 1, glowOpacity = 0.65f;
    float bakeResolutionScale = 0.5f;   // texels for one pixel of the screen
    // The part of the text's width that the colours run through, and their stops within it.
    float rampWidthFraction = 0.36f, rampLeftFraction = 0.36f;
    float rampStart = 0.108f, rampMid = 0.625f, rampEnd = 0.992f;
    rt::Color rampColorStart = rt::Color::Hex(0x3000FF), rampColorMid{1, 0, 0},
              rampColorEnd = rt::Color::Hex(0x06E900);
    rt::Ref<rt::Object> glowImageParent;   // none = the label's

    /// At the end of this frame.
    void Rebake() { _baked.reset(); }
    float ScaleFactor() const;

private:
    /// All that a bake depends on.
    struct Recipe {
        std::string text;
        rt::TextStyle style;
        rt::Rect bounds;
        rt::Vec2 rectSize;
        std::array<float, 12> numbers;
        std::array<rt::Color, 3> colors;

        bool operator==(const Recipe&) const = default;
    };

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateUpdate() override;
    void Destroyed() override;

    Recipe CurrentRecipe() const;
    bool Bake();
    rt::Vec2 GlowArea() const;
    void SetBakeValues(rt::Vec2 area);
    void FollowLabel();
    void WarnOnce(std::string_view about, const std::string& warning);

    static constexpr int MinRtSize = 16;
    rt::Ref<rt::UiText> _text;
    rt::Ref<rt::UiRawImage> _glowImage;
    std::unique_ptr<rt::Material> _bakeMat;
    std::unique_ptr<rt::RenderTarget> _glowRt;
    std::optional<Recipe> _baked;
    std::set<std::string_view> warned;
};

}   // namespace Common
