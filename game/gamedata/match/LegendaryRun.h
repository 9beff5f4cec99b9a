#pragma once

#include "game/gamedata/career/Competition.h"

/// The legendary tournament that the save names, as his team went through it. None when none is chosen, or
/// when an update has dropped it.
namespace PZ::GameData {

const LegendaryCompetition* LegendaryRun();
/// Its next match.
const LegendaryScene* NextLegendaryScene();

}   // namespace PZ::GameData
