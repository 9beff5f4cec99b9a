/*
 * Writes a picture to a PNG file and hands the file's path to the platform for sharing. A render
 * target is first read back into an image and then goes the same way. The path links the two
 * halves: an empty one means that saving failed, and then nothing is shared.
 */
#include "game/ui/pictures/ImageShareHelper.h"

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/services/Phone.h"

std::string ImageShareHelper::DefaultSaveFolder() {
    return rt::Folders::Persistent() + "/SharedImages";
}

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
    const int64_t utc = rt::Clock::UtcSeconds();
    // The offset is added to UTC so that the formatted date is local: with +3600, 12:00:00 UTC is
    // named 130000. Unnamed pictures of the same second get the same name.
    const std::string name =
        fileName.empty() ? rt::FormatDate("Image_yyyyMMdd_HHmmss", utc + rt::Clock::ZoneOffsetSeconds(utc))
                         : std::string(fileName);
    // The name becomes part of the path, so it is checked before that is built. It comes without
    // an ending: `photo` becomes `photo.png`.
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
    // If nothing could be read, null goes on and `SaveTextureAsPNG` logs it.
    const auto picture = renderTexture->Read();
    return SaveTextureAsPNG(picture ? &*picture : nullptr, fileName, std::move(folder));
}

void ImageShareHelper::ShareTexture(const rt::Image* texture, std::string_view shareText,
                                    std::string_view fileName, std::string folder) {
    const std::string path = SaveTextureAsPNG(texture, fileName, std::move(folder));
    // The cause is logged already; the line here adds that the share was given up.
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

// Shares the file from where it lies, without saving it again.
void ImageShareHelper::ShareExistingImage(const std::string& path) {
    if (rt::Files::Exists(path))
        rt::Share::Picture(path, {});
    else
        rt::Log::Error("ShareExistingImage: File not found at {0}", path);
}
