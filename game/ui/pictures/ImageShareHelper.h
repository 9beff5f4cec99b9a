#pragma once

#include <string>
#include <string_view>

#include "runtime/draw/Image.h"
#include "runtime/draw/RenderTarget.h"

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
