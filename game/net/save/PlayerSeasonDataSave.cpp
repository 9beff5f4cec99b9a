/*
 * Keeps what is remembered of each season in maps by season number, inside the synced part of the
 * save. Access to these maps goes through Seasons(), which first completes a record that lacks
 * them. The current season is not stored but worked out from the next scene and the career tables.
 * For that season the hero's outfit comes from the live save, for others from the snapshot taken
 * for them.
 */
#include "game/net/save/PlayerSeasonDataSave.h"

#include <algorithm>

#include "game/net/save/CareerTables.h"
#include "game/net/save/SaveViews.h"
#include "game/protocol/message.pb.h"

namespace {

/// 0 while the tables are not loaded.
int CurrentSeason() {
    const auto& seasonOfScene = CareerTables::Current().seasonOfScene;
    return seasonOfScene ? seasonOfScene(GameProgress::Progress()) : 0;
}

// Uses find so that reading adds no entry. A missing season and a stored 0 look alike here;
// HasChosenNationNumberInSeason asks the map itself to tell them apart.
template <class Map>
int Get(const Map& map, int season) {
    const auto found = map.find(season);
    return found == map.end() ? 0 : found->second;
}

/// A save from before there were records: its stars are spread evenly over the seasons played.
void FillPastSeasons(Srv::SeasonPlayerData& seasons, const Srv::SyncData& save, int current) {
    // Needs `current` of at least 2, or this divides by zero; Seasons() sees to that. Totals are
    // cumulative: 100 stars in season 4 give 33 for each season, stored as 33, 66 and 99, with the
    // remainder dropped.
    const int perSeason = SyncIntData::GetInt(Srv::hero_star_collection) / (current - 1);
    // Stops before the current season, which is not over. The past ones get no club choice and the
    // outfit worn now.
    for (int season = 1; season < current; ++season) {
        (*seasons.mutable_season_stars())[season] = season * perSeason;
        (*seasons.mutable_season_clubchoice())[season] = 0;
        *(*seasons.mutable_season_avatardata())[season].mutable_avatar() = save.avatarconfig();
    }
}

}   // namespace

/// Looks at every call, because the record may have been replaced by one without these parts.
Srv::SeasonPlayerData& PlayerSeasonDataSave::Seasons() {
    if (!Data().has_season_player_data())
        (*Data().mutable_season_player_data()->mutable_season_clubchoice())[1] = 0;
    Srv::SeasonPlayerData& seasons = *Data().mutable_season_player_data();
    // The stars of season 1 are the sign that the record is complete, so the filling happens once.
    if (seasons.season_stars().contains(1)) return seasons;
    // While the tables are not loaded this is 0: neither branch below applies, and a later call
    // tries again.
    const int current = CurrentSeason();
    if (current == 1) (*seasons.mutable_season_stars())[1] = 0;
    if (current > 1) FillPastSeasons(seasons, Data(), current);
    return seasons;
}

void PlayerSeasonDataSave::RecordSeasonStar(int season, int total) {
    (*Seasons().mutable_season_stars())[season] = total;
}

int PlayerSeasonDataSave::GetSeasonClubChoice(int season) {
    return Get(Seasons().season_clubchoice(), season);
}
void PlayerSeasonDataSave::RecordSeasonClubChoice(SeasonId season, ClubChoice choice) {
    (*Seasons().mutable_season_clubchoice())[static_cast<int>(season)] = static_cast<int>(choice);
}

int PlayerSeasonDataSave::GetStayedSeason(int season) {
    return Get(Seasons().stayed_season_record(), season);
}
void PlayerSeasonDataSave::RecordStayedSeason(int season, int stayedSeason) {
    (*Seasons().mutable_stayed_season_record())[season] = stayedSeason;
}

bool PlayerSeasonDataSave::GetAvatarDataBySeason(int season, Srv::AvatarData& worn) {
    // The running season is answered from what the hero wears now, even if a snapshot of it
    // exists.
    if (season == CurrentSeason()) {
        *worn.mutable_avatar() = Data().avatarconfig();
        return true;
    }
    const auto& snapshots = Seasons().season_avatardata();
    const auto found = snapshots.find(season);
    // `worn` stays untouched when the answer is false.
    if (found != snapshots.end()) worn = found->second;
    return found != snapshots.end();
}
void PlayerSeasonDataSave::RecordSeasonAvatar(int season, const Srv::AvatarData& worn) {
    (*Seasons().mutable_season_avatardata())[season] = worn;
}

int PlayerSeasonDataSave::GetNationNumberInSeason(int season) {
    return Get(Seasons().season_nationnumberchoice(), season);
}
void PlayerSeasonDataSave::SetNationNumberInSeason(int season, int number) {
    (*Seasons().mutable_season_nationnumberchoice())[season] = number;
}
bool PlayerSeasonDataSave::HasChosenNationNumberInSeason(int season) {
    return Seasons().season_nationnumberchoice().contains(season);
}
int PlayerSeasonDataSave::GetClubNumberInSeason(int season) {
    return Get(Seasons().season_clubnumberchoice(), season);
}
void PlayerSeasonDataSave::SetClubNumberInSeason(int season, int number) {
    (*Seasons().mutable_season_clubnumberchoice())[season] = number;
}

bool PlayerSeasonDataSave::HasSeasonTrophy(int season, int matchType) {
    const auto& trophies = Seasons().season_trophy();
    // Must not use [], which would create an empty season and make HasTrophy true without a
    // trophy.
    const auto found = trophies.find(season);
    if (found == trophies.end()) return false;
    const auto& won = found->second.matchtypes();
    return std::ranges::find(won, matchType) != won.end();
}
void PlayerSeasonDataSave::ClaimSeasonTrophy(int season, int matchType) {
    // Appends without looking for an earlier claim; HasSeasonTrophy tells whether there was one.
    MarkDirty(false);
    (*Seasons().mutable_season_trophy())[season].add_matchtypes(matchType);
}
bool PlayerSeasonDataSave::HasTrophy() {
    // Relies on a season getting its entry only along with a first trophy.
    return !Seasons().season_trophy().empty();
}
