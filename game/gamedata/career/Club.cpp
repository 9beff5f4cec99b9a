/*
 * Turns the club, city, nation and country position tables into records, addressing columns by
 * number, so a column moved in a file must be moved here too. `ReadClubs` hands the packed columns
 * for flag, slogans and stadium to helpers. A faulty stadium is replaced by a default one, whereas
 * a flag colour that cannot be read is reported through `row.Fail`. `DistanceOnEarth` stands apart
 * and measures between two map positions.
 */
#include "game/gamedata/career/Club.h"

#include <algorithm>
#include <cmath>

#include "game/foundation/data/Numbers.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

using Common::Util::TableFile;
using Common::Util::TableRow;
using rt::Split;

/// "r,g,b", 0 to 255. Empty parts do not count.
std::optional<rt::Color> ReadRgb(const std::string& text) {
    // Parts after the third are ignored, so "255,,51,0,9" gives 1, 0.2 and 0.
    auto parts = Split(text, ',');
    std::erase(parts, "");
    int rgb[3];
    if (parts.size() < 3) return {};
    for (int i = 0; i < 3; ++i)
        if (!Common::IntUS::TryParse(parts[i], rgb[i])) return {};
    return rt::Color{rgb[0] / 255.0f, rgb[1] / 255.0f, rgb[2] / 255.0f};
}

void ReadFlag(Club& club, const TableRow& row, int column) {
    const auto parts = row.List(column);
    club.TourFlagType = parts[0];
    // Without exactly two colours after the type, the flag keeps the colours it had.
    if (parts.size() != 3) return;
    const auto first = ReadRgb(parts[1]), second = ReadRgb(parts[2]);
    // `Fail` must not return, since the next line reads both values.
    if (!first || !second) row.Fail(column, "not a colour");
    club.TourFlagColor = {*first, *second};
}

/// The entry "ar" is no slogan: it says that there are Arabic ones.
void ReadSlogans(std::vector<std::string>& slogans, bool& arabic, const TableRow& row, int column) {
    slogans = row.List(column);
    const auto mark = std::find(slogans.begin(), slogans.end(), "ar");
    arabic = mark != slogans.end();
    // The flag has to be settled before this, as erasing makes `mark` unusable. Only the first
    // "ar" goes.
    if (arabic) slogans.erase(mark);
}

constexpr rt::Color Clear{0, 0, 0, 0};

/// "s2|walls|stands|stairs|chairs". False for any fault.
bool ReadStadium(Club& club, const std::vector<std::string>& parts) {
    // Fills the club while it reads, so after a false the club may be half written and the caller
    // must overwrite it with `UseDefaultStadium`.
    if (parts.size() != 5 || (parts[0] != "s2" && parts[0] != "s3")) return false;
    club.HomeStadium = parts[0];
    for (int part = 0; part < 4; ++part) {
        const std::string& text = parts[part + 1];
        int& config = club.StadiumColorConfigs[part];
        const auto commas = std::count(text.begin(), text.end(), ',');
        // Two commas mean a colour, none means a configuration number, for which the colour stays
        // `Clear`; any other count is turned down below.
        const auto color = commas == 2 ? ReadRgb(text) : std::optional(Clear);
        if ((commas != 0 && commas != 2) || !color) return false;
        club.StadiumColors[part] = *color;
        config = commas == 0 ? Common::IntUS::Parse(text) : 0;
        // 0 stands for no choice, and a part given as a colour ends here as well. So
        // "s2|255,0,0|3|0|-1" gives red walls with 1, stands 3, stairs 2 and chairs -1.
        if (config == 0) config = part == 2 ? 2 : 1;   // stairs stand out from what is round them
        if (config < -1 || config > 4) return false;
    }
    return true;
}

// Sets every field that `ReadStadium` may have touched, so nothing of a faulty entry remains.
void UseDefaultStadium(Club& club) {
    club.HomeStadium = "s2";
    club.StadiumColors.fill(Clear);
    club.StadiumColorConfigs.fill(-1);
}

}   // namespace

