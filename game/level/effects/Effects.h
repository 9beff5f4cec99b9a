#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/level/effects/EffectID.h"

/// Loads, places, plays and stops the particle effects of a match and of some menus.
///
/// There is one object for each id, used again and again; idle ones are parked, inactive, under a persistent
/// root. So attaching an id to a second target moves it there. What is attached dies with its target and is
/// loaded anew. Without its template an effect is none, and nothing happens.
class Effects : public Common::Singleton<Effects> {
public:
    static constexpr const char* k_effect_dir = "Assets/GameData/Effects/";
    static std::string NameOf(EffectID id);   // its number when it has no name

    /// At a place in the world. A rotation of all zeros is none.
    rt::Object* Play(EffectID id, rt::Vec3 position, float scale = 1, rt::Quat rotation = {},
                     bool loop = false);
    /// `needReplace` hides the effects that the target has already; `newEffect` leaves the last object of
    /// this id where it is and makes another.
    rt::Object* AttachEffect(EffectID id, rt::Object& target, bool loop = false, float particleZoom = 1,
                             bool needReplace = false, bool autoPlay = true, bool newEffect = false);
    void Stop(EffectID id);
    void TryPlay(EffectID id, bool loop);   // again, where it is; only one that is loaded

    bool IsPlaying(EffectID id) const;
    bool HasEffectObj(EffectID id) const { return _allEffects.contains(id); }
    rt::Object* GetEffectObj(EffectID id);   // loads it when needed

    /// An aura of its own, so that the same effect can show at a shot meanwhile.
    void AttachAutoShootEffect(rt::Object& target);
    void DetachAutoShootEffect();

    // On the pitch. `match` is the object that they hang under.
    void TryAttachBallImpactVFX(rt::Object& match, rt::Vec3 ballPosition, bool bounce);
    void TryAttachTackleEffect(rt::Object& match, rt::Object& target, int frame);
    void TryAttachBarbEffect(rt::Object& target);
    void TryAttachSandEffect(rt::Object& target);
    void ClearAllTackleMarks();
    /// Those that were not there yet in that frame.
    void TakeBackTackleMarks(int frame);

    /// Destroys everything that was loaded by id.
    void Clear();

private:
    rt::Object& Root();
    rt::Object* Make(EffectID id, rt::Object& parent);
    rt::Object* LoadEffect(EffectID id);

    rt::Ref<rt::Object> _effectParent;
    std::map<EffectID, rt::Ref<rt::Object>> _allEffects;
    std::vector<rt::Ref<rt::Object>> allLoadEffectGo;
    rt::Ref<rt::Object> autoShootEffect;
    std::vector<rt::Ref<rt::Object>> tackleMarks, barbMarks;
};
