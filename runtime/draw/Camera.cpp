/*
 * Keeps the list of enabled cameras and draws what each of them sees. Render settles the view and
 * the size of the picture, then DrawRenderers gathers the visible parts, sorts them and draws
 * them. The result goes straight into the target or into a lent picture, which ApplyEffects
 * carries over to it. Seen answers in the game's pixels and DrawnView in those really drawn. The
 * shader values of the scene are shared by all cameras, so each sets them again just before it
 * draws.
 */
#include "runtime/draw/Camera.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/LentPicture.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/Renderer.h"
#include "runtime/draw/ScreenCovers.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/shading/Material.h"
#include "runtime/scene/Frame.h"

namespace rt {

static Static<std::vector<Camera*>> cameras;
static Static<SceneLight> light;

SceneLight& SceneLight::Current() {
    return *light;
}

void Camera::Describe(Fields<Camera>& saved) {
    saved("fieldOfView", &Camera::fieldOfView);
    saved("orthographicSize", &Camera::orthographicSize);
    saved("near", &Camera::near);
    saved("far", &Camera::far);
    saved("layers", &Camera::layers);
    saved("order", &Camera::order);
    saved("clear", &Camera::clear);
    saved("background", &Camera::background);
}

void Camera::Enabled() {
    cameras->push_back(this);
}
void Camera::Disabled() {
    std::erase(*cameras, this);
}

// Sorts a copy, so the list itself keeps the order of enabling, which Main goes by. Cameras of
// equal order stay in that order too.
std::vector<Camera*> Camera::All() {
    std::vector<Camera*> all = *cameras;
    std::ranges::stable_sort(all, {}, &Camera::order);
    return all;
}

Camera* Camera::Main() {
    for (Camera* camera : *cameras)
        if (camera->Owner().Tag() == "MainCamera") return camera;
    return nullptr;
}

Rect Camera::Picture() const {
    if (target) return {0, 0, static_cast<float>(target->Width()), static_cast<float>(target->Height())};
    const Profile& profile = Profile::Current();
    if (profile.screenWidth <= 0 || profile.screenHeight <= 0) return {0, 0, 720, 1280};
    const float beside = Screen::Current().Beside();
    // The origin stays at the left edge of the game's own area: with a width of 720 and 40 beside
    // it, x runs from -40 to 760.
    return {-beside, 0, static_cast<float>(profile.screenWidth) + 2 * beside,
            static_cast<float>(profile.screenHeight)};
}

View Camera::Seen() const {
    const Rect picture = Picture();
    return {Place().Position(),
            Place().Rotation(),
            fieldOfView,
            orthographicSize,
            near,
            far,
            {picture.width, picture.height},
            picture.x};
}

/// None without anything to draw into.
static RenderTarget* ShownIn(const Camera& camera) {
    if (camera.target) return camera.target.get();
    Gpu* gpu = Gpu::Current();
    return gpu && gpu->isWatched ? &gpu->Screen() : nullptr;
}

/// A part of the screen's pixels is enough for a picture of its own; nothing else can be enlarged.
static TargetShape ShapeOf(const Camera& camera, const RenderTarget& shown) {
    const bool isWhole = camera.target || camera.clear != Camera::Clear::Color;
    // At a sharpness of 0.5 a screen of 720 by 1280 gets a picture of 360 by 640. A camera that
    // keeps the colours already there draws among their pixels, so it takes the full size.
    const auto part = [share = isWhole ? 1 : Quality::Sharpness()](int pixels) {
        return static_cast<int>(std::lround(static_cast<float>(pixels) * share));
    };
    return {part(shown.Width()), part(shown.Height())};
}

View Camera::DrawnView() const {
    const RenderTarget* shown = ShownIn(*this);
    if (!shown) return Seen();
    const TargetShape shape = ShapeOf(*this, *shown);
    return Seen().In({static_cast<float>(shape.width), static_cast<float>(shape.height)});
}

namespace {

struct PartToDraw {
    const Renderer* renderer;
    int part;
    const Material* material;
    float depth;

