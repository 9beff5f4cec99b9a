#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/View.h"
#include "runtime/scene/Component.h"

namespace rt {

class Camera;

/// Changes the finished picture of a camera: blur, grain, colours.
class ImageEffect {
public:
    virtual ~ImageEffect() = default;
    /// `source` still has its depth. Both have the same size.
    virtual void Apply(const RenderTarget& source, const RenderTarget& target, const Camera& camera) = 0;
    /// Both may be the same one. When it is the only effect, the camera then draws on the screen itself.
    virtual bool WorksInPlace() const { return false; }
};

/// Sees the scene from its object's place, along +z. All answers about pixels are right without a `Gpu`, from
/// the profile's screen size.
class Camera : public Component {
public:
    enum class Clear { Color, Depth, Nothing };
    static void Describe(Fields<Camera>& saved);

    float fieldOfView = 60;       // vertical, degrees
    float orthographicSize = 0;   // half the height in metres; 0 = perspective
    float near = 0.3f, far = 1000;
    int layers = -1;   // one bit for each layer it sees
    float order = 0;   // lower ones draw first
    Clear clear = Clear::Color;
    Color background{0, 0, 0};
    std::shared_ptr<RenderTarget> target;   // none = the screen
    std::vector<std::shared_ptr<ImageEffect>> effects;

    /// Raised around its drawing, in this order. `Drawing` comes after all renderers, with the target in use:
    /// for whatever else stands in the world.
    Callbacks<Camera&> BeforeCull;
    Callbacks<Camera&, const View&> Drawing;
    Callbacks<Camera&> AfterRender;

    View Seen() const;
    /// In the game's pixels. On the screen it also has those beside it (`rt::Screen`).
    Rect Picture() const;
    Vec2 PictureSize() const { return {Picture().width, Picture().height}; }
    /// What it sees, in the real pixels that it draws (`Quality::Sharpness`).
    View DrawnView() const;

    // Pixels from the bottom left, z = depth in metres, negative behind the camera.
    Vec3 WorldToPixels(Vec3 world) const { return Seen().ToPixels(world); }
    Vec3 WorldToViewport(Vec3 world) const { return Seen().ToViewport(world); }
    Ray PixelRay(Vec2 pixel) const { return Seen().PixelRay(pixel); }

    /// Draws once now, also when disabled.
    void Render();

    /// What the renderers of its last picture took.
    struct Work {
        int calls = 0, triangles = 0;
    };
    Work Drawn() const { return drawn; }

    /// Enabled ones in drawing order.
    static std::vector<Camera*> All();
    /// The first enabled one on an object with the tag "MainCamera".
    static Camera* Main();

private:
    void Enabled() override;
    void Disabled() override;
    void DrawRenderers(const View& view);
    void ApplyEffects(const RenderTarget& picture, const RenderTarget& shown) const;

    Work drawn;
};

/// The light of the scene, for all shaders that ask.
struct SceneLight {
    Vec3 toSun{-0.64f, 0.64f, -0.43f};
    float intensity = 1;
    Color ambient{0.5f, 0.5f, 0.5f};
    Color fog{0.5f, 0.5f, 0.5f};
    float fogStart = 50, fogEnd = 200;
    bool hasFog = false;
    Color shadow = Color::Hex(0x0E4F3F);   // flat shadows on the ground
    float ground = 0;                      // its height

    static SceneLight& Current();
};

}   // namespace rt
