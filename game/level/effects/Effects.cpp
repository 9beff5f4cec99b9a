/*
 * Copies effects from their templates, keeps one object for each `EffectID` and plays it where it
 * is wanted. `Play` and `AttachEffect` get it from `GetEffectObj`, which loads it at first use, so
 * a second call moves the same object instead of adding one. Tackle marks, barbs and sand come
 * straight from `Make` and stay outside that store, as several may show at once. `Clear` destroys
 * what `LoadEffect` made, and `ClearAllTackleMarks` the marks and barbs.
 */
#include "game/level/effects/Effects.h"

#include <numbers>

#include "game/foundation/MonoHelper.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/CurrentStadium.h"
#include "game/level/effects/EffectFollowTarget.h"
#include "game/level/effects/EffectTackle.h"
#include "game/stadium/ground/ClimateController.h"
#include "runtime/core/Random.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/effects/TrailRenderer.h"
#include "runtime/scene/Template.h"

namespace {

// Stands in the order of the enum, so that an ID serves as the index.
constexpr const char* effectNames[] = {
#define EFFECT_ID(name) #name,
    EFFECT_IDS(EFFECT_ID)
#undef EFFECT_ID
};

bool IsOnBeach() {
    return CurrentStadium().isSand;
}

EffectID ImpactEffect(bool bounce) {
    // Sand comes before the weather: on a beach the climate is not asked at all. Without a climate
    // controller the climate is `None`, and grass flies.
    if (IsOnBeach()) return bounce ? EffectID::fx_sand_big : EffectID::fx_sand_diagonal;
    using Climate = ClimateController::Climate;
    const Climate climate =
        ClimateController::Instance() ? ClimateController::TargetClimate() : Climate::None;
    if (climate == Climate::Snow) return EffectID::fx_snow_big;
    if (climate == Climate::Rain) return bounce ? EffectID::fx_water_small : EffectID::fx_water_big;
    return EffectID::VFX_grass_blade;
}

void RestartParticles(rt::ParticleSystem& system, bool loop) {
    system.loops = loop;
    system.SetTime(0);
    system.Play(false);
}

void AttachEffectObject(rt::Object& effect, rt::Object& target, bool loop, float zoom, bool autoPlay) {
    auto* follower = effect.Get<EffectFollowTarget>();
    // An effect with a follower does not become a child of the target, as its follower moves it.
    if (!follower) effect.SetParent(target, false);
    effect.Place().SetLocalPosition({});
    effect.Place().SetLocalRotation({});
    effect.Place().SetLocalScale({zoom, zoom, zoom});
    // Has to come after the local place is reset, which would undo the position that `Init` gives.
    if (follower) follower->Init(target);

    const auto systems = effect.AllBelow<rt::ParticleSystem>(true);
    // Done before the object becomes active, or systems that play on load would start by
    // themselves even when `autoPlay` is false.
    for (rt::ParticleSystem* system : systems) system->playsOnLoad = false;
    effect.SetActive(true);
    for (rt::ParticleSystem* system : systems) {
        system->loops = loop;
        if (autoPlay) RestartParticles(*system, loop);
    }
    // The effect has just jumped to its target, and an old trail would be drawn across that gap.
    for (rt::TrailRenderer* trail : effect.AllBelow<rt::TrailRenderer>()) trail->Clear();
}

void DestroyEffectObjects(std::vector<rt::Ref<rt::Object>>& objects) {
    for (const rt::Ref<rt::Object>& object : std::exchange(objects, {}))
        if (object) object->Destroy();
}

}   // namespace

std::string Effects::NameOf(EffectID id) {
    const auto number = static_cast<size_t>(id);
    return number < std::size(effectNames) ? effectNames[number] : rt::Format("{0}", id);
}

rt::Object& Effects::Root() {
    // Made at first use, and again if the object has been destroyed since.
    if (!_effectParent) {
        _effectParent = rt::Object::Create("Effects");
        _effectParent->Persist();
    }
    return *_effectParent;
}

