#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// Small things that everybody needs who plays the ball.
namespace football {

/// His foot, head or hands are on their way to the ball.
inline bool IsActing(const State& state, const Player& player) {
    return player.intent.action != Action::None && player.intent.contactFrame >= state.frame;
}

inline void Act(Player& player, Action action, int frame, Vec3 contact, Vec2 aim) {
    player.intent.action = action;
    player.intent.runsUp = false;
    player.intent.contactFrame = frame;
    player.intent.contact = contact;
    player.intent.incoming = {};
    player.intent.aim = Raise(Unit(aim, FacingDirection(player.facing)), 0);
}

/// Whatever he was about to do with the ball, he doesn't.
inline void DropTouch(Player& player) {
    player.mind.touch.kind = Touch::None;
    player.intent.action = Action::None;
}

inline Vec3 RollingSpin(Vec2 velocity, float radius) {
    return {-velocity.y / radius, velocity.x / radius, 0};
}

/// The tackler's foot is at the ball, or where he thought it would be.
void FinishTackle(State& state, const Setup& setup, int man);

}   // namespace football
