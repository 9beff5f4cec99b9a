/*
 * Keeps one Bullet object for each body or lone collider and carries poses, contacts and queries
 * between scene and solver. Each is held by a `Solid`, rebuilt when its colliders, kind or scale
 * change and found again through the object's user pointer. A step takes over poses set by code,
 * simulates, writes free bodies back to the scene, then compares its touches with those of the
 * last step to tell listeners. Queries take over poses first too. A solid must leave the solver's
 * world before it is built again.
 */
#include "runtime/physics/PhysicsWorld.h"

#include <algorithm>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/physics/Solver.h"
#include "runtime/scene/Frame.h"

namespace rt {

namespace {

Static<PhysicsWorld> physics;

/// The solver leaves out moved objects against standing ones unless both name their groups.
constexpr int everything = 1;

}   // namespace

struct PhysicsWorld::Solid {
    Transform* place;
    RigidBody* body = nullptr;
    std::vector<Collider*> colliders;
    uint32_t number = 0;

    // Declared before `object` and so destroyed after it: the object points to the last form
    // without owning it.
    std::vector<std::unique_ptr<btCollisionShape>> shapes;   // the last one is the whole
    std::unique_ptr<btCollisionObject> object;
    Vec3 offset;   // of a lone collider's middle, scaled
    Vec3 scale;
    uint32_t version = 0;   // of the place that was last taken over

