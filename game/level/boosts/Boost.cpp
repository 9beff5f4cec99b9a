/*
 * Describes each boost as a constant row and finds it by its enum value. A row names only what
 * differs from the defaults in Boost, so one without isOffered is offered for any kick. The two
 * tables are generated from the same lists as the names, so each row must be called exactly as its
 * list entry.
 */
#include "game/level/boosts/Boost.h"

namespace PZ {
namespace {

using Skill = SkillManager::SkillID;

// ---- Items, which the player holds or buys. Named as in `ITEM_IDS` ----

constexpr Boost Feint{
    .price = 25,
    .isOffered = [](const ComingKick& kick) { return kick.mayFeint && !kick.isSetPiece; },
    .sector = 180,
    .feints = true,
    .skill = Skill::Feint,
};
constexpr Boost TargetMate{
    .price = 15,
    .isOffered = [](const ComingKick& kick) { return kick.hasMateInReach; },
    .picksMate = true,
    .skill = Skill::TargetMate,
};
// The limit of 60 degrees is included. A kick whose angle was never filled in keeps 180 and is
// refused.
constexpr Boost ForceShoot{
    .price = 30,
    .isOffered = [](const ComingKick& kick) { return kick.mayForceShot && kick.asideOfGoal <= 60; },
    .aimsAtGoal = true,
    .forcesShot = true,
    .skill = Skill::ForceShoot,
};
// It adds 15 degrees to either side, 30 in all.
constexpr Boost Sight{
    .price = 10,
    .widens = 15,
};

// ---- What the ball is charged with. Named as in `BALL_CHARGES` ----

constexpr Boost NoCharge;
// With the goal at 55, an x above 25 means less than 30 from it along the pitch.
constexpr Boost PickedPower{
    .isOffered = [](const ComingKick& kick) { return kick.isEasyBall && kick.x > 25; },
    .aimsAtGoal = true,
    .forcesShot = true,
    .opensGoal = true,
    .onBall = EffectID::fx_power_buff,
};
constexpr Boost PickedCurve{
    .bendsFar = true,
    .onBall = EffectID::fx_curve_buff2,
};
// Stricter than ForceShoot: at most 40 degrees aside instead of 60, and the player must look at
// the goal. The sector of 60 opens 120 degrees in all.
constexpr Boost PowerByVideo{
    .isOffered =
        [](const ComingKick& kick) {
            return kick.mayForceShot && kick.asideOfGoal <= 40 && kick.looksAtGoal;
        },
    .sector = 60,
    .aimsAtGoal = true,
    .forcesShot = true,
    .bendsFar = true,
    .onBall = EffectID::fx_curve_buff,
};
// Whether a rewind comes with one of these is drawn: `IsNewShootRewind`.
constexpr Boost PowerByRewind{
    .aimsAtGoal = true,
    .forcesShot = true,
    .opensGoal = true,
    .onBall = EffectID::fx_power_buff,
};
constexpr Boost CurveByRewind{
    .aimsAtGoal = true,
    .forcesShot = true,
    .bendsFar = true,
    .onBall = EffectID::fx_curve_buff,
};

// Turns each name of a list into the address of its row, so a listed name without a row does not
// compile.
#define ROW(name) &name,
constexpr const Boost* items[] = {ITEM_IDS(ROW)};
constexpr const Boost* charges[] = {BALL_CHARGES(ROW)};
#undef ROW

}   // namespace

const Boost& BoostOf(GameData::ItemID item) {
    // The index is not checked, so the value must be one of the list. The rows are constants of
    // the program, so the reference stays valid.
    return *items[static_cast<size_t>(item)];
}

const Boost& BoostOf(BallCharge charge) {
    return *charges[static_cast<size_t>(charge)];
}

}   // namespace PZ
