/*
 * Wraps a GL framebuffer with its colour picture and optional depth. The framebuffer is made at
 * first use: drawing, clearing, copying and reading go through Use, which creates it if needed,
 * binds it, and later puts back the binding and viewport from before. Uses can therefore be
 * nested, and must end in reverse order. Colours are held multiplied by their alpha: Clear
 * multiplies, Read divides.
 */
#include "runtime/draw/RenderTarget.h"

#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/gpu/TextureChanges.h"

namespace rt {

RenderTarget::RenderTarget(int width, int height, RenderTargetOptions options)
    : width(std::max(width, 1)), height(std::max(height, 1)), options(options) {
    // The parameters hide the members, so `this->` picks the sizes that were raised to at least 1.
    // Formats from Wholes32 on get Nearest whatever was asked for, which relies on the order of
    // the enum.
    picture.reset(
        new Texture(Texture::TargetPicture{.format = options.format}, this->width, this->height,
                    {.filter = options.format >= TargetFormat::Wholes32 ? Filter::Nearest : options.filter,
                     .wrap = options.wrap,
                     .mips = options.mips,
                     .blendsMips = options.blendsMips,
                     .isData = options.randomWrite}));
    if (options.depth)
        depth.reset(new Texture(Texture::TargetPicture{.isDepth = true}, this->width, this->height,
                                {.filter = Filter::Nearest, .isData = true}));
}

// No textures are made. `isWindow` counts as created, so Create, which reads `picture`, is not
// reached; `opaque` makes Read return alpha 255.
RenderTarget::RenderTarget(Window, int width, int height) : width(width), height(height), isWindow(true) {
    options.opaque = true;
}

RenderTarget::~RenderTarget() = default;

bool RenderTarget::IsCreated() const {
    return isWindow || framebuffer;
}

void RenderTarget::Create() const {
    // Use reads the current binding after calling this, so the one found here must be put back at
    // the end.
    GLint bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    framebuffer = GpuObject::Create(GpuObject::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer.Name());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, picture->GlName(), 0);
    if (depth)
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depth->GlName(),
                               0);
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    glBindFramebuffer(GL_FRAMEBUFFER, bound);
}

bool RenderTarget::TryCreate() const {
    const Gpu* gpu = Gpu::Current();
    // Asked before Use, which would otherwise create a target that the driver cannot draw into.
    if (!gpu || !gpu->abilities.DrawsInto(options.format) || std::max(width, height) > gpu->LargestTexture())
        return false;
    const Use use(*this);
    return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
}

void RenderTarget::Release() {
    framebuffer.Reset();
    // The Texture objects themselves stay, so whoever shares them keeps a valid pointer. The
    // window has none, hence the checks.
    if (picture) picture->name.Reset();
    if (depth) depth->name.Reset();
}

void RenderTarget::ReadUnchanged(Image& image) const {
    RT_ASSERT(image.width == width && image.height == height && image.format == PixelFormat::Rgba);
    if (!Gpu::Current()) return;
    const Use use(*this);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
}

void RenderTarget::Clear(Color color) {
    if (!Gpu::Current()) return;
    const Use use(*this);
    // glClear obeys the scissor test and the write masks, so they are opened first. They stay
    // open: Use restores just the binding and the viewport.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(1, 1, 1, 1);
    glDepthMask(1);
    glStencilMask(0xff);
    // {1, 0.5, 0, 0.5} is stored as {0.5, 0.25, 0, 0.5}.
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

void RenderTarget::ClearDepth() {
    if (!Gpu::Current()) return;
    const Use use(*this);
    glDepthMask(1);
    glStencilMask(0xff);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

static Rect WholeOf(const RenderTarget& target) {
    return {0, 0, static_cast<float>(target.Width()), static_cast<float>(target.Height())};
}

void RenderTarget::CopyTo(const RenderTarget& other) const {
    CopyTo(other, WholeOf(*this));
}

void RenderTarget::CopyTo(const RenderTarget& other, const Rect& part) const {
    CopyTo(other, part, part);
}

void RenderTarget::Fill(const RenderTarget& other) const {
    CopyTo(other, WholeOf(*this), WholeOf(other));
}

void RenderTarget::CopyTo(const RenderTarget& other, const Rect& from, const Rect& to) const {
    if (!Gpu::Current()) return;
    if (!IsCreated()) Create();
    const Use use(other);
    // Use bound `other` for both reading and drawing; the blit needs this target as its source.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer.Name());
    const auto pixel = [](float edge) { return static_cast<GLint>(edge); };
    // Equal rectangles are copied pixel by pixel; different ones are scaled, with blending between
    // pixels.
    glBlitFramebuffer(pixel(from.x), pixel(from.y), pixel(from.Right()), pixel(from.Top()), pixel(to.x),
                      pixel(to.y), pixel(to.Right()), pixel(to.Top()), GL_COLOR_BUFFER_BIT,
                      from == to ? GL_NEAREST : GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, other.framebuffer.Name());
}

void RenderTarget::Discard() {
    // Use would create a target just to throw its content away, and the window's own framebuffer
    // has no attachments of these names.
    if (!Gpu::Current() || !IsCreated() || isWindow) return;
    const Use use(*this);
    constexpr GLenum parts[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    glInvalidateFramebuffer(GL_FRAMEBUFFER, depth ? 2 : 1, parts);
}

void RenderTarget::DropDepth() {
    if (IsCreated()) {   // a new framebuffer would clear the picture
        const Use use(*this);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, 0, 0);
    }
    depth.reset();
}

void RenderTarget::UpdateMips() {
    if (!options.mips || !picture || !picture->GlName()) return;
    const TextureWork aside;
    glBindTexture(GL_TEXTURE_2D, picture->GlName());
    glGenerateMipmap(GL_TEXTURE_2D);
}

std::optional<Image> RenderTarget::Read() const {
    return Read(0, 0, width, height);
}

std::optional<Image> RenderTarget::Read(int x, int y, int partWidth, int partHeight) const {
    const int left = std::clamp(x, 0, width), bottom = std::clamp(y, 0, height);
    // Cut, not moved: x = -5 and a width of 20 read pixels 0 to 14.
    const int right = std::clamp(x + partWidth, left, width),
              top = std::clamp(y + partHeight, bottom, height);
    if (!Gpu::Current() || left == right || bottom == top) return std::nullopt;

    Image image(right - left, top - bottom);
    const Use use(*this);
    glReadPixels(left, bottom, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    for (size_t i = 0; i < image.pixels.size(); i += 4) {
        uint8_t* pixel = &image.pixels[i];
        if (options.opaque) pixel[3] = 255;
        // Full alpha needs no division and 0 allows none.
        if (pixel[3] == 255 || pixel[3] == 0) continue;
        // Adding half the alpha rounds to the nearest: 60 at alpha 128 gives (15300 + 64) / 128 =
        // 120. Channels above their alpha are capped at 255.
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] =
                static_cast<uint8_t>(std::min(255, (pixel[channel] * 255 + pixel[3] / 2) / pixel[3]));
    }
    return image;
}

RenderTarget::Use::Use(const RenderTarget& target) {
    if (!Gpu::Current()) return;
    if (!target.IsCreated()) target.Create();
    if (target.picture) TextureChanges::Note(target.picture->GlName());
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &framebuffer);
    glGetIntegerv(GL_VIEWPORT, viewport);
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer.Name());
    glViewport(0, 0, target.width, target.height);
}

RenderTarget::Use::~Use() {
    if (!Gpu::Current()) return;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
}

}   // namespace rt
