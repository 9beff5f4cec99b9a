#include "runtime/draw/Renderer.h"

#include <algorithm>
#include <map>

#include "runtime/core/Statics.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/scene/Frame.h"
#include "runtime/text/TextMesh.h"

namespace rt {

static Static<std::vector<Renderer*>> renderers;

void Renderer::Describe(Fields<Renderer>& saved) {
    saved("materials", &Renderer::materials);
    saved("castsShadow", &Renderer::castsShadow);
}

const std::vector<Renderer*>& Renderer::All() {
    return *renderers;
}
void Renderer::Enabled() {
    renderers->push_back(this);
}

void Renderer::Disabled() {
    std::erase(*renderers, this);
    isVisible = false;
}

Material& Renderer::OwnMaterial(int place) {
    isOwn.resize(std::max(isOwn.size(), materials.size()));
    auto& material = materials.at(place);
    if (!isOwn[place]) {
        isOwn[place] = true;
        material = std::make_shared<Material>(*material);
    }
    return *material;
}

void Renderer::UpdateVisible() {
    std::vector<std::pair<View, int>> views;
    for (const Camera* camera : Camera::All()) views.emplace_back(camera->Seen(), camera->layers);

    std::vector<Ref<Renderer>> changed;   // notices may end or disable any of them
    for (Renderer* renderer : *renderers) {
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
}

Bounds MeshRenderer::WorldBounds() const {
    return mesh ? mesh->Extent().Moved(Place().LocalToWorld()) : Bounds{};
}

void MeshRenderer::DrawPart(int part, const Material& material) const {
    DrawMesh(*mesh, part, material, Place().LocalToWorld(), &block);
}

void MeshRenderer::MergeBelow(Object& root) {
    std::map<std::shared_ptr<Material>, MeshData> joined;
    const Matrix toRoot = root.Place().WorldToLocal();
    for (MeshRenderer* renderer : root.AllBelow<MeshRenderer>()) {
        if (typeid(*renderer) != typeid(MeshRenderer) || !renderer->mesh || renderer->materials.empty())
            continue;
        for (int part = 0; part < renderer->Parts(); ++part) {
            const size_t place = std::min<size_t>(part, renderer->materials.size() - 1);
            MeshData& whole = joined[renderer->materials[place]];
            whole.Append(renderer->mesh->Data().PartAlone(part), toRoot * renderer->Place().LocalToWorld());
            whole.parts.clear();
        }
        renderer->SetEnabled(false);
    }
    for (auto& [material, data] : joined) {
        auto& renderer = Object::Create("Merged", root).Add<MeshRenderer>();
        renderer.mesh = std::make_shared<Mesh>(std::move(data));
        renderer.materials = {material};
    }
}

void SkinnedMeshRenderer::Describe(Fields<SkinnedMeshRenderer>& saved) {
    saved.Inherit<MeshRenderer>();
    saved("bones", &SkinnedMeshRenderer::bones);
}

void SkinnedMeshRenderer::Created() {
    if (mesh && !mesh->Data().bindPoses.empty()) return;
    for (const Ref<Object>& bone : bones)
        bindPoses.push_back(bone ? bone->Place().WorldToLocal() * Place().LocalToWorld() : Matrix{});
}

std::vector<Matrix> SkinnedMeshRenderer::BoneMatrices() const {
    const auto& binding = mesh->Data().bindPoses.empty() ? bindPoses : mesh->Data().bindPoses;
    std::vector<Matrix> matrices;
    for (size_t i = 0; i < bones.size() && i < binding.size(); ++i)
        matrices.push_back(bones[i] ? bones[i]->Place().LocalToWorld() * binding[i] : Place().LocalToWorld());
    if (matrices.empty()) matrices.push_back(Place().LocalToWorld());
    return matrices;
}

float SkinnedMeshRenderer::ShapeWeight(int shape) const {
    return static_cast<size_t>(shape) < weights.size() ? weights[shape] : 0;
}

void SkinnedMeshRenderer::SetShapeWeight(int shape, float weight) {
    RT_ASSERT(mesh && shape >= 0 && static_cast<size_t>(shape) < mesh->Data().shapes.size());
    weights.resize(mesh->Data().shapes.size());
    weights[shape] = weight;
}

/// Everything in the world: what the graphics card would do, done here, so that every shader works with it.
static void Pose(const MeshData& form, std::span<const float> weights, std::span<const Matrix> bones,
                 std::vector<Vec3>& positions, std::vector<Vec3>& normals) {
    positions = form.positions;
    normals = form.normals;
    for (size_t shape = 0; shape < weights.size(); ++shape) {
        if (weights[shape] == 0) continue;
        const BlendShape& change = form.shapes[shape];
        for (size_t i = 0; i < change.positions.size(); ++i)
            positions[i] += change.positions[i] * weights[shape];
        for (size_t i = 0; i < change.normals.size() && i < normals.size(); ++i)
            normals[i] += change.normals[i] * weights[shape];
    }
    for (size_t i = 0; i < positions.size(); ++i) {
        const BoneWeights weight = form.bones.empty() ? BoneWeights{} : form.bones[i];
        Vec3 position, normal;
        for (int part = 0; part < 4; ++part) {
            if (!weight.weights[part]) continue;
            const float share = static_cast<float>(weight.weights[part]) / 255;
            const Matrix& bone = bones[std::min<size_t>(weight.bones[part], bones.size() - 1)];
            position += TransformPoint(bone, positions[i]) * share;
            if (!normals.empty()) normal += TransformDirection(bone, normals[i]) * share;
        }
        positions[i] = position;
        if (!normals.empty()) normals[i] = Normalized(normal);
    }
}

MeshData SkinnedMeshRenderer::Bake() const {
    MeshData baked = mesh->Data();
    const Matrix toLocal = Place().WorldToLocal();
    std::vector<Matrix> bones = BoneMatrices();
    for (Matrix& bone : bones) bone = toLocal * bone;
    std::vector<Vec3> positions, normals;
    Pose(mesh->Data(), weights, bones, positions, normals);
    baked.positions = std::move(positions);
    baked.normals = std::move(normals);
    baked.bones.clear();
    baked.bindPoses.clear();
    baked.shapes.clear();
    return baked;
}

/// Generous: no corner is farther from its bone than the whole form is large.
Bounds SkinnedMeshRenderer::WorldBounds() const {
    if (!mesh) return {};
    const Vec3 size = mesh->Extent().Size(), reach = size * 0.5f;
    Bounds bounds;
    for (const Ref<Object>& bone : bones) {
        if (!bone) continue;
        bounds.Add(bone->Place().Position() - reach);
        bounds.Add(bone->Place().Position() + reach);
    }
    return bounds.IsEmpty() ? MeshRenderer::WorldBounds() : bounds;
}

void SkinnedMeshRenderer::DrawPart(int part, const Material& material) const {
    std::vector<Vec3> positions, normals;
    if (part == 0 || !posed) {
        Pose(mesh->Data(), weights, BoneMatrices(), positions, normals);
        if (!posed || posed->Data().positions.size() != positions.size())
            posed = std::make_unique<Mesh>(mesh->Data());
        posed->SetPositions(positions, normals);
    }
    DrawMesh(*posed, part, material, {}, &block);
}

static void DrawCameras() {
    Renderer::UpdateVisible();
    Gpu* gpu = Gpu::Current();
    const auto cameras = Camera::All();
    const bool isCovered = std::ranges::any_of(cameras, [](const Camera* camera) {
        return !camera->target && camera->clear == Camera::Clear::Color;
    });
    if (gpu && !isCovered) gpu->Screen().Clear({0, 0, 0});
    std::vector<Ref<Camera>> order(cameras.begin(), cameras.end());   // a callback may end one
    for (const Ref<Camera>& camera : order)
        if (camera && camera->IsActiveAndEnabled()) camera->Render();
}

namespace {
struct CameraStep {
    CameraStep() { Frame::On(Step::Cameras, &DrawCameras); }
};
Static<CameraStep> cameraStep;
}   // namespace

void StartDrawing() {
    Register<Camera>("Camera");
    Register<MeshRenderer>("MeshRenderer");
    Register<SkinnedMeshRenderer>("SkinnedMeshRenderer");
    Register<TextMesh>("TextMesh");
    Assets::AddLoader<Texture>([](const std::string& path) -> std::shared_ptr<Texture> {
        const std::string file = ReadContentText(path);
        auto image = DecodeImage(std::as_bytes(std::span(file)), path);
        return image ? std::make_shared<Texture>(std::move(*image)) : nullptr;
    });
    (void)*cameraStep;
}

}   // namespace rt