    bool IsFree() const { return body && !body->IsKinematic(); }
    /// One collider that stands or only notices.
    bool IsLone() const { return !body; }
    void MakeShape();
    std::unique_ptr<btCollisionObject> MakeLone() const;
    /// Goes on as fast as the one before it.
    std::unique_ptr<btRigidBody> MakeBody() const;
    /// `part` is the solver's index of the form that was met.
    Collider* At(int part) const {
        // The solver gives -1 for a form without parts, which becomes a huge `size_t` and falls
        // back to the first collider. With three colliders, part 2 is the third and part -1 the
        // first.
        const auto place = static_cast<size_t>(part);
        return colliders.empty() ? nullptr : colliders[place < colliders.size() ? place : 0];
    }
};

struct PhysicsWorld::Touch {
    // Made from the numbers of solids, so bodies with several colliders can have several touches
    // under one key; `first` and `second` tell them apart.
    uint64_t key;   // numbers of both colliders, the lower one first
    Ref<Collider> first, second;
    Vec3 point;
    bool operator<(const Touch& other) const { return key < other.key; }
};

PhysicsWorld& PhysicsWorld::Get() {
    return *physics;
}

PhysicsWorld::PhysicsWorld()
    : configuration(std::make_unique<btDefaultCollisionConfiguration>()),
      dispatcher(std::make_unique<btCollisionDispatcher>(configuration.get())),
      broadphase(std::make_unique<btDbvtBroadphase>()),
      solver(std::make_unique<btSequentialImpulseConstraintSolver>()),
      world(std::make_unique<btDiscreteDynamicsWorld>(dispatcher.get(), broadphase.get(), solver.get(),
                                                      configuration.get())) {
    world->setGravity({0, -9.81f, 0});
    world->setForceUpdateAllAabbs(false);   // what stands costs nothing
    Frame::On(rt::Step::Fixed, [this] {
        if (isAutomatic) Step(Clock::FixedDeltaTime());
    });
}

PhysicsWorld::~PhysicsWorld() {
    // The solids are declared after `world` and so are freed before it; left inside, they would be
    // dangling pointers when the world clears up its objects.
    for (const auto& solid : solids) Leave(*solid);
}

// --- Who is in it.

PhysicsWorld::Solid& PhysicsWorld::NewSolid(Transform& place) {
    Solid& solid = *solids.emplace_back(std::make_unique<Solid>());
    solid.place = &place;
    solid.number = ++lastNumber;
    return solid;
}

void PhysicsWorld::Add(Collider& collider) {
    RigidBody* body = collider.Body();
    // A solid collider of a body gets no object of its own: the whole body is gathered and built
    // again. A trigger stays apart even under a body.
    if (body && !collider.isTrigger) return Refresh(*body);
    Solid& solid = NewSolid(collider.Place());
    solid.colliders = {&collider};
    Build(solid);
}

void PhysicsWorld::Remove(Collider& collider) {
    const auto found = std::find_if(solids.begin(), solids.end(), [&](const auto& solid) {
        return std::find(solid->colliders.begin(), solid->colliders.end(), &collider) !=
               solid->colliders.end();
    });
    if (found == solids.end()) return;
    Leave(**found);
    // A lone collider's solid ends with it. A body's goes on with what is left, even with nothing,
    // and keeps its speed because `Build` reads the old object.
    if (!(*found)->body) {
        solids.erase(found);
        return;
    }
    std::erase((*found)->colliders, &collider);
    Build(**found);
}

void PhysicsWorld::Refresh(RigidBody& body) {
    const auto known =
        std::find_if(solids.begin(), solids.end(), [&](const auto& s) { return s->body == &body; });
    // A known body keeps its solid and number, so contacts that last through a rebuild are told as
    // `Touching` and not as new.
    Solid& solid = known == solids.end() ? NewSolid(body.Place()) : **known;
    solid.body = &body;
    Leave(solid);
    solid.colliders.clear();
    for (Collider* collider : body.Owner().AllBelow<Collider>())
        if (collider->IsActiveAndEnabled() && !collider->isTrigger && collider->Body() == &body)
            solid.colliders.push_back(collider);
    Build(solid);
}

void PhysicsWorld::Remove(RigidBody& body) {
    const auto found =
        std::find_if(solids.begin(), solids.end(), [&](const auto& s) { return s->body == &body; });
    if (found == solids.end()) return;
    Leave(**found);
    solids.erase(found);
}

btRigidBody* PhysicsWorld::Find(const RigidBody& body) const {
    for (const auto& solid : solids)
        if (solid->body == &body) return btRigidBody::upcast(solid->object.get());
    return nullptr;
}

// --- Making the solver's objects.

void PhysicsWorld::Solid::MakeShape() {
    shapes.clear();
    scale = place->LossyScale();
    offset = {};
    if (IsLone()) {
        shapes.emplace_back(colliders[0]->MakeShape(scale));
        // A center of (0, 1, 0) at scale 2 gives an offset of (0, 2, 0). Bodies keep zero here, so
        // `MoveBodies` can write the solver's pose back as it is.
        offset = colliders[0]->center * scale;
    } else if (colliders.empty()) {
        shapes.push_back(std::make_unique<btEmptyShape>());
    } else if (const Collider& only = *colliders[0];
               colliders.size() == 1 && &only.Place() == place && Length(only.center) == 0) {
        // Not wrapped: the solver sweeps only plain forms, and a ball must not pass what is thin.
        shapes.emplace_back(only.MakeShape(scale));
    } else {
        auto whole = std::make_unique<btCompoundShape>(false);   // no tree: rays would allocate in it
        // Parts are placed relative to the body's position and rotation. A body at (10, 0, 0)
        // without turn and a middle at (12, 1, 0) make a local origin of (2, 1, 0).
        const Quat back = Inverse(place->Rotation());
        for (const Collider* collider : colliders) {
            const Transform& part = collider->Place();
            const Vec3 middle = part.TransformPoint(collider->center);
            const btTransform local(ToSolver(back * part.Rotation()),
                                    ToSolver(back * (middle - place->Position())));
            // The compound does not own its parts, so `shapes` keeps them. They go in in the order
            // of `colliders`, so that the part index the solver reports is an index there, as `At`
            // needs.
            whole->addChildShape(local, shapes.emplace_back(collider->MakeShape(part.LossyScale())).get());
        }
        shapes.push_back(std::move(whole));
    }
}

std::unique_ptr<btCollisionObject> PhysicsWorld::Solid::MakeLone() const {
    auto made = std::make_unique<btCollisionObject>();
    made->setCollisionShape(shapes.back().get());
    const bool moves = colliders[0]->Body();
    int flags = moves ? btCollisionObject::CF_KINEMATIC_OBJECT : btCollisionObject::CF_STATIC_OBJECT;
    if (colliders[0]->isTrigger) flags |= btCollisionObject::CF_NO_CONTACT_RESPONSE;
    made->setCollisionFlags(flags);
    // Two that stand are never compared.
    made->forceActivationState(moves ? DISABLE_DEACTIVATION : ISLAND_SLEEPING);
    return made;
}

std::unique_ptr<btRigidBody> PhysicsWorld::Solid::MakeBody() const {
    btCollisionShape* shape = shapes.back().get();
    const float mass = IsFree() ? body->mass : 0;
    // An empty form cannot give an inertia, so a body without colliders keeps this one.
    btVector3 inertia(1, 1, 1);
    if (mass > 0 && !colliders.empty()) shape->calculateLocalInertia(mass, inertia);
    btRigidBody::btRigidBodyConstructionInfo info(mass, nullptr, shape, inertia);
    info.m_linearDamping = Clamp01(body->drag);
    info.m_angularDamping = Clamp01(body->angularDrag);
    auto made = std::make_unique<btRigidBody>(info);
    // Replaces the static flag that mass 0 has set in the constructor.
    if (!IsFree()) made->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    made->setActivationState(DISABLE_DEACTIVATION);
    // `object` is still the previous one, since `Build` assigns only after this returns. Its speed
    // goes on; the start values count only for the first object.
    const btRigidBody* old = object ? btRigidBody::upcast(object.get()) : nullptr;
    made->setLinearVelocity(old ? old->getLinearVelocity() : ToSolver(body->startVelocity));
    made->setAngularVelocity(old ? old->getAngularVelocity() : ToSolver(body->startAngularVelocity));
    if (body->isContinuous && !colliders.empty()) {
        btVector3 middle;
        btScalar radius = 0;
        shape->getBoundingSphere(middle, radius);
        // A bounding radius of 0.5 m gives a sweep once a step moves the body more than 0.25 m,
        // made with a ball of 0.3 m. Slower moves need only the usual contact test.
        made->setCcdMotionThreshold(radius * 0.5f);
        made->setCcdSweptSphereRadius(radius * 0.6f);
    }
    return made;
}

void PhysicsWorld::Build(Solid& solid) {
    // The solid must be outside the world here, because its old forms are freed at once. Forms
    // come before the object, which is made around the last of them.
    solid.MakeShape();
    if (solid.IsLone())
        solid.object = solid.MakeLone();
    else
        solid.object = solid.MakeBody();
    if (!solid.colliders.empty()) {
        // The solver knows one friction and bounciness for each object, so the first collider's
        // count for the whole body.
        solid.object->setFriction(solid.colliders[0]->friction);
        solid.object->setRestitution(solid.colliders[0]->bounciness);
    }
    solid.object->setUserPointer(&solid);
    Enter(solid);
}

void PhysicsWorld::Enter(Solid& solid) {
    const Quat rotation = solid.place->Rotation();
    solid.version = solid.place->Version();
    solid.object->setWorldTransform(
        btTransform(ToSolver(rotation), ToSolver(solid.place->Position() + rotation * solid.offset)));
    // Otherwise a kinematic body built at (50, 0, 0) would seem to have come 50 m from the origin
    // in its first step, and would push others at that speed.
    solid.object->setInterpolationWorldTransform(solid.object->getWorldTransform());
    if (btRigidBody* body = btRigidBody::upcast(solid.object.get())) {
        world->addRigidBody(body, everything, everything);
        // Only after the adding, which gives the body the world's gravity.
        if (!solid.body->useGravity) body->setGravity({0, 0, 0});
    } else {
        world->addCollisionObject(solid.object.get(), everything, everything);
    }
}

void PhysicsWorld::Leave(const Solid& solid) {
    // An object without a broadphase handle is not in the world, so leaving twice or before the
    // first `Build` does nothing.
    if (!solid.object || !solid.object->getBroadphaseHandle()) return;
    if (btRigidBody* body = btRigidBody::upcast(solid.object.get()))
        world->removeRigidBody(body);
    else
        world->removeCollisionObject(solid.object.get());
}

// --- A step.

/// What code has moved since the last time.
void PhysicsWorld::TakePoses() {
    for (const auto& solid : solids) {
        if (solid->place->Version() == solid->version) continue;
        // Scale is part of the forms, so a new one needs a rebuild, which also takes over pose and
        // version.
        if (Length(solid->place->LossyScale() - solid->scale) > 1e-4f) {
            Leave(*solid);
            Build(*solid);
            continue;
        }
        solid->version = solid->place->Version();
        const Quat rotation = solid->place->Rotation();
        solid->object->setWorldTransform(
            btTransform(ToSolver(rotation), ToSolver(solid->place->Position() + rotation * solid->offset)));
        // A kinematic body keeps its former interpolation pose, because the solver gets its speed
        // from the way between both. For a free one the move is a jump.
        if (solid->IsFree())
            solid->object->setInterpolationWorldTransform(solid->object->getWorldTransform());
        // The world refreshes only the bounds of active objects, so a standing one would still be
        // looked for in its old place.
        world->updateSingleAabb(solid->object.get());
    }
}

void PhysicsWorld::MoveBodies() {
    for (const auto& solid : solids) {
        if (!solid->IsFree()) continue;
        const btTransform& pose = solid->object->getWorldTransform();
        solid->place->SetPositionAndRotation(FromSolver(pose.getOrigin()), FromSolver(pose.getRotation()));
        // Noted at once, or `TakePoses` would take the solver's own result for a move by code.
        solid->version = solid->place->Version();
    }
}

void PhysicsWorld::FindTouches() {
    std::swap(touches, lastTouches);
    touches.clear();
    for (int pair = 0; pair < dispatcher->getNumManifolds(); ++pair) {
        const btPersistentManifold& manifold = *dispatcher->getManifoldByIndexInternal(pair);
        const Solid* one = static_cast<const Solid*>(manifold.getBody0()->getUserPointer());
        const Solid* other = static_cast<const Solid*>(manifold.getBody1()->getUserPointer());
        for (int place = 0; place < manifold.getNumContacts(); ++place) {
            const btManifoldPoint& point = manifold.getContactPoint(place);
            Collider* first = one->At(point.m_index0);
            Collider* second = other->At(point.m_index1);
            if (point.getDistance() > 0 || !first || !second || (one->body && one->body == second->Body()))
                continue;
            // The lower number goes first whichever way the solver lists the pair: solids 7 and 3
            // give 3 * 2^32 + 7, as do 3 and 7. So a contact is known again in the next step.
            if (one->number > other->number) std::swap(first, second);
            const uint64_t key =
                uint64_t(std::min(one->number, other->number)) << 32 | std::max(one->number, other->number);
            touches.push_back({key, *first, *second, FromSolver(point.getPositionWorldOnB())});
        }
    }
    std::stable_sort(touches.begin(), touches.end());
    const auto same = [](const Touch& a, const Touch& b) {
        return a.key == b.key && a.first == b.first && a.second == b.second;
    };
    touches.erase(std::unique(touches.begin(), touches.end(), same), touches.end());
}

void PhysicsWorld::TellTouches() {
    const auto isAmong = [](const Touch& touch, const std::vector<Touch>& all) {
        const auto [from, to] = std::equal_range(all.begin(), all.end(), touch);
        return std::any_of(from, to, [&](const Touch& other) {
            return other.first == touch.first && other.second == touch.second;
        });
    };
    // By value: a listener may change the world.
    const auto tell = [](Touch touch, Callbacks<Contact> Collider::*event) {
        if (touch.first && touch.second)
            (touch.first.Get()->*event).RaiseGuarded({touch.first.Get(), touch.second.Get(), touch.point});
        // Asked again, because the first side's listeners may have destroyed either collider.
        if (touch.first && touch.second)
            (touch.second.Get()->*event).RaiseGuarded({touch.second.Get(), touch.first.Get(), touch.point});
    };
    // With A-B touching in the last step and both A-B and A-C now, A-B is told as `Touching` and
    // A-C as `Touched`.
    for (size_t place = 0; place < touches.size(); ++place)
        tell(touches[place], isAmong(touches[place], lastTouches) ? &Collider::Touching : &Collider::Touched);
    for (size_t place = 0; place < lastTouches.size(); ++place)
        if (!isAmong(lastTouches[place], touches)) tell(lastTouches[place], &Collider::Parted);
}

void PhysicsWorld::Step(float seconds) {
    if (solids.empty()) return;
    TakePoses();
    world->stepSimulation(seconds, 0);   // exactly one step of this length
    MoveBodies();
    FindTouches();
    // Comes last, when the solver is done and no loop over `solids` runs, so that listeners can
    // add and remove.
    TellTouches();
}

// --- Queries.

/// Keeps the nearest hits in the caller's buffer, sorted.
class PhysicsWorld::RayCollector : public btCollisionWorld::RayResultCallback {
public:
    RayCollector(const Ray& ray, float longest, std::span<RayHit> hits, uint32_t layers)
        : ray(ray), longest(longest), hits(hits), layers(layers) {}
    int count = 0;

private:
    btScalar addSingleResult(btCollisionWorld::LocalRayResult& result, bool isWorldNormal) override {
        const Solid& solid = *static_cast<const Solid*>(result.m_collisionObject->getUserPointer());
        Collider* collider = solid.At(result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : 0);
        const bool isWanted = collider && layers & Physics::Layer(collider->Owner().Layer());
        if (isWanted) Insert(*collider, result, isWorldNormal);
        // The solver skips whatever lies behind this share of the ray.
        m_closestHitFraction = count == static_cast<int>(hits.size()) ? hits.back().distance / longest : 1;
        // With `longest` 20 and a full buffer whose last hit lies at 5, this is 0.25. Before that
        // it stays 1, or a near hit would hide farther ones that still have room.
        return m_closestHitFraction;
    }

