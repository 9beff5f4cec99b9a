#pragma once

#include <functional>
#include <map>
#include <vector>

#include "game/foundation/Singleton.h"
#include "runtime/physics/Collider.h"

namespace TrainMode {

enum class EntityType { Goal, Player, PlayerWall, Rake, Plank, Car, Box, Bear };

/// A thing on the practice ground. A level's targets are found by the names of their objects.
class Enitity : public rt::Component {   // sic
public:
    virtual EntityType GetEntityType() const = 0;
};

template <EntityType kind>
class EntityOf : public Enitity {
public:
    EntityType GetEntityType() const override { return kind; }
};

/// The entities that have asked to be found, while they live.
class EntityManager : public Common::Singleton<EntityManager> {
public:
    void Register(EntityType etype, Enitity& entity);
    void UnRegister(const Enitity& entity);
    Enitity* GetEnity(EntityType etype, const std::function<bool(const Enitity&)>& filter = {});   // sic

private:
    std::map<EntityType, std::vector<rt::Ref<Enitity>>> entityMap;
};

class Plank : public EntityOf<EntityType::Plank> {};
class Box : public EntityOf<EntityType::Box> {};

/// Its box is what a swipe at the goal's end of the pitch meets.
class TrainModeGoal : public EntityOf<EntityType::Goal> {
public:
    static TrainModeGoal* GetGoal();
    rt::BoxCollider* GetCollider() const { return Get<rt::BoxCollider>(); }

private:
    void Created() override { EntityManager::Instance().Register(EntityType::Goal, *this); }
};

/// One dummy of a wall. His box is deeper than he is, or a hard shot would pass him within one step.
class PlayerWall : public EntityOf<EntityType::PlayerWall> {
public:
    static void Describe(rt::Fields<PlayerWall>& saved);

private:
    void Start() override;

    float colliderThickness = 0.4f;
};

/// Lies in the grass until the ball comes; then its handle flies up, and soon it is gone.
class Rake : public EntityOf<EntityType::Rake> {
private:
    void Created() override;
    void OnTrigger(const rt::Contact& contact);
    void Hide() { Owner().SetActive(false); }
};

/// Drives to and fro across the pitch.
class Car : public EntityOf<EntityType::Car> {
public:
    static void Describe(rt::Fields<Car>& saved);

    float MoveSpeed = -5;   // m/s along z
    float maxHorDis = 15;

private:
    void FixedUpdate() override;
};

/// Holds on to his seat until the ball comes.
class TeddyBear : public EntityOf<EntityType::Bear> {
private:
    void Start() override;
    void OnTouched(const rt::Contact& contact);
};

}   // namespace TrainMode
