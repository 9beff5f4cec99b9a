#pragma once

#include <functional>
#include <string>

#include "runtime/scene/Component.h"

namespace rt {
class Button;
class Texture;
class UiText;
}   // namespace rt

namespace RuntimeTextureCompression {

/// For developers: a text over the match that tells what compression did, and a button that chooses the mode.
class MatchAvatarCompressionControls : public rt::Component {
public:
    /// Adds the text below `debugUi`. Nothing unless the save is a developer's.
    static void Attach(rt::Object& debugUi, std::function<std::string()> describeHairTextures);

    /// A copy of a button of the developer panel, beside it. Its template must bind no calls.
    static rt::Button& CreateSelector(const rt::Button& model);
    static void RefreshSelector(rt::Button& button);

    static std::string DescribeTexture(std::string_view label, const rt::Texture* texture);
    static std::string FormatSize(size_t bytes);

private:
    void Update() override;

    rt::Ref<rt::UiText> info;
    std::function<std::string()> describeHairTextures;
    double nextRefresh = 0;   // unscaled time
};

}   // namespace RuntimeTextureCompression