std::vector<Club> ReadClubs(const std::string& file) {
    std::vector<Club> clubs;
    for (const TableRow row : TableFile(file)) {
        // Valid only until the next `emplace_back`, which may move the clubs; it must not be kept
        // beyond its row.
        Club& club = clubs.emplace_back();
        club.Id = row.NeedText(0);
        club.NameStr = row.Text(1);
        club.AvatarId = row.Int(2);
        club.Nation = row.Text(3);
        club.CompId = row.Text(4);
        club.city = row.Text(5);
        club.MotherClubId = row.Text(6);
        club.MotherClubCompId = row.Text(7);
        ReadFlag(club, row, 8);
        ReadSlogans(club.Slogans, club.SlogansAR, row, 9);
        if (!ReadStadium(club, row.List(10))) UseDefaultStadium(club);
        club.Continent = row.Text(11);
        if (!row.Text(12).empty()) ReadSlogans(club.LocalizedSlogans, club.LocalizedSlogansAR, row, 12);
        club.LegendaryNumbers = row.Ints(13);
        club.EnumIndex = row.Int(14);
        // Empty names leave no gap, so the first entry of `LocalNames` can come from column 18.
        for (int column : {17, 18})
            if (!row.Text(column).empty()) club.LocalNames.push_back(row.Text(column));
        if (row.Has(19)) club.Snow = row.Int(19);
        club.HomeStadiumNew = row.TextIfAny(20);
        club.ShortName = row.TextIfAny(21);
    }
    return clubs;
}

CitiesByCountry ReadCities(const std::string& file) {
    CitiesByCountry cities;
    // Cities of one country gather under one key in the order of the file.
    for (const TableRow row : TableFile(file))
        cities[row.Text(0)].push_back({row.Text(1), {row.NeedFloat(2), row.NeedFloat(3)}});
    return cities;
}

std::vector<Nation> ReadNations(const std::string& file) {
    using enum MatchType;
    // The order is that of columns 1 to 9 in the file: entry 0 belongs to column 1. A stage added
    // or moved here needs the same change in the table.
    static const std::vector<MatchType> stages[] = {
        {continental_cup_qualifier, continental_cup_qualifier_eliminated, continental_cup_qualifier_promoted},
        {continental_cup_group, continental_cup_group_eliminated, continental_cup_group_promoted},
        {continental_cup_knockout, continental_cup_knockout_semi_final, continental_cup_knockout_final},
        {world_cup_qualifier, world_cup_qualifier_eliminated, world_cup_qualifier_promoted},
        {world_cup_group, world_cup_group_eliminated, world_cup_group_promoted},
        {world_cup_knockout, world_cup_semi_final, world_cup_final},
        {olympic_games_qualifier, olympic_games_qualifier_promoted},
        {olympic_games_group, olympic_games_group_promoted},
        {olympic_games_knockout, olympic_games_knockout_semi_final, olympic_games_knockout_final},
    };
    std::vector<Nation> nations;
    for (const TableRow row : TableFile(file)) {
        Nation& nation = nations.emplace_back();
        nation.Id = row.NeedText(0);
        // Files the one list under each match type of its stage, so column 3 serves the
        // continental knockout, its semi-final and its final alike.
        for (int column = 1; column <= 9; ++column)
            for (MatchType type : stages[column - 1]) nation.CompetitionIds[type] = row.List(column);
    }
    return nations;
}

// A country that appears twice keeps the place of its first row but takes the position of its
// last.
std::vector<std::pair<std::string, rt::Vec2>> ReadCountryPositions() {
    std::vector<std::pair<std::string, rt::Vec2>> countries;
    for (const TableRow row : TableFile("country_position.csv")) {
        const rt::Vec2 position{row.NeedFloat(1), row.NeedFloat(2)};
        const auto known = std::find_if(countries.begin(), countries.end(),
                                        [&](const auto& country) { return country.first == row.Text(0); });
        if (known == countries.end())
            countries.emplace_back(row.Text(0), position);
        else
            known->second = position;
    }
    return countries;
}

// An approximation in the units of the positions, not in kilometres. It takes the flat distance
// and shrinks it evenly from the equator to the poles, treating `x` as the latitude in degrees.
// Between (60, 0) and (60, 30) the length is 30, the mean latitude 60 and the factor 30 / 90,
// which gives 10. The factor applies to the whole length, so a stretch from north to south shrinks
// too.
float DistanceOnEarth(rt::Vec2 a, rt::Vec2 b) {
    return Length(a - b) * (90 - std::abs(a.x + b.x) * 0.5f) / 90;
}

}   // namespace PZ::GameData
