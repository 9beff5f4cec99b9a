#pragma once

#include <memory>
#include <vector>

#include "runtime/physics/Collider.h"
#include "runtime/physics/Physics.h"
#include "runtime/physics/RigidBody.h"

class btBroadphaseInterface;
class btCollisionConfiguration;
class btCollisionDispatcher;
class btCollisionObject;
class btCollisionShape;
class btConstraintSolver;
class btDiscreteDynamicsWorld;
class btRigidBody;

namespace rt {

/// The solver's side of colliders and bodies. Its axes are ours: the same formulas hold for both hands.
class PhysicsWorld {
public:
    static PhysicsWorld& Get();

    PhysicsWorld();
    ~PhysicsWorld();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    /// Makes the body anew from the colliders that belong to it now.
    void Refresh(RigidBody& body);
    void Remove(RigidBody& body);
    btRigidBody* Find(const RigidBody& body) const;

    int RayCast(const Ray& ray, float longest, std::span<RayHit> hits, uint32_t layers);
    int OverlapBox(Vec3 center, Vec3 halfSize, Quat rotation, std::span<Collider*> found, uint32_t layers);
    void Step(float seconds);

    bool isAutomatic = true;

private:
    /// One object of the solver: a body with its solid colliders, or one collider that stands or only
    /// notices.
    struct Solid;
    struct Touch;
    class RayCollector;

    Solid& NewSolid(Transform& place);
    void Build(Solid& solid);
    void Enter(Solid& solid);
    void Leave(const Solid& solid);
    void TakePoses();
    void MoveBodies();
    void FindTouches();
    void TellTouches();

    std::unique_ptr<btCollisionConfiguration> configuration;
    std::unique_ptr<btCollisionDispatcher> dispatcher;
    std::unique_ptr<btBroadphaseInterface> broadphase;
    std::unique_ptr<btConstraintSolver> solver;
    std::unique_ptr<btDiscreteDynamicsWorld> world;
    std::vector<std::unique_ptr<Solid>> solids;   // in the order of creation
    std::vector<Touch> touches, lastTouches;      // sorted
    uint32_t lastNumber = 0;
};

}   // namespace rt
