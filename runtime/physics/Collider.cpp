/*
 * Turns the fields of colliders into Bullet shapes and keeps the colliders entered in the
 * `PhysicsWorld`. Enabling enters one, disabling takes it out, and a new parent or a call of
 * `Changed` does both in turn while it is active. `MakeShape` returns a new shape that the caller
 * owns. `Body` finds the rigid body a collider belongs to, and for a mesh this also decides the
 * kind of shape.
 */
#include "runtime/physics/Collider.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "runtime/physics/PhysicsWorld.h"

namespace rt {

void Collider::Describe(Fields<Collider>& saved) {
    saved("isTrigger", &Collider::isTrigger);
    saved("center", &Collider::center);
    saved("friction", &Collider::friction);
    saved("bounciness", &Collider::bounciness);
}

RigidBody* Collider::Body() const {
    // The nearest enabled body counts, beginning with the collider's own object. A disabled one is
    // passed over and the search goes on upwards.
    for (const Object* above = &Owner(); above; above = above->Parent())
        if (RigidBody* body = above->Get<RigidBody>(); body && body->IsActiveAndEnabled()) return body;
    return nullptr;
}

void Collider::Enabled() {
    PhysicsWorld::Get().Remove(*this);   // a body that was enabled first has taken it already
    PhysicsWorld::Get().Add(*this);
}
void Collider::Disabled() {
    PhysicsWorld::Get().Remove(*this);
}
void Collider::ParentChanged() {
    Changed();
}
void Collider::Changed() {
    // A collider that is not active needs nothing now; it is entered when it is enabled.
    if (IsActiveAndEnabled()) Enabled();
}

void BoxCollider::Describe(Fields<BoxCollider>& saved) {
    saved.Inherit<Collider>();
    saved("size", &BoxCollider::size);
}

btCollisionShape* BoxCollider::MakeShape(Vec3 scale) const {
    // Bullet wants half the size, and never negative: a size of 2 with a scale of -3 gives 3.
    const Vec3 half = size * scale / 2;
    return new btBoxShape({std::fabs(half.x), std::fabs(half.y), std::fabs(half.z)});
}

void SphereCollider::Describe(Fields<SphereCollider>& saved) {
    saved.Inherit<Collider>();
    saved("radius", &SphereCollider::radius);
}

btCollisionShape* SphereCollider::MakeShape(Vec3 scale) const {
    // A sphere cannot be stretched, so the largest scale counts: a radius of 0.5 at a scale of (1,
    // 3, 2) becomes 1.5.
    return new btSphereShape(radius * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)}));
}

void CapsuleCollider::Describe(Fields<CapsuleCollider>& saved) {
    saved.Inherit<Collider>();
    saved("radius", &CapsuleCollider::radius);
    saved("height", &CapsuleCollider::height);
    saved("axis", &CapsuleCollider::axis);
}

btCollisionShape* CapsuleCollider::MakeShape(Vec3 scale) const {
    const Vec3 size{std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)};
    const float along = axis == Axis::X ? size.x : axis == Axis::Y ? size.y : size.z;
    // The round section cannot become oval, so the larger scale of the two other axes sets the
    // radius.
    const float across = axis == Axis::X   ? std::max(size.y, size.z)
                         : axis == Axis::Y ? std::max(size.x, size.z)
                                           : std::max(size.x, size.y);
    const float wide = radius * across;
    // `height` includes both caps: a height of 2 with a radius of 0.5 leaves 1 between them. A
    // capsule lower than its two caps becomes a sphere.
    const float straight = std::max(height * along - wide * 2, 0.0f);   // the solver counts it without caps
    if (axis == Axis::X) return new btCapsuleShapeX(wide, straight);
    if (axis == Axis::Z) return new btCapsuleShapeZ(wide, straight);
    return new btCapsuleShape(wide, straight);
}

void MeshCollider::Describe(Fields<MeshCollider>& saved) {
    saved.Inherit<Collider>();
    saved("points", &MeshCollider::points);
    saved("triangles", &MeshCollider::triangles);
}

namespace {
/// The solver's triangles with the memory they live in.
struct StandingMesh : private std::unique_ptr<btTriangleMesh>, public btBvhTriangleMeshShape {
    // The shape only points to the mesh and does not own it. As the first base, the pointer is set
    // before the shape reads it and freed after the shape is gone, so the order of the bases must
    // stay.
    explicit StandingMesh(std::unique_ptr<btTriangleMesh> mesh)
        : std::unique_ptr<btTriangleMesh>(std::move(mesh)), btBvhTriangleMeshShape(get(), true) {}
};
}   // namespace

btCollisionShape* MeshCollider::MakeShape(Vec3 scale) const {
    const auto corner = [&](size_t index) {
        // An index outside `points` throws, a negative one too, as the cast makes it huge. The
        // smart pointers below free the half-built shape then.
        const Vec3 point = points.at(static_cast<size_t>(triangles[index])) * scale;
        return btVector3(point.x, point.y, point.z);
    };
    if (triangles.size() < 3) return new btEmptyShape;
    // Bullet's triangle mesh shape is for things that stand still, so a collider with a body gets
    // the convex hull of its corners, which fills hollows. This is decided when the shape is made;
    // a body that comes or goes later needs a new shape.
    if (Body()) {
        auto hull = std::make_unique<btConvexHullShape>();
        // `false` puts off the bounding box, which is then computed once for all points.
        for (size_t index = 0; index < triangles.size(); ++index) hull->addPoint(corner(index), false);
        hull->recalcLocalAabb();
        return hull.release();
    }
    auto mesh = std::make_unique<btTriangleMesh>();
    // One or two indices left over at the end are ignored: seven give two triangles.
    for (size_t index = 0; index + 2 < triangles.size(); index += 3)
        mesh->addTriangle(corner(index), corner(index + 1), corner(index + 2));
    return new StandingMesh(std::move(mesh));
}

void RegisterPhysics() {
    Register<BoxCollider>("BoxCollider");
    Register<SphereCollider>("SphereCollider");
    Register<CapsuleCollider>("CapsuleCollider");
    Register<MeshCollider>("MeshCollider");
    Register<RigidBody>("RigidBody");
}

}   // namespace rt
