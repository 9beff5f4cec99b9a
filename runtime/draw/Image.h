#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/math/Vec.h"

namespace rt {

/// A colour as pixels and vertices hold it.
struct Color8 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color8() = default;
    constexpr Color8(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) : r(r), g(g), b(b), a(a) {}
    constexpr Color8(Color c) : r(Byte(c.r)), g(Byte(c.g)), b(Byte(c.b)), a(Byte(c.a)) {}
    constexpr bool operator==(const Color8&) const = default;

private:
    static constexpr uint8_t Byte(float value) { return static_cast<uint8_t>(Clamp01(value) * 255 + 0.5f); }
};

/// The number of bytes of one pixel.
enum class PixelFormat { Single = 1, Rgb = 3, Rgba = 4 };

/// A picture in memory, 8 bits a channel, alpha not multiplied in. **Row 0 is the bottom row.**
struct Image {
    int width = 0;
    int height = 0;
    PixelFormat format = PixelFormat::Rgba;
    std::vector<uint8_t> pixels;   // rows without gaps

    Image() = default;
    Image(int width, int height, PixelFormat format = PixelFormat::Rgba);   // all bytes 0

    int Channels() const { return static_cast<int>(format); }
    uint8_t* At(int x, int y) { return &pixels[(static_cast<size_t>(y) * width + x) * Channels()]; }
    const uint8_t* At(int x, int y) const { return const_cast<Image*>(this)->At(x, y); }
    Color8 Pixel(int x, int y) const;   // a single channel reads as grey
    void SetPixel(int x, int y, Color8 color);
    void FlipRows();
};

/// PNG, JPG or WebP, told apart by content. Bytes that are none of them, are cut or ask for more than
/// 16384 pixels a side give none and one log line that names `name`. Any thread.
std::optional<Image> DecodeImage(std::span<const std::byte> file, std::string_view name);

/// As the game's picture cache wants it: each side divided by `reduction`, and the file's **first row becomes
/// row 0**, so the picture stands on its head until the caller flips it.
std::optional<Image> DecodeWebP(std::span<const std::byte> file, std::string_view name, int reduction = 1);

std::vector<std::byte> EncodePng(const Image& image);
std::vector<std::byte> EncodeJpg(const Image& image, int quality = 90);   // drops alpha
std::vector<std::byte> EncodeWebP(const Image& image, int quality = 90);

/// For tools, samples and tests; the game loads pictures as assets.
std::optional<Image> LoadImage(const std::string& path);
[[nodiscard]] bool SavePng(const Image& image, const std::string& path);

}   // namespace rt
