#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// What a team agrees on: its lines, who goes for the ball, who marks whom. Men fill it in with
/// `ThinkOffBall`.
namespace football {

/// Both lines behind which attackers are offside. Every frame.
void FindOffsideLines(State& state, const Setup& setup);

/// Every tenth frame, and after each kick.
void PlanTeam(State& state, const Setup& setup, int team);

/// Where hunters go: to the ball, or to where a pass will soon be.
Vec2 HuntedPlace(State& state, const Setup& setup, int hunters);

/// His place in the team's block.
Vec2 Home(const State& state, const Setup& setup, int man);

/// Whether he may take the ball off the man who has it: nobody loses it before he has been asked.
bool MayTackle(const State& state, const Setup& setup, int man);

/// The player answers for this man; others decide for themselves.
bool IsAsked(const State& state, const Setup& setup, int man);

/// One man without the ball: where he runs, and how. Every tenth frame.
void ThinkOffBall(State& state, const Setup& setup, int man);

/// The man whom the next question will show: he has the ball, or his foot is on its way to it. Else -1.
int NextAsked(const State& state, const Setup& setup);

/// That man will be at the ball before somebody who meets it in `frame`.
bool ComesSecond(const State& state, const Setup& setup, int man, int frame);

/// Room for that man: nobody runs into him, or along behind him where the camera will be. Every frame.
void MakeRoom(State& state, const Setup& setup, int man);

/// Bends his way round an opponent who stands in it. Every frame, after his point has been set.
void RunRound(State& state, int man);

/// Brakes a runner so that he is onside when the ball is kicked. Every frame.
void StayOnside(State& state, const Setup& setup, int man);

}   // namespace football
