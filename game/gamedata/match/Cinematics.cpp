/*
 * Keeps the recorded goals in one shared store: their ids sorted into two lists by number, and the
 * levels that matches hand over by id.
 */
#include "game/gamedata/match/Cinematics.h"

#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"

namespace PZ::GameData {
namespace {
rt::Static<Cinematics> cinematics;
}

const Cinematics& LoadedCinematics() {
    return *cinematics;
}

void InitRandomCinematics(std::span<const int> levelIds) {
    if (!ABTest::RandomCinematics()) return;
    cinematics->SelfGoalCineList.clear();
    cinematics->OppoGoalCineList.clear();
    // Ids from 1 up are skipped. -100000 goes to `SelfGoalCineList`, while -99999 and 0 go to
    // `OppoGoalCineList`.
    for (const int id : levelIds)
        if (id < 1) (id < -99999 ? cinematics->SelfGoalCineList : cinematics->OppoGoalCineList).push_back(id);
}

void SetCineLevelById(int id, const Level& level) {
    cinematics->CineLevels[id] = level;
}

}   // namespace PZ::GameData
