/*
 * Reads and writes the career's progress and the club chosen for each season. Progress is stored
 * as given and capped when read through Progress, while RawProgress skips the cap. Club choices
 * form a list by season, filled up with 0 where a season was passed over.
 */
#include "game/net/save/GameProgress.h"

#include <algorithm>

#include "game/net/save/CareerTables.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveViews.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

SAVED_NUMBER(GameProgress, int, SeasonID, season_id)
SAVED_NUMBER(GameProgress, int, Medal, medal)
SAVED_NUMBER(GameProgress, int, LevelChestRewarded, level_chest_rewarded)
SAVED_NUMBER(GameProgress, int, NationalCompetitionRand, national_competition_rand)
SAVED_NUMBER(GameProgress, bool, NationalCompetitionRandReset, national_competition_rand_reset)
SAVED_TEXT(GameProgress, LocalizedClubId, localizedclubid)

int GameProgress::Progress() {
    // With 120 stored and a cap of 100 this gives 100; the 120 stays and shows again once the cap
    // rises.
    return std::min(PZ::ABTest::MaxSceneId(), RawProgress());
}

void GameProgress::SetProgress(int scene) {
    MarkDirty(scene == Data().progress());
    Data().set_progress(scene);
}

int GameProgress::RawProgress() {
    // Scenes count from 1, so a fresh save's 0 is raised by the first read.
    if (Data().progress() < 1) Data().set_progress(1);
    return Data().progress();
}

namespace {

// Seasons 0 and 1 share the first place
int Slot(int season) {
    return std::max(season - 1, 0);
}

}   // namespace

int GameProgress::GetClubChoice(int season) {
    const auto& choices = Data().club_choices();
    return Slot(season) < choices.size() ? choices[Slot(season)] : 0;
}

void GameProgress::SetClubChoice(ClubChoice choice, SeasonId season) {
    auto& choices = *Data().mutable_club_choices();
    const int slot = Slot(static_cast<int>(season));
    const int value = static_cast<int>(choice);
    // Compared before the list grows: afterwards a first choice of 0 would look as if it had been
    // there.
    MarkDirty(slot < choices.size() && choices[slot] == value);
    while (choices.size() <= slot) choices.Add(0);
    choices[slot] = value;
}

bool GameProgress::HasChosenSeasonClub(int season) {
    // Counts entries, not values: after a choice for season 3 in an empty list, 1 to 3 answer yes
    // and 4 no.
    return Data().club_choices_size() >= season;
}

bool GameProgress::NeedEnterName() {
    const auto& isFormalMatch = CareerTables::Current().isFormalMatch;
    // The function is empty until the tables are supplied, and calling it then would throw.
    return !PlayerSetting::HeroNameInputted() && isFormalMatch && isFormalMatch(Progress());
}
