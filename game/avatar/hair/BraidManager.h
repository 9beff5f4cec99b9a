#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "game/avatar/hair/BraidRenderer.h"
#include "game/foundation/Singleton.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Compute.h"

/// Moves all braids of the game with one chain of kernels (`assets/shaders/BraidCompute.compute`), in frames
/// in which one of them is seen. The bones stay on the GPU, and their matrices go into a texture that the
/// hair's shader reads. When a braid comes or goes, all begin again at rest.
class BraidManager : public Common::Singleton<BraidManager> {
public:
    /// Fixed bones of all braids come first, then the free ones, each braid's by depth.
    struct BoneGPU {
        rt::Matrix bindpose, initTransform, initTransformInverse;
        rt::Vec3 tailPosition;   // in the world
        float length = -1;
        rt::Vec3 prevTailPosition;
        int32_t _parentIdx = -1;
        rt::Vec3 velocity;
        uint16_t braidIdx = 0, matrixIdx = UINT16_MAX;
    };
    struct BraidGPU {
        static constexpr int MAX_COLLIDER_COUNT = 6;

        rt::Matrix meshWorldToLocalMatrix, boneLocalToWorldMatrix, boneWorldToLocalMatrix;
        rt::Vec4 colliders[MAX_COLLIDER_COUNT];
        int32_t colliderCount = 0;
        uint16_t fixedBoneCount = 0, fixedBoneOffset = 0, physBoneCount = 0, physBoneOffset = 0;
        uint32_t pad0 = 0;

        void SetCollider(int index, rt::Vec4 sphere);
    };
    static constexpr size_t BoneStructSize = 240, BraidStructSize = 304;
    static_assert(sizeof(BoneGPU) == BoneStructSize && sizeof(BraidGPU) == BraidStructSize);

    /// The braids of the hair stay outside the player's spheres from now on.
    static void InitColliders(const rt::Object& hair, const rt::Object& player);

    void RegisterBraid(BraidRenderer& braid);
    void UnRegisterBraid(BraidRenderer& braid);
    /// A new frame: the next `Step` reads where the braids are now.
    void Refresh() { _isBraidsDirty = true; }
    /// Only the first call after a `Refresh` does anything.
    void Step();

    static void DisableBraidRenderer(BraidRenderer& braid);
    /// For good, also those that come later.
    void DisableBraidManager();

    // For hair and players that were modelled with plain skinned meshes and marker balls.
    static void CreateHair(const rt::Object& hair);
    static void GeneratePlayer(rt::Object& player);

    /// Bones with their depth, breadth first.
    static std::vector<std::pair<rt::Object*, int>> GetHierarchyList(rt::Object& root);
    static rt::TargetFormat GetBoneMatrixFormat();
    /// As the GPU has them now; it waits for them.
    std::vector<BoneGPU> ReadBones() const;

private:
    enum CSKernel {
        UpdateFixedBones,
        UpdatePosition,
        ResolveConstraints,
        UpdateCollision,
        UpdateVelocity,
        BulidMatrics /* sic */
    };
    static constexpr int SolveCount = 10, COMPUTE_THREAD_COUNT_X = 16;

    void UpdateComputeBufferData();
    std::vector<BoneGPU> CollectBones();
    void CreateMatrixTexture();
    void UpdateMaterials();
    bool RunKernels();

    std::unique_ptr<rt::ComputeShader> _computeShader;
    std::shared_ptr<rt::ComputeBuffer> _braidsCB, _bonesCB;
    std::vector<BraidGPU> _braidsCBData;
    std::shared_ptr<rt::RenderTarget> _boneMatrixTex;
    int _boneMatrixCount = 0, _totalFixedBoneCount = 0, _totalPhysBoneCount = 0;
    int longestChain = 0;                                                           // of free bones
    std::vector<rt::Ref<BraidRenderer>> _braidRenderers, _uploadedBraidRenderers;   // by their objects' ids
    bool _isBraidsDirty = false, _isMaterialDataDirty = false, _isDisabled = false;
};
