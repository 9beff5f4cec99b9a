#pragma once

#include <memory>
#include <string>

#include "runtime/draw/Image.h"
#include "runtime/draw/gpu/GpuObject.h"
#include "runtime/scene/Asset.h"

namespace rt {

enum class Filter { Nearest, Linear };
enum class Wrap { Clamp, Repeat };
/// What a pixel of a render target holds. `Rgb565` has no alpha; the last three are numbers for shaders.
enum class TargetFormat { Rgba8, Rgb565, Floats16, Wholes32, Floats32 };
/// How the driver holds a texture of any kind. The last three are blocks of pixels.
enum class Storage {
    Rgba8,
    Rgb565,
    Floats16,
    Wholes32,
    Floats32,
    R8,
    Rgb8,
    Depth,
    Astc6x6,
    Etc2Rgb,
    Etc2Rgba
};

struct StorageFacts {
    const char* name;         // "ETC2_RGB"
    const char* driverName;   // "RGB_ETC2_UNorm"
    int blockSize;            // pixels a side; 1 when it is not compressed
    int blockBytes;

    static const StorageFacts& Of(Storage storage);
    int Blocks(int pixels) const { return (pixels + blockSize - 1) / blockSize; }
    size_t Bytes(int width, int height) const { return size_t(Blocks(width)) * Blocks(height) * blockBytes; }
};

struct TextureOptions {
    Filter filter = Filter::Linear;
    Wrap wrap = Wrap::Clamp;
    bool mips = false;
    bool blendsMips = true;   // else the nearest one is read: twice as fast on a software driver
    /// Numbers instead of a picture: alpha is not multiplied into the colours.
    bool isData = false;
    /// Keeps the pixels in memory after they went to the driver. A texture that outlives a `Gpu` needs them
    /// again.
    bool readable = false;
};

/// A picture for drawing; texture coordinates start at the bottom left. Shared by `std::shared_ptr`: caches
/// drop their reference, the last holder frees it. Works without a `Gpu`: it then only knows its size.
///
/// On the GPU colours are multiplied by alpha. So edges have no dark rims, and a target that was drawn into
/// can be drawn itself. A single channel reads as white with that alpha.
class Texture : public Asset {
public:
    explicit Texture(Image image, TextureOptions options = {});
    Texture(int width, int height, PixelFormat format, TextureOptions options = {});
    ~Texture() override;
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }
    virtual int Levels() const;   // the picture and its mips
    virtual Storage StoredAs() const;
    size_t Bytes() const override;   // of all levels
    /// What the driver holds now: nothing before the first use.
    virtual size_t DriverBytes() const { return name ? Bytes() : 0; }
    bool IsTarget() const { return isTarget; }
    const TextureOptions& Options() const { return options; }

    /// Takes over filter, wrap and the blending of mips.
    void SampleLike(const TextureOptions& other);

    /// For developers; a loaded one goes by its path.
    const std::string& Name() const { return label.empty() ? Path() : label; }
    void SetName(std::string value) { label = std::move(value); }

    /// Of the render target whose picture this is.
    TargetFormat Format() const { return targetFormat; }

    /// A picture of the content. Its path may end in options: "x.png?data,mips,repeat,nearest". Throws
    /// `rt::DataError`; game code asks `rt::Assets`.
    static std::shared_ptr<Texture> Read(const std::string& path);

    /// Takes the size and format of the new picture.
    void SetImage(Image image);
    /// Replaces a part, `part`'s lower left corner at (x, y). Must lie inside and have the texture's format.
    void SetPart(int x, int y, const Image& part);
    /// None unless `readable`.
    const Image* Pixels() const { return options.readable ? &image : nullptr; }

    /// The driver's name; uploads at the first call. 0 without a `Gpu`.
    unsigned GlName() const;

    /// A white pixel, for plain colours.
    static const std::shared_ptr<Texture>& White();

private:
    friend class RenderTarget;
    friend class CompressedTexture;
    struct TargetPicture {
        bool isDepth = false;
        TargetFormat format = TargetFormat::Rgba8;
    };
    Texture(TargetPicture kind, int width, int height, TextureOptions options);
    virtual void Upload() const;
    void SetSampling() const;   // of the bound texture

    std::string label;
    int width, height;
    PixelFormat format;
    TextureOptions options;
    bool isTarget = false;   // drawn into: has no pixels of its own
    bool isDepth = false;
    TargetFormat targetFormat = TargetFormat::Rgba8;
    mutable Image image;   // emptied after the upload unless readable
    mutable GpuObject name;
};

}   // namespace rt
