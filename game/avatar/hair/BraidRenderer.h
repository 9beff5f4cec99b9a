#pragma once

#include <vector>

#include "runtime/draw/Renderer.h"

/// A part of the body that braids stay outside of: a ball as wide as its object's scale.
class BraidSphereCollider : public rt::Component {
public:
    /// Its middle in the world, and its radius.
    rt::Vec4 Sphere() const;
};

/// Lets the tails of the hair on its object swing. The bones only tell the rest pose and never move:
/// `BraidManager` moves their matrices on the GPU. Without that the hair is shown at rest.
class BraidRenderer : public rt::Component {
public:
    static void Describe(rt::Fields<BraidRenderer>& saved);

    int fixedHierarchyLevel = 2;   // bones above this depth do not swing; the root has depth 0
    rt::Ref<rt::Object> _rootBone;
    std::vector<rt::Ref<rt::Object>> _bones;   // as the mesh counts them
    std::vector<rt::Ref<BraidSphereCollider>> _colliders;

    const std::vector<rt::Matrix>& bindposes() const { return _bindposes; }
    rt::MeshRenderer* Shown() const { return shown.Get(); }

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Update() override;
    void LateUpdate() override;

    rt::Ref<rt::MeshRenderer> shown;
    std::vector<rt::Matrix> _bindposes;
};
