/*
 * Works out the player's club for a season and the clubs that he does not meet in it. The stored
 * club id comes first: `GetCurrentSeasonClub` reads it and, if no club has that id, picks another
 * and stores that. `RenameClubs` therefore has to run before it, or an outdated id is overwritten
 * instead of translated. Choices are club numbers now but were places in the season's offers in
 * old saves; `ConvertSeasonChoice` translates them once. `ChooseSeasonClub` leaves its results in
 * the state behind `Own()`, where the getters find them.
 */
#include "game/gamedata/career/SeasonClub.h"

#include <algorithm>
#include <map>

#include "game/foundation/data/Numbers.h"
#include "game/gamedata/State.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

// The first stands for the club of season 1, the second is followed by a place in that club's
// league.
constexpr std::string_view MotherClub = "Mother_Club", MotherLeague = "Mother_League_";
/// For careers whose season offers no club by name.
constexpr std::string_view AnyGoodClub = "Club_SpanishA_Costabrea";

/// Ids that were corrected after the first release.
const std::map<std::string, std::string, std::less<>> needReplaceClub = {
    {"Club_EnglishA_Harwick", "Club_EnglishA_HarwickTown"},
    {"Club_SpanishA_Costa_Brea", "Club_SpanishA_Costabrea"},
    {"Club_ItalianA_Montefiro_FC", "Club_ItalianA_Montefiro"},
    {"Club_GermanA_Orrheim", "Club_GermanA_Orrheim09"},
};

std::string StoredClub() {
    return EasySave::GetString(saveKey::seasonClub, "");
}
void StoreClub(std::string_view id) {
    EasySave::SetString(saveKey::seasonClub, id);
}

// Goes up one step only; a club without a mother club is its own senior.
const std::string& SeniorId(const Club& club) {
    return club.MotherClubId.empty() ? club.Id : club.MotherClubId;
}

const Club* SeasonOneClub() {
    const Season* first = GetSeasonById(1);
    return first ? GetClubBySeasonChoice(*first, GameProgress::GetClubChoice(1), false) : nullptr;
}

/// Old saves held a place in the list of offers.
const Club* ClubOfOldChoice(const Season& season, int choice) {
    std::string localized = ABTest::LocalizedClub() ? GameProgress::LocalizedClubId() : "";
    if (season.Id == 1 && !localized.empty()) {
        rt::Log::Info("Localized club: {0}", localized);
        if (const Club* club = GetClubById(localized)) return club;
        // Emptied so that the fallback below does not settle on an id that was just found to be
        // unknown.
        localized.clear();
    }
    const Season* first = GetSeasonById(1);
    std::string clubId = season.GetClubId(std::max(choice, 0), true, false);
    if (const size_t rule = clubId.find(MotherLeague); rule != clubId.npos) {
        // "Mother_League_4" means place 4, counted from 0, in the league of the first club offered
        // in season 1. A place outside the league gives an empty id, which leads to the fallback.
        const int place = Common::IntUS::Parse(clubId.substr(rule + MotherLeague.size()));
        const Club* home = first ? GetClubById(first->GetClubId(0, true, false)) : nullptr;
        const auto league = home ? GetMotherLeagueClubs(home->CompId) : std::vector<const Club*>();
        clubId = place >= 0 && place < static_cast<int>(league.size()) ? SeniorId(*league[place]) : "";
    }
    // A negative choice ends here too, although offer 0 was read for it above. The order is the
    // localized club, the offer chosen in season 1, then the first offer of season 1; whatever is
    // found is raised to its senior club.
    if (clubId.empty() || clubId == MotherClub || choice < 0) {
        clubId = localized;
        if (clubId.empty() && first) clubId = first->GetClubId(GameProgress::GetClubChoice(1), true, false);
        if (clubId.empty() && first) clubId = first->GetClubId(0, true, false);
        if (const Club* club = GetClubById(clubId)) clubId = SeniorId(*club);
    }
    return GetClubById(clubId);
}

/// The first club of the list that the player does not meet in his season, in matches that `counts` accepts.
template <class Counts>
std::string ClubNeverMet(const Competition& competition, int seasonId, Counts counts) {
    const auto scenes = GetScenesBySeason(seasonId);
    // With four clubs and counted opponents at places 0, 1 and 3, the club at place 2 is returned.
    // If all are met the result is empty, and the caller has to choose.
    for (int place = 0; place < static_cast<int>(competition.Clubs.size()); ++place)
        if (std::none_of(scenes.begin(), scenes.end(),
                         [&](const Scene* scene) { return scene->ClubOrderId == place && counts(*scene); }))
            return competition.Clubs[place];
    return {};
}

