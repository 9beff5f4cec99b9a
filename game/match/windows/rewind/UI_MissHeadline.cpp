/*
 * Chooses the headline for a lost level once, at Start: a string key by the kind of failure, then
 * the miss's own words over it where there are some. Without a match or its driver the label keeps
 * what it had.
 */
#include "game/match/windows/rewind/UI_MissHeadline.h"

#include "game/gamedata/GameData.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringLoader.h"

static const char* HeadlineOf(const PZ::Miss& miss) {
    using enum PZ::MatchFailType;
    // Comes before the kinds, since in such a level each failure reads as conceded.
    if (PZ::MatchLevels::SavePenaltyLevel()) return "miss_conceded";
    switch (miss.FailType) {
        case OUT:
            return miss.FailObjId == PZ::Miss::theShot ? "miss_wide" : "miss_out";
        case TACKLE:
            return "miss_stopped";
        case OFFSIDE:
            return "miss_offside";
        case OBSTACLES:
            return "miss_blocked";
        default:
            return "miss_any";
    }
}

/// In the commentator's words, so that a miss has one name.
void UI_MissHeadline::Start() {
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !match->remoteMatch) return;
    const PZ::Miss& miss = match->remoteMatch->miss;
    Get<StringID>()->SetString(HeadlineOf(miss));
    // Must follow SetString, as both write to the same label.
    if (!miss.words.empty() && !PZ::MatchLevels::SavePenaltyLevel())
        Get<rt::UiText>()->SetText(PZ::GameData::GetString(miss.words));
}
