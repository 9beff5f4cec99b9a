#pragma once

#include "runtime/math/Matrix.h"

namespace rt {

class Object;

/// Place, rotation and size of an object in its parent. World values are computed when somebody reads them.
class Transform {
public:
    Vec3 LocalPosition() const { return position; }
    Quat LocalRotation() const { return rotation; }
    Vec3 LocalScale() const { return scale; }
    Vec3 LocalEuler() const { return rotation.EulerAngles(); }
    void SetLocalPosition(Vec3 value);
    void SetLocalRotation(Quat value);
    void SetLocalScale(Vec3 value);
    void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Quat::Euler(degrees)); }

    Vec3 Position() const;
    Quat Rotation() const;
    Vec3 Euler() const { return Rotation().EulerAngles(); }
    Vec3 LossyScale() const;   // world size; exact while no rotated parent is scaled unevenly
    void SetPosition(Vec3 world);
    void SetRotation(Quat world);
    void SetEuler(Vec3 degrees) { SetRotation(Quat::Euler(degrees)); }
    void SetPositionAndRotation(Vec3 position, Quat rotation);

    Vec3 Right() const { return Rotation() * Vec3{1, 0, 0}; }
    Vec3 Up() const { return Rotation() * Vec3{0, 1, 0}; }
    Vec3 Forward() const { return Rotation() * Vec3{0, 0, 1}; }
    void LookAt(Vec3 world, Vec3 up = {0, 1, 0});
    void Translate(Vec3 offset) { SetLocalPosition(position + rotation * offset); }   // along its own axes
    void Rotate(Vec3 degrees) { SetLocalRotation(rotation * Quat::Euler(degrees)); }

    const Matrix& LocalToWorld() const;
    Matrix WorldToLocal() const { return Inverse(LocalToWorld()); }
    Vec3 TransformPoint(Vec3 local) const { return rt::TransformPoint(LocalToWorld(), local); }
    Vec3 InverseTransformPoint(Vec3 world) const { return rt::TransformPoint(WorldToLocal(), world); }
    Vec3 TransformDirection(Vec3 local) const { return Rotation() * local; }

    /// Grows whenever the world matrix has changed; for caches built from it.
    uint32_t Version() const;

    Object& Owner() const { return *owner; }

private:
    friend class Object;
    friend class TransformPool;
    void Changed();
    void Refresh() const;

    mutable Matrix world;
    mutable Matrix local;
    Transform* parent = nullptr;
    mutable uint32_t version = 1;         // of `world`
    mutable uint32_t parentVersion = 0;   // of the parent's matrix that went into `world`
    mutable uint64_t checked = 0;         // value of the global counter when last found valid
    mutable bool localStale = true;
    Vec3 position;
    Quat rotation;
    Vec3 scale{1, 1, 1};
    Object* owner = nullptr;
};

}   // namespace rt