std::string LastOf(const Competition& competition) {
    return competition.Clubs.empty() ? std::string() : competition.Clubs.back();
}

}   // namespace

const Club* MySeasonClub() {
    return Own().mySeasonClub;
}
std::string DisplacedSeasonClubId() {
    return Own().displacedSeasonClubId;
}
std::string DisplacedSeasonChampionCupClubId() {
    return Own().displacedSeasonChampionCupClubId;
}

const Club* GetYonthTeam() {
    return GetClubById(YouthTeamId);
}

const Club* GetCurrentSeasonClub() {
    if (const Club* club = GetClubById(StoredClub())) return club;
    const Club* club = GetYonthTeam();
    // Below progress 9 the player is in the youth team; from 9 on he gets the first offer of the
    // season he has reached.
    if (GameProgress::Progress() >= 9) {
        const Season* season = GetSeasonByProgress(GameProgress::Progress(), {});
        club = season ? GetClubById(season->GetClubId(0, false, false)) : nullptr;
    }
    // Stored so that later calls give the same club, even when progress moves on. If no club was
    // found, nothing is stored and the next call tries again.
    if (club) StoreClub(club->Id);
    return club;
}

const Club* GetClubBySeasonChoice(const Season& season, int choice, bool oldSave) {
    rt::Log::Info("GetClubBySeasonChoice: {0}, {1}", season.Id, choice);
    if (oldSave) return ClubOfOldChoice(season, choice);
    // In converted saves a choice from 1 on is a club's number and the season plays no part; below
    // 1 it stands for the current club.
    return choice < 1 ? GetCurrentSeasonClub() : GetClubByIndex(choice);
}

const Club* GetSeasonClub(int seasonId, bool oldSave) {
    // For the running season the stored club decides, whatever the save holds as choice and
    // whatever `oldSave` says.
    if (seasonId == GameProgress::SeasonID())
        if (const Club* club = GetCurrentSeasonClub()) return club;
    const int stayed = PlayerSeasonDataSave::GetStayedSeason(seasonId);
    // After a stay the offers are those of the season stayed in, while the choice is still looked
    // up under `seasonId`.
    const Season* season = GetSeasonById(stayed > 0 ? stayed : seasonId);
    return season ? GetClubBySeasonChoice(*season, GameProgress::GetClubChoice(seasonId), oldSave) : nullptr;
}

void ChooseSeasonClub(const Season* season, int stayedSeasonId, int choice) {
    State& own = Own();
    rt::Log::Info("ChooseSeasonClub: {0}, {1}", season ? season->Id : -1, choice);
    // Set before the early returns: without a season the youth team and the reserves stand, and
    // without a league both displaced ids remain the reserves.
    own.mySeasonClub = GetYonthTeam();
    own.displacedSeasonClubId = own.displacedSeasonChampionCupClubId = ReservesTeamId;
    if (!season) return;

    own.mySeasonClub = GetCurrentSeasonClub();
    if (!own.mySeasonClub) {
        const Season* stayed = stayedSeasonId >= 1 ? GetSeasonById(stayedSeasonId) : season;
        if (stayed) own.mySeasonClub = GetClubBySeasonChoice(*stayed, choice, false);
    }
    const Competition* league = own.mySeasonClub ? GetCompetitionById(own.mySeasonClub->CompId) : nullptr;
    if (!league) {
        rt::Log::Error("Season {0}: the club of choice {1} plays in no league", season->Id, choice);
        return;
    }
    // League cup matches count as well, because their opponents are compared by place in the same
    // list of clubs.
    own.displacedSeasonClubId = ClubNeverMet(*league, season->Id, [](const Scene& scene) {
        return scene.MatchType == MatchType::league || IsLeagueCupMatch(scene);
    });
    if (own.displacedSeasonClubId.empty()) {
        rt::Log::Error("Season {0} OrderId{1} has no displacement!", season->Id, choice);
        own.displacedSeasonClubId = LastOf(*league);
    }

    // The reserves no longer stand in from here on: if the league leads to no champion cup, the id
    // stays empty.
    own.displacedSeasonChampionCupClubId.clear();
    const Competition* cup = GetCompetitionById(league->ChampionCupCompetitionId);
    if (!cup) return;
    own.displacedSeasonChampionCupClubId = ClubNeverMet(*cup, season->Id, IsClubChampionCupMatch);
    if (own.displacedSeasonChampionCupClubId.empty()) {
        rt::Log::Error("Season {0} champion league OrderId{1} has no displacement!", season->Id, choice);
        own.displacedSeasonChampionCupClubId = LastOf(*cup);
    }
}

