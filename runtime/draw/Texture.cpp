/*
 * Turns picture files and images into GL textures, uploaded when their name is first asked for.
 * Read takes the options from the path and decodes; a large PNG is decoded on another thread, and
 * its result waits in `decoding` until TakeLatePixels fetches it. GlName leads to Upload, which
 * multiplies colours by alpha, makes the mips and sends them. Unless the texture is readable, its
 * pixels then leave memory, while size and format remain. SetImage and SetPart must therefore deal
 * with pixels that are late, present or gone.
 */
#include "runtime/draw/Texture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <GLES3/gl31.h>
#include <png.h>

#include <algorithm>
#include <bit>
#include <future>
#include <unordered_map>
#include <utility>

#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/blocks/CompressedTexture.h"
#include "runtime/draw/gpu/Gpu.h"

namespace rt {

static GLenum Layout(PixelFormat format) {
    // Names the order of the bytes that are sent; SizedLayout names the storage for them. GL
    // demands that the two agree.
    return format == PixelFormat::Single ? GL_RED : format == PixelFormat::Rgb ? GL_RGB : GL_RGBA;
}
static GLenum SizedLayout(PixelFormat format) {
    return format == PixelFormat::Single ? GL_R8 : format == PixelFormat::Rgb ? GL_RGB8 : GL_RGBA8;
}

// Needs four channels, as it steps by 4 bytes. It must run once per picture, since a second pass
// would darken it again.
static void MultiplyAlpha(Image& image) {
    for (uint8_t *pixel = image.pixels.data(), *end = pixel + image.pixels.size(); pixel != end; pixel += 4) {
        const int alpha = pixel[3];
        // At full alpha the colours would come out unchanged.
        if (alpha == 255) continue;
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = static_cast<uint8_t>((pixel[channel] * alpha + 127) / 255);
    }
}

/// A software driver would first compile several programs for this.
template <int channels>
static Image NextMip(const Image& above) {
    // Sides are halved but never fall below 1: 5 by 1 becomes 2 by 1.
    Image mip(std::max(above.width / 2, 1), std::max(above.height / 2, 1), above.format);
    // Of an odd side, the middle pixel is left out: nothing moves by more than half a pixel.
    const auto first = [](int place, int side) {
        // Gives the first of the two pixels that are merged. For a side of 5, place 0 takes pixels
        // 0 and 1, and place 1 takes 3 and 4, as 4 >= 4 adds one.
        return 2 * place + (side % 2 && side > 1 && 4 * place >= side - 1);
    };
    // A side of 1 has no neighbour. A step of 0 reads the same pixel twice, which leaves the
    // average right and stays inside the image.
    const int right = above.width > 1 ? channels : 0, up = above.height > 1 ? above.width * channels : 0;
    uint8_t* to = mip.pixels.data();
    for (int y = 0; y < mip.height; ++y) {
        const uint8_t* row = above.At(0, first(y, above.height));
        for (int x = 0; x < mip.width; ++x) {
            const uint8_t* from = row + first(x, above.width) * channels;
            // Adding 2 before dividing by 4 rounds to the nearest: 1, 2, 2 and 2 make 2, not 1.
            for (int i = 0; i < channels; ++i)
                *to++ = static_cast<uint8_t>(
                    (from[i] + from[i + right] + from[i + up] + from[i + up + right] + 2) / 4);
        }
    }
    return mip;
}

/// Into the bound texture.
static void SendLevels(Image image, bool mips) {
    // Down to a single pixel: 300 by 200 has 9 levels, with widths of 300, 150, 75, 37, 18, 9, 4,
    // 2 and 1.
    const int levels = mips ? std::bit_width(static_cast<unsigned>(std::max(image.width, image.height))) : 1;
    glTexStorage2D(GL_TEXTURE_2D, levels, SizedLayout(image.format), image.width, image.height);
    if (image.pixels.empty()) return;
    for (int level = 0; level < levels; ++level) {
        glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, image.width, image.height, Layout(image.format),
                        GL_UNSIGNED_BYTE, image.pixels.data());
        // Leaves before another mip is made that no level would take.
        if (level + 1 == levels) return;
        // Each level comes from the one above it, so only the latest has to be kept.
        image = image.Channels() == 4   ? NextMip<4>(image)
                : image.Channels() == 3 ? NextMip<3>(image)
                                        : NextMip<1>(image);
    }
}

