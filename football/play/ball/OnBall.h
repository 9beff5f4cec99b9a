#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// Men at the ball. Each touch is planned some frames ahead, so that the body can get there; it happens when
/// World reports the contact.
namespace football {

/// The man on the ball, every frame: touch by touch into the best direction.
void CarryBall(State& state, const Setup& setup, int man);

/// Goes to play a ball that nobody has. Every frame.
void GoForBall(State& state, const Setup& setup, int man);

/// Starts a tackle when the ball is near enough. Every frame, for hunters.
void TryTackle(State& state, const Setup& setup, int man);

/// When his foot can be at the ball for a kick in that direction.
int KickFrame(State& state, const Setup& setup, int man, Vec2 aim);

/// The mate on whom the aim of a pass lies on the screen, and who gets it in his run; else -1. Only if it is
/// all but on his body, or a ball into the space before him would go to his feet. Who stands at the ball
/// himself only hides what lies behind him.
int MateUnder(const State& state, const Reply& reply, int man);

/// Prepares the kick for an answer, the player's or his own.
void PrepareKick(State& state, const Setup& setup, int man, const Reply& reply);

/// Foot, head or hands are at the ball: does what he had in mind.
void PlayTouch(State& state, const Setup& setup, int man);

/// He has the ball under control from now on.
void TakeOver(State& state, const Setup& setup, int man);

/// Sends the ball on its way and tells the game who touched it.
void TouchBall(State& state, const Setup& setup, int man, Vec3 velocity, Vec3 spin);

/// The pass or shot itself, with the player's error.
void Strike(State& state, const Setup& setup, int man, const Reply& reply);

/// A touch that lets the ball roll to where he will be in some seconds. At a run he can neither stop nor turn
/// sharply, so the ball goes along with him.
void PushAhead(State& state, const Setup& setup, int man, Vec2 heading, float pace, float seconds = 0.42f);

/// The same at full speed, and round the man whom he beats.
void SprintPast(State& state, const Setup& setup, int man, Vec2 heading, float seconds);

/// The opponent whom he would go past on that way, rather ahead than beside or behind; -1 if nobody is near.
int ManToBeat(const State& state, const Setup& setup, int man, Vec2 heading);

/// Past that opponent with the ball, and on for some metres.
void DribblePast(State& state, const Setup& setup, int man, Vec2 heading, int rival);

/// The kick that a man would choose for himself.
Reply OwnChoice(State& state, const Setup& setup, int man);

/// A man whom the player does not answer for passes, shoots or clears when he thinks it is time.
void DecideAlone(State& state, const Setup& setup, int man);

}   // namespace football
