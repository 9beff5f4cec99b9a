#pragma once

#include <memory>
#include <string>

struct SDL_Window;

namespace rt {

class RenderTarget;

/// The process's one OpenGL ES 3.1 context. Everything that draws uses it without being told, on the main
/// thread. Without one (logic tests) textures, targets and batches still accept every call and draw nothing.
///
/// At start-up: `PrepareWindow()`, SDL_CreateWindow with SDL_WINDOW_OPENGL, `Gpu::ForWindow(window)`.
/// It must end before its window.
class Gpu {
public:
    /// Draws without a display, pixel for pixel the same. None when the machine has no driver.
    static std::unique_ptr<Gpu> Offscreen(int width, int height);

    /// Asks SDL for windows that can carry our context.
    static void PrepareWindow();
    static std::unique_ptr<Gpu> ForWindow(SDL_Window* window);

    /// None before start-up and in tests without drawing.
    static Gpu* Current();

    ~Gpu();
    Gpu(const Gpu&) = delete;
    Gpu& operator=(const Gpu&) = delete;

    /// What the player sees. Follows the size of the window.
    RenderTarget& Screen();
    /// Shows the finished picture; waits for the display when `SetVSync` is on.
    void Present();
    void SetVSync(bool on);

    const std::string& DriverName() const;
    int LargestTexture() const;
    bool HasExtension(const std::string& name) const;

private:
    struct Context;
    explicit Gpu(std::unique_ptr<Context> context);

    std::unique_ptr<Context> context;
};

}   // namespace rt
