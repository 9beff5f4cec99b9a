#pragma once

#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

class btCollisionShape;

namespace rt {

class Collider;
class RigidBody;

/// Two colliders have begun to touch.
struct Contact {
    Collider* own = nullptr;
    Collider* other = nullptr;
    Vec3 point;
};

/// A solid form, or as a trigger one that only notices. Moves with the nearest `RigidBody` at or above it;
/// without one it stands, but may be moved by code.
///
/// Sizes are metres before the object's scale. Call `Changed` after a change of any field.
class Collider : public Component {
public:
    static void Describe(Fields<Collider>& saved);

    bool isTrigger = false;
    Vec3 center;
    float friction = 0.6f;
    float bounciness = 0;

    /// Told once when a contact begins, within the physics step. Both sides are told, this one's listeners in
    /// the order of adding; they may destroy, move or free the body.
    Callbacks<Contact> Touched;
    Callbacks<Contact> Touching;   // in each later step
    Callbacks<Contact> Parted;

    void Changed();
    RigidBody* Body() const;

    /// For `Physics`: the form at this scale, around its own middle.
    virtual btCollisionShape* MakeShape(Vec3 scale) const = 0;

private:
    void Enabled() override;
    void Disabled() override;
    void ParentChanged() override;
};

class BoxCollider : public Collider {
public:
    static void Describe(Fields<BoxCollider>& saved);
    Vec3 size{1, 1, 1};

private:
    btCollisionShape* MakeShape(Vec3 scale) const override;
};

class SphereCollider : public Collider {
public:
    static void Describe(Fields<SphereCollider>& saved);
    float radius = 0.5f;

private:
    btCollisionShape* MakeShape(Vec3 scale) const override;
};

class CapsuleCollider : public Collider {
public:
    enum class Axis { X, Y, Z };
    static void Describe(Fields<CapsuleCollider>& saved);
    float radius = 0.5f;
    float height = 2;   // with both caps
    Axis axis = Axis::Y;

private:
    btCollisionShape* MakeShape(Vec3 scale) const override;
};

/// Triangles that stand, or the hull around them on a free body.
class MeshCollider : public Collider {
public:
    static void Describe(Fields<MeshCollider>& saved);
    std::vector<Vec3> points;
    std::vector<int> triangles;   // three indexes each

private:
    btCollisionShape* MakeShape(Vec3 scale) const override;
};

}   // namespace rt