    bool IsTransparent() const { return material->queue >= 3000; }
};

/// Solid ones by shader, so that the driver changes little, and front first; transparent ones from the back.
bool ComesFirst(const PartToDraw& a, const PartToDraw& b) {
    if (a.material->queue != b.material->queue) return a.material->queue < b.material->queue;
    if (a.IsTransparent()) return a.depth > b.depth;
    const Shader &first = *a.material->GetShader(), &second = *b.material->GetShader();
    // Compares names, so the order does not hang on addresses; equal pointers spare the comparison
    // of strings.
    return &first != &second && first.Name() != second.Name() ? first.Name() < second.Name()
                                                              : a.depth < b.depth;
}

void SetSceneValues(const View& view) {
    const SceneLight& now = SceneLight::Current();
    ShaderValues& values = SceneValues();
    const auto vector = [&](const char* name, Vec3 v) { values.SetVector(name, {v.x, v.y, v.z, 0}); };
    values.SetMatrix("worldToClip", view.WorldToClip());
    vector("eye", view.position);
    vector("pictureSize", {view.size.x, view.size.y, 0});
    values.SetNumber("time", static_cast<float>(Clock::GameTime()));
    vector("sun", now.toSun);
    values.SetNumber("lightIntensity", now.intensity);
    values.SetColor("ambient", now.ambient);
    values.SetColor("shadow", now.shadow);
    values.SetNumber("ground", now.ground);
    values.SetColor("fog", now.fog);
    values.SetVector("fogRange", {now.fogStart, now.fogEnd, now.hasFog ? 1.f : 0.f, 0});
}

}   // namespace

void Camera::DrawRenderers(const View& view) {
    std::vector<PartToDraw> parts;
    const Frustum frustum(view);
    const Vec3 forward = view.rotation * Vec3{0, 0, 1};
    for (const Renderer* renderer : Renderer::All()) {
        const auto& materials = renderer->materials;
        // Layer 5 is seen when bit 5 is set: 32 >> 5 & 1 is 1. Renderers without materials must
        // drop out here, since count - 1 below would be -1.
        if (!(layers >> renderer->Owner().Layer() & 1) || materials.empty()) continue;
        const Bounds bounds = renderer->WorldBounds();
        const float depth = Dot(bounds.Center() - view.position, forward);
        const auto add = [&](int part, const Material* material) {
            if (material && frustum.Sees(bounds, material->GetShader()->reach))
                parts.push_back({renderer, part, material, depth});
        };
        const int ownParts = renderer->Parts(), count = static_cast<int>(materials.size());
        for (int part = 0; part < ownParts; ++part) {
            add(part, materials[std::min(part, count - 1)].get());
            // Materials beyond the number of parts are laid over every part: with two parts and
            // three materials, part 0 gets 0 and 2, part 1 gets 1 and 2. With fewer materials than
            // parts, the last one serves the rest.
            for (int extra = ownParts; extra < count; ++extra) add(part, materials[extra].get());
        }
    }
    // Parts of one renderer share one depth. Where nothing else decides, the stable sort keeps
    // them in the order in which they were added.
    std::ranges::stable_sort(parts, ComesFirst);
    const size_t trianglesBefore = Mesh::TrianglesDrawn();
    for (const PartToDraw& part : parts) part.renderer->DrawPart(part.part, *part.material);
    drawn = {static_cast<int>(parts.size()), static_cast<int>(Mesh::TrianglesDrawn() - trianglesBefore)};
}

void Camera::Render() {
    // Raised before the view is taken, so a handler can still move the camera for this picture.
    BeforeCull.RaiseGuarded(*this);
    const View view = DrawnView();
    RenderTarget* shown = ShownIn(*this);
    if (!Gpu::Current() || !shown) {
        // The handlers run even when nothing can be drawn, and still get the view.
        Drawing.RaiseGuarded(*this, view);
        AfterRender.RaiseGuarded(*this);
        return;
    }
    const TargetShape shape = ShapeOf(*this, *shown);
    const bool isTouchedUp = effects.size() == 1 && effects.front()->WorksInPlace();
    const bool drawsThere = (effects.empty() || isTouchedUp) && shape.height == shown->Height();
    std::optional<LentPicture> canvas;   // what is read later cannot be the screen itself
    // A separate picture is needed when effects must read it, when its size differs, or when the
    // target has no depth to test against.
    if (!drawsThere || !shown->HasDepth()) canvas.emplace(shape);
    RenderTarget& picture = canvas ? **canvas : *shown;
    if (clear == Clear::Color) picture.Clear(background);
    if (clear == Clear::Depth) picture.ClearDepth();
    {
        // Ends with this block, before the effects: OpenGL does not define reading a texture while
        // it is being drawn into.
        const RenderTarget::Use use(picture);
        SetSceneValues(view);
        const ScreenCovers::Hiding hiding(target ? nullptr : shown);
        DrawRenderers(view);
        Drawing.RaiseGuarded(*this, view);
    }
    AfterRender.RaiseGuarded(*this);
    if (canvas)
        ApplyEffects(picture, *shown);
    else if (isTouchedUp)
        effects.front()->Apply(picture, picture, *this);
}

void Camera::ApplyEffects(const RenderTarget& picture, const RenderTarget& shown) const {
    const bool isEnlarged = picture.Height() != shown.Height();
    std::optional<LentPicture> between;   // they read one and fill the other
    // Three effects at full size go from picture to between, back to picture, then to shown. When
    // the sizes differ, the last effect also stays at the picture's size and Fill enlarges its
    // result, so even a single effect needs the second picture.
    if (effects.size() > (isEnlarged ? 0 : 1)) between.emplace(picture.Shape());
    const RenderTarget* from = &picture;
    for (const auto& effect : effects) {
        const bool isLast = effect == effects.back() && !isEnlarged;
        const RenderTarget* to = isLast ? &shown : from == &picture ? &**between : &picture;
        effect->Apply(*from, *to, *this);
        from = to;
    }
    if (isEnlarged || effects.empty()) from->Fill(shown);
}

}   // namespace rt
