#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Singleton.h"
#include "runtime/draw/Image.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiImage.h"

namespace rt {
class RenderTarget;
}

/// Pictures of what the player sees under an element of the UI.
class ScreenshotHelper {
public:
    /// Pixels on the screen, cut at its edges, never empty.
    static rt::Rect AreaOf(const rt::UiBox& rect);
    /// Only after the frame has been drawn. None without drawing.
    static std::optional<rt::Image> CaptureRectTransform(const rt::UiBox& rect);
    /// Waits for the end of the frame. Start it on a component of yours.
    static rt::Routine CaptureCoroutine(rt::Ref<rt::UiBox> rect, std::function<void(rt::Image)> callback);
    static void CaptureAndShareBackground(const rt::UiBox& rect, std::string_view fileName = "SharedImage");
};

/// Saves pictures as PNG and hands them to other apps.
class ImageShareHelper {
public:
    static std::string DefaultSaveFolder();

    /// Path of the file, or empty and one log line. Without a name it is called after the local time.
    static std::string SaveTextureAsPNG(const rt::Image* texture, std::string_view fileName = {},
                                        std::string folder = {});
    static std::string SaveRenderTextureAsPNG(const rt::RenderTarget* renderTexture,
                                              std::string_view fileName = {}, std::string folder = {});
    static void ShareTexture(const rt::Image* texture, std::string_view shareText = {},
                             std::string_view fileName = {}, std::string folder = {});
    static void ShareRenderTexture(const rt::RenderTarget* renderTexture, std::string_view fileName = {},
                                   std::string folder = {});
    static void ShareExistingImage(const std::string& path);
};

/// The store's own rating form. The game is not told what the player does there.
class IngameReviewManager : public MonoSingleton<IngameReviewManager> {
public:
    void LaunchIngameRewiew();   // sic
};

/// Shows one of several sprites.
class ImagePicker : public rt::Component {
public:
    static void Describe(rt::Fields<ImagePicker>& saved) { saved("sprites", &ImagePicker::sprites); }

    /// An index outside the list changes nothing.
    void DisplayIndex(int index);

private:
    void Created() override { image = Get<rt::UiImage>(); }

    std::vector<std::shared_ptr<rt::Sprite>> sprites;
    rt::Ref<rt::UiImage> image;
};
