#pragma once

#include <vector>

#include "game/level/effects/SkillManager.h"

namespace Common {
class PlayerBoneHolder;
}

/// Prints a player who uses a skill in that skill's ink, and gives him his own look back.
class TrailEffect : public Common::Singleton<TrailEffect> {
public:
    /// Nothing when he wears one already.
    void OpenTrailEffect(Common::PlayerBoneHolder& player, SkillManager::SkillID skill);
    void CloseTrailEffect(Common::PlayerBoneHolder& player);
    void ClearAllOpendEffect();   // sic

    // The hero's automatic shot outlasts the kicks before it, so it is not listed.
    void OpenAutoShootTrailEffect(Common::PlayerBoneHolder& player);
    void CloseAutoShootTrailEffect(Common::PlayerBoneHolder& player);

private:
    std::vector<rt::Ref<rt::Object>> openedTrails;
};
