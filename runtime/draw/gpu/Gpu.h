#pragma once

#include <memory>
#include <string>

#include "runtime/math/Vec.h"

struct SDL_Window;

namespace rt {

class RenderTarget;
class Texture;
enum class Storage;
enum class TargetFormat;

/// What not every driver can do. Tests take some of it away to see the fallbacks.
struct GpuAbilities {
    enum Copies { Basic = 1, DifferentTypes = 4, TargetToTexture = 16 };

    bool readsAstc = false, readsEtc2 = false;
    bool runsCompute = false;
    bool drawsFloats16 = false, drawsFloats32 = false, drawsWholes = false;
    int copies = 0;   // what `CopyTexture` may be asked for
    int largestTexture = 2048;
    bool keepsWindow = true;   // its picture is still there after a swap; always so off screen

    bool Reads(Storage storage) const;
    bool DrawsInto(TargetFormat format) const;
    /// Of the current `Gpu`; none without one.
    static GpuAbilities Current();
};

/// The process's one OpenGL ES 3.1 context. Everything that draws uses it without being told, on the main
/// thread. Without one (logic tests) textures, targets and batches still accept every call and draw nothing.
///
/// At start-up: SDL's video, `PrepareWindow()`, SDL_CreateWindow with SDL_WINDOW_OPENGL,
/// `Gpu::ForWindow(window)`. It must end before its window.
class Gpu {
public:
    /// Draws without a display, pixel for pixel the same. None when the machine has no driver.
    static std::unique_ptr<Gpu> Offscreen(int width, int height);

    /// Asks SDL for windows that can carry our context. It forgets that whenever its video starts.
    static void PrepareWindow();
    static std::unique_ptr<Gpu> ForWindow(SDL_Window* window);

    /// None before start-up and in tests without drawing.
    static Gpu* Current();

    ~Gpu();
    Gpu(const Gpu&) = delete;
    Gpu& operator=(const Gpu&) = delete;

    /// What the game draws into: its part of the window (`Screen::Shown`), in real pixels. Follows the
    /// window.
    RenderTarget& Screen();
    /// Whether that still holds its picture when it has been shown.
    bool KeepsScreen();
    /// What the player sees: that, with the sides of a wide window.
    RenderTarget& WholeWindow();
    /// Repeated from that part's edges outwards, as high as the window; its own edges must fit together.
    /// Without one the sides are black.
    void SetSides(std::shared_ptr<Texture> picture, Color ink);
    /// Off: frames draw nothing onto the screen. For long runs of which only some pictures are wanted.
    bool isWatched = true;
    /// Shows the finished picture.
    void Present();

    const std::string& DriverName() const;
    GpuAbilities abilities;
    int LargestTexture() const { return abilities.largestTexture; }
    bool HasExtension(const std::string& name) const;

private:
    struct Context;
    explicit Gpu(std::unique_ptr<Context> context);

    void PaintSides();

    std::unique_ptr<Context> context;
};

}   // namespace rt
