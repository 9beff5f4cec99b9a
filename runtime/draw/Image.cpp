/*
 * Turns PNG, JPG and WebP bytes into pictures in memory and back. `DecodeImage` picks a decoder by
 * the first bytes; each one reads the header, checks the size and only then reserves the pixels,
 * and on failure leaves a reason in `why` for the log line. Files start with the top row and
 * `Image` with the bottom one, so rows are turned over on the way in and out, by a negative row
 * step, by the row index or by a copy. `DecodeWebP` alone skips that.
 */
#include "runtime/draw/Image.h"

#include <cstdio>   // jpeglib.h needs it and does not include it

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>
#include <webp/decode.h>
#include <webp/encode.h>

#include <algorithm>
#include <csetjmp>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>

#include "runtime/core/Log.h"

namespace rt {

// What a hostile header may ask for. Far above any picture of the game.
static constexpr int LargestSide = 16384;
// 64 << 20 is 67108864, so 16384 x 4096 just passes; with four channels that is 256 MiB.
static constexpr int64_t MostPixels = 64 << 20;

// 64-bit parameters keep the product from overflowing and take libpng's unsigned sizes without
// turning large ones negative.
static bool IsSizeFine(int64_t width, int64_t height) {
    return width > 0 && height > 0 && width <= LargestSide && height <= LargestSide &&
           width * height <= MostPixels;
}

Image::Image(int width, int height, PixelFormat format)
    : width(width),
      height(height),
      format(format),
      pixels(static_cast<size_t>(width) * height * static_cast<int>(format)) {}

Color8 Image::Pixel(int x, int y) const {
    const uint8_t* pixel = At(x, y);
    if (format == PixelFormat::Single) return {pixel[0], pixel[0], pixel[0]};
    return {pixel[0], pixel[1], pixel[2], format == PixelFormat::Rgba ? pixel[3] : uint8_t{255}};
}

void Image::SetPixel(int x, int y, Color8 color) {
    const uint8_t channels[] = {color.r, color.g, color.b, color.a};
    std::copy_n(channels, Channels(), At(x, y));
}

// Swaps rows from both ends towards the middle: of 5 rows, 0 and 4, then 1 and 3, while row 2
// stays.
void Image::FlipRows() {
    const int row = width * Channels();
    for (int y = 0; y < height / 2; ++y) std::swap_ranges(At(0, y), At(0, y) + row, At(0, height - 1 - y));
}

static std::optional<Image> DecodePng(std::span<const std::byte> file, const char*& why) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    std::optional<Image> image;
    why = "cut or damaged PNG";
    // The size check sits between header and pixels, so a huge size is refused before memory is
    // reserved.
    if (png_image_begin_read_from_memory(&png, file.data(), file.size()) &&
        IsSizeFine(png.width, png.height)) {
        const bool alpha = png.format & PNG_FORMAT_FLAG_ALPHA;
        // Asking for a plain 8-bit format makes libpng convert palettes, grey and 16-bit channels
        // itself.
        png.format = alpha ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
        image.emplace(png.width, png.height, alpha ? PixelFormat::Rgba : PixelFormat::Rgb);
        // A negative row step makes libpng put the file's first row at the end of the buffer,
        // still passed by its start; 10 pixels of RGB give -30.
        const int bottomUp = -image->width * image->Channels();
        if (!png_image_finish_read(&png, nullptr, image->pixels.data(), bottomUp, nullptr)) image.reset();
    }
    // Needed when the size was refused after the header was read; after a finished or failed read
    // it has nothing left to do.
    png_image_free(&png);
    return image;
}

namespace {
// Adds the jump target to the library's own struct, so that a handler can cast `err` back and find
// it.
struct JpgErrors : jpeg_error_mgr {
    std::jmp_buf leave;
};
}   // namespace

/// The library would fill the missing part of a cut file with grey and only warn.
static void FailOnLostData(j_common_ptr jpg, int level) {
    // A negative level marks a warning. These two codes end the read, other warnings pass without
    // a word.
    const int code = jpg->err->msg_code;
    if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER)) jpg->err->error_exit(jpg);
}

