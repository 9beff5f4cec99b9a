#pragma once

#include <optional>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/UiBox.h"
#include "runtime/ui/UiGraphic.h"

namespace rt {

class RenderTarget;
struct View;

/// Root of a part of the UI: everything below it is painted in tree order.
///
/// On the screen its unit is a length of the design (1242 wide), scaled to the window; world positions below
/// it are pixels. A canvas in the world stands there like any object and is seen by the 3D camera.
class Canvas : public Component {
public:
    enum class Mode { Screen, World };
    static void Describe(Fields<Canvas>& saved);

    Mode mode = Mode::Screen;
    int order = 0;   // higher ones lie on top; equal ones by age
    Vec2 reference{1242, 2208};
    /// Share of the height in the scale: 0 = the width fits always. For tall screens.
    float match = 0;
    /// The same for tablets and wide windows, width / height from 0.625 on. One value for all pages: they
    /// keep their width from one to the next. What is one picture from top to bottom takes 1.
    float wideMatch = 0.6f;
    /// A window wider than the screen shows more of it. `Inks`: what is plain from edge to edge of the screen
    /// goes on (`ScreenPlace`). `All`: the canvas itself does, and what hangs on its sides moves out with
    /// them.
    enum class Beside { Nothing, Inks, All };
    Beside beside = Beside::Nothing;

    /// Pixels per canvas unit.
    float Scale() const { return scale; }
    /// For a screen of that size.
    static float ScaleFor(Vec2 screen, Vec2 reference, float match);

    /// Back to front; those in the world lie below the screen's.
    static std::vector<Canvas*> All();
    static Canvas* Above(const Object& object);

    enum class Part { All, Filmed, Unfilmed };
    /// Adds everything visible to the batch: in pixels, or in its own units when it stands in the world.
    void Paint(Batch& batch, const ScreenPlace& screen = {}, Part part = Part::All) const;
    /// Graphics at that pixel that take rays and whose filters agree, front first.
    std::vector<UiGraphic*> HitsAt(Vec2 screenPoint) const;

    /// Follows the size of the screen. The UI step of the frame calls it.
    void FitScreen();
    /// The same for one in the world, before a camera draws it.
    void FitView(const View& view);
    Vec3 PixelToWorld(Vec2 pixel) const;

    static Vec2 ScreenSize();
    static bool IsWide() { return ScreenSize().x / ScreenSize().y >= 0.625f; }

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    float scale = 1;
    std::optional<Screen::Widened> widened;
};

/// Makes everything below it fade, silent or open to touches together.
class UiGroup : public Component {
public:
    static void Describe(Fields<UiGroup>& saved);

    float alpha = 1;
    bool isInteractable = true;
    bool blocksRays = true;
    bool ignoresGroupsAbove = false;

    static bool IsInteractable(const Object& object);
};

/// Shows what lies below it only inside its box, or inside the outline of its own graphic. Costs nothing.
class UiClip : public Component, public UiRayFilter {
public:
    bool AcceptsRay(Vec2 screenPoint) const override;
};

/// Shows what lies below it only where its own graphic is opaque.
class UiMask : public Component, public UiRayFilter {
public:
    static void Describe(Fields<UiMask>& saved);
    bool showsGraphic = true;
    bool AcceptsRay(Vec2 screenPoint) const override;
};

/// What lies below it is on the screen, but on no film of it.
class UiUnfilmed : public Component {};

/// The UI's share of the frame. Call once at start-up, after the modules that draw the 3D world.
class Ui {
public:
    static void Start();
    /// Sizes and layout of all canvases, as in every frame's UI step.
    static void Rebuild();
    /// Paints all screen canvases into a picture.
    static void Paint(const RenderTarget& target);
    /// The same onto the screen, with the developer panels above; the frame calls it.
    static void PaintScreen();
    /// Raised when the screen's picture is complete, but for what is below a `UiUnfilmed`.
    static Callbacks<>& Filming();
};

}   // namespace rt
