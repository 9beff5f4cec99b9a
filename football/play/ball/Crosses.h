#pragma once

#include "football/play/Sense.h"

/// High balls before the goal: who wins them, and how they are finished.
namespace football {

/// When a man of each team can be at a cross in the same moment, one of them will get it: decided once, so
/// that the other one jumps beside the ball. After the teams have chosen who goes for it.
void SettleAirDuel(State& state, const Setup& setup);

/// Every frame, for a man who goes for the ball. False unless he is the one who will not get it.
bool LoseAirDuel(State& state, const Setup& setup, int man);

/// Whether he goes for the goal with that ball instead of controlling it.
bool FinishesFirstTime(const State& state, const Setup& setup, int man, Vec3 ball);

/// Frames before the contact in which he makes up his mind to throw himself at a ball.
constexpr int AcrobatNotice = 80;

/// Begins a diving header or a bicycle kick in place of that header, if the ball invites one.
bool TryAcrobatics(State& state, const Setup& setup, int man, const Meeting& header);

}   // namespace football
