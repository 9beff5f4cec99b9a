/*
 * Keeps a list of the enabled renderers, finds out which of them a camera sees, and runs the
 * cameras each frame. StartDrawing registers types and loaders and hooks two functions into the
 * frame: SeeWhetherFilmed notes whether a camera films the screen, and DrawCameras updates
 * visibility, prepares the screen, renders the cameras and may keep the result as a still picture.
 */
#include "runtime/draw/Renderer.h"

#include <algorithm>

#include "runtime/core/Statics.h"
#include "runtime/device/Screen.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/MeshFile.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/ScreenCovers.h"
#include "runtime/draw/StillWorld.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/text/TextMesh.h"

namespace rt {

static Static<std::vector<Renderer*>> renderers;

void Renderer::Describe(Fields<Renderer>& saved) {
    saved("materials", &Renderer::materials);
}

const std::vector<Renderer*>& Renderer::All() {
    return *renderers;
}
void Renderer::Enabled() {
    renderers->push_back(this);
}

void Renderer::Disabled() {
    std::erase(*renderers, this);
    // Reset without a notice, so when it is enabled again and seen, its components are told
    // BecameVisible once more.
    isVisible = false;
}

Material& Renderer::OwnMaterial(int place) {
    auto& material = materials.at(place);
    ownMaterials.resize(materials.size());
    // The weak pointer tells whether the material in this place is the copy made here. If another
    // was assigned since, the two no longer match and a new copy is made, so the shared one stays
    // unchanged.
    if (ownMaterials[place].lock() != material)
        ownMaterials[place] = material = std::make_shared<Material>(*material);
    return *material;
}

void Renderer::UpdateVisible() {
    std::vector<std::pair<Frustum, int>> views;
    for (const Camera* camera : Camera::All()) views.emplace_back(Frustum(camera->Seen()), camera->layers);

    std::vector<Ref<Renderer>> changed;   // notices may end or disable any of them
    // All flags are settled before the first notice, since a callback may change the list this
    // loop walks through.
    for (Renderer* renderer : *renderers) {
        // Layer 3 becomes the bit of value 8, which must be set in the camera's mask.
        const int layer = 1 << renderer->Owner().Layer();
        const bool isSeen =
            std::ranges::any_of(views, [&, bounds = renderer->WorldBounds()](const auto& view) {
                return (view.second & layer) && view.first.Sees(bounds);
            });
        if (isSeen != renderer->isVisible) changed.push_back(renderer);
        renderer->isVisible = isSeen;
    }
    for (const Ref<Renderer>& renderer : changed) {
        if (!renderer) continue;
        const bool isSeen = renderer->isVisible;
        std::vector<Ref<Component>> told;
        for (Component* component : renderer->Owner().Components()) told.push_back(component);
        for (const Ref<Component>& component : told) {
            if (!component || !component->IsActiveAndEnabled()) continue;
            try {
                isSeen ? component->BecameVisible() : component->BecameInvisible();
            } catch (...) {
                detail::LogListenerError();
            }
        }
    }
}

void MeshRenderer::Describe(Fields<MeshRenderer>& saved) {
    saved.Inherit<Renderer>();
    saved("mesh", &MeshRenderer::mesh);
}

Bounds MeshRenderer::WorldBounds() const {
    return mesh ? mesh->Extent().Moved(Place().LocalToWorld()) : Bounds{};
}

void MeshRenderer::DrawPart(int part, const Material& material) const {
    DrawMesh(*mesh, part, material, Place().LocalToWorld(), &block, keywords);
}

static bool FilmsScreen(const Camera* camera) {
    return !camera->target;
}

/// Before the frame is laid out: how much of the window it fills depends on that.
static void SeeWhetherFilmed() {
    Screen::SetFilmed(std::ranges::any_of(Camera::All(), FilmsScreen));
}

static void DrawCameras() {
    Renderer::UpdateVisible();
    Gpu* gpu = Gpu::Current();
    // A copy, so that cameras can be struck out below without touching the list of Camera.
    auto cameras = Camera::All();
    if (StillWorld::Any()) ScreenCovers::Clear();   // they may move away from a picture that stays
    RenderTarget* screen = gpu && gpu->isWatched ? &gpu->Screen() : nullptr;
    // A still picture that fits stands in for the cameras that film the screen; those with a
    // target of their own go on.
    if (screen && StillWorld::Fits(*screen)) std::erase_if(cameras, FilmsScreen);
    const bool isDrawn = std::ranges::any_of(cameras, FilmsScreen);
    const bool isCovered = std::ranges::any_of(cameras, [](const Camera* camera) {
        return FilmsScreen(camera) && camera->clear == Camera::Clear::Color;
    });
    // BeginPicture stands before `isCovered` so that it runs whenever there is a screen. Black is
    // needed when it returns false and no camera clears the screen with a colour.
    if (screen && !Presenter::BeginPicture(isDrawn) && !isCovered) screen->Clear({0, 0, 0});
    std::vector<Ref<Camera>> order(cameras.begin(), cameras.end());   // a callback may end one
    for (const Ref<Camera>& camera : order)
        if (camera && camera->IsActiveAndEnabled()) camera->Render();
    // `isDrawn` is false when a still picture replaced the cameras, so it is not taken again from
    // itself.
    if (screen && isDrawn && StillWorld::Any()) StillWorld::Take(*screen);
}

namespace {
// The constructor does the work; StartDrawing dereferences `cameraStep` for that alone.
struct CameraStep {
    CameraStep() {
        Frame::On(Step::Destruction, &SeeWhetherFilmed);
        Frame::On(Step::Cameras, &DrawCameras);
    }
};
Static<CameraStep> cameraStep;
}   // namespace

void StartDrawing() {
    Register<Camera>("Camera");
    Register<MeshRenderer>("MeshRenderer");
    Register<SkinnedMeshRenderer>("SkinnedMeshRenderer");
    Register<TextMesh>("TextMesh");
    Assets::AddLoader<Texture>(&Texture::Read);
    Assets::AddLoader<Mesh>([](const std::string& path) {
        return std::make_shared<Mesh>(DecodeMesh(ReadContentText(path), path));
    });
    Assets::AddLoader<Material>([](const std::string& path) {
        // "wood" and "wood.mat" read the same file, but Material::Read gets the path as it was
        // asked for.
        return Material::Read(ReadContentText(path.ends_with(".mat") ? path : path + ".mat"), path);
    });
    (void)*cameraStep;
}

}   // namespace rt