namespace {

using LatePixels = std::future<std::optional<Image>>;

/// Large pictures of the content are decoded beside the main thread, until somebody needs their pixels.
Static<std::unordered_map<const Texture*, LatePixels>> decoding;

/// Size and format of a PNG. None for other files, and for huge ones.
std::optional<Image> HeadOfPng(const std::string& file) {
    // 4096 by 4096 is just within it. Beyond that Read decodes at once instead of on a thread.
    constexpr uint64_t mostPixels = 1 << 24;
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    const bool isRead = png_image_begin_read_from_memory(&png, file.data(), file.size());
    // Only the head was wanted; this frees what libpng set up for reading the rest.
    png_image_free(&png);
    if (!isRead || uint64_t{png.width} * png.height > mostPixels) return std::nullopt;
    Image head;
    head.width = static_cast<int>(png.width);
    head.height = static_cast<int>(png.height);
    // The texture keeps this format when the pixels arrive, and Upload multiplies by alpha
    // according to it. It has to be the one that DecodeImage gives.
    head.format = png.format & PNG_FORMAT_FLAG_ALPHA ? PixelFormat::Rgba : PixelFormat::Rgb;
    return head;
}

/// None when they have arrived before.
std::optional<Image> TakeLatePixels(const Texture& texture) {
    if (!decoding.Existing()) return std::nullopt;
    // Taking the entry out makes this work once per picture. `get` waits if the thread is still
    // busy, so the caller may halt here.
    auto late = decoding->extract(&texture);
    return late ? late.mapped().get() : std::nullopt;
}

}   // namespace

Texture::Texture(Image image, TextureOptions options)
    : width(image.width),
      height(image.height),
      format(image.format),
      options(options),
      image(std::move(image)) {}

Texture::Texture(int width, int height, PixelFormat format, TextureOptions options)
    : Texture(Image(width, height, format), options) {}

// Has no pixels in memory: Upload just makes room for what will be drawn into it.
Texture::Texture(TargetPicture kind, int width, int height, TextureOptions options)
    : width(width),
      height(height),
      format(PixelFormat::Rgba),
      options(options),
      isTarget(true),
      isDepth(kind.isDepth),
      targetFormat(kind.format) {}

std::shared_ptr<Texture> Texture::Read(const std::string& path) {
    const size_t mark = path.find('?');
    TextureOptions options;
    int reduced = 1;
    // "Back.png?half,mips" reads Back.png with two options. An unknown one throws, so that a slip
    // in a path is noticed.
    for (const std::string& option : Split(mark == std::string::npos ? "" : path.substr(mark + 1), ',')) {
        if (option == "data")
            options.isData = true;
        else if (option == "mips")
            options.mips = true;
        else if (option == "repeat")
            options.wrap = Wrap::Repeat;
        else if (option == "readable")
            options.readable = true;
        else if (option == "nearest")
            options.filter = Filter::Nearest;
        else if (option == "half")   // it stands for one of twice its size
            reduced = 2;
        else if (!option.empty())
            throw DataError(path, "no such option: " + option);
    }
    std::string file = ReadContentText(path.substr(0, mark));
    if (CompressedTexture::IsFile(file)) return CompressedTexture::Decode(file, path, options);
    constexpr size_t smallest = 64 << 10;   // bytes; below, a thread costs more than it saves
    std::optional<Image> image;
    // The head gives size and format at once, so the texture can be laid out while its pixels are
    // still being decoded. Readable ones don't wait, as their pixels may be wanted straight away.
    if (file.size() >= smallest && !options.readable) image = HeadOfPng(file);
    const bool isLate = image.has_value();
    if (!isLate) image = DecodeImage(std::as_bytes(std::span(file)), path);
    if (!image) return nullptr;
    auto texture = std::make_shared<Texture>(std::move(*image), options);
    // The thread owns the bytes and a copy of the path, since it may outlast this call. The
    // texture's address is the key, which is why the entry has to go when the texture does.
    if (isLate)
        decoding->emplace(texture.get(), std::async(std::launch::async, [path, file = std::move(file)] {
                              return DecodeImage(std::as_bytes(std::span(file)), path);
                          }));
    // Changes the size that is told, not the image: a half of 300 by 200 reports 600 by 400 and is
    // still uploaded as 300 by 200.
    texture->width *= reduced;
    texture->height *= reduced;
    return texture;
}

