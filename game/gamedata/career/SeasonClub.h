#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/gamedata/GameData.h"

/// The player's club of a season, and whose place it takes.
///
/// The save holds the club's id under "season_club", and for each season the chosen club's number. The
/// player's club has no place of its own in his league and in the champion cup: it takes that of a club whom
/// he never meets there, the displaced one, which in turn stands in wherever he would meet himself.
namespace PZ::GameData {

constexpr const char* YouthTeamId = "Club_Youth_Team";
constexpr const char* ReservesTeamId = "Club_Reserves_Team";

const Club* MySeasonClub();
std::string DisplacedSeasonClubId();
std::string DisplacedSeasonChampionCupClubId();

const Club* GetYonthTeam();   // sic
/// Chosen club of the current season. Repairs a stored id that no table knows.
const Club* GetCurrentSeasonClub();
/// `choice` is a club's number; in old saves (`oldSave`) a place in the season's offers.
const Club* GetClubBySeasonChoice(const Season& season, int choice, bool oldSave);
/// The club that the player had, or has, in a season.
const Club* GetSeasonClub(int seasonId, bool oldSave);
/// Sets the player's club and the two displaced ones.
void ChooseSeasonClub(const Season* season, int stayedSeasonId, int choice);
/// The offer behind the stored choice, straight from the season's row; "" when there is none.
std::string ParseSeasonClub(int variant);
/// Brings opponents' places into the size of the player's competitions, without a third meeting.
void FixOrderIdBySeason(int id);
/// Own and opponent's place for a daily scene; own -1 is the player's nation.
std::pair<int, int> GetDailyChallengeClubId(const Scene& scene);
/// Turns the choices of old saves into club numbers, once for each save.
void ConvertSeasonChoice();

/// A club of an earlier season. The one nearest to the player's home counts as the most important.
struct HistoryClub {
    const Club* club;
    int priority;
};
const std::vector<HistoryClub>& HistoryClubs();
void InitHistoryClub();

/// Where the player sits, as the location service answered: country, city, latitude, longitude, and perhaps
/// the country's code. Empty until then.
const std::vector<std::string>& CityInfo();
void SetCityInfo(std::vector<std::string> cityInfo);
/// For a career whose nation nobody knows: that country if there is a team of it, else United_Kingdom.
std::string NationByPlace();

// Parts of the start, for old saves.

/// Before anything looks for the club: an id that no table knows is replaced by a default.
void RenameClubs();
/// Moves the player to a club that fits his season.
void MigrateSeasonClub();

}   // namespace PZ::GameData
