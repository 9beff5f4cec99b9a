#pragma once

#include "game/avatar/Figures.h"
#include "game/level/StadiumLook.h"

/// Eleven a side and three officials, in the match engine's order.
void AddWatchTeams(Figures& men);
StadiumLook WatchStadium();