// Removes a waiting entry, or a later texture at the same address would receive these pixels.
Texture::~Texture() {
    (void)TakeLatePixels(*this);
}

size_t Texture::Bytes() const {
    size_t bytes = 0;
    for (int level = 0; level < Levels(); ++level)
        bytes +=
            StorageFacts::Of(StoredAs()).Bytes(std::max(width >> level, 1), std::max(height >> level, 1));
    return bytes;
}

int Texture::Levels() const {
    return options.mips ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
}

Storage Texture::StoredAs() const {
    // The cast needs both enums to number their shared formats alike.
    if (isTarget) return isDepth ? Storage::Depth : static_cast<Storage>(targetFormat);
    return format == PixelFormat::Single ? Storage::R8
           : format == PixelFormat::Rgb  ? Storage::Rgb8
                                         : Storage::Rgba8;
}

const StorageFacts& StorageFacts::Of(Storage storage) {
    // Found by the number of the Storage value, so the rows must keep its order. The last two
    // numbers are the side of a block in pixels and its bytes.
    static constexpr StorageFacts facts[] = {{"ARGB32", "R8G8B8A8_UNorm", 1, 4},
                                             {"RGB565", "R5G6B5_UNorm", 1, 2},
                                             {"ARGBHalf", "R16G16B16A16_SFloat", 1, 8},
                                             {"ARGBInt", "R32G32B32A32_UInt", 1, 16},
                                             {"ARGBFloat", "R32G32B32A32_SFloat", 1, 16},
                                             {"R8", "R8_UNorm", 1, 1},
                                             {"RGB24", "R8G8B8_UNorm", 1, 3},
                                             {"Depth", "D24_UNorm_S8_UInt", 1, 4},
                                             {"ASTC_6x6", "RGBA_ASTC6X6_UNorm", 6, 16},
                                             {"ETC2_RGB", "RGB_ETC2_UNorm", 4, 8},
                                             {"ETC2_RGBA8", "RGBA_ETC2_UNorm", 4, 16}};
    return facts[static_cast<int>(storage)];
}

void Texture::SampleLike(const TextureOptions& other) {
    // Takes over what can change on a finished texture. Mips and data are left alone, as they
    // decide its storage and pixels.
    options.filter = other.filter;
    options.wrap = other.wrap;
    options.blendsMips = other.blendsMips;
    // Without a GL texture there is nothing to set yet; Upload applies the options later.
    if (!name) return;
    const TextureWork aside;
    glBindTexture(GL_TEXTURE_2D, name.Name());
    SetSampling();
}

// Late pixels of the old picture are fetched and thrown away first, or Upload would put them over
// the new ones.
void Texture::SetImage(Image newImage) {
    (void)TakeLatePixels(*this);
    width = newImage.width;
    height = newImage.height;
    format = newImage.format;
    image = std::move(newImage);
    // Storage made by glTexStorage2D can't change its size, so the next GlName creates a new
    // texture.
    name.Reset();
}

