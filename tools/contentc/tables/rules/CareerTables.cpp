/*
 * Loads the tables of the career from their CSV files into one object and returns it. Most tables
 * are read independently, but the plot strings are read with the plot conditions, so those must be
 * loaded before.
 */
#include "tools/contentc/tables/rules/CareerTables.h"

namespace content {

PZ::GameData::Tables ReadCareerTables() {
    using namespace PZ::GameData;
    const std::string from = "gamedata/B/";
    Tables tables;
    // Assigns only the LevelTables part of the object; the career's own tables are filled one by
    // one below.
    static_cast<LevelTables&>(tables) = ReadLevelTables({});
    tables.Seasons = ReadSeasons(from + "seasons.csv");
    tables.Clubs = ReadClubs(from + "clubs.csv");
    tables.Nations = ReadNations(from + "nations.csv");
    tables.LocalizedCityInfos = ReadCities(from + "city_position.csv");
    tables.Competitions = ReadCompetitions(from + "competitions.csv");
    tables.CompetitionsColor = ReadCompetitionColors(from + "competitions_color.csv");
    tables.CompetitionsColorB = ReadCompetitionColors(from + "competitions_colorB.csv");
    tables.LegendaryCompetitions = ReadLegendaryCompetitions(from + "legendary_competitions.csv");
    tables.LegendarySeasons = ReadLegendarySeasons(from + "legendary_seasons.csv");
    // The same path that Texts::Finish gives to its table.
    tables.Strings = ReadStrings(from + "strings.csv");
    tables.Season1s = ReadNationLeague(from + "nation_league.csv");
    tables.PlotConditions = ReadPlotConditions(from + "plot_condition.csv");
    tables.PlotStrings = ReadPlotStrings(from + "plot_strings.csv", tables.PlotConditions);
    return tables;
}

}   // namespace content
