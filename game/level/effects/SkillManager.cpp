/*
 * Holds the look of each skill and ends what the registered skills have left behind. Cleaning
 * stops their effects by id, gives the ball its own trail back where a skill had replaced it, and
 * last takes the prints off the listed players.
 */
#include "game/level/effects/SkillManager.h"

#include "game/level/RunningMatch.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/Effects.h"
#include "game/level/effects/TrailEffect.h"

const SkillManager::Look& SkillManager::LookOf(SkillID skill) {
    static constexpr Look looks[] = {
        {.print = "", .kicking = EffectID::VFX_figure_tail_blue},
        {.print = "_green", .kicking = EffectID::VFX_figure_tail_green},
        {.print = "_fire", .aiming = EffectID::VFX_figure_red, .ball = EffectID::real_fire_ball},
    };
    // The rows are picked by the number of the skill, so they must stand in the order of
    // `SkillID`.
    return looks[static_cast<size_t>(skill)];
}

void SkillManager::TryCleanUsingSkillEffect() {
    // Emptied at once, so a second call finds nothing and returns.
    const std::set<SkillID> used = std::exchange(needCleanSKillIds, {});
    if (used.empty()) return;
    Effects& effects = Effects::Instance();
    for (const SkillID skill : used) {
        const Look& look = LookOf(skill);
        for (const EffectID id : {look.aiming, look.kicking, look.ball}) effects.Stop(id);
        if (look.ball == EffectID::None) continue;
        effects.Stop(EffectID::VFX_grass_blade);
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
