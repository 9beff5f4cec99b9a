#pragma once

#include <set>

#include "game/foundation/Singleton.h"
#include "game/level/effects/EffectID.h"

/// Remembers the skills of the last kick, and ends their effects when play moves on.
class SkillManager : public Common::Singleton<SkillManager> {
public:
    enum class SkillID { Feint, TargetMate, ForceShoot };

    struct Look {
        const char* print;   // the ending of the material that he wears
        EffectID aiming = EffectID::None, kicking = EffectID::None;   // on him
        EffectID ball = EffectID::None;   // flies with it, in place of its own trail
    };
    static const Look& LookOf(SkillID skill);

    void RegisterNeedCleanSkill(SkillID skill) { needCleanSKillIds.insert(skill); }
    void TryCleanUsingSkillEffect();
    /// Also those of skills that were switched on and not kicked with.
    void EndAllEffects();

private:
    std::set<SkillID> needCleanSKillIds;   // sic
};
