#pragma once

#include <set>

#include "game/foundation/Singleton.h"

/// Remembers the skills of the last kick, and ends their effects when play moves on.
class SkillManager : public Common::Singleton<SkillManager> {
public:
    enum class SkillID { Feint, TargetMate, ForceShoot };

    void RegisterNeedCleanSkill(SkillID skill) { needCleanSKillIds.insert(skill); }
    void TryCleanUsingSkillEffect();
    /// Also those of skills that were switched on and not kicked with.
    void EndAllEffects();

private:
    std::set<SkillID> needCleanSKillIds;   // sic
};
