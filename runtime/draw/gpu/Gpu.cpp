/*
 * Owns the driver's context, either of an SDL window or off screen through EGL, and decides which
 * target a frame is drawn into. Both factories first make a context current and then construct the
 * `Gpu`, which numbers the context, reads the driver's abilities and sets the fixed state.
 * `Screen` gives the whole window, or a narrower target in the middle when the window is too wide.
 * In that case `WholeWindow` paints the sides and copies the middle between them, and `Present`
 * does this before it swaps.
 */
#include "runtime/draw/gpu/Gpu.h"

#define EGL_NO_X11   // its macros break enumerators
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl31.h>
#include <SDL.h>

#include <algorithm>
#include <set>

#include "runtime/core/Log.h"
#include "runtime/device/DisplayWatch.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Batch.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/GpuObject.h"

namespace rt {

// What belongs to one driver context. A working one has either `windowContext` or
// `offscreenContext`, never both.
struct Gpu::Context {
    SDL_Window* window = nullptr;   // none = off screen
    SDL_GLContext windowContext = nullptr;
    EGLDisplay display = EGL_NO_DISPLAY;
    EGLContext offscreenContext = EGL_NO_CONTEXT;

    std::unique_ptr<RenderTarget> screen;   // all of the window
    std::unique_ptr<RenderTarget> middle;   // of one that is too wide
    std::shared_ptr<Texture> sides;
    Color8 sidesInk;
    std::unique_ptr<Batch> sidesBatch;
    std::string driver;
    std::set<std::string> extensions;

