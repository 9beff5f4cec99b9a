#pragma once

#include "game/gamedata/match/MatchMode.h"

namespace PZ::GameData {

/// Whether a match has stars to take on the way. Else there is only the one for finishing, as in the first
/// matches.
bool HasStarsOnPitch(int sceneId, const MatchMode& mode = CurrentMode());

/// He was told of those, or has won a match that has some.
bool KnowsStars();
void NoteStarsTold();

}   // namespace PZ::GameData
