#pragma once

#include <string>

#include "runtime/scene/Component.h"
#include "runtime/scene/Routine.h"
#include "runtime/ui/UiImage.h"

namespace rt {
class SpriteAtlas;
}

/// Whose picture the start shows, by the language of the device.
enum class SplashStyle { Default, Player09, Player10, Player11, Player12, Player13 };

/// Shows its object only to players with this style.
class LocalizedImageDisplay : public rt::Component {
public:
    static void Describe(rt::Fields<LocalizedImageDisplay>& saved) {
        saved("style", &LocalizedImageDisplay::style);
    }

    static SplashStyle CurrentStyle();
    static void SetCurrentStyle(SplashStyle style);

private:
    void Created() override;

    SplashStyle style = SplashStyle::Default;
};

/// An image whose sprite may differ by language; the logo can be an animated one.
class LocalizedImage : public rt::Component {
public:
    static void Describe(rt::Fields<LocalizedImage>& saved);

private:
    void Start() override;
    /// Frames 2 to 45, one each frame of the game.
    rt::Routine LogoEffect(std::shared_ptr<rt::SpriteAtlas> atlas);

    std::string imageId;   // name of its sprite
    bool setNativeSize = false;
    bool anim = true;
};
