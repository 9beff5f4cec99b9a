/*
 * Simulates the registered braids on the GPU and hands the resulting matrices to the hair's
 * renderers through a texture. `Step` rebuilds the buffers when the list of braids has changed,
 * uploads where heads and colliders are now, runs the kernels, and binds the texture where that is
 * due. Records, renderers and matrix offsets are matched by position in the sorted list, so they
 * must be walked in the same order everywhere. If the kernels cannot run, the manager switches
 * itself off and the hair stays at rest.
 */
#include "game/avatar/hair/BraidManager.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <map>

#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/draw/gpu/Gpu.h"

namespace {

constexpr std::string_view skinningKeyword = "GPU_SKINNING", byteMatricesKeyword = "BONE_MATRIX_BYTES";

// Undoes what `UpdateMaterials` set on the renderer, so that the hair no longer reads the shared
// matrix texture.
void ShowAtRest(const BraidRenderer& braid) {
    if (!braid.Shown()) return;
    braid.Shown()->SetKeyword(skinningKeyword, false);
    braid.Shown()->block.Remove("_BoneMatrixTex");
}

// Runs at each step, because these values follow the moving head. The frame for the bones is the
// root bone's parent, or the braid's own object if there is none.
void ReadPlace(const BraidRenderer& braid, BraidManager::BraidGPU& record) {
    const rt::Object* holder = braid._rootBone ? braid._rootBone->Parent() : nullptr;
    const rt::Transform& above = holder ? holder->Place() : braid.Place();
    record.meshWorldToLocalMatrix = braid.Place().WorldToLocal();
    record.boneLocalToWorldMatrix = above.LocalToWorld();
    record.boneWorldToLocalMatrix = above.WorldToLocal();
    // `SetCollider` only ever raises the count, so it starts again from zero. Colliders that are
    // gone are skipped without using up an index, which leaves no gaps among the spheres.
    record.colliderCount = 0;
    int index = 0;
    for (const auto& collider : braid._colliders)
        if (collider) record.SetCollider(index++, collider->Sphere());
}

/// Without children it goes on as it came.
rt::Vec3 TailOf(const rt::Object& bone) {
    // The tail is where the first child sits; other children do not count. A last bone is
    // prolonged by its own offset: with the parent at height 10 and the bone at 8, the tail is at
    // 6. That needs a parent, which `CollectBones` makes sure of for the root.
    return bone.ChildCount() > 0 ? bone.Child(0).Place().Position()
                                 : bone.Place().Position() * 2 - bone.Parent()->Place().Position();
}

}   // namespace

// The count covers the highest index set so far: index 4 makes it 5. A sphere beyond the sixth is
// logged and dropped, and the earlier ones stay in force.
void BraidManager::BraidGPU::SetCollider(int index, rt::Vec4 sphere) {
    if (index >= MAX_COLLIDER_COUNT)
        return rt::Log::Error("Braid collider count [{0}] exceeds MAX_COLLIDER_COUNT [{1}]", index + 1,
                              MAX_COLLIDER_COUNT);
    colliders[index] = sphere;
    colliderCount = std::max(colliderCount, index + 1);
}

void BraidManager::InitColliders(const rt::Object& hair, const rt::Object& player) {
    for (BraidRenderer* braid : hair.AllBelow<BraidRenderer>(true)) {
        // The list is replaced, not extended, so a second call for another player leaves no
        // spheres of the first.
        const auto spheres = player.AllBelow<BraidSphereCollider>(true);
        braid->_colliders.assign(spheres.begin(), spheres.end());
    }
}

void BraidManager::RegisterBraid(BraidRenderer& braid) {
    if (_isDisabled) return DisableBraidRenderer(braid);
    _braidRenderers.emplace_back(braid);
    // The order by id does not depend on who came first. A braid that goes and returns between two
    // steps thus leaves the list equal to the uploaded one, and the simulation runs on without a
    // rebuild.
    std::ranges::sort(_braidRenderers, {}, [](const auto& each) { return each->Owner().Id(); });
    // Needed even when no rebuild follows, since `UnRegisterBraid` has taken the texture and
    // keyword off the renderer.
    _isMaterialDataDirty = true;
}

void BraidManager::UnRegisterBraid(BraidRenderer& braid) {
    std::erase_if(_braidRenderers, [&](const auto& each) { return !each || each == &braid; });
    ShowAtRest(braid);
}

