/*
 * When enabled, writes either the remaining lock time, if the lost run has a lock above 0 seconds,
 * or the plain warning.
 */
#include "game/match/road/LostRunWords.h"

#include "game/foundation/GameTime.h"
#include "game/level/events/ChampionRoad.h"
#include "game/ui/texts/StringID.h"

void LostRunWords::Enabled() {
    const int lock = ChampionRoad::LockOfLostRun();
    StringID& words = *Get<StringID>();
    if (lock > 0)
        words.SetString("champion_road_give_up_lock", {PZ::Utils::FormatRemainSeconds(lock, true, false)});
    else
        words.SetString("champion_road_give_up_words");
}