    // Also cleans up when a factory gives up halfway. Members are destroyed after this body, when
    // the driver's context is gone, so `~Gpu` empties those that hold driver objects beforehand.
    ~Context() {
        screen.reset();
        if (windowContext) SDL_GL_DeleteContext(windowContext);
        if (offscreenContext != EGL_NO_CONTEXT) {
            // A context that is still current would merely be marked for deletion, so it is let go
            // first.
            eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
            eglDestroyContext(display, offscreenContext);
        }
    }
};

static Gpu* current = nullptr;

GpuAbilities GpuAbilities::Current() {
    return current ? current->abilities : GpuAbilities{};
}

bool GpuAbilities::Reads(Storage storage) const {
    // Relies on the order of `Storage`: what stands before `Astc6x6` can be read by every driver,
    // what stands after it needs ETC2.
    return storage == Storage::Astc6x6 ? readsAstc : storage < Storage::Astc6x6 || readsEtc2;
}

bool GpuAbilities::DrawsInto(TargetFormat format) const {
    return format == TargetFormat::Floats16   ? drawsFloats16
           : format == TargetFormat::Floats32 ? drawsFloats32
                                              : format != TargetFormat::Wholes32 || drawsWholes;
}

static EGLDisplay OffscreenDisplay() {
    const char* clientExtensions = eglQueryString(EGL_NO_DISPLAY, EGL_EXTENSIONS);
    const auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    // The function's address alone proves nothing, as EGL may hand one out for an extension it
    // lacks. The list itself is null where EGL cannot be asked without a display.
    if (getDisplay && clientExtensions &&
        std::string_view(clientExtensions).find("EGL_MESA_platform_surfaceless") != std::string_view::npos)
        return getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    return eglGetDisplay(EGL_DEFAULT_DISPLAY);
}

std::unique_ptr<Gpu> Gpu::Offscreen(int width, int height) {
    auto context = std::make_unique<Context>();
    context->display = OffscreenDisplay();
    EGLConfig config = nullptr;
    EGLint found = 0;
    // A surface type of 0 accepts any configuration; left out, EGL would insist on one that can
    // draw to windows.
    const EGLint wanted[] = {EGL_SURFACE_TYPE, 0, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 1, EGL_NONE};
    if (!eglInitialize(context->display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API) ||
        !eglChooseConfig(context->display, wanted, &config, 1, &found) || !found) {
        Log::Error("No OpenGL ES driver for drawing off screen");
        return nullptr;
    }
    context->offscreenContext = eglCreateContext(context->display, config, EGL_NO_CONTEXT, version);
    if (!eglMakeCurrent(context->display, EGL_NO_SURFACE, EGL_NO_SURFACE, context->offscreenContext)) {
        Log::Error("The driver has no OpenGL ES 3.1 context without a surface");
        return nullptr;
    }
    std::unique_ptr<Gpu> gpu(new Gpu(std::move(context)));
    // Has to wait until the `Gpu` exists, since its constructor makes the context live and
    // `GpuObject` creates nothing before that.
    gpu->context->screen.reset(new RenderTarget(width, height, {.opaque = true}));
    return gpu;
}

void Gpu::PrepareWindow() {
    // On X11 the library goes through GLX by itself. Not by EGL: there a software driver hands each picture
    // over through the display's socket, which takes longer than to draw it.
    RT_ASSERT(SDL_WasInit(SDL_INIT_VIDEO));   // it would take the rest for nothing, without a word
    // SDL picks the window's pixel format from these when it creates the window, so they do
    // nothing for one that already exists.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 1);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
}

std::unique_ptr<Gpu> Gpu::ForWindow(SDL_Window* window) {
    auto context = std::make_unique<Context>();
    context->window = window;
    // Also makes the new context current, which the calls below and the constructor of `Gpu`
    // depend on.
    context->windowContext = SDL_GL_CreateContext(window);
    if (!context->windowContext) {
        Log::Error("No OpenGL ES 3.1 for the window: {0}", SDL_GetError());
        return nullptr;
    }
    // On Wayland the library then waits for the display itself, and not for long. Unasked, the driver would,
    // for ever: a display wants no frame of a covered window, nor of one that has yet to take its new size
    SDL_GL_SetSwapInterval(1);
    std::unique_ptr<Gpu> gpu(new Gpu(std::move(context)));
    // A graphics card would pay with a copy of each frame; software copies it to the display anyway. Through
    // GLX it does so without being asked. "zink (llvmpipe)" is another driver above it, which does not.
    const EGLSurface surface = eglGetCurrentSurface(EGL_DRAW);
    // No EGL surface means that the context came through GLX. Otherwise the surface is asked to
    // preserve its picture, and a refusal leaves this false. Other drivers are not asked at all.
    gpu->abilities.keepsWindow =
        gpu->DriverName().starts_with("llvmpipe") &&
        (surface == EGL_NO_SURFACE ||
         eglSurfaceAttrib(eglGetCurrentDisplay(), surface, EGL_SWAP_BEHAVIOR, EGL_BUFFER_PRESERVED));
    gpu->Screen();
    return gpu;
}

Gpu::Gpu(std::unique_ptr<Context> context) : context(std::move(context)) {
    static unsigned contexts = 0;
    // Counting from 1 gives each context a number that differs from 0, which stands for none, and
    // from those before it. Objects left over from an earlier context therefore read as empty.
    GpuObject::SetLiveContext(++contexts);
    current = this;

    // The parameter of the same name has been moved from, hence `this->`.
    this->context->driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &abilities.largestTexture);
    GLint extensions = 0;
    glGetIntegerv(GL_NUM_EXTENSIONS, &extensions);
    // Has to be filled before the first `HasExtension` below.
    for (GLint i = 0; i < extensions; ++i)
        this->context->extensions.insert(reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, i)));

    glFrontFace(GL_CW);                      // left-handed scenes
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);   // rows have no gaps
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    Log::Info("Drawing with {0}", this->context->driver);

    abilities.readsAstc = HasExtension("GL_KHR_texture_compression_astc_ldr");
    abilities.readsEtc2 = abilities.runsCompute = abilities.drawsWholes = true;   // part of OpenGL ES 3.1
    abilities.drawsFloats32 = HasExtension("GL_EXT_color_buffer_float");
    // The extension for 32-bit floats covers 16-bit ones too.
    abilities.drawsFloats16 = abilities.drawsFloats32 || HasExtension("GL_EXT_color_buffer_half_float");
    if (HasExtension("GL_EXT_copy_image") || HasExtension("GL_OES_copy_image"))
        abilities.copies = GpuAbilities::Basic | GpuAbilities::DifferentTypes | GpuAbilities::TargetToTexture;

    Profile& profile = Profile::Current();
    profile.gpuName = this->context->driver;
    profile.largestTexture = abilities.largestTexture;
    profile.readsAstc = abilities.readsAstc;
    profile.readsEtc2 = abilities.readsEtc2;
}

