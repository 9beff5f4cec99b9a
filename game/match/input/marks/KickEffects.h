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

// The shot buffs. While its effect plays on the ball, a buff changes the kick.
constexpr EffectID Power = EffectID::fx_power_buff;
constexpr EffectID Curve = EffectID::fx_curve_buff;     // also forces a shot
constexpr EffectID Curve2 = EffectID::fx_curve_buff2;   // only bends
bool IsPlaying(EffectID effect);
bool IsAnyShotBuffPlaying();
bool HasShotBuff();   // loaded, playing or not
void StopShotBuffs();
void Loop(EffectID effect);
void Stop(EffectID effect);

void Play(rt::Object& effect);
void PlayChild(rt::Object& player, std::string_view name);
void StopChild(rt::Object& player, std::string_view name);

void UpdateBallTrail(Match& match, bool isWaiting);
void EnableBallTrail(Match& match, bool enable);
void ResetBallTrail(Match& match);
void ClearBallTrail(Match& match);
void ShowBallImpact(Match& match, rt::Vec3 ball);

}   // namespace KickEffects
}   // namespace PZ
