#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace rt {
class Texture;
}

namespace Common {

/// Reads WebP pictures from the data folder, before any bundle is open: the splash screen's. Main thread.
///
/// The picture stands on its head: the file's first row is the texture's bottom one. Callers flip it.
class WebPLoader {
public:
    /// Gets the decoded pixels row by row without gaps: 4 bytes each with alpha, else 3.
    using CreateTexture = void (*)(const uint8_t* bufferPtr, int width, int height, bool alpha);

    /// The folder that names are looked up in, with "/" at its end.
    static void SetAssetsPath(std::string_view path);

    /// Each side is divided by `downsize`. None when there is no such picture, or a broken one.
    static std::shared_ptr<rt::Texture> LoadWebP(std::string_view imagepath, int downsize = 1);

    /// Calls `notifyFunction` once before it returns 0; not at all when it returns anything else.
    static int LoadWebpTexture(std::string_view path, CreateTexture notifyFunction, int division);
    /// What `LoadWebP` does with the pixels.
    static void CreateTextureReal(const uint8_t* bufferPtr, int width, int height, bool alpha);
};

}   // namespace Common
