/*
 * Finds scenes whose match could not be staged, whatever club or nation the player has. FixturesOf
 * sorts the scenes into groups by season and by row of the draws table, PossibleCompetitions works
 * out which competitions a scene may stand for, and OpponentsExist holds the opponent's place in
 * each scene against the club lists of those competitions. World cup and Olympic groups go on to
 * CheckStrangers, which looks for a spare team from another continent. A row of draws is known by
 * its address, so grouping and checking must use the same array.
 */
#include "tools/contentc/tables/rules/FixtureRules.h"

#include <map>
#include <set>

#include "runtime/core/Format.h"
#include "tools/contentc/tables/rules/CareerTables.h"

namespace content {
namespace {

using namespace PZ::GameData;
using enum PZ::GameData::MatchType;

/// Kinds of match that draw their opponents from the same places.
struct Draw {
    // A run of enum values with both ends included, as the friendly row, whose ends are equal,
    // shows.
    MatchType first, last;
    // Upper limit for ClubOrderId, which counts from 0. A competition with fewer clubs lowers it:
    // 20 clubs under a limit of 32 leave places 0 to 19.
    int places;
};
// A scene whose type falls in no row is left out by FixturesOf, so OpponentsExist does not look at
// it. A new kind of match therefore needs a row here to be checked.
constexpr Draw draws[] = {
    {friendly_match, friendly_match, 14},
    {league, league_cup_final, 32},
    {club_champion_cup, club_champion_cup_knockout_final, 20},
    {continental_cup_qualifier, continental_cup_qualifier_promoted, 5},
    {continental_cup_group, continental_cup_group_promoted, 4},
    {continental_cup_knockout, continental_cup_knockout_final, 16},
    {world_cup_qualifier, world_cup_qualifier_promoted, 5},
    {world_cup_group, world_cup_group_promoted, 4},
    {world_cup_knockout, world_cup_final, 16},
    {olympic_games_qualifier, olympic_games_qualifier_promoted, 5},
    {olympic_games_group, olympic_games_group_promoted, 4},
    {olympic_games_knockout, olympic_games_knockout_final, 16},
};

/// The matches of one draw in one season, in their order.
using Fixtures = std::vector<const Scene*>;

std::map<std::pair<int, const Draw*>, Fixtures> FixturesOf(const Tables& tables) {
    // The values point into tables.Scenes, so the tables must outlive this map and stay unchanged.
    // An entry comes into being only with its first scene, so no list in it is empty.
    std::map<std::pair<int, const Draw*>, Fixtures> all;
    for (const Scene& scene : tables.Scenes)
        for (const Draw& draw : draws)
            if (Between(scene.MatchType, draw.first, draw.last))
                all[{scene.SeasonId, &draw}].push_back(&scene);
    return all;
}

/// Which competitions a scene can mean.
std::set<const Competition*> PossibleCompetitions(const Tables& tables, const Scene& scene) {
    // Find gives null for an unknown id. The null stays in the set on purpose, and OpponentsExist
    // reports it as a missing competition with 0 places.
    if (scene.MatchType == friendly_match) return {Find(tables.Competitions, "Comp_FriendlyMatch")};
    std::set<const Competition*> possible;
    if (IsNationalType(scene.MatchType)) {
        for (const Nation& nation : tables.Nations)
            for (const auto& id : nation.CompetitionIds.at(scene.MatchType))
                possible.insert(Find(tables.Competitions, id));
        return possible;
    }
    for (const Club& club : tables.Clubs) {
        const bool isReserve = !club.MotherClubId.empty();
        // Reserve teams count in season 1 only; from season 2 on, their competitions are no longer
        // among the possible ones.
        if (club.IsNationalTeam() || (scene.SeasonId > 1 && isReserve)) continue;
        const Competition* own = Find(tables.Competitions, club.CompId);
        if (!own || own->LeagueCupCompetitionId.empty()) continue;   // the academy
        possible.insert(
            Find(tables.Competitions, IsLeagueCupType(scene.MatchType)         ? own->LeagueCupCompetitionId
                                      : IsClubChampionCupType(scene.MatchType) ? own->ChampionCupCompetitionId
                                                                               : own->Id));
    }
    return possible;
}

/// A first opponent from the player's own continent gives way to a stranger that nobody meets, and the game
/// does not take one at place 0.
void CheckStrangers(Check& check, const Tables& tables, const Scene& first, const std::set<int>& met) {
    for (const Nation& nation : tables.Nations) {
        // Without a national team the loop over places does not run, so the nation is reported as
        // having no spare team.
        const Club* own = Find(tables.Clubs, "National_" + nation.Id);
        for (const auto& id : nation.CompetitionIds.at(first.MatchType)) {
            // The result is used without a null test, which relies on OpponentsExist having called
            // CheckTogether first.
            const auto& teams = Find(tables.Competitions, id)->Clubs;
            bool hasOne = false;
            // With places 0, 1 and 2 met and four teams listed, only place 3 is left to try, and
            // its team must come from another continent.
            for (int place = 1; own && place < std::ssize(teams); ++place)
                hasOne |=
                    !met.contains(place) && Find(tables.Clubs, teams[place])->Continent != own->Continent;
            if (!hasOne)
                check.Fail("scenes.csv", RowOf(first), "ClubOrderId",
                           id + " has no spare team from outside the continent of " + nation.Id);
        }
    }
}

}   // namespace

void KindsOfMatchCanBePlayed(Check& check) {
    const Tables tables = ReadCareerTables();
    for (const Scene& scene : tables.Scenes) {
        const auto fail = [&](const char* column, const char* why) {
            check.Fail("scenes.csv", RowOf(scene), column, why);
        };
        if (scene.MatchType == club_champion_cup) fail("MatchType", "needs its stage: group or knockout");
        // This goes by the order of the enum: whatever is declared after
        // olympic_games_knockout_final is refused.
        if (scene.MatchType > olympic_games_knockout_final) fail("MatchType", "there are no youth cups");
    }
}

void OpponentsExist(Check& check) {
    const Tables tables = ReadCareerTables();
    CheckTogether(tables);   // every id below names something
    for (const auto& [key, fixtures] : FixturesOf(tables)) {
        const Draw& draw = *key.second;
        std::set<int> met;
        // The places of the whole season are gathered before any scene is judged, because the test
        // for a spare place needs them all. A place met twice counts once.
        for (const Scene* scene : fixtures) met.insert(scene->ClubOrderId);
        for (const Scene* scene : fixtures) {
            const auto fail = [&](const std::string& why) {
                check.Fail("scenes.csv", RowOf(*scene), "ClubOrderId", why);
            };
            for (const Competition* competition : PossibleCompetitions(tables, *scene)) {
                const int places =
                    competition ? std::min<int>(draw.places, std::ssize(competition->Clubs)) : 0;
                const std::string name = competition ? competition->Id : "a missing competition";
                if (scene->ClubOrderId < 0 || scene->ClubOrderId >= places)
                    fail(rt::Format("{0} has {1} places", name, places));
                // At least one place must stay free. In a group of 4, matches against places 0, 1
                // and 2 pass, while a fourth different place makes every scene of the group fail.
                if (std::ssize(met) >= places) fail(name + " needs a place that nobody meets");
            }
        }
        if (draw.first == world_cup_group || draw.first == olympic_games_group)
            CheckStrangers(check, tables, *fixtures.front(), met);
    }
}

}   // namespace content
