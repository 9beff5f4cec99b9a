/*
 * Ties a body's life and settings to its object in `PhysicsWorld`. Enabling draws the colliders
 * that belong to it into one solid, and disabling hands them back to be sorted anew. Velocities go
 * to the solver's body while there is one, and are also stored for the next time one is made.
 */
#include "runtime/physics/RigidBody.h"

#include <utility>

#include "runtime/physics/PhysicsWorld.h"
#include "runtime/physics/Solver.h"

namespace rt {

void RigidBody::Describe(Fields<RigidBody>& saved) {
    saved("isKinematic", &RigidBody::isKinematic);
    saved("mass", &RigidBody::mass);
    saved("drag", &RigidBody::drag);
    saved("angularDrag", &RigidBody::angularDrag);
    saved("useGravity", &RigidBody::useGravity);
    saved("isContinuous", &RigidBody::isContinuous);
}

void RigidBody::Enabled() {
    // Colliders that stood by themselves belong to it from now on.
    for (Collider* collider : Owner().AllBelow<Collider>()) {
        if (!collider->IsActiveAndEnabled() || collider->Body() != this) continue;
        PhysicsWorld::Get().Remove(*collider);
        if (collider->isTrigger) PhysicsWorld::Get().Add(*collider);
    }
    PhysicsWorld::Get().Refresh(*this);
}

void RigidBody::Disabled() {
    // The body goes first, so that no solid refers to it while its colliders are entered again
    // under whatever `Body` now gives.
    PhysicsWorld::Get().Remove(*this);
    for (Collider* collider : Owner().AllBelow<Collider>())
        if (collider->IsActiveAndEnabled()) {
            PhysicsWorld::Get().Remove(*collider);
            PhysicsWorld::Get().Add(*collider);
        }
}

void RigidBody::SetKinematic(bool kinematic) {
    // The new kind is stored in any case, but mass and flags are set when the solver's body is
    // made, so a real change needs a rebuild.
    if (std::exchange(isKinematic, kinematic) != kinematic && IsActiveAndEnabled())
        PhysicsWorld::Get().Refresh(*this);
}

Vec3 RigidBody::Velocity() const {
    const btRigidBody* body = PhysicsWorld::Get().Find(*this);
    return body ? FromSolver(body->getLinearVelocity()) : startVelocity;
}
void RigidBody::SetVelocity(Vec3 velocity) {
    startVelocity = velocity;
    if (btRigidBody* body = PhysicsWorld::Get().Find(*this)) body->setLinearVelocity(ToSolver(velocity));
}
void RigidBody::SetAngularVelocity(Vec3 velocity) {
    startAngularVelocity = velocity;
    if (btRigidBody* body = PhysicsWorld::Get().Find(*this)) body->setAngularVelocity(ToSolver(velocity));
}

}   // namespace rt
