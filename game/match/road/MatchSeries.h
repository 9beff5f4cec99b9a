#pragma once

#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"

namespace PZ {

/// After a win: the next match of the chapter or of the minigame follows at once.
inline bool SeriesGoesOn() {
    const GameDataEffective& match = GameDataEffective::Now();
    if (match.InInstance) return !match.IsLastInstance();
    return match.Minigame &&
           EasySave::GetInt(saveKey::minigameProgress, 0) < std::ssize(GameData::GetMinigameScenes());
}

}   // namespace PZ
