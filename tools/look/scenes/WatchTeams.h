#pragma once

#include "game/avatar/Figures.h"
#include "game/stadium/StadiumLook.h"

namespace EngineMessages {
class MatchConfig;
}

/// As many a side as play, and three officials, in the match engine's order.
void AddWatchTeams(Figures& men, const EngineMessages::MatchConfig& config);
/// What the field players of a side wear.
const Kit& WatchKit(int team);
StadiumLook WatchStadium();
