/*
 * Decides which star rule holds for a match and remembers whether the player has been told of
 * stars.
 */
#include "game/gamedata/match/StarRule.h"

#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"

static constexpr const char* toldOfStars = "told_of_stars";   // key of the save

bool PZ::GameData::HasStarsOnPitch(int sceneId, const MatchMode& mode) {
    // A match that is none of these three follows the newbie setting; the others follow the simple
    // one.
    const bool isNewbie =
        !mode.DailyChallenge && !IsFormalMatch(sceneId, mode) && !IsTrainingStar(sceneId, mode);
    return (isNewbie ? ABTest::NewbieStarRule() : ABTest::SimpleStarRule()) !=
           ABTest::SimpleStar::SingleOnComplete;
}

bool PZ::GameData::KnowsStars() {
    return EasySave::GetInt(toldOfStars, 0) == 1 || Utils::HasWonWithStars();
}

void PZ::GameData::NoteStarsTold() {
    EasySave::SetInt(toldOfStars, 1);
}
