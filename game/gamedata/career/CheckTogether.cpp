/*
 * Checks the loaded tables against each other: ids that must be unique, references that must lead
 * somewhere, and the numbering of seasons and matches. `CheckTogether` runs the three groups in
 * turn, and the first fault ends everything with an `rt::DataError` that names the file and, where
 * one is to blame, the row. Nothing is changed or repaired.
 */
#include <algorithm>
#include <set>

#include "game/gamedata/GameData.h"
#include "game/gamedata/career/SeasonClub.h"
#include "runtime/core/Error.h"

namespace PZ::GameData {
namespace {

/// Row of a record as an editor shows it, the header being row 1.
template <class Record>
size_t RowOf(const std::vector<Record>& all, const Record& record) {
    // Works by address, so `record` must be the element inside `all` and not a copy; that is why
    // the loops here go by reference. The first element gives 0 + 2 = row 2.
    return static_cast<size_t>(&record - all.data()) + 2;
}

void CheckClubs(const Tables& tables) {
    std::set<std::string> ids;
    std::set<int> indexes;
    for (const Club& club : tables.Clubs) {
        const size_t row = RowOf(tables.Clubs, club);
        if (!ids.insert(club.Id).second)
            throw rt::DataError("clubs.csv", row, "0", club.Id + " stands here twice");
        if (!indexes.insert(club.EnumIndex).second)
            throw rt::DataError("clubs.csv", row, "14", "another club has this number in saves");
    }
    // Code names these.
    for (const char* needed : {YouthTeamId, ReservesTeamId, "National_England"})
        if (!ids.contains(needed)) throw rt::DataError("clubs.csv", std::string(needed) + " is missing");
    // Needs a pass of its own once `ids` is complete, since a mother club may stand further down
    // than the clubs that name it.
    for (const Club& club : tables.Clubs)
        if (!club.MotherClubId.empty() && !ids.contains(club.MotherClubId))
            throw rt::DataError("clubs.csv", RowOf(tables.Clubs, club), "6",
                                "there is no " + club.MotherClubId);
}

void CheckCompetitions(const Tables& tables) {
    // Searches one table for an id; `member` says which field holds it, as the colour tables use
    // `CompId` and the others `Id`.
    const auto knows = [](const auto& records, const std::string& id, auto member) {
        return std::any_of(records.begin(), records.end(),
                           [&](const auto& record) { return record.*member == id; });
    };
    const auto& all = tables.Competitions;
    for (const Competition& competition : all) {
        const size_t row = RowOf(all, competition);
        if (competition.Clubs.empty()) throw rt::DataError("competitions.csv", row, "4", "no clubs");
        for (const auto& club : competition.Clubs)
            if (!knows(tables.Clubs, club, &Club::Id))
                throw rt::DataError("competitions.csv", row, "clubs", "there is no " + club);
        // An empty id means that there is no such cup and passes.
        for (const auto& cup : {competition.LeagueCupCompetitionId, competition.ChampionCupCompetitionId})
            if (!cup.empty() && !knows(all, cup, &Competition::Id))
                throw rt::DataError("competitions.csv", row, "cups", "there is no " + cup);
        // Each competition needs a row in both colour tables, not just in one of them.
        for (const auto* colors : {&tables.CompetitionsColor, &tables.CompetitionsColorB})
            if (!knows(*colors, competition.Id, &CompetitionColor::CompId))
                throw rt::DataError("competitions_color.csv", "no row for " + competition.Id);
    }
    for (const Nation& nation : tables.Nations)
        for (const auto& [type, ids] : nation.CompetitionIds)
            for (const auto& id : ids)
                if (!knows(all, id, &Competition::Id))
                    throw rt::DataError("nations.csv", RowOf(tables.Nations, nation), "competitions",
                                        "there is no " + id);
}

}   // namespace

void CheckCareer(const LevelTables& levels, const std::vector<Season>& seasons) {
    // The id must equal the position counted from 1: the first season stands in row 2, and 2 - 1 =
    // 1.
    for (const Season& season : seasons)
        if (season.Id != static_cast<int>(RowOf(seasons, season)) - 1)
            throw rt::DataError("seasons.csv", RowOf(seasons, season), "0",
                                "seasons must be 1, 2, 3 and so on");
    // Lets the first match belong to season 1 or 2; the loop over blocks of 20 below then insists
    // on 1.
    int before = 1;
    for (const Scene& scene : levels.Scenes) {
        const bool follows = scene.SeasonId == before || scene.SeasonId == before + 1;
        if (!follows || scene.SeasonId > static_cast<int>(seasons.size()))
            throw rt::DataError("scenes.csv", RowOf(levels.Scenes, scene), "2",
                                "seasons follow each other without a gap");
        // Matches beyond `MaxScene` may stand in the table without levels.
        if (scene.Levels.empty() && scene.Id <= levels.MaxScene)
            throw rt::DataError("levels.csv", "scene " + std::to_string(scene.Id) + " has no level");
        before = scene.SeasonId;
    }
    constexpr size_t scenesPerSeason = 20;   // the map, the awards and the titles count on it
    // Positions 0 to 19 must hold season 1, 20 to 39 season 2, and so on. The second half catches
    // a last season that is cut short: with 45 matches, position 44 fails because 45 % 20 is 5. An
    // empty table passes.
    for (size_t at = 0; at < levels.Scenes.size(); ++at)
        if (levels.Scenes[at].SeasonId != static_cast<int>(at / scenesPerSeason) + 1 ||
            (at + 1 == levels.Scenes.size() && (at + 1) % scenesPerSeason != 0))
            throw rt::DataError("scenes.csv", RowOf(levels.Scenes, levels.Scenes[at]), "2",
                                "every season has 20 scenes");
}

void CheckTogether(const Tables& tables) {
    CheckClubs(tables);
    CheckCompetitions(tables);
    CheckCareer(tables, tables.Seasons);
}

}   // namespace PZ::GameData
