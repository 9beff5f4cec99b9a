#pragma once

#include <optional>

#include "game/gamedata/Items.h"
#include "game/level/effects/EffectID.h"
#include "game/level/effects/SkillManager.h"

namespace PZ {

/// A kick that is still to come, as far as it decides which boosts make sense.
struct ComingKick {
    // The match engine judges distance and opponents: `football/play/Questions.cpp`
    bool mayFeint = false, mayForceShot = false;

    bool isSetPiece = false;
    bool isPowerShot = false;   // the ball is charged for one
    bool hasMateInReach = false;
    bool isEasyBall = false;    // he can put all his strength into it
    float asideOfGoal = 180;    // degrees between the question's direction and the goal
    bool looksAtGoal = false;   // the player does
    float x = 0;                // of the ball; the goal stands at 55
};

/// What makes one kick better. Each is a row of `Boost.cpp`; whoever offers, sells or uses it asks that row.
struct Boost {
    int price = 0;   // medals; 0: not sold
    bool (*isOffered)(const ComingKick&) = [](const ComingKick&) { return true; };

    // While he aims
    float sector = 0;          // half its width, in degrees; 0: as without it
    float widens = 0;          // the sector, to either side
    bool aimsAtGoal = false;   // whatever was suggested
    bool picksMate = false;    // the next tap says who gets the ball

    // The kick
    bool feints = false;       // he carries the ball past his man, and never shoots
    bool forcesShot = false;   // wherever the swipe ends
    bool bendsFar = false;
    bool opensGoal = false;   // one that is closed until the level's gates are passed

    // What is seen
    std::optional<SkillManager::SkillID> skill;   // of the man
    EffectID onBall = EffectID::None;             // until the next decision
};

/// A boost that lies on the ball, by where it came from.
#define BALL_CHARGES(X) \
    X(NoCharge) X(PickedPower) X(PickedCurve) X(PowerByVideo) X(PowerByRewind) X(CurveByRewind)
NAMED_ENUM(BallCharge, BALL_CHARGES)

/// Whether it says alone what becomes of the kick: such a boost goes with no power shot.
inline bool DecidesKick(const Boost& boost) {
    return boost.feints || boost.picksMate || boost.forcesShot;
}

const Boost& BoostOf(GameData::ItemID item);
const Boost& BoostOf(BallCharge charge);

}   // namespace PZ