// Reads the table directly and returns the cell as it is, so the result may be the name of a rule,
// which `MigrateSeasonClub` has to resolve.
std::string ParseSeasonClub(int variant) {
    const int current = GameProgress::SeasonID();
    const int stayed = PlayerSeasonDataSave::GetStayedSeason(current);
    const int seasonId = stayed == 0 ? current : stayed;
    const std::string file = Common::Util::FileName("gamedata/B/seasons{0}.csv", variant);
    if (!Common::Util::IsCsvExist(file)) return {};
    // The choice may be a club's number by now, which is no column.
    const int column = GameProgress::GetClubChoice(seasonId) + 1;
    for (const auto row : Common::Util::TableFile(file))
        if (row.Int(0) == seasonId) return column >= 1 && column <= 7 ? row.TextIfAny(column) : "";
    return {};
}

// Changes the loaded scenes themselves, so the new places hold until the tables are read again.
// Scenes are handled in order, and a later one sees the places already given to earlier ones.
void FixOrderIdBySeason(int id) {
    auto& scenes = Own().tables.Scenes;
    for (Scene& scene : scenes) {
        if (scene.SeasonId != id || IsTrainingType(scene.MatchType)) continue;
        const Competition* competition = GetCompetitionByScene(scene, {});
        const int size = competition ? static_cast<int>(competition->Clubs.size()) : 0;
        // Without clubs the loop below would never end and the remainder would divide by zero.
        // Places already in range are left alone, even if two scenes share one.
        if (size == 0 || scene.ClubOrderId < size) continue;
        while (scene.ClubOrderId >= size) {
            rt::Log::Warning("Scene {0} ClubOrderId {1} Illegal!", scene.Id, scene.ClubOrderId);
            // With 20 clubs, place 43 becomes 23 and then 3.
            scene.ClubOrderId -= size;
        }
        const auto isFree = [&](int place) {
            int meetings = 0;
            bool sameGround = false;
            for (const Scene& other : scenes) {
                if (&other == &scene || other.SeasonId != id || other.MatchType != scene.MatchType ||
                    other.ClubOrderId != place)
                    continue;
                ++meetings;
                sameGround |= other.IsHome == scene.IsHome;
            }
            // A place is free if no other match of the same type in the season uses it. A league
            // also allows a second meeting, provided that one is at home and the other away.
            return meetings == 0 || (scene.MatchType == MatchType::league && meetings == 1 && !sameGround);
        };
        // Tries the next places in turn, from the last back to 0. The count of tries ends the
        // search when every place is taken; the scene then keeps a place that is in use.
        for (int tries = 0; tries <= size && !isFree(scene.ClubOrderId); ++tries)
            scene.ClubOrderId = (scene.ClubOrderId + 1) % size;
    }
}

// Returns the player's place and the opponent's, both in the list of clubs of the scene's
// competition; 0 and 0 if there is nothing to choose from.
std::pair<int, int> GetDailyChallengeClubId(const Scene& scene) {
    const std::pair none(0, 0);
    const Competition* competition = GetCompetitionById(scene.CompId);
    const auto& own = scene.MyClubOrderIds;
    const auto& other = scene.ClubOrderIds;
    // Pairs are formed by position, so each own place needs a partner in the other list.
    if (!competition || own.empty() || other.size() < own.size()) return none;
    const auto& clubs = competition->Clubs;
    const int size = static_cast<int>(clubs.size());

    const auto& fromFlag = ABTest::DailyChallengeClubOrders();
    if (const auto pair = fromFlag.find(scene.Id); pair != fromFlag.end()) {
        const auto [mine, theirs] = pair->second;   // mine may be -1: the player's nation
        // A pair with a place outside the competition is passed over, and the choice goes on as if
        // the flag had none.
        if (mine >= -1 && mine < size && theirs >= 0 && theirs < size) return pair->second;
    }

    /// First pair in which one of the lists names a club that fits, own clubs first.
    const auto pairWith = [&](auto fits) -> std::optional<std::pair<int, int>> {
        // The whole own list is searched before the other one, but a hit always returns both
        // places of its position. With own places 3, 5 and opponents 7, 8, a club found at 8 gives
        // 5 and 8.
        for (const auto* list : {&own, &other})
            for (size_t i = 0; i < own.size(); ++i) {
                const int place = (*list)[i];
                if (place >= 0 && place < size && fits(clubs[place])) return std::pair(own[i], other[i]);
            }
        return {};
    };
    const std::pair first(own[0], other[0]);
    // The id of the first club decides whether this is a competition of national teams; those are
    // matched by nation, clubs by id.
    if (!clubs.empty() && clubs[0].find("National") != std::string::npos) {
        // A single -1 already means the player's nation, so there is no place to search for.
        if (own == std::vector{-1}) return first;
        return pairWith([](const std::string& id) {
                   const Club* club = GetClubById(id);
                   return club && club->Nation == PlayerSetting::Nationality();
               })
            .value_or(first);
    }
    const auto sameId = [](const std::string& wanted) {
        // The inner function keeps a reference to `wanted`, so it must be used while that string
        // still exists.
        return [&wanted](const std::string& id) { return id == wanted; };
    };
    // The club of season 1 goes before the player's city; if it is in neither list, the search
    // continues.
    if (const Club* club = SeasonOneClub())
        if (const auto pair = pairWith(sameId(SeniorId(*club)))) return *pair;
    const auto& cityInfo = CityInfo();
    // Entry 1 is compared with the clubs' cities, but only in a list of at least four entries. The
    // first club of that city decides: if no pair contains it, the first pair is taken without
    // looking at other clubs.
    if (cityInfo.size() > 3)
        for (const Club& club : Loaded().Clubs)
            if (club.city == cityInfo[1]) return pairWith(sameId(club.Id)).value_or(first);
    return first;
}