    void Insert(Collider& collider, const btCollisionWorld::LocalRayResult& result, bool isWorldNormal) {
        const float distance = float(result.m_hitFraction) * longest;
        // A mesh can be hit in several triangles. Only the nearest hit stays, so a farther one is
        // taken out here and the new one put in below.
        for (int known = 0; known < count; ++known) {
            if (hits[size_t(known)].collider != &collider) continue;
            if (hits[size_t(known)].distance <= distance) return;
            std::move(hits.begin() + known + 1, hits.begin() + count, hits.begin() + known);
            --count;
            break;
        }
        int place = count;
        while (place > 0 && hits[size_t(place) - 1].distance > distance) --place;
        if (place == static_cast<int>(hits.size())) return;
        // With room for 3, hits at 2 and 5 and a new one at 4 give place 1 and count 3, and 5
        // moves up. With room for 2, the count stays 2 and 5 is overwritten.
        count = std::min(count + 1, static_cast<int>(hits.size()));
        std::move_backward(hits.begin() + place, hits.begin() + count - 1, hits.begin() + count);
        const btMatrix3x3& turned = result.m_collisionObject->getWorldTransform().getBasis();
        const btVector3 normal = isWorldNormal ? result.m_hitNormalLocal : turned * result.m_hitNormalLocal;
        hits[size_t(place)] = {&collider, ray.At(distance), FromSolver(normal), distance};
    }

