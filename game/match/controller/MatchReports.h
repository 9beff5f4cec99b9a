#pragma once

#include "game/gamedata/career/SceneCode.h"

/// What the controller tells analytics about an attempt.
namespace PZ::MatchReports {

using PZ::SceneCode;

void Start();
void Fail();
void Win(int stars);
/// The first win of a career scene; three of them are told.
void Milestone(int sceneId);
/// Adds the seconds of play since the last call to the save.
void CountTimeSpent();

}   // namespace PZ::MatchReports
