#pragma once

#include <string_view>

#include "game/level/effects/EffectID.h"
#include "runtime/math/Vec.h"

namespace rt {
class Object;
}

namespace PZ {

class Match;

/// What aiming and kicking switch on ball and players. A model that lacks the part is left as it is.
namespace KickEffects {

bool IsPlaying(EffectID effect);
void Stop(EffectID effect);
void StopCharges();   // what the ball shows of its boost

void Play(rt::Object& effect);
void PlayChild(rt::Object& player, std::string_view name);

void UpdateBallTrail(Match& match, bool isWaiting);
void EnableBallTrail(Match& match, bool enable);
void ResetBallTrail(Match& match);
void ClearBallTrail(Match& match);
void ShowBallImpact(Match& match, rt::Vec3 ball);

}   // namespace KickEffects
}   // namespace PZ
