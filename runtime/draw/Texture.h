#pragma once

#include <memory>

#include "runtime/draw/GpuObject.h"
#include "runtime/draw/Image.h"
#include "runtime/scene/Asset.h"

namespace rt {

enum class Filter { Nearest, Linear };
enum class Wrap { Clamp, Repeat };
/// What a pixel of a render target holds. `Rgb565` has no alpha; the last two are numbers for shaders.
enum class TargetFormat { Rgba8, Rgb565, Floats16, Wholes32 };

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
    size_t Bytes() const override;
    const TextureOptions& Options() const { return options; }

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
    friend struct CompressedImage;
    struct TargetPicture {
        bool isDepth = false;
        TargetFormat format = TargetFormat::Rgba8;
    };
    Texture(TargetPicture kind, int width, int height, TextureOptions options);
    void Upload() const;
    void SetSampling() const;   // of the bound texture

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
