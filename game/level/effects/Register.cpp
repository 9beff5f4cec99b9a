/*
 * Ties the component types of effects and ball to their names, and hands the start sequence a step
 * that brings up the skill manager.
 */
#include "game/level/effects/Register.h"

#include "game/foundation/start/StartSteps.h"
#include "game/level/effects/AboutVFXGhostTrail.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/EffectFollowTarget.h"
#include "game/level/effects/EffectTackle.h"
#include "game/level/effects/MorphAnimation.h"
#include "game/level/effects/SkillManager.h"
#include "game/level/effects/Tween_BallMark.h"

void RegisterLevelEffects() {
    rt::Register<Ball>("Ball");
    rt::Register<Tween_BallMark>("Tween_BallMark");
    rt::Register<Tween_BallMark2>("Tween_BallMark2");
    rt::Register<EffectFollowTarget>("EffectFollowTarget");
    rt::Register<EffectTackle>("EffectTackle");

    // On no template that ships, and added by no code:
    rt::Register<AboutVFXGhostTrail>("AboutVFXGhostTrail");
    rt::Register<MorphAnimation>("MorphAnimation");

    // The result is dropped: the step is there for the call of `Instance` itself.
    Common::StartSteps::Provide("SkillManager", [] { SkillManager::Instance(); });
}
