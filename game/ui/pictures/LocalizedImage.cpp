/*
 * Gives the image on the same object the atlas sprite named by imageId, once, when the component
 * starts. With splash style 4, anim set and a logo imageId, the first logo frame is set instead
 * and the LogoEffect routine swaps in the later ones.
 */
#include "game/ui/pictures/LocalizedImage.h"

#include "game/foundation/loading/ResourcesManager.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/ui/UiImage.h"

void LocalizedImage::Describe(rt::Fields<LocalizedImage>& saved) {
    saved("imageId", &LocalizedImage::imageId);
    saved("setNativeSize", &LocalizedImage::setNativeSize);
    saved("anim", &LocalizedImage::anim);
}

void LocalizedImage::Start() {
    rt::UiImage* image = Get<rt::UiImage>();
    const auto atlas = Common::ResourcesManager::Instance().GetSpriteAtlas("2DTextureSimple", true);
    if (!image) return;
    // The new name still contains splash_logo, so the test for the animated logo below matches it
    // too.
    if (imageId == "splash_logo") imageId = "splash_logo2";
    auto sprite = atlas ? atlas->Find(imageId) : nullptr;
    if (PZ::ABTest::SplashStyle() == 4 && anim && imageId.find("splash_logo") != std::string::npos) {
        sprite = atlas ? atlas->Find("logo_0001") : nullptr;
        StartCoroutine(LogoEffect(atlas));
    }
    if (!sprite) {
        rt::Log::Warning("localized image {0} not found!", imageId);
        return;
    }
    image->SetSprite(sprite);
    if (setNativeSize) image->SetNativeSize();
}

rt::Routine LocalizedImage::LogoEffect(std::shared_ptr<rt::SpriteAtlas> atlas) {
    for (int frame = 2; frame <= 45; ++frame) {
        co_await rt::NextFrame();
        rt::UiImage* image = Get<rt::UiImage>();
        // The number is not padded: frame 2 asks for logo_0002, frame 12 for logo_00012.
        if (image && atlas) image->SetSprite(atlas->Find(rt::Format("logo_000{0}", frame)));
    }
}
