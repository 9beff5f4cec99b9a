/*
 * Reads a WebP file, decodes it and builds a texture from the pixels. CreateTexture is a plain
 * function pointer and cannot carry a target, so CreateTextureReal leaves its result in the shared
 * decoder and LoadWebP takes it from there.
 */
#include "game/foundation/loading/WebPLoader.h"

#include <cstring>
#include <optional>
#include <span>

#include "runtime/assets/Files.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Texture.h"

namespace Common {

namespace {

struct Decoder {
    std::string folder;
    std::shared_ptr<rt::Texture> texture;   // what the last call has made
};
rt::Static<Decoder> decoder;

}   // namespace

void WebPLoader::SetAssetsPath(std::string_view path) {
    decoder->folder = path;
}

int WebPLoader::LoadWebpTexture(std::string_view path, CreateTexture notifyFunction, int division) {
    if (!rt::Files::IsSafePart(path)) {
        rt::Log::Error("refused picture {0}", path);
        return -1;
    }
    const auto file = rt::Files::Read(decoder->folder + std::string(path));
    if (!file) {
        rt::Log::Error("no picture {0}", path);
        return -1;
    }
    const auto image = rt::DecodeWebP(std::as_bytes(std::span(*file)), path, division);
    if (!image) return -1;
    // The pixels belong to image and end with it, so the callback must copy what it wants to keep.
    notifyFunction(image->pixels.data(), image->width, image->height, image->format == rt::PixelFormat::Rgba);
    return 0;
}

std::shared_ptr<rt::Texture> WebPLoader::LoadWebP(std::string_view imagepath, int downsize) {
    decoder->texture.reset();   // a failed picture must not show the last one
    LoadWebpTexture(imagepath, CreateTextureReal, downsize);
    // Hands the texture over, so the decoder does not keep it alive.
    return std::exchange(decoder->texture, nullptr);
}

void WebPLoader::CreateTextureReal(const uint8_t* bufferPtr, int width, int height, bool alpha) {
    rt::Image image(width, height, alpha ? rt::PixelFormat::Rgba : rt::PixelFormat::Rgb);
    // The size comes from the new image, so the buffer must hold that much: 2 by 2 pixels with
    // alpha are 16 bytes.
    std::memcpy(image.pixels.data(), bufferPtr, image.pixels.size());
    decoder->texture = std::make_shared<rt::Texture>(std::move(image));
}

}   // namespace Common