void BraidManager::DisableBraidRenderer(BraidRenderer& braid) {
    ShowAtRest(braid);
    if (braid._rootBone) braid._rootBone->SetActive(false);
    braid.SetEnabled(false);
}

void BraidManager::DisableBraidManager() {
    _isDisabled = true;
    // Goes over a copy, because a braid that is disabled unregisters itself, which erases from the
    // list.
    for (const auto& braid : std::vector(_braidRenderers)) DisableBraidRenderer(*braid);
}

void BraidManager::Step() {
    // Many braids may call this in one frame; the first call takes the flag and the others return
    // here.
    if (!std::exchange(_isBraidsDirty, false)) return;
    // Must come before the loop below, which pairs records and renderers by index.
    if (_braidRenderers != _uploadedBraidRenderers) UpdateComputeBufferData();
    if (_boneMatrixCount == 0) return;
    for (size_t braid = 0; braid < _braidsCBData.size(); ++braid)
        ReadPlace(*_braidRenderers[braid], _braidsCBData[braid]);
    _braidsCB->Write(std::span<const BraidGPU>(_braidsCBData));
    if (!RunKernels()) return DisableBraidManager();
    if (std::exchange(_isMaterialDataDirty, false)) UpdateMaterials();
}

bool BraidManager::RunKernels() {
    if (!_computeShader) return false;
    // Rounds up to whole groups: 17 tails in groups of 16 take 2 groups. The collision kernel is
    // run with groups of 8, so its count has to be divided by that instead.
    const auto run = [this](CSKernel kernel, int threads, int inGroup = COMPUTE_THREAD_COUNT_X) {
        return _computeShader->Dispatch(kernel, (threads + inGroup - 1) / inGroup);
    };
    const int braids = static_cast<int>(_braidsCBData.size()), tails = _totalPhysBoneCount;
    _computeShader->values.SetNumber("_deltaTime", rt::Clock::DeltaTime());
    bool hasRun = run(UpdateFixedBones, braids) && run(UpdatePosition, tails);
    // Each round finishes one bone of every chain; more would change nothing and wake all threads of the
    // driver.
    for (int round = 0; round < std::min(SolveCount, longestChain) && hasRun; ++round)
        hasRun = run(ResolveConstraints, tails);
    return hasRun && run(UpdateCollision, tails, 8) && run(UpdateVelocity, tails) &&
           run(BulidMatrics, braids);
}

void BraidManager::UpdateComputeBufferData() {
    // Noted before anything can fail, so that the same list is not collected again at each step.
    _uploadedBraidRenderers = _braidRenderers;
    _isMaterialDataDirty = true;
    const std::vector<BoneGPU> bones = CollectBones();
    if (bones.empty()) _boneMatrixCount = 0;
    if (_boneMatrixCount == 0) return;
    _bonesCB = std::make_shared<rt::ComputeBuffer>(bones.size(), BoneStructSize);
    _bonesCB->Write(std::span(bones));
    _braidsCB = std::make_shared<rt::ComputeBuffer>(_braidsCBData.size(), BraidStructSize);
    CreateMatrixTexture();

    // One format decides the texture, the kernels' `MATRIX_FORMAT` and the keyword set in
    // `UpdateMaterials`; the three have to agree.
    const rt::TargetFormat format = GetBoneMatrixFormat();
    if (!_computeShader)
        _computeShader =
            rt::ComputeShader::Load("Assets/Shaders/BraidCompute.compute",
                                    format == rt::TargetFormat::Floats32 ? "#define MATRIX_FORMAT rgba32f\n"
                                    : format == rt::TargetFormat::Floats16
                                        ? "#define MATRIX_FORMAT rgba16f\n"
                                        : "#define MATRIX_FORMAT rgba8\n#define BONE_MATRIX_BYTES\n");
    if (!_computeShader) return rt::Log::Error("The kernels BraidCompute are missing: hair stays at rest.");
    _computeShader->SetBuffer(0, _bonesCB);
    _computeShader->SetBuffer(1, _braidsCB);
    _computeShader->SetTarget(0, _boneMatrixTex);
    // The last number is the count of matrices in one row of the texture, as each is two texels
    // wide.
    _computeShader->values.SetVector(
        "_counts", {float(_braidsCBData.size()), float(bones.size()), float(_totalFixedBoneCount),
                    float(_boneMatrixTex->Width() / 2)});
}

