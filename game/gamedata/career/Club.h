#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/gamedata/career/MatchType.h"
#include "runtime/math/Vec.h"

namespace PZ::GameData {

/// A team: a league club, a youth or reserve side, or a national team (its id begins with "Nation").
/// Ids of women's teams contain "Women".
struct Club {
    std::string Id;
    std::string NameStr;   // text id
    int AvatarId = 0;      // home kit; the away kit is this + 10000
    std::string Nation;
    std::string CompId;   // its league
    std::string city;
    std::string MotherClubId, MotherClubCompId;   // reserve sides only
    std::string TourFlagType;
    std::optional<std::pair<rt::Color, rt::Color>> TourFlagColor;
    std::vector<std::string> Slogans, LocalizedSlogans;
    bool SlogansAR = false, LocalizedSlogansAR = false;
    std::string HomeStadium;                    // "s2" or "s3"
    std::array<rt::Color, 4> StadiumColors{};   // walls, stands, stairs, chairs; clear = see the next line
    std::array<int, 4> StadiumColorConfigs{};   // -1 default, 1 and 2 home kit, 3 and 4 away kit
    std::string Continent;
    std::vector<int> LegendaryNumbers;
    int EnumIndex = 0;   // names the club in saves: never changes
    std::vector<std::string> LocalNames;
    int Snow = 0;
    std::string HomeStadiumNew;
    std::string ShortName;   // on the score board; empty = from its name

    /// The ground in the stadium style that the flags ask for.
    const std::string& ActuallyHomeStadium() const;
    bool IsNationalTeam() const { return Id.starts_with("Nation"); }
    bool IsWomens() const { return Id.find("Women") != Id.npos; }
};

/// Degrees.
struct LocalizedCityInfo {
    std::string city;
    rt::Vec2 position;   // latitude, longitude
};
using CitiesByCountry = std::map<std::string, std::vector<LocalizedCityInfo>>;

struct Nation {
    std::string Id;
    std::map<MatchType, std::vector<std::string>> CompetitionIds;
};

std::vector<Club> ReadClubs(const std::string& file);
CitiesByCountry ReadCities(const std::string& file);
std::vector<Nation> ReadNations(const std::string& file);
/// country_position.csv: latitude and longitude; a repeated country keeps its last row.
std::vector<std::pair<std::string, rt::Vec2>> ReadCountryPositions();

/// Rough distance between two places in degrees, corrected for the latitude.
float DistanceOnEarth(rt::Vec2 a, rt::Vec2 b);

}   // namespace PZ::GameData
