/*
 * Deforms a mesh on the processor, first by blend shapes and then by bones, and draws it with its
 * corners already in the world. DrawPart goes through Posed, which keeps its result until a
 * weight, a bone or the object changes. Bake takes the same steps in the object's own space and
 * returns a separate copy. Both call ApplyShapes before Pose, because Pose reads the arrays that
 * it leaves behind.
 */
#include <algorithm>

#include "runtime/draw/Renderer.h"

namespace rt {

void SkinnedMeshRenderer::Describe(Fields<SkinnedMeshRenderer>& saved) {
    saved.Inherit<MeshRenderer>();
    saved("bones", &SkinnedMeshRenderer::bones);
    saved("rootBone", &SkinnedMeshRenderer::rootBone);
    saved("boundsCenter", &SkinnedMeshRenderer::boundsCenter);
    saved("boundsSize", &SkinnedMeshRenderer::boundsSize);
    saved("weights", &SkinnedMeshRenderer::weights);
}

void SkinnedMeshRenderer::Created() {
    if (mesh && !mesh->Data().bindPoses.empty()) return;
    // A bind pose leads from the mesh into the space of its bone. With the object at height 0 and
    // a bone at 1, a corner at 1.5 lies at 0.5 for the bone; when the bone rises to 2, the corner
    // follows to 2.5. A missing bone still gets an entry, so that the places in both lists agree.
    for (const Ref<Object>& bone : bones)
        bindPoses.push_back(bone ? bone->Place().WorldToLocal() * Place().LocalToWorld() : Matrix{});
}

std::vector<Matrix> SkinnedMeshRenderer::BoneMatrices() const {
    const auto& binding = mesh->Data().bindPoses.empty() ? bindPoses : mesh->Data().bindPoses;
    std::vector<Matrix> matrices;
    matrices.reserve(bones.size());
    // The shorter list sets the end. Corners of a missing bone move with the object itself.
    for (size_t i = 0; i < bones.size() && i < binding.size(); ++i)
        matrices.push_back(bones[i] ? bones[i]->Place().LocalToWorld() * binding[i] : Place().LocalToWorld());
    // Pose needs at least one matrix, since it falls back on the last one. A mesh without bones
    // thus simply follows its object.
    if (matrices.empty()) matrices.push_back(Place().LocalToWorld());
    return matrices;
}

float SkinnedMeshRenderer::ShapeWeight(int shape) const {
    // A negative shape turns into a huge number in the cast and reads as 0, like one whose weight
    // was never set.
    return static_cast<size_t>(shape) < weights.size() ? weights[shape] : 0;
}

void SkinnedMeshRenderer::SetShapeWeight(int shape, float weight) {
    RT_ASSERT(mesh && shape >= 0 && static_cast<size_t>(shape) < mesh->Data().shapes.size());
    // Keeps the weights that are there and adds zeros for the rest, as the list may still be empty
    // or shorter than the mesh's.
    weights.resize(mesh->Data().shapes.size());
    // Gathers changes: setting an equal weight must not hide an earlier change that has yet to be
    // applied.
    weightsChanged |= weights[shape] != weight;
    weights[shape] = weight;
}

void SkinnedMeshRenderer::ApplyShapes() const {
    if (shapedMesh == mesh && !weightsChanged) return;
    // Another mesh may have other corners and parts, so its posed copy can't be reused. After a
    // mere change of weights it can, as Pose overwrites it.
    if (shapedMesh != mesh) posed.reset();
    shapedMesh = mesh;
    weightsChanged = false;
    // Drops the version of the last pose: it covers places alone and would not tell that the
    // shapes have changed.
    posedVersion = 0;
    shapedPositions.clear();
    shapedNormals.clear();
    const MeshData& form = mesh->Data();
    for (size_t shape = 0; shape < std::min(weights.size(), form.shapes.size()); ++shape) {
        if (weights[shape] == 0) continue;
        // Copied at the first weight that isn't 0. If all are 0 the arrays stay empty, and Pose
        // reads the mesh directly.
        if (shapedPositions.empty()) shapedPositions = form.positions, shapedNormals = form.normals;
        const BlendShape& change = form.shapes[shape];
        // A weight of 50 adds half of each shift, 150 one and a half times as much; several shapes
        // add up.
        const float share = weights[shape] / 100;
        for (size_t i = 0; i < change.positions.size(); ++i)
            shapedPositions[i] += change.positions[i] * share;
        for (size_t i = 0; i < change.normals.size() && i < shapedNormals.size(); ++i)
            shapedNormals[i] += change.normals[i] * share;
    }
}

namespace {
/// Four numbers that the processor moves at once.
using Column = float __attribute__((vector_size(16), may_alias));
}   // namespace

/// What the graphics card would do, done here: every shader works with it, and software drivers take ten
/// times as long. Normals keep the bones' scale; shaders normalise them anyway.
void SkinnedMeshRenderer::Pose(std::span<const Matrix> matrices, std::span<Vec3> positions,
                               std::span<Vec3> normals) const {
    const MeshData& form = mesh->Data();
    const Vec3* restPositions = shapedPositions.empty() ? form.positions.data() : shapedPositions.data();
    // The positions decide for the normals too, because both arrays are filled together.
    const Vec3* restNormals = shapedPositions.empty() ? form.normals.data() : shapedNormals.data();
    const auto columnsOf = [&](uint8_t bone) {
        // A bone number beyond the list takes the last matrix instead of reading past the end.
        return reinterpret_cast<const Column*>(matrices[std::min<size_t>(bone, matrices.size() - 1)].columns);
    };
    for (size_t i = 0; i < positions.size(); ++i) {
        const BoneWeights weight = form.bones.empty() ? BoneWeights{} : form.bones[i];
        Column x{}, y{}, z{}, offset{};
        for (int part = 0; part < 4; ++part) {
            if (!weight.weights[part]) continue;
            // Weights are bytes with 255 as the whole: 204 and 51 make 0.8 and 0.2.
            const float share = static_cast<float>(weight.weights[part]) * (1.f / 255);
            const Column* bone = columnsOf(weight.bones[part]);
            x += bone[0] * share, y += bone[1] * share, z += bone[2] * share, offset += bone[3] * share;
        }
        // The four columns are by now the weighted mix of the bones' matrices. The last one shifts
        // the corner; normals leave it out, since a direction has no place.
        const Column position =
            x * restPositions[i].x + y * restPositions[i].y + z * restPositions[i].z + offset;
        positions[i] = {position[0], position[1], position[2]};
        if (normals.empty()) continue;
        const Column normal = x * restNormals[i].x + y * restNormals[i].y + z * restNormals[i].z;
        normals[i] = {normal[0], normal[1], normal[2]};
    }
}

MeshData SkinnedMeshRenderer::Bake() const {
    ApplyShapes();
    MeshData baked = mesh->Data().AtRest();
    const Matrix toLocal = Place().WorldToLocal();
    std::vector<Matrix> matrices = BoneMatrices();
    // The bones' matrices end in the world. Going back into the object's space keeps its own
    // matrix from counting twice when the baked form is shown.
    for (Matrix& bone : matrices) bone = toLocal * bone;
    Pose(matrices, baked.positions, baked.normals);
    for (Vec3& normal : baked.normals) normal = Normalized(normal);
    return baked;
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
    if (!mesh) return {};
    if (rootBone)
        return Bounds{boundsCenter - boundsSize / 2, boundsCenter + boundsSize / 2}.Moved(
            rootBone->Place().LocalToWorld());
    // Generous: no corner is farther from its bone than the whole form is large.
    const Vec3 reach = mesh->Extent().Size() * 0.5f;
    // A form 2 high gives a reach of 1, so a bone at height 3 covers 2 to 4.
    Bounds bounds;
    for (const Ref<Object>& bone : bones) {
        if (!bone) continue;
        bounds.Add(bone->Place().Position() - reach);
        bounds.Add(bone->Place().Position() + reach);
    }
    return bounds.IsEmpty() ? MeshRenderer::WorldBounds() : bounds;
}

const Mesh& SkinnedMeshRenderer::Posed() const {
    ApplyShapes();
    if (!posed) posed = std::make_unique<Mesh>(mesh->Data().AtRest());
    uint64_t version = Place().Version();
    // Mixes in which bones are used, in what order, and the version of each place, so an exchanged
    // bone is noticed as well as a moved one. Overflow merely wraps, as the number is unsigned.
    for (const Ref<Object>& bone : bones)
        if (bone) version = version * 31 + bone.Key() + bone->Place().Version();
    if (version != posedVersion) {
        posedVersion = version;
        const auto [positions, normals] = posed->EditCorners();
        Pose(BoneMatrices(), positions, normals);
    }
    return *posed;
}

void SkinnedMeshRenderer::DrawPart(int part, const Material& material) const {
    // The corners are in the world already, so the object's matrix isn't passed on.
    DrawMesh(Posed(), part, material, {}, &block, keywords);
}

}   // namespace rt
