#pragma once

#include <compare>
#include <memory>
#include <optional>

#include "runtime/draw/Image.h"
#include "runtime/draw/Texture.h"
#include "runtime/draw/gpu/GpuObject.h"

namespace rt {

struct RenderTargetOptions {
    bool depth = true;   // also holds the stencil for masks
    Filter filter = Filter::Linear;
    bool mips = false;
    bool randomWrite = false;   // compute kernels may write it
    bool opaque = false;        // reads back without alpha
    TargetFormat format = TargetFormat::Rgba8;
    Wrap wrap = Wrap::Clamp;
    bool blendsMips = true;

    auto operator<=>(const RenderTargetOptions&) const = default;
};

/// All that a target is made from.
struct TargetShape {
    int width = 1, height = 1;
    RenderTargetOptions options;

    auto operator<=>(const TargetShape&) const = default;
};

/// A picture that is drawn into: the screen, a portrait, the source of an image effect.
class RenderTarget {
public:
    RenderTarget(int width, int height, RenderTargetOptions options = {});
    explicit RenderTarget(const TargetShape& shape)
        : RenderTarget(shape.width, shape.height, shape.options) {}
    ~RenderTarget();
    RenderTarget(const RenderTarget&) = delete;
    RenderTarget& operator=(const RenderTarget&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }
    TargetShape Shape() const { return {width, height, options}; }
    bool IsCreated() const;
    /// Now instead of at its first use. False without a `Gpu`, or when that cannot draw into such a one.
    bool TryCreate() const;
    /// Frees its memory in the driver, also for those who hold its picture. The next use begins it anew.
    void Release();

    void Clear(Color color);   // also depth and stencil
    void ClearDepth();
    /// Frees the depth buffer of a finished picture that is only shown from now on.
    void DropDepth();
    /// After drawing, when the picture will be shown much smaller.
    void UpdateMips();
    /// Without depth. A larger one keeps what lies beside it.
    void CopyTo(const RenderTarget& other) const;
    /// Only this part, in whole pixels, to the same place.
    void CopyTo(const RenderTarget& other, const Rect& part) const;
    /// The same, enlarged to the whole of the other.
    void Fill(const RenderTarget& other) const;
    /// What it holds is no longer needed: drivers may skip storing it.
    void Discard();
    /// None for the window itself.
    const std::shared_ptr<Texture>& Picture() const { return picture; }
    /// Distances for image effects, in red: 0 near, 1 far. None without depth.
    const std::shared_ptr<Texture>& Depth() const { return depth; }
    /// Also of the window. Without it the last thing drawn lies in front.
    bool HasDepth() const { return isWindow || depth; }

    /// Blocks until all drawing is done. None without a `Gpu`.
    std::optional<Image> Read() const;
    /// Parts outside the target are cut off.
    std::optional<Image> Read(int x, int y, int width, int height) const;

    /// Into an image of its size, as the driver holds it: alpha stays multiplied in.
    void ReadUnchanged(Image& image) const;

    /// All drawing goes here while this lives; then back to what it was before, also after an exception.
    class Use {
    public:
        explicit Use(const RenderTarget& target);
        ~Use();
        Use(const Use&) = delete;

    private:
        int framebuffer = 0;
        int viewport[4] = {};
    };

private:
    friend class Gpu;
    struct Window {};
    RenderTarget(Window, int width, int height);
    void Create() const;
    void CopyTo(const RenderTarget& other, const Rect& from, const Rect& to) const;

    int width, height;
    bool isWindow = false;
    RenderTargetOptions options;
    std::shared_ptr<Texture> picture;
    std::shared_ptr<Texture> depth;
    mutable GpuObject framebuffer;
};

}   // namespace rt