Gpu::~Gpu() {
    // These must go while the context is still live. After `SetLiveContext(0)` their names read as
    // 0 and nothing would be deleted in the driver. The context itself ends after this body, with
    // the member.
    context->screen.reset();
    context->middle.reset();
    context->sides.reset();
    context->sidesBatch.reset();
    GpuObject::SetLiveContext(0);
    if (current == this) current = nullptr;
}

Gpu* Gpu::Current() {
    return current;
}

RenderTarget& Gpu::Screen() {
    if (context->window) {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(context->window, &width, &height);
        // A resized window gets a new target, so a reference from an earlier call must not be kept
        // across frames.
        if (!context->screen || context->screen->Width() != width || context->screen->Height() != height)
            context->screen.reset(new RenderTarget(RenderTarget::Window{}, width, height));
    }
    // `rt::` is needed because the method `Screen` hides the class of that name.
    const rt::Screen& fit = rt::Screen::Current();
    const int shown = rt::Screen::Shown().width;
    // The second test catches a layout that was worked out for another window size; until both
    // agree, the whole window is used. With a window 2400 wide of which 1800 are shown, a middle
    // target 1800 wide is returned instead.
    if (shown >= fit.windowWidth || fit.windowWidth != context->screen->Width()) return *context->screen;
    auto& middle = context->middle;
    if (!middle || middle->Width() != shown || middle->Height() != fit.windowHeight)
        middle = std::make_unique<RenderTarget>(shown, fit.windowHeight, RenderTargetOptions{.opaque = true});
    return *middle;
}

bool Gpu::KeepsScreen() {
    // The middle is a target of its own, which a swap does not touch.
    return abilities.keepsWindow || &Screen() != context->screen.get();
}

RenderTarget& Gpu::WholeWindow() {
    // Comes before `context->screen` is read, because it may replace that target.
    const RenderTarget& drawn = Screen();
    RenderTarget& whole = *context->screen;
    if (&drawn == &whole || !drawn.IsCreated()) return whole;
    // Clears the whole window, so it has to run before the middle is copied in.
    PaintSides();
    const RenderTarget::Use use(whole);
    const int left = rt::Screen::Shown().left;
    // Changes just the reading side; drawing still goes to `whole`. The copy keeps its size, so
    // `GL_NEAREST` loses nothing.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn.framebuffer.Name());
    glBlitFramebuffer(0, 0, drawn.Width(), drawn.Height(), left, 0, left + drawn.Width(), drawn.Height(),
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return whole;
}

void Gpu::SetSides(std::shared_ptr<Texture> picture, Color ink) {
    context->sides = std::move(picture);
    context->sidesInk = Color8(ink);
}

/// The picture goes on where it ends, so that no seam shows.
void Gpu::PaintSides() {
    context->screen->Clear({0, 0, 0});
    const Texture* picture = context->sides.get();
    if (!picture) return;
    if (!context->sidesBatch) context->sidesBatch = std::make_unique<Batch>();
    const rt::Screen::Part shown = rt::Screen::Shown();
    const int height = context->screen->Height();
    // Scaled to the window's height: a picture of 100 by 200 in a window 1000 high becomes 500
    // wide. At least 1, or the loop below would never end.
    const int width = std::max(1, height * picture->Width() / picture->Height());
    // Each round adds one copy on either side, further out. With a width of 500 and 600 pixels at
    // the left, copies start at 100 and then at -400, and the third round stops as 1000 exceeds
    // 600. Equality still draws, which covers a right side that is a pixel wider than the left.
    for (int copy = 0; copy * width <= shown.left; ++copy) {
        for (const int x : {shown.left - (copy + 1) * width, shown.left + shown.width + copy * width})
            context->sidesBatch->Quad(picture, {float(x), 0, float(width), float(height)}, context->sidesInk);
    }
    context->sidesBatch->Draw(*context->screen);
}

void Gpu::Present() {
    WholeWindow();
    // Off screen there is nothing to swap; this waits until the driver has finished drawing.
    if (!context->window) return glFinish();
    // Lives just for the swap, so painting the sides and copying the middle stay outside its span.
    const DisplayWatch::Call call;
    SDL_GL_SwapWindow(context->window);
}

const std::string& Gpu::DriverName() const {
    return context->driver;
}
// Compares whole names, so one that merely begins like another does not match.
bool Gpu::HasExtension(const std::string& name) const {
    return context->extensions.contains(name);
}

}   // namespace rt
