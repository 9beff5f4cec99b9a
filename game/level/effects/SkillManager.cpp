#include "game/level/effects/SkillManager.h"

#include "game/level/RunningMatch.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/Effects.h"
#include "game/level/effects/TrailEffect.h"

void SkillManager::TryCleanUsingSkillEffect() {
    const std::set<SkillID> used = std::exchange(needCleanSKillIds, {});
    if (used.empty()) return;
    Effects& effects = Effects::Instance();
    if (used.contains(SkillID::Feint)) effects.Stop(EffectID::VFX_figure_tail_blue);
    if (used.contains(SkillID::TargetMate)) effects.Stop(EffectID::VFX_figure_tail_green);
    if (used.contains(SkillID::ForceShoot)) {
        for (const EffectID id :
             {EffectID::real_fire_ball, EffectID::VFX_figure_red, EffectID::VFX_grass_blade})
            effects.Stop(id);
        const PZ::RunningMatch* match = PZ::RunningMatch::Current();
        if (Ball* ball = match && match->GetBall() ? match->GetBall()->Get<Ball>() : nullptr)
            ball->EnableTrail(true, false);
    }
    TrailEffect::Instance().ClearAllOpendEffect();
}

void SkillManager::EndAllEffects() {
    needCleanSKillIds = {SkillID::Feint, SkillID::TargetMate, SkillID::ForceShoot};
    TryCleanUsingSkillEffect();
}
