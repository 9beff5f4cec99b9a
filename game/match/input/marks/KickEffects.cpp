/*
 * Passes what aiming and kicking want on to two places: effects with an id go to the one Effects
 * instance, the trail to the Ball component of the match's ball. The trail calls look that ball up
 * anew through BallOf and do nothing when there is none. Play and PlayChild need neither, for they
 * start particles below the object they are given.
 */
#include "game/match/input/marks/KickEffects.h"

#include "game/level/boosts/Boost.h"
#include "game/level/effects/Ball.h"
#include "game/level/effects/Effects.h"
#include "game/match/scene/Match.h"

namespace PZ::KickEffects {
namespace {

Ball* BallOf(Match& match) {
    return match.GetBall() ? match.GetBall()->Get<Ball>() : nullptr;
}

}   // namespace

bool IsPlaying(EffectID effect) {
    return Effects::Instance().IsPlaying(effect);
}
void Stop(EffectID effect) {
    Effects::Instance().Stop(effect);
}
void StopCharges() {
    // Charges count from 0, one for each entry of BallChargeTexts, so the size of that table
    // decides how many are stopped.
    for (int charge = 0; charge < std::ssize(BallChargeTexts); ++charge)
        Stop(BoostOf(BallCharge{charge}).onBall);
}

void Play(rt::Object& effect) {
    effect.SetActive(true);
    if (auto* particles = effect.GetBelow<rt::ParticleSystem>()) particles->Play();
}
void PlayChild(rt::Object& player, std::string_view name) {
    // Unlike Play, this switches no object on.
    const rt::Object* child = player.Find(name);
    if (auto* particles = child ? child->GetBelow<rt::ParticleSystem>(true) : nullptr) particles->Play();
}

void UpdateBallTrail(Match& match, bool isWaiting) {
    if (Ball* ball = BallOf(match)) ball->UpdateTrail(isWaiting);
}
void EnableBallTrail(Match& match, bool enable) {
    if (Ball* ball = BallOf(match)) ball->EnableTrail(enable, enable);
}
void ResetBallTrail(Match& match) {
    if (Ball* ball = BallOf(match)) ball->ResetTrail();
}
void ClearBallTrail(Match& match) {
    if (Ball* ball = BallOf(match)) ball->ClearTrail();
}
void ShowBallImpact(Match& match, rt::Vec3 ball) {
    Effects::Instance().TryAttachBallImpactVFX(match.Owner(), ball, false);
}

}   // namespace PZ::KickEffects
