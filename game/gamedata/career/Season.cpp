/*
 * Turns the rows of the season tables into structs, one for each row and in the order of the file.
 * Columns are taken by position, so one inserted in the middle of a table shifts all reads behind
 * it.
 */
#include "game/gamedata/career/Season.h"

#include "game/foundation/data/Numbers.h"
#include "game/foundation/data/TableRow.h"

namespace PZ::GameData {
namespace {

using Common::Util::TableFile;
using Common::Util::TableRow;

/// "7|L10|11": the number of a legend is marked with an L.
std::vector<int> ReadNumbers(const TableRow& row, int column, int& legend) {
    std::vector<int> numbers;
    for (std::string part : row.List(column)) {
        const bool isLegend = part.starts_with('L');
        if (isLegend) part.erase(0, 1);
        numbers.push_back(Common::IntUS::Parse(part));
        // "7|L10|11" gives 7, 10, 11 and the legend 10. With several marks the last one wins; with
        // none `legend` keeps its value.
        if (isLegend) legend = numbers.back();
    }
    return numbers;
}

}   // namespace

std::vector<Season> ReadSeasons(const std::string& file) {
    std::vector<Season> seasons;
    for (const TableRow row : TableFile(file)) {
        Season& season = seasons.emplace_back();
        season.Id = row.Int(0);
        // Choices 0 to 6 lie in columns 1 to 7; `ParseSeasonClub` counts on the same layout.
        for (int choice = 0; choice < 7; ++choice) season.ClubIds[choice] = row.Text(1 + choice);
        season.CanStay = row.NeedBool(8);
        season.NumberChoice = ReadNumbers(row, 9, season.LegendaryNumber);
        season.NationNumberChoice = ReadNumbers(row, 10, season.LegendaryNationNumber);
        season.Cutscenes = row.Text(11);
        season.CutscenesStr = row.Text(12);
        season.SeasonTitleStr = row.Text(13);
        season.MainmenuTimeline = row.Text(14);
        const float video = row.Float(15);
        // Written as a negation so that a NaN fails as well. A fraction passes and is cut by the
        // cast: 1.5 becomes 1, `Stay`.
        if (!(video >= 0 && video < 3)) row.Fail(15, "0 none, 1 stay or 2 home");
        season.TransferVideo = static_cast<Season::TransferVideoType>(video);
        season.IpClub = row.NeedBool(16);
    }
    return seasons;
}

std::vector<Season1> ReadNationLeague(const std::string& file) {
    std::vector<Season1> choices;
    for (const TableRow row : TableFile(file))
        choices.push_back({row.Text(0), {row.Text(1), row.Text(2), row.Text(3)}});
    return choices;
}

std::vector<Season1> ReadNewSeason1s() {
    std::vector<Season1> choices;
    for (const TableRow row : TableFile("push_nations.csv"))
        choices.push_back({row.Text(0), {row.Text(12), row.Text(13), ""}});
    return choices;
}

std::vector<InstanceSeason> ReadInstanceSeasons(const std::string& file) {
    std::vector<InstanceSeason> seasons;
    for (const TableRow row : TableFile(file)) seasons.push_back({row.Int(0), row.Int(1), row.Text(2)});
    return seasons;
}

std::vector<InstanceSeasonImgConfig> ReadInstanceSeasonImages() {
    std::vector<InstanceSeasonImgConfig> images;
    for (const TableRow row : TableFile("women_instance_season_img.csv"))
        images.push_back({row.Int(0), row.Text(1), row.Text(2), row.Int(3), row.Int(4), row.Int(5)});
    return images;
}

std::vector<std::vector<int>> ReadTransferTargets(const std::string& file) {
    std::vector<std::vector<int>> targets;
    for (const TableRow row : TableFile(file))
        targets.push_back({row.Int(1), row.Int(2), row.Int(3), row.Int(4)});
    return targets;
}

}   // namespace PZ::GameData
