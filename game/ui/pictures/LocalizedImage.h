#pragma once

#include <memory>
#include <string>

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Sprite.h"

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
