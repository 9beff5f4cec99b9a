#include "runtime/draw/Texture.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/Quality.h"

namespace rt {

static GLenum Layout(PixelFormat format) {
    return format == PixelFormat::Single ? GL_RED : format == PixelFormat::Rgb ? GL_RGB : GL_RGBA;
}
static GLenum Storage(PixelFormat format) {
    return format == PixelFormat::Single ? GL_R8 : format == PixelFormat::Rgb ? GL_RGB8 : GL_RGBA8;
}

static const uint8_t* MultiplyAlpha(const Image& image, std::vector<uint8_t>& copy) {
    copy = image.pixels;
    for (size_t i = 0; i < copy.size(); i += 4) {
        const int alpha = copy[i + 3];
        if (alpha == 255) continue;
        for (int channel = 0; channel < 3; ++channel)
            copy[i + channel] = static_cast<uint8_t>((copy[i + channel] * alpha + 127) / 255);
    }
    return copy.data();
}

Texture::Texture(Image image, TextureOptions options)
    : width(image.width),
      height(image.height),
      format(image.format),
      options(options),
      image(std::move(image)) {}

Texture::Texture(int width, int height, PixelFormat format, TextureOptions options)
    : Texture(Image(width, height, format), options) {}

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
        else if (!option.empty())
            throw DataError(path, "no such option: " + option);
    }
    const std::string file = ReadContentText(path.substr(0, mark));
    auto image = DecodeImage(std::as_bytes(std::span(file)), path);
    return image ? std::make_shared<Texture>(std::move(*image), options) : nullptr;
}

Texture::~Texture() = default;

size_t Texture::Bytes() const {
    constexpr size_t targetBytes[] = {4, 2, 8, 16};
    const size_t pixels =
        static_cast<size_t>(width) * height *
        (isTarget ? targetBytes[static_cast<int>(targetFormat)] : static_cast<size_t>(format));
    return options.mips ? pixels * 4 / 3 : pixels;
}

void Texture::SetImage(Image newImage) {
    width = newImage.width;
    height = newImage.height;
    format = newImage.format;
    image = std::move(newImage);
    name.Reset();
}

void Texture::SetPart(int x, int y, const Image& part) {
    RT_ASSERT(part.format == format && x >= 0 && y >= 0 && x + part.width <= width &&
              y + part.height <= height);
    if (!image.pixels.empty())
        for (int row = 0; row < part.height; ++row)
            std::copy_n(part.At(0, row), part.width * part.Channels(), image.At(x, y + row));
    if (!name) return;
    const TextureWork aside;
    std::vector<uint8_t> copy;
    const bool multiply = format == PixelFormat::Rgba && !options.isData;
    glBindTexture(GL_TEXTURE_2D, name.Name());
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, part.width, part.height, Layout(format), GL_UNSIGNED_BYTE,
                    multiply ? MultiplyAlpha(part, copy) : part.pixels.data());
    if (options.mips) glGenerateMipmap(GL_TEXTURE_2D);
}

unsigned Texture::GlName() const {
    if (!name && Gpu::Current()) Upload();
    return name.Name();
}

void Texture::Upload() const {
    const TextureWork aside;
    name = GpuObject::Create(GpuObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, name.Name());
    if (isTarget) {
        static const std::string extension = "GL_EXT_texture_format_BGRA8888";
        constexpr GLenum storages[] = {GL_RGBA8, GL_RGB565, GL_RGBA16F, GL_RGBA32UI};
        const bool blueFirst = targetFormat == TargetFormat::Rgba8 && !options.mips && !options.isData &&
                               Gpu::Current()->HasExtension(extension);
        int levels = 1;
        while (options.mips && (std::max(width, height) >> levels) > 0) ++levels;
        // Blue first is what screens want: copying there costs next to nothing, and software drivers fill it
        // faster.
        if (isDepth)
            glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH24_STENCIL8, width, height);
        else if (blueFirst)
            glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, width, height, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                         nullptr);
        else
            glTexStorage2D(GL_TEXTURE_2D, levels, storages[static_cast<int>(targetFormat)], width, height);
    } else {
        std::vector<uint8_t> copy;
        const uint8_t* pixels = image.pixels.empty() ? nullptr : image.pixels.data();
        if (pixels && format == PixelFormat::Rgba && !options.isData) pixels = MultiplyAlpha(image, copy);
        glTexImage2D(GL_TEXTURE_2D, 0, Storage(format), width, height, 0, Layout(format), GL_UNSIGNED_BYTE,
                     pixels);
        if (options.mips) glGenerateMipmap(GL_TEXTURE_2D);
        if (!options.readable) image.pixels = {};
    }
    if (format == PixelFormat::Single && !options.isData)
        for (GLenum channel :
             {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    SetSampling();
}

void Texture::SetSampling() const {
    // A target is drawn into at its top level, and its mips are made from there.
    if (options.mips && !isTarget)
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, Quality::TextureLimit());
    const bool smooth = options.filter == Filter::Linear;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    options.mips ? (options.blendsMips ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST)
                    : smooth     ? GL_LINEAR
                                 : GL_NEAREST);
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, options.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

const std::shared_ptr<Texture>& Texture::White() {
    static const auto white = [] {
        Image pixel(1, 1);
        pixel.SetPixel(0, 0, {});
        return std::make_shared<Texture>(std::move(pixel), TextureOptions{.readable = true});
    }();
    return white;
}

}   // namespace rt
