/*
 * Passes the static queries and steps on to the one `PhysicsWorld`, which holds the shared state,
 * so users of `Physics.h` never see the solver.
 */
#include "runtime/physics/Physics.h"

#include "runtime/physics/PhysicsWorld.h"

namespace rt {

// Only for a hit that `RayCast` has filled: the default `collider` is null.
Object& RayHit::Target() const {
    return collider->Owner();
}

int Physics::RayCast(const Ray& ray, float longest, std::span<RayHit> hits, uint32_t layers) {
    return PhysicsWorld::Get().RayCast(ray, longest, hits, layers);
}
int Physics::OverlapBox(Vec3 center, Vec3 halfSize, Quat rotation, std::span<Collider*> found,
                        uint32_t layers) {
    return PhysicsWorld::Get().OverlapBox(center, halfSize, rotation, found, layers);
}
bool Physics::IsAutomatic() {
    return PhysicsWorld::Get().isAutomatic;
}
void Physics::SetAutomatic(bool automatic) {
    PhysicsWorld::Get().isAutomatic = automatic;
}
void Physics::Step(float seconds) {
    PhysicsWorld::Get().Step(seconds);
}

}   // namespace rt
