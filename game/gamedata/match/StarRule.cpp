#include "game/gamedata/match/StarRule.h"

#include "game/gamedata/match/MatchKind.h"
#include "game/remoteconfig/ABTest.h"

bool PZ::GameData::HasStarsOnPitch(int sceneId, const MatchMode& mode) {
    const bool isNewbie =
        !mode.DailyChallenge && !IsFormalMatch(sceneId, mode) && !IsTrainingStar(sceneId, mode);
    return (isNewbie ? ABTest::NewbieStarRule() : ABTest::SimpleStarRule()) !=
           ABTest::SimpleStar::SingleOnComplete;
}