static void InstallJpgErrors(JpgErrors& errors) {
    jpeg_std_error(&errors);
    // `error_exit` must not return to the library, so it jumps back to the `setjmp` in `ReadJpg`.
    errors.error_exit = [](j_common_ptr jpg) { std::longjmp(static_cast<JpgErrors*>(jpg->err)->leave, 1); };
    errors.emit_message = FailOnLostData;
    errors.output_message = [](j_common_ptr) {};
}

/// Only plain data lives in here: the library leaves it with longjmp.
static bool ReadJpg(std::span<const std::byte> file, Image& image) {
    jpeg_decompress_struct jpg{};
    JpgErrors errors;
    jpg.err = &errors;
    InstallJpgErrors(errors);
    // Set before the first library call that can fail. An error below lands here with a nonzero
    // value, and the decoder is released.
    if (setjmp(errors.leave)) {
        jpeg_destroy_decompress(&jpg);
        return false;
    }
    jpeg_create_decompress(&jpg);
    jpeg_mem_src(&jpg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpg, TRUE);
    if (!IsSizeFine(jpg.image_width, jpg.image_height))
        jpg.err->error_exit(reinterpret_cast<j_common_ptr>(&jpg));
    jpg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpg);
    image = Image(static_cast<int>(jpg.output_width), static_cast<int>(jpg.output_height), PixelFormat::Rgb);
    while (jpg.output_scanline < jpg.output_height) {
        JSAMPROW row = image.At(0, image.height - 1 - static_cast<int>(jpg.output_scanline));
        jpeg_read_scanlines(&jpg, &row, 1);
    }
    jpeg_finish_decompress(&jpg);
    jpeg_destroy_decompress(&jpg);
    return true;
}

static std::optional<Image> DecodeJpg(std::span<const std::byte> file, const char*& why) {
    Image image;
    why = "cut or damaged JPG";
    if (!ReadJpg(file, image)) return std::nullopt;
    return image;
}

/// First row of the file in row 0.
static std::optional<Image> ReadWebP(std::span<const std::byte> file, int reduction, const char*& why) {
    why = "cut or damaged WebP";
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    WebPDecoderConfig config;
    if (!WebPInitDecoderConfig(&config) ||
        WebPGetFeatures(bytes, file.size(), &config.input) != VP8_STATUS_OK || config.input.has_animation ||
        !IsSizeFine(config.input.width, config.input.height))
        return std::nullopt;

    // Rounds down but never to zero: 1001 pixels with a reduction of 4 become 250, and 3 become 1.
    Image image(std::max(1, config.input.width / reduction), std::max(1, config.input.height / reduction),
                config.input.has_alpha ? PixelFormat::Rgba : PixelFormat::Rgb);
    config.options.use_scaling = reduction > 1;
    config.options.scaled_width = image.width;
    config.options.scaled_height = image.height;
    config.output.colorspace = config.input.has_alpha ? MODE_RGBA : MODE_RGB;
    // The decoder writes straight into `image.pixels`; `WebPFreeDecBuffer` leaves memory that is
    // not its own alone.
    config.output.is_external_memory = 1;
    config.output.u.RGBA = {image.pixels.data(), image.width * image.Channels(), image.pixels.size()};
    const bool isDone = WebPDecode(bytes, file.size(), &config) == VP8_STATUS_OK;
    WebPFreeDecBuffer(&config.output);
    if (!isDone) return std::nullopt;
    return image;
}

static bool StartsWith(std::span<const std::byte> file, std::string_view magic, size_t at = 0) {
    return file.size() >= at + magic.size() && !std::memcmp(file.data() + at, magic.data(), magic.size());
}

std::optional<Image> DecodeImage(std::span<const std::byte> file, std::string_view name) {
    const char* why = "neither PNG nor JPG nor WebP";
    std::optional<Image> image;
    if (StartsWith(file, "\x89PNG")) {
        image = DecodePng(file, why);
    } else if (StartsWith(file, "\xff\xd8")) {
        image = DecodeJpg(file, why);
    } else if (StartsWith(file, "WEBP", 8)) {
        // `WEBP` stands behind the four bytes of `RIFF` and a four-byte length, hence offset 8.
        image = ReadWebP(file, 1, why);
        if (image) image->FlipRows();
    }
    if (!image) Log::Warning("Picture {0} not loaded: {1}", name, why);
    return image;
}