void ConvertSeasonChoice() {
    // A second run would read the new club numbers as places in the offers, hence the mark in the
    // save.
    if (EasySave::HasInt("convert_season_choice")) return;
    // A season for which no club is found keeps its old choice.
    for (int season = 1; season <= GameProgress::SeasonID(); ++season)
        if (const Club* club = GetSeasonClub(season, true))
            GameProgress::SetClubChoice(ClubChoice(club->EnumIndex), SeasonId(season));
    EasySave::SetInt("convert_season_choice", 1);
}

const std::vector<std::string>& CityInfo() {
    return Own().cityInfo;
}
void SetCityInfo(std::vector<std::string> cityInfo) {
    Own().cityInfo = std::move(cityInfo);
}
std::string NationByPlace() {
    // Nation names are written with underscores: "New Zealand" becomes "New_Zealand". An unknown
    // country, or none, leads to the default below.
    const std::string country = CityInfo().empty() ? "" : rt::Replace(CityInfo()[0], " ", "_");
    return IsValidNation(country) ? country : "United_Kingdom";
}

const std::vector<HistoryClub>& HistoryClubs() {
    return Own().historyClubs;
}

void InitHistoryClub() {
    EasySave::DeleteString("mother_league");
    EasySave::DeleteString("history_clubs");
    auto& clubs = Own().historyClubs;
    // Emptied first so that a repeated call does not list the clubs twice.
    clubs.clear();
    // An entry is a club number and a value, as in "12:3|40:1". Entries with other than two parts
    // or an unknown club are left out.
    for (const auto& item : rt::Split(EasySave::GetString(saveKey::historyClubs1, ""), '|')) {
        const auto parts = rt::Split(item, ':');
        const Club* club = parts.size() == 2 ? GetClubByIndex(Common::IntUS::Parse(parts[0])) : nullptr;
        if (!club) continue;
        const bool isLocal = club->Id == GameProgress::LocalizedClubId();
        // The localized club gets the lowest possible value in place of the stored one.
        clubs.push_back({club, isLocal ? INT_MIN : Common::IntUS::Parse(parts[1])});
    }
}

// No new id is itself a key of the table, so running this again changes nothing.
void RenameClubs() {
    if (const auto renamed = needReplaceClub.find(StoredClub()); renamed != needReplaceClub.end())
        StoreClub(renamed->second);
    if (const auto renamed = needReplaceClub.find(GameProgress::LocalizedClubId());
        renamed != needReplaceClub.end())
        GameProgress::SetLocalizedClubId(renamed->second);
}

void MigrateSeasonClub() {
    if (StoredClub().empty()) StoreClub(ParseSeasonClub(ABTest::LevelsVariant()));
    // Has to come before the call below, which finds no club under a rule's name and would store a
    // replacement.
    if (StoredClub() == MotherClub)
        if (const Club* club = SeasonOneClub()) StoreClub(SeniorId(*club));

    const Club* club = GetCurrentSeasonClub();
    const int seasonId = GameProgress::SeasonID();
    const Season* season = GetSeasonById(seasonId);
    if (!season) season = GetSeasonByProgress(GameProgress::Progress(), {});
    if (!club) return;
    if (GameProgress::Progress() >= 10 && club->Id == YouthTeamId) {
        const std::string offered = season ? season->GetClubId(0, false, false) : "";
        // An offer may be a rule such as "Mother_Club" instead of an id; only ids begin with
        // "Club_", and everything else gives way to the fixed club.
        StoreClub(offered.starts_with("Club_") ? offered : AnyGoodClub);
    } else if (seasonId > 1) {
        // After season 1 a junior side is replaced by its senior club.
        StoreClub(SeniorId(*club));
    }
}

}   // namespace PZ::GameData
