/*
 * Plays copies of effects and keeps finished ones for the next call. PlayUI and Play3D get an idle
 * or new copy from TakeInactive, place it while it is inactive and switch it on in Activate, which
 * files it under a new version. Update starts its confetti, counts its time down and hands it to
 * Recycle; Release does that early, by version. Idle copies wait under poolRoot, which DropIdle
 * destroys and EnsureInit makes again.
 */
#include "game/ui/effects/GameEffectPool.h"

#include <algorithm>

#include "game/foundation/MonoHelper.h"
#include "game/ui/images/UI_Confetti.h"
#include "runtime/core/Clock.h"
#include "runtime/motion/ClipPlayer.h"
#include "runtime/scene/Scene.h"

GameEffectPool::Handle GameEffectPool::PlayUI(const Effect& effect, rt::Object& parent, rt::Vec3 local,
                                              float duration, int layer) {
    if (!effect) return {};
    rt::Object& instance = TakeInactive(effect, &parent, layer);
    if (auto* box = instance.Get<rt::UiBox>())
        box->SetAnchoredPosition({local.x, local.y});
    else
        instance.Place().SetLocalPosition(local);
    return Activate(effect, instance, duration);
}

GameEffectPool::Handle GameEffectPool::Play3D(const Effect& effect, rt::Vec3 world, rt::Quat rotation,
                                              float duration, rt::Object* parent, int layer) {
    if (!effect) return {};
    rt::Object& instance = TakeInactive(effect, parent, layer);
    instance.Place().SetPositionAndRotation(world, rotation);
    return Activate(effect, instance, duration);
}

void GameEffectPool::EnsureInit() {
    if (!std::exchange(isHooked, true)) {
        Common::MonoHelper::AddUpdateListener({&life, [this] { Update(); }});
        // Those in play stay: the scene before goes when the next one has begun its effects.
        rt::Scenes::Unloaded().Add({&life, [this](const std::string&) { DropIdle(); }});
    }
    // The listeners are added once, but the root is checked on each call, since DropIdle destroys
    // it.
    if (poolRoot) return;
    poolRoot = rt::Object::Create("[GameEffectPool]");
    poolRoot->SetActive(false);
}

rt::Object& GameEffectPool::TakeInactive(const Effect& effect, rt::Object* parent, int layer) {
    EnsureInit();
    auto& idle = pools[effect];
    std::erase_if(idle, [](const rt::Ref<rt::Object>& copy) { return !copy; });
    if (idle.empty()) idle.emplace_back(effect->Copy(*poolRoot));
    rt::Object& instance = *idle.back();
    idle.pop_back();
    instance.SetActive(false);
    instance.SetName(effect->Tree().Name());
    instance.SetParent(parent, false);
    // The last loan may have changed scale and rotation, so both come from the template again;
    // position is left to PlayUI and Play3D.
    instance.Place().SetLocalScale(effect->Tree().Place().LocalScale());
    instance.Place().SetLocalRotation(effect->Tree().Place().LocalRotation());
    if (layer >= 0) instance.SetLayerBelow(layer);
    return instance;
}

GameEffectPool::Handle GameEffectPool::Activate(const Effect& effect, rt::Object& instance, float duration) {
    instance.SetActive(true);
    activeEffects.push_back({effect, instance, ++lastVersion, duration});
    return {instance, lastVersion};
}

void GameEffectPool::Update() {
    std::erase_if(activeEffects, [this](ActiveEffect& active) {
        if (!active.Instance) return true;   // it has gone with its parent
        if (!active.Ready) {
            // Under a hidden parent an effect waits here without losing time. The Update after it
            // is seen starts it and takes the first step off: 0.05 s at 0.02 s a frame leaves
            // 0.03, 0.01, then less than 0, and it goes back.
            active.Ready = active.Instance->IsActiveInScene();
            return false;
        }
        if (!std::exchange(active.Played, true))
            for (UI_Confetti* confetti : active.Instance->AllBelow<UI_Confetti>()) confetti->Play();
        if (active.RemainTime <= 0 || (active.RemainTime -= rt::Clock::DeltaTime()) > 0) return false;
        Recycle(active);
        return true;
    });
}

void GameEffectPool::Release(Handle& handle) {
    const auto active =
        std::ranges::find(activeEffects, std::exchange(handle, {}).Version, &ActiveEffect::Version);
    if (active == activeEffects.end()) return;
    Recycle(*active);
    activeEffects.erase(active);
}

void GameEffectPool::Recycle(const ActiveEffect& active) {
    if (!active.Instance) return;
    auto& idle = pools[active.Template];
    active.Instance->SetActive(false);
    // With 8 idle copies the ninth is destroyed. So is one that ends after DropIdle, unless a new
    // effect has made the root again.
    if (!poolRoot || idle.size() >= DefaultPoolMaxSize) return active.Instance->Destroy();
    active.Instance->SetParent(*poolRoot, false);
    idle.push_back(active.Instance);
}

void GameEffectPool::DropIdle() {
    pools.clear();
    if (poolRoot) std::exchange(poolRoot, {})->Destroy();
}

void GameEffectPool::Clear() {
    for (const ActiveEffect& active : std::exchange(activeEffects, {}))
        if (active.Instance) active.Instance->Destroy();
    DropIdle();
}

// Clips of 0.8 s and 1.5 s give 1.5. Confetti is asked only if no clip has a length, and the
// fallback avoids 0, which PlayUI takes as until released.
float GameEffectPool::EstimateDuration(const Effect& effect) {
    if (!effect) return 0;
    float longest = 0;
    if (const auto* player = effect->Tree().GetBelow<rt::ClipPlayer>(true))
        for (const auto& clip : player->clips) longest = std::max(longest, clip->Length());
    if (longest > 0) return longest;
    for (const UI_Confetti* confetti : effect->Tree().AllBelow<UI_Confetti>(true))
        longest = std::max(longest, confetti->Life());
    return longest > 0 ? longest : FallbackDuration;
}
