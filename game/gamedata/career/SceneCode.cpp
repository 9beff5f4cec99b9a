/*
 * Reduces the current match to one number, testing the special modes in a fixed order so that the
 * first that applies decides.
 */
#include "game/gamedata/career/SceneCode.h"

#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"

namespace PZ {

int SceneCode() {
    const auto& context = GameDataEffective::Now();
    if (context.IsLegendaryMatch) return 1000;
    if (context.DailyChallenge) return 9999;
    if (context.InInstance) {
        const int chapter = context.Scene->SeasonId;
        // Chapter 2 with a stored progress of 5 gives 20205, without one 20201.
        return 20000 + chapter * 100 +
               EasySave::GetInt(saveKey::championRoadProgress + std::to_string(chapter), 1);
    }
    if (context.InPvP) return 30000;
    return context.MatchSceneId + (context.Minigame ? 40000 : 0);
}

}   // namespace PZ
