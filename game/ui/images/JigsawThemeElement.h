#pragma once

#include <memory>
#include <string>

#include "game/ui/JigsawThemeManager.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

namespace rt {
class Sprite;
}

/// Gives the image or label beside it one entry of the jigsaw's theme, once, when it starts. Who switches it
/// off before that keeps his own sprite.
class JigsawThemeElement : public rt::Component {
public:
    static void Describe(rt::Fields<JigsawThemeElement>& saved);
    /// Of the events' atlas; none while its pack has not come.
    static std::shared_ptr<rt::Sprite> GetSprite(std::string_view name);

    JigsawThemeManager::Element element = JigsawThemeManager::Element::Feature;
    JigsawThemeManager::Theme featureTheme = JigsawThemeManager::Theme::Theme0;
    std::string imageName;   // where the theme only adds its number

private:
    void Start() override;
    void Show(std::shared_ptr<rt::Sprite> sprite);
    void ShowFrom(const std::string& atlas, const std::string& name);
};
