#pragma once

#include "runtime/scene/Component.h"

namespace rt {

/// Lets its object move as one solid thing with all colliders at and below it.
///
/// Kinematic: code moves it, nothing stops it, and it still touches others. Free: gravity and contacts move
/// it, and the object follows after every physics step.
class RigidBody : public Component {
public:
    static void Describe(Fields<RigidBody>& saved);

    bool IsKinematic() const { return isKinematic; }
    void SetKinematic(bool kinematic);
    Vec3 Velocity() const;   // m/s
    void SetVelocity(Vec3 velocity);
    void SetAngularVelocity(Vec3 velocity);
    /// Of a kinematic body: there by the next step, and whatever it meets there is told.
    void MoveTo(Vec3 position) { Place().SetPosition(position); }
    void MoveTo(Vec3 position, Quat rotation) { Place().SetPositionAndRotation(position, rotation); }

    // Read when the body is made or changes its kind.
    float mass = 1;
    float drag = 0;   // share of the speed lost in a second
    float angularDrag = 0.05f;
    bool useGravity = true;
    /// Also meets what it would pass within one step: for balls.
    bool isContinuous = false;

private:
    friend class PhysicsWorld;
    void Enabled() override;
    void Disabled() override;

    bool isKinematic = false;
    Vec3 startVelocity, startAngularVelocity;   // set before the body is in the world
};

/// Makes colliders and bodies known to templates.
void RegisterPhysics();

}   // namespace rt
