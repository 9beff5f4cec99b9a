#include "game/level/effects/TrailEffect.h"

void TrailEffect::OpenTrailEffect(Common::PlayerBoneHolder&, SkillManager::SkillID) {}
void TrailEffect::CloseTrailEffect(Common::PlayerBoneHolder&) {}
void TrailEffect::ClearAllOpendEffect() {}
void TrailEffect::OpenAutoShootTrailEffect(Common::PlayerBoneHolder&) {}
void TrailEffect::CloseAutoShootTrailEffect(Common::PlayerBoneHolder&) {}