    const Ray& ray;
    float longest;
    std::span<RayHit> hits;
    uint32_t layers;
};

int PhysicsWorld::RayCast(const Ray& ray, float longest, std::span<RayHit> hits, uint32_t layers) {
    // Written so that a NaN length is refused too. With an empty buffer the collector would read
    // `hits.back()` of nothing.
    if (hits.empty() || !(longest > 0)) return 0;
    TakePoses();
    RayCollector collector(ray, longest, hits, layers);
    world->rayTest(ToSolver(ray.origin), ToSolver(ray.At(longest)), collector);
    return collector.count;
}

int PhysicsWorld::OverlapBox(Vec3 center, Vec3 halfSize, Quat rotation, std::span<Collider*> found,
                             uint32_t layers) {
    struct Collector : btCollisionWorld::ContactResultCallback {
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* one, int, int index0,
                                 const btCollisionObjectWrapper* other, int, int index1) override {
            const auto* first = static_cast<const Solid*>(one->getCollisionObject()->getUserPointer());
            const auto* second = static_cast<const Solid*>(other->getCollisionObject()->getUserPointer());
            // The probe has no user pointer and may come as either side, so the side with a solid
            // is the one met.
            Collider* collider = first ? first->At(index0) : second->At(index1);
            if (point.getDistance() <= 0 && collider && layers & Physics::Layer(collider->Owner().Layer()))
                met.emplace_back((first ? first : second)->number, collider);
            return 0;
        }
        uint32_t layers = 0;
        std::vector<std::pair<uint32_t, Collider*>> met;
    } collector;
    collector.m_collisionFilterGroup = collector.m_collisionFilterMask = everything;
    collector.layers = layers;

    TakePoses();
    btBoxShape box(ToSolver(halfSize));
    btCollisionObject probe;
    probe.setCollisionShape(&box);
    probe.setWorldTransform(btTransform(ToSolver(rotation), ToSolver(center)));
    world->contactTest(&probe, collector);

    std::stable_sort(collector.met.begin(), collector.met.end(),
                     [](const auto& a, const auto& b) { return a.first < b.first; });
    size_t count = 0;
    for (const auto& [number, collider] : collector.met) {
        if (count == found.size()) break;
        if (std::find(found.begin(), found.begin() + std::ptrdiff_t(count), collider) ==
            found.begin() + std::ptrdiff_t(count))
            found[count++] = collider;
    }
    return static_cast<int>(count);
}

}   // namespace rt
