/*
 * Keeps a list of practice entities by type and gives the moving or touchable ones their
 * behaviour. Goals register themselves when created and are found through GetGoal; the wall, rake,
 * car and bear act through their own colliders and bodies.
 */
#include "game/trainmode/Entities.h"

#include <algorithm>
#include <cmath>

#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/physics/RigidBody.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"

namespace TrainMode {

void EntityManager::Register(EntityType etype, Enitity& entity) {
    auto& entities = entityMap[etype];
    // References to destroyed entities are dropped here, so the list does not grow with them.
    std::erase_if(entities, [](const auto& known) { return !known; });
    if (std::ranges::count(entities, &entity, &rt::Ref<Enitity>::Get) > 0)
        return rt::Log::Error("register entity {0} twice", entity.Name());
    entities.emplace_back(entity);
}

void EntityManager::UnRegister(const Enitity& entity) {
    // Searches only under the entity's own type, so it must have been registered under that one.
    std::erase_if(entityMap[entity.GetEntityType()],
                  [&](const auto& known) { return known.Get() == &entity; });
}

Enitity* EntityManager::GetEnity(EntityType etype, const std::function<bool(const Enitity&)>& filter) {
    // The earliest registered match wins, and an empty filter accepts any living entity.
    for (const auto& entity : entityMap[etype])
        if (entity && (!filter || filter(*entity))) return entity.Get();
    return nullptr;
}

TrainModeGoal* TrainModeGoal::GetGoal() {
    // The cast relies on nothing but goals being registered as Goal. Null stays null.
    return static_cast<TrainModeGoal*>(EntityManager::Instance().GetEnity(EntityType::Goal));
}

void PlayerWall::Describe(rt::Fields<PlayerWall>& saved) {
    saved("colliderThickness", &PlayerWall::colliderThickness);
}

void PlayerWall::Start() {
    Get<rt::RigidBody>()->isContinuous = true;
    for (rt::BoxCollider* box : Owner().All<rt::BoxCollider>()) {
        box->size.z = colliderThickness;
        box->Changed();
    }
}

void Rake::Created() {
    Get<rt::Collider>()->Touched.Add(this, &Rake::OnTrigger);
}

void Rake::OnTrigger(const rt::Contact& contact) {
    rt::Log::Info("Rake trigger by:{0}", contact.other->Name());
    // While Hide is pending further touches are ignored, so the handle rises once and the two
    // seconds are not extended.
    if (contact.other->Name().find("ball") == std::string::npos || IsScheduled(&Rake::Hide)) return;
    rt::RotateTo(Owner().Child(0), {0, 0, 88}, 0.3f).SetEase(rt::Ease::OutBack);
    Schedule(&Rake::Hide, 2);
}

void Car::Describe(rt::Fields<Car>& saved) {
    saved("MoveSpeed", &Car::MoveSpeed);
    saved("maxHorDis", &Car::maxHorDis);
}

void Car::FixedUpdate() {
    const rt::Vec3 place = Place().Position();
    // The sign is set from the side the car is on rather than flipped, so a car that stays beyond
    // the limit for several steps does not turn back and forth. At z = 15.1 the speed becomes -5,
    // at z = -15.1 it becomes 5.
    if (std::abs(place.z) > maxHorDis) MoveSpeed = std::copysign(MoveSpeed, -place.z);
    Get<rt::RigidBody>()->MoveTo(place + rt::Vec3{0, 0, MoveSpeed * rt::Clock::FixedDeltaTime()},
                                 rt::Quat::Euler(0, MoveSpeed < 0 ? 180 : 0, 0));
}

void TeddyBear::Start() {
    Get<rt::RigidBody>()->SetKinematic(true);
    Get<rt::Collider>()->Touched.Add(this, &TeddyBear::OnTouched);
}

void TeddyBear::OnTouched(const rt::Contact& contact) {
    // A solid thing without "ball" in its name leaves the bear seated.
    if (!contact.other->isTrigger && contact.other->Name().find("ball") == std::string::npos) return;
    // Under a new parent he no longer moves with what he sat on.
    if (rt::Object* loose = Owner().Root().FindBelow("EnitityRoot")) Owner().SetParent(loose);   // sic
    Get<rt::RigidBody>()->SetKinematic(false);
}

}   // namespace TrainMode
