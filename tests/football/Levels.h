#pragma once

#include <string>

#include "football/bodies/Motions.h"
#include "game/protocol/game.pb.h"

/// What the game would send: a small level, requests, answers.
namespace football {

/// The motions that ship, from their source.
Motions TestMotions();

/// So many men on each side; team 0 has the ball 25 m from the goal.
EngineMessages::MatchConfig TestLevel(int men);

std::string RequestFrames(int count, bool stop = false);
EngineMessages::PzInput ShotAt(Vec3 aim);

}   // namespace football
