/*
 * Loads a WebP picture when the component starts, puts it on the raw image of its object and turns
 * it upright by mirroring the object's height.
 */
#include "game/app/SplashLoader.h"

#include "game/foundation/loading/WebPLoader.h"
#include "runtime/ui/UiImage.h"

void SplashLoader::Describe(rt::Fields<SplashLoader>& saved) {
    saved("picture", &SplashLoader::picture);
    saved("sizedown", &SplashLoader::sizedown);
}

void SplashLoader::LoadPng(std::string_view fileName) {
    auto texture = Common::WebPLoader::LoadWebP(std::string(fileName) + ".webp", sizedown);
    auto* image = Get<rt::UiRawImage>();
    // Without an image or a texture the scale must stay as it was.
    if (!image || !texture) return;
    image->SetTexture(std::move(texture));
    const rt::Vec3 scale = Place().LocalScale();   // the picture comes standing on its head
    Place().SetLocalScale({scale.x, -scale.y, scale.z});
}
