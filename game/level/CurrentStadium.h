#pragma once

#include "game/gamedata/match/Stadium.h"
#include "game/level/SceneSetting.h"

/// What sets the ground apart on which the match is played, or the next one.
inline const PZ::GameData::Stadium& CurrentStadium() {
    return PZ::GameData::Stadium::Named(SceneSetting::currentStadiumName());
}
