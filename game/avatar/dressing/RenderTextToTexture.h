#pragma once

#include <memory>
#include <string>

#include "runtime/draw/Texture.h"
#include "runtime/scene/Component.h"

/// Turns a short text into a texture that just fits it: names on shirts, slogans on banners.
/// `PlayerAppearanceTool::Init` makes the one that all share.
class RenderTextToTexture : public rt::Component {
public:
    enum class Style { Normal, Bold, Italic, BoldAndItalic };
    struct Parameter {
        bool sloganFont = false;
        rt::Color BgColor{1, 1, 1, 0};
        rt::Color TextColor{1, 1, 1, 1};
        Style FontStyle = Style::Normal;
        int fontSize = 25;
        bool EnableOutLine = false;   // widens the texture by twice its distance
        rt::Color OutlineColor{0, 0, 0, 1};
        rt::Vec2 OutlineDistance{1, 1};

        /// Shared by all who pass none.
        static Parameter& Default();
    };
    static void Describe(rt::Fields<RenderTextToTexture>& saved);

    /// A new one at every call, at least 8 x 8. Arabic must arrive in display form, as for any label.
    std::shared_ptr<rt::Texture> GetATexture(std::string_view text,
                                             const Parameter* parameter = nullptr) const;
    /// By the one that was created last; none when there is none.
    static std::shared_ptr<rt::Texture> GetTexture(std::string_view text,
                                                   const Parameter* parameter = nullptr);

private:
    void Created() override;

    std::string regularFont, sloganFont;
    bool upperCase = false;
};
