#pragma once

/// What the controller tells analytics about an attempt.
namespace PZ::MatchReports {

/// The scene as events name it: every mode has numbers of its own.
int SceneCode();

void Start();
void Fail();
void Win(int stars);
/// The first win of a career scene; three of them are told.
void Milestone(int sceneId);
/// Adds the seconds of play since the last call to the save.
void CountTimeSpent();

}   // namespace PZ::MatchReports
