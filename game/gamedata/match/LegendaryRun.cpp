/*
 * Finds the legendary tournament that the save points to, and the match that is up next in it;
 * both are looked up afresh at each call and can be null.
 */
#include "game/gamedata/match/LegendaryRun.h"

#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/LocalDataBase.h"

namespace PZ::GameData {

const LegendaryCompetition* LegendaryRun() {
    const LegendarySeason* season = GetLegendarySeasonById(LocalDataBase::LegendarySeasonId());
    return season ? GetLegendaryCompetition(season->CompId, LocalDataBase::LegendaryMatchClubId()) : nullptr;
}

const LegendaryScene* NextLegendaryScene() {
    const LegendaryCompetition* run = LegendaryRun();
    const int index = LocalDataBase::LegendaryMatchIndex();
    return run && index >= 0 && index < std::ssize(run->Schedules) ? &run->Schedules[index] : nullptr;
}

}   // namespace PZ::GameData