void Texture::SetPart(int x, int y, const Image& part) {
    RT_ASSERT(part.format == format && x >= 0 && y >= 0 && x + part.width <= width &&
              y + part.height <= height);
    // Late pixels have to be in place before the part is copied. Arriving afterwards, they would
    // wipe it out.
    if (auto pixels = TakeLatePixels(*this)) image = std::move(*pixels);
    // After the upload of a texture that isn't readable there are no pixels here, and the part
    // goes to GL alone.
    if (!image.pixels.empty())
        for (int row = 0; row < part.height; ++row)
            std::copy_n(part.At(0, row), part.width * part.Channels(), image.At(x, y + row));
    if (!name) return;
    const TextureWork aside;
    // A copy, because the part belongs to the caller and the multiplying changes it.
    Image sent = part;
    if (format == PixelFormat::Rgba && !options.isData) MultiplyAlpha(sent);
    glBindTexture(GL_TEXTURE_2D, name.Name());
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part.width, part.height, Layout(format), GL_UNSIGNED_BYTE,
                    sent.pixels.data());
    // The smaller levels still show the old part until they are made again from the top one.
    if (options.mips) glGenerateMipmap(GL_TEXTURE_2D);
}

unsigned Texture::GlName() const {
    if (!name && Gpu::Current()) Upload();
    return name.Name();
}

void Texture::Upload() const {
    const TextureWork aside;
    // Needs a current Gpu, which GlName has checked.
    name = GpuObject::Create(GpuObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, name.Name());
    SetSampling();   // first: the driver makes room for the mips that this needs
    if (isTarget) {
        static const std::string extension = "GL_EXT_texture_format_BGRA8888";
        // In the order of TargetFormat, whose number picks the entry.
        constexpr GLenum storages[] = {GL_RGBA8, GL_RGB565, GL_RGBA16F, GL_RGBA32UI, GL_RGBA32F};
        // Kept to plain 8-bit targets without mips: the call for it below makes a single level.
        const bool blueFirst = targetFormat == TargetFormat::Rgba8 && !options.mips && !options.isData &&
                               Gpu::Current()->HasExtension(extension);
        // Blue first is what screens want: copying there costs next to nothing, and software drivers fill it
        // faster.
        if (isDepth)
            glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH24_STENCIL8, width, height);
        else if (blueFirst)
            glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, width, height, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                         nullptr);
        else
            glTexStorage2D(GL_TEXTURE_2D, Levels(), storages[static_cast<int>(targetFormat)], width, height);
    } else {
        // The last moment for late pixels; this waits for them if they aren't ready.
        if (auto pixels = TakeLatePixels(*this)) image = std::move(*pixels);
        // A readable texture keeps its pixels as they were before the multiplying. The others give
        // theirs away.
        Image sent = options.readable ? image : std::move(image);   // its size stays
        // Comes before the mips are made, so that clear pixels don't bleed their hidden colour
        // into the smaller levels. Data keeps its numbers untouched.
        if (format == PixelFormat::Rgba && !options.isData) MultiplyAlpha(sent);
        SendLevels(std::move(sent), options.mips);
    }
    // All four channels read the one that exists, so a value of 0.5 arrives as half grey with half
    // alpha. Data keeps GL's own reading, with 0 for green and blue and 1 for alpha.
    if (format == PixelFormat::Single && !options.isData)
        for (GLenum channel :
             {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
}

void Texture::SetSampling() const {
    // A target is drawn into at its top level, and its mips are made from there. Blocks leave theirs out.
    // A half has lost its top level already.
    if (options.mips && !isTarget && StorageFacts::Of(StoredAs()).blockSize == 1 && image.width == width)
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, Quality::TextureLimit());
    const bool smooth = options.filter == Filter::Linear;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    // With mips, shrinking is smooth within a level even for Nearest; `blendsMips` decides whether
    // two levels are mixed or the closer one is taken.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    options.mips ? (options.blendsMips ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST)
                    : smooth     ? GL_LINEAR
                                 : GL_NEAREST);
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, options.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

const std::shared_ptr<Texture>& Texture::White() {
    // Made at the first call and shared from then on. Being readable, it keeps its pixel in memory
    // after the upload.
    static const auto white = [] {
        Image pixel(1, 1);
        pixel.SetPixel(0, 0, {});
        return std::make_shared<Texture>(std::move(pixel), TextureOptions{.readable = true});
    }();
    return white;
}

}   // namespace rt