rt::Object* Effects::Make(EffectID id, rt::Object& parent) {
    if (id == EffectID::None) return nullptr;
    const auto stored = Common::ResourcesManager::Instance().LoadPrefab(k_effect_dir + NameOf(id));
    if (!stored) return nullptr;
    rt::Object& effect = stored->Copy(parent);
    // `AttachEffect` looks for earlier effects on a target by this name.
    effect.SetName(NameOf(id));
    return &effect;
}

rt::Object* Effects::LoadEffect(EffectID id) {
    rt::Object* effect = Make(id, Root());
    if (!effect) return nullptr;
    effect->SetActive(false);
    // `Clear` destroys by this list. It also holds the objects that `_allEffects` has let go of.
    allLoadEffectGo.emplace_back(effect);
    return effect;
}

rt::Object* Effects::GetEffectObj(EffectID id) {
    // The lookup adds an empty entry for a new ID. If loading fails the entry is taken out again,
    // so the next call makes another try. An object destroyed in the meantime is loaded anew.
    rt::Ref<rt::Object>& known = _allEffects[id];
    if (!known) known = LoadEffect(id);
    if (known) return known.Get();
    _allEffects.erase(id);
    return nullptr;
}

rt::Object* Effects::Play(EffectID id, rt::Vec3 position, float scale, rt::Quat rotation, bool loop) {
    rt::Object* effect = GetEffectObj(id);
    if (!effect) return nullptr;
    // A quaternion of zeros is no rotation, so the default one takes its place.
    if (rt::Dot(rotation, rotation) == 0) rotation = {};
    effect->SetActive(true);
    effect->Place().SetPositionAndRotation(position, rotation);
    effect->Place().SetLocalScale({scale, scale, scale});   // the layers below take it from here
    for (rt::ParticleSystem* system : effect->AllBelow<rt::ParticleSystem>(true)) {
        // Turning the object is not all: the particles get the angles too, in radians, so 90
        // degrees become about 1.57.
        if (rotation != rt::Quat{})
            system->startRotation = rotation.EulerAngles() * (std::numbers::pi_v<float> / 180);
        RestartParticles(*system, loop);
    }
    return effect;
}

rt::Object* Effects::AttachEffect(EffectID id, rt::Object& target, bool loop, float particleZoom,
                                  bool needReplace, bool autoPlay, bool newEffect) {
    // Forgets the former object without destroying it. It goes on where it is, out of reach of
    // `Stop`, until `Clear`.
    if (newEffect) _allEffects.erase(id);
    rt::Object* effect = GetEffectObj(id);
    if (!effect) return nullptr;
    // Hides effects already on the target, by every name but `None`. The wanted effect may be
    // among them, so this must come before `AttachEffectObject`, which makes it active again.
    if (needReplace)
        for (const char* name : std::span(effectNames).subspan(1))
            if (rt::Object* earlier = target.FindBelow(name)) earlier->SetActive(false);
    AttachEffectObject(*effect, target, loop, particleZoom, autoPlay);
    return effect;
}

void Effects::Stop(EffectID id) {
    const auto known = _allEffects.find(id);
    if (known == _allEffects.end()) return;
    if (!known->second) {
        _allEffects.erase(known);
        return;
    }
    known->second->SetActive(false);   // stops its particles
    // Back below the root, so that it does not perish with the object it was attached to.
    known->second->SetParent(Root(), false);
}

// Restarts only what has been loaded before; it loads nothing itself.
void Effects::TryPlay(EffectID id, bool loop) {
    const auto known = _allEffects.find(id);
    if (known == _allEffects.end() || !known->second) return;
    for (rt::ParticleSystem* system : known->second->AllBelow<rt::ParticleSystem>())
        RestartParticles(*system, loop);
}

