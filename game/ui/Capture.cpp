/*
 * Copies the part of the screen under a UI box, saves pictures as PNG files and hands them to the
 * phone's share function. The steps build on each other: a capture gives an image, saving gives a
 * path, and sharing needs that path. A failed step returns an empty value, which the next one
 * takes as the sign to stop. Asking for a review of the game and choosing a sprite by number stand
 * apart from this.
 */
#include "game/ui/Capture.h"

#include <algorithm>
#include <cmath>

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/services/Phone.h"
#include "runtime/ui/Canvas.h"

// Gives the box as whole pixels inside the screen, at least one by one, so that a read never gets
// an empty area. With edges at -10.4 and 100.2 on a screen 1080 wide, x becomes 0 and the width
// 101.
rt::Rect ScreenshotHelper::AreaOf(const rt::UiBox& rect) {
    const auto corners = rect.WorldCorners();   // pixels, under a canvas of the screen
    // Starting from the infinities, the first corner sets both ends. Going through all corners
    // also covers a box that is turned.
    rt::Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (const rt::Vec3& corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    const rt::Vec2 screen = rt::Canvas::ScreenSize();
    // At most the last pixel, which leaves room for a width of 1: a box wholly beyond the right
    // edge gives x = 1079 on a screen 1080 wide.
    const float x = rt::Clamp(std::floor(low.x), 0, screen.x - 1),
                y = rt::Clamp(std::floor(low.y), 0, screen.y - 1);
    // What hangs over the left or lower edge is not there.
    const float width = std::ceil(high.x - std::max(low.x, 0.f)),
                height = std::ceil(high.y - std::max(low.y, 0.f));
    return {x, y, rt::Clamp(width, 1, screen.x - x), rt::Clamp(height, 1, screen.y - y)};
}

std::optional<rt::Image> ScreenshotHelper::CaptureRectTransform(const rt::UiBox& rect) {
    rt::Gpu* gpu = rt::Gpu::Current();
    // Without a graphics device there is no screen to read, and the caller gets an empty result.
    if (!gpu) return {};
    const rt::Rect area = AreaOf(rect);
    return gpu->Screen().Read(static_cast<int>(area.x), static_cast<int>(area.y),
                              static_cast<int>(area.width), static_cast<int>(area.height));
}

// Waits until the frame is drawn, so the picture shows it complete. The box is held by a Ref
// because it may be destroyed during the wait. The callback is not called when the box has gone or
// the read fails.
rt::Routine ScreenshotHelper::CaptureCoroutine(rt::Ref<rt::UiBox> rect,
                                               std::function<void(rt::Image)> callback) {
    co_await rt::EndOfFrame();
    if (!rect) co_return;
    auto picture = CaptureRectTransform(*rect);
    if (picture) callback(std::move(*picture));
}

// Reads the screen at once, without the wait of CaptureCoroutine, so the moment of the call
// decides what is in the picture.
void ScreenshotHelper::CaptureAndShareBackground(const rt::UiBox& rect, std::string_view fileName) {
    const auto picture = CaptureRectTransform(rect);
    if (!picture) {
        rt::Log::Error("CaptureAndShareBackground: Failed to capture.");
        return;
    }
    ImageShareHelper::ShareTexture(&*picture, {}, fileName);
}

std::string ImageShareHelper::DefaultSaveFolder() {
    return rt::Folders::Persistent() + "/SharedImages";
}

// Returns the full path of the file, or an empty string after any failure; the share methods rely
// on that. An empty folder means the default one, and the ending is added here, so fileName comes
// without it.
std::string ImageShareHelper::SaveTextureAsPNG(const rt::Image* texture, std::string_view fileName,
                                               std::string folder) {
    if (!texture) {
        rt::Log::Error("SaveTextureAsPNG: Texture is null.");
        return {};
    }
    const auto png = rt::EncodePng(*texture);
    if (png.empty()) {
        rt::Log::Error("SaveTextureAsPNG: Encoding to PNG failed.");
        return {};
    }
    // The offset of the zone is added so that the name shows local time: noon UTC in a zone two
    // hours ahead ends in 140000. Names made within the same second are equal.
    const int64_t utc = rt::Clock::UtcSeconds();
    const std::string name =
        fileName.empty() ? rt::FormatDate("Image_yyyyMMdd_HHmmss", utc + rt::Clock::ZoneOffsetSeconds(utc))
                         : std::string(fileName);
    // The name must be a single part of a path; it is tested before the path is put together.
    if (!rt::Files::IsSafePart(name)) {
        rt::Log::Error("SaveTextureAsPNG: Failed to write file. {0} is no file name", name);
        return {};
    }
    const std::string path = (folder.empty() ? DefaultSaveFolder() : folder) + "/" + name + ".png";
    if (!rt::Files::Write(path, {reinterpret_cast<const char*>(png.data()), png.size()})) {
        rt::Log::Error("SaveTextureAsPNG: Failed to write file. {0}", path);
        return {};
    }
    rt::Log::Info("Image saved to: {0}", path);
    return path;
}

std::string ImageShareHelper::SaveRenderTextureAsPNG(const rt::RenderTarget* renderTexture,
                                                     std::string_view fileName, std::string folder) {
    if (!renderTexture) {
        rt::Log::Error("SaveRenderTextureAsPNG: RenderTexture is null.");
        return {};
    }
    const auto picture = renderTexture->Read();
    // A failed read is passed on as null, so SaveTextureAsPNG logs it and returns the empty path.
    return SaveTextureAsPNG(picture ? &*picture : nullptr, fileName, std::move(folder));
}

void ImageShareHelper::ShareTexture(const rt::Image* texture, std::string_view shareText,
                                    std::string_view fileName, std::string folder) {
    // The picture is shared as a file, so it has to be written first.
    const std::string path = SaveTextureAsPNG(texture, fileName, std::move(folder));
    if (path.empty()) {
        rt::Log::Error("ShareTexture: Failed to save texture, share aborted.");
        return;
    }
    rt::Share::Picture(path, shareText);
}

void ImageShareHelper::ShareRenderTexture(const rt::RenderTarget* renderTexture, std::string_view fileName,
                                          std::string folder) {
    const std::string path = SaveRenderTextureAsPNG(renderTexture, fileName, std::move(folder));
    if (path.empty()) {
        rt::Log::Error("ShareRenderTexture: Failed to save render texture, share aborted.");
        return;
    }
    rt::Share::Picture(path, {});
}

// Shares the file where it lies, without making a copy.
void ImageShareHelper::ShareExistingImage(const std::string& path) {
    if (rt::Files::Exists(path))
        rt::Share::Picture(path, {});
    else
        rt::Log::Error("ShareExistingImage: File not found at {0}", path);
}

void IngameReviewManager::LaunchIngameRewiew() {
    // The answer comes through the callback and is only logged; the caller learns nothing of it.
    // Any result other than "failed" is written as "NoError".
    rt::Review::Ask([](const rt::ServiceAnswer& answer) {
        const std::string error = answer.result == "failed" ? answer.Text("text") : "NoError";
        rt::Log::Info("IngameReviewManager {0}{1}",
                      answer.result == "failed" ? "launchFlowOperation.Error :" : "Error :", error);
    });
}

void ImagePicker::DisplayIndex(int index) {
    // A missing image or an index outside the list leaves the picture as it was; with three
    // sprites, 0 to 2 are taken.
    if (image && index >= 0 && index < static_cast<int>(sprites.size()))
        image->SetSprite(sprites[static_cast<size_t>(index)]);
}