/// Also makes the braids' records and counts the matrices.
std::vector<BraidManager::BoneGPU> BraidManager::CollectBones() {
    std::vector<std::pair<const rt::Object*, BoneGPU>> fixed, free;
    _braidsCBData.clear();
    _boneMatrixCount = longestChain = 0;
    for (const auto& braid : _braidRenderers) {
        const auto index = static_cast<uint16_t>(_braidsCBData.size());
        BraidGPU& record = _braidsCBData.emplace_back();
        record.fixedBoneOffset = static_cast<uint16_t>(fixed.size());
        // Counted from the start of the free bones, not of the buffer, in which the fixed ones
        // come first.
        record.physBoneOffset = static_cast<uint16_t>(free.size());
        // The empty record stays, so that later indices still match `_braidRenderers`. Its bones
        // get no matrices either, which is why `UpdateMaterials` leaves the offset alone for such
        // a braid.
        if (!braid->_rootBone || !braid->_rootBone->Parent()) continue;
        for (const auto& [bone, depth] : GetHierarchyList(*braid->_rootBone)) {
            // The rest pose relative to the parent, taken from the scene's bones.
            BoneGPU data{
                .initTransform = bone->Parent()->Place().WorldToLocal() * bone->Place().LocalToWorld(),
                .braidIdx = index};
            data.initTransformInverse = Inverse(data.initTransform);
            // A bone that the mesh does not list is simulated all the same, but keeps `matrixIdx`
            // at its maximum. Otherwise the index counts on from the braids before: after 20
            // matrices, the mesh's bone 3 gets 23.
            const size_t skin =
                std::ranges::find(braid->_bones, bone, &rt::Ref<rt::Object>::Get) - braid->_bones.begin();
            if (skin < std::min(braid->_bones.size(), braid->bindposes().size())) {
                data.bindpose = braid->bindposes()[skin];
                data.matrixIdx = static_cast<uint16_t>(_boneMatrixCount + skin);
            }
            const bool isFixed = depth < braid->fixedHierarchyLevel;
            if (!isFixed) {
                // With two fixed levels, a bone at depth 4 is the third free one of its chain, so
                // `RunKernels` needs at least 3 rounds.
                longestChain = std::max(longestChain, depth - braid->fixedHierarchyLevel + 1);
                // Both positions are equal, so the bone starts without motion.
                data.tailPosition = data.prevTailPosition = TailOf(*bone);
                data.length = Length(data.tailPosition - bone->Place().Position());
            }
            (isFixed ? fixed : free).emplace_back(bone, data);
            ++(isFixed ? record.fixedBoneCount : record.physBoneCount);
        }
        _boneMatrixCount += static_cast<int>(braid->_bones.size());
    }
    _totalFixedBoneCount = static_cast<int>(fixed.size());
    _totalPhysBoneCount = static_cast<int>(free.size());

    std::vector<BoneGPU> bones;
    std::map<const rt::Object*, int> places;   // a parent comes before its children
    for (auto* list : {&fixed, &free})
        for (auto& [bone, data] : *list) {
            // Only free bones get a parent index. It may point to a fixed bone, as those are
            // placed first; breadth-first order puts free parents before their children.
            if (list == &free && places.contains(bone->Parent())) data._parentIdx = places[bone->Parent()];
            places.emplace(bone, static_cast<int>(bones.size()));
            bones.push_back(data);
        }
    return bones;
}

/// Two by two texels for each matrix.
void BraidManager::CreateMatrixTexture() {
    // Nearly square, with both sides powers of two: 20 matrices give 8 columns and 4 rows, so 16 x
    // 8 texels. Nearest filtering keeps neighbouring matrices from being blended.
    const auto count = static_cast<unsigned>(_boneMatrixCount);
    const unsigned columns = std::bit_ceil(static_cast<unsigned>(std::ceil(std::sqrt(count)))),
                   rows = std::bit_ceil((count + columns - 1) / columns);
    _boneMatrixTex =
        std::make_shared<rt::RenderTarget>(2 * columns, 2 * rows,
                                           rt::RenderTargetOptions{.depth = false,
                                                                   .filter = rt::Filter::Nearest,
                                                                   .randomWrite = true,
                                                                   .format = GetBoneMatrixFormat()});
    _boneMatrixTex->Picture()->SetName("_boneMatrixTex");
}