std::optional<Image> DecodeWebP(std::span<const std::byte> file, std::string_view name, int reduction) {
    const char* why = nullptr;
    // A reduction of 0 or less counts as 1, which also keeps the division from failing.
    auto image = ReadWebP(file, std::max(1, reduction), why);
    if (!image) Log::Warning("Picture {0} not loaded: {1}", name, why);
    return image;
}

std::vector<std::byte> EncodePng(const Image& image) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = image.width;
    png.height = image.height;
    png.format = image.format == PixelFormat::Single ? PNG_FORMAT_GRAY
                 : image.format == PixelFormat::Rgb  ? PNG_FORMAT_RGB
                                                     : PNG_FORMAT_RGBA;
    std::vector<std::byte> file(PNG_IMAGE_PNG_SIZE_MAX(png));
    // Goes in as the room there is and comes back as the bytes written; a failed write gives an
    // empty file.
    png_alloc_size_t size = file.size();
    const int bottomUp = -image.width * image.Channels();
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, image.pixels.data(), bottomUp, nullptr))
        size = 0;
    file.resize(size);
    return file;
}

/// Top row first, three channels.
static std::vector<uint8_t> RowsForJpg(const Image& image) {
    std::vector<uint8_t> rows;
    rows.reserve(static_cast<size_t>(image.width) * image.height * 3);
    for (int y = image.height - 1; y >= 0; --y)
        for (int x = 0; x < image.width; ++x) {
            const Color8 color = image.Pixel(x, y);
            rows.insert(rows.end(), {color.r, color.g, color.b});
        }
    return rows;
}

std::vector<std::byte> EncodeJpg(const Image& image, int quality) {
    const std::vector<uint8_t> rows = RowsForJpg(image);
    jpeg_compress_struct jpg{};
    jpeg_error_mgr errors;
    jpg.err = jpeg_std_error(&errors);   // only fails without memory
    jpeg_create_compress(&jpg);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    // The library allocates and grows `bytes` itself; pointer and size are valid once compression
    // is finished, and `free` is up to us.
    jpeg_mem_dest(&jpg, &bytes, &size);
    jpg.image_width = image.width;
    jpg.image_height = image.height;
    jpg.input_components = 3;
    jpg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpg);
    jpeg_set_quality(&jpg, quality, TRUE);
    jpeg_start_compress(&jpg, TRUE);
    while (jpg.next_scanline < jpg.image_height) {
        JSAMPROW row = const_cast<uint8_t*>(&rows[static_cast<size_t>(jpg.next_scanline) * image.width * 3]);
        jpeg_write_scanlines(&jpg, &row, 1);
    }
    jpeg_finish_compress(&jpg);
    std::vector<std::byte> file(reinterpret_cast<std::byte*>(bytes),
                                reinterpret_cast<std::byte*>(bytes) + size);
    jpeg_destroy_compress(&jpg);
    std::free(bytes);
    return file;
}

std::vector<std::byte> EncodeWebP(const Image& image, int quality) {
    // A four-channel copy with the top row first: grey spreads to three channels and missing alpha
    // becomes 255.
    Image rows(image.width, image.height);
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x) rows.SetPixel(x, image.height - 1 - y, image.Pixel(x, y));
    uint8_t* bytes = nullptr;
    const size_t size = WebPEncodeRGBA(rows.pixels.data(), rows.width, rows.height, rows.width * 4,
                                       static_cast<float>(quality), &bytes);
    std::vector<std::byte> file(reinterpret_cast<std::byte*>(bytes),
                                reinterpret_cast<std::byte*>(bytes) + size);
    WebPFree(bytes);
    return file;
}

std::optional<Image> LoadImage(const std::string& path) {
    std::ifstream stream(path, std::ios::binary);
    // A file that cannot be opened reads as no bytes, so `DecodeImage` logs it and gives none.
    const std::vector<char> file(std::istreambuf_iterator<char>(stream), {});
    return DecodeImage(std::as_bytes(std::span(file)), path);
}

bool SavePng(const Image& image, const std::string& path) {
    const auto file = EncodePng(image);
    std::ofstream stream(path, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    return stream.good() && !file.empty();
}

}   // namespace rt
