#pragma once

#include <map>
#include <memory>
#include <vector>

#include "game/foundation/Singleton.h"
#include "runtime/scene/Template.h"

/// Lends out copies of effect templates: confetti and a clip. One begins in the frame after it is
/// first seen, and comes back when its time is over or it is released.
class GameEffectPool : public Common::Singleton<GameEffectPool> {
public:
    static constexpr size_t DefaultPoolMaxSize = 8;   // idle copies of one template
    static constexpr float FallbackDuration = 1;
    using Effect = std::shared_ptr<rt::Template>;

    /// Of one loan: it never frees the next one of the same copy.
    struct Handle {
        rt::Ref<rt::Object> Instance;
        int Version = 0;
    };

    /// `duration` 0: until it is released. A `layer` below 0 leaves the template's. No template, no effect.
    Handle PlayUI(const Effect& effect, rt::Object& parent, rt::Vec3 local = {}, float duration = 0,
                  int layer = -1);
    Handle Play3D(const Effect& effect, rt::Vec3 world, rt::Quat rotation, float duration,
                  rt::Object* parent = nullptr, int layer = -1);
    /// For as long as it needs.
    Handle PlayOnce(const Effect& effect, rt::Object& parent, rt::Vec3 local = {}) {
        return PlayUI(effect, parent, local, EstimateDuration(effect));
    }
    /// Empties the handle.
    void Release(Handle& handle);
    void Clear();
    static float EstimateDuration(const Effect& effect);

private:
    struct ActiveEffect {
        Effect Template;
        rt::Ref<rt::Object> Instance;
        int Version = 0;
        float RemainTime = 0;
        bool Ready = false, Played = false;
    };

    void EnsureInit();
    rt::Object& TakeInactive(const Effect& effect, rt::Object* parent, int layer);
    Handle Activate(const Effect& effect, rt::Object& instance, float duration);
    void Update();
    void Recycle(const ActiveEffect& active);
    void DropIdle();

    std::map<Effect, std::vector<rt::Ref<rt::Object>>> pools;
    std::vector<ActiveEffect> activeEffects;
    rt::Ref<rt::Object> poolRoot;
    rt::Referable life;   // of its listeners
    int lastVersion = 0;
    bool isHooked = false;
};