bool Effects::IsPlaying(EffectID id) const {
    const auto known = _allEffects.find(id);
    if (known == _allEffects.end() || !known->second) return false;
    const auto* system = known->second->GetBelow<rt::ParticleSystem>(true);
    return system && system->IsPlaying();
}

void Effects::AttachAutoShootEffect(rt::Object& target) {
    // Has an object of its own outside `_allEffects`, so attaching the same ID to somebody else
    // does not take it away from this target.
    if (!autoShootEffect) autoShootEffect = LoadEffect(EffectID::VFX_figure_red);
    if (autoShootEffect) AttachEffectObject(*autoShootEffect, target, true, 1, true);
}

void Effects::DetachAutoShootEffect() {
    if (autoShootEffect) autoShootEffect->SetActive(false);
}

void Effects::TryAttachBallImpactVFX(rt::Object& match, rt::Vec3 ballPosition, bool bounce) {
    // From a height of 0.2 upwards the ball touches nothing. The effect lies at 0.01, just above
    // the ground, whatever the height of the ball.
    if (!(ballPosition.y < 0.2f)) return;
    if (rt::Object* effect = AttachEffect(ImpactEffect(bounce), match))
        effect->Place().SetPosition({ballPosition.x, 0.01f, ballPosition.z});
}

void Effects::TryAttachTackleEffect(rt::Object& match, rt::Object& target, int frame) {
    if (IsOnBeach()) return;
    rt::Object* mark = Make(EffectID::VFX_tackle_mark2, match);
    if (!mark) return;
    mark->GetOrAdd<EffectTackle>().Init(target, frame);
    tackleMarks.emplace_back(mark);
}

void Effects::TryAttachBarbEffect(rt::Object& target) {
    rt::Object* barb = target.Find("barb");
    // A barb that still shows is left alone, so its running delay is not joined by a second one
    // that would hide it too early.
    if (barb && barb->IsActive()) return;
    if (!barb) {
        barb = Make(EffectID::fx_sand_barb, target);
        if (!barb) return;
        barb->SetName("barb");
        barbMarks.emplace_back(barb);
    }
    barb->SetActive(true);
    // Hidden and not destroyed: the next call finds it by name and shows it again.
    Common::MonoHelper::StartCoroutine(Common::MonoHelper::delaySetActive(barb, 2, false));
}

void Effects::TryAttachSandEffect(rt::Object& target) {
    rt::Object* sand = target.Find("effectSand");
    if (!sand) {   // only those who play on a beach ever need one
        sand = Make(EffectID::fx_sand_small, target);
        if (sand) sand->SetName("effectSand");
    }
    auto* system = sand ? sand->Get<rt::ParticleSystem>() : nullptr;
    // A puff that still plays runs to its end. A new one gets a random turn about y, so that they
    // do not all look alike.
    if (!system || system->IsPlaying()) return;
    const rt::Vec3 angles = sand->Place().LocalEuler();
    sand->Place().SetLocalEuler({angles.x, float(rt::Random::ForLooks().Int(0, 360)), angles.z});
    system->Play();
}

void Effects::ClearAllTackleMarks() {
    DestroyEffectObjects(tackleMarks);
    DestroyEffectObjects(barbMarks);
}

void Effects::TakeBackTackleMarks(int frame) {
    // Going back to frame 100 keeps a mark begun at 80 and destroys one begun at 120. Entries
    // whose object is already gone drop out as well. Barbs are not touched.
    std::erase_if(tackleMarks, [frame](const rt::Ref<rt::Object>& mark) {
        const bool stays = mark && mark->Get<EffectTackle>()->GoBack(frame);
        if (mark && !stays) mark->Destroy();
        return !stays;
    });
}

void Effects::Clear() {
    DestroyEffectObjects(allLoadEffectGo);
    // The objects in this map and `autoShootEffect` all came through `LoadEffect`, so the list
    // above has already covered them and only the references are left to drop.
    _allEffects.clear();
    autoShootEffect = nullptr;
}