/// On the renderers: plain hair shares its material with the whole atlas.
void BraidManager::UpdateMaterials() {
    const auto width = float(_boneMatrixTex->Width()), height = float(_boneMatrixTex->Height());
    size_t offset = 0;
    for (size_t index = 0; index < _braidRenderers.size(); ++index) {
        const BraidRenderer& braid = *_braidRenderers[index];
        if (_braidsCBData[index].fixedBoneCount + _braidsCBData[index].physBoneCount == 0) continue;
        if (rt::MeshRenderer* hair = braid.Shown()) {
            hair->SetKeyword(skinningKeyword, true);
            hair->SetKeyword(byteMatricesKeyword, GetBoneMatrixFormat() == rt::TargetFormat::Rgba8);
            hair->block.SetTexture("_BoneMatrixTex", _boneMatrixTex->Picture());
            hair->block.SetVector("_BoneMatrixTex_TexelSize", {1 / width, 1 / height, width, height});
            hair->block.SetNumber("_BoneMatrixOffset", float(offset));
        }
        // Advances by the same amount as `_boneMatrixCount` in `CollectBones`, hidden braids
        // included; otherwise the hair would read another braid's matrices.
        offset += braid._bones.size();
    }
}

std::vector<std::pair<rt::Object*, int>> BraidManager::GetHierarchyList(rt::Object& root) {
    std::vector<std::pair<rt::Object*, int>> list{{&root, 0}};
    for (size_t next = 0; next < list.size(); ++next) {
        // A copy, since adding children may move the list's storage.
        const auto [bone, depth] = list[next];
        for (rt::Object* child : bone->Children()) list.emplace_back(child, depth + 1);
    }
    return list;
}

// Takes the most precise format the driver can draw to; bytes are the last resort.
rt::TargetFormat BraidManager::GetBoneMatrixFormat() {
    const auto driver = rt::GpuAbilities::Current();
    return driver.drawsFloats32   ? rt::TargetFormat::Floats32
           : driver.drawsFloats16 ? rt::TargetFormat::Floats16
                                  : rt::TargetFormat::Rgba8;
}

std::vector<BraidManager::BoneGPU> BraidManager::ReadBones() const {
    const std::vector<std::byte> bytes = _bonesCB ? _bonesCB->Read() : std::vector<std::byte>();
    std::vector<BoneGPU> bones(bytes.size() / BoneStructSize);
    if (!bones.empty()) std::memcpy(static_cast<void*>(bones.data()), bytes.data(), bytes.size());
    return bones;
}

void BraidManager::CreateHair(const rt::Object& hair) {
    // Goes over a copy of the children, because moving a root bone to its piece can change the
    // list.
    for (rt::Object* piece : std::vector(hair.Children().begin(), hair.Children().end())) {
        auto* skinned = piece->Get<rt::SkinnedMeshRenderer>();
        if (!skinned || !skinned->rootBone || !piece->Name().starts_with("hair")) continue;
        // Copied out before the skinned renderer that holds them is destroyed.
        const auto [root, bones] = std::pair(skinned->rootBone, skinned->bones);
        root->SetParent(*piece);
        // The plain renderer and its mesh must be there before the `BraidRenderer`, whose
        // `Created` looks for both.
        auto& plain = piece->Add<rt::MeshRenderer>();
        plain.mesh = skinned->mesh;
        plain.materials = skinned->materials;
        skinned->DestroyNow();
        auto& braid = piece->Add<BraidRenderer>();
        braid._rootBone = root;
        braid._bones = bones;
    }
}

// Searches the whole tree below. A marker ball loses its renderer and becomes a collider that
// `InitColliders` can find; a second run adds no second collider.
void BraidManager::GeneratePlayer(rt::Object& player) {
    if (player.Name().starts_with("BraidCollider")) {
        if (auto* marker = player.Get<rt::MeshRenderer>()) marker->DestroyNow();
        player.GetOrAdd<BraidSphereCollider>();
    }
    for (rt::Object* child : player.Children()) GeneratePlayer(*child);
}
