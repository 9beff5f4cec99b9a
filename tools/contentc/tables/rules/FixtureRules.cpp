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
    MatchType first, last;
    int places;
};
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
    std::map<std::pair<int, const Draw*>, Fixtures> all;
    for (const Scene& scene : tables.Scenes)
        for (const Draw& draw : draws)
            if (Between(scene.MatchType, draw.first, draw.last))
                all[{scene.SeasonId, &draw}].push_back(&scene);
    return all;
}

enum class Round { Other, Qualifier, Group, Knockout, Semi, Final };

Round RoundOf(MatchType type) {
    const auto isAmong = [type](std::initializer_list<MatchType> types) {
        return std::ranges::count(types, type) > 0;
    };
    if (Between(type, continental_cup_qualifier, continental_cup_qualifier_promoted) ||
        Between(type, world_cup_qualifier, world_cup_qualifier_promoted) ||
        Between(type, olympic_games_qualifier, olympic_games_qualifier_promoted))
        return Round::Qualifier;
    if (Between(type, club_champion_cup_group, club_champion_cup_group_promoted) ||
        Between(type, continental_cup_group, continental_cup_group_promoted) ||
        Between(type, world_cup_group, world_cup_group_promoted) ||
        Between(type, olympic_games_group, olympic_games_group_promoted))
        return Round::Group;
    if (isAmong({league_cup, club_champion_cup_knockout, continental_cup_knockout, world_cup_knockout,
                 olympic_games_knockout}))
        return Round::Knockout;
    if (isAmong({league_cup_semi_final, club_champion_cup_knockout_semi_final,
                 continental_cup_knockout_semi_final, world_cup_semi_final,
                 olympic_games_knockout_semi_final}))
        return Round::Semi;
    if (isAmong({league_cup_final, club_champion_cup_knockout_final, continental_cup_knockout_final,
                 world_cup_final, olympic_games_knockout_final}))
        return Round::Final;
    return Round::Other;
}

/// Olympic matches name no stage.
bool NamesItsStage(const Scene& scene) {
    const std::string& stage = scene.InfoStr;
    switch (scene.MatchType <= world_cup_final ? RoundOf(scene.MatchType) : Round::Other) {
        case Round::Other:
            return stage.empty();
        case Round::Qualifier:
            return stage == "CompName_Qualifier";
        case Round::Group:
            return stage == "CompName_Group_Stage";
        case Round::Knockout:
            return stage == "CompName_Round16" || stage == "CompName_QTR";
        case Round::Semi:
            return stage == "CompName_Semi";
        case Round::Final:
            return stage == "CompName_Final";
    }
    return false;
}

/// Which competitions a scene can mean.
std::set<const Competition*> PossibleCompetitions(const Tables& tables, const Scene& scene) {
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

/// Once in a knockout; else once at home and once away, in the same kind of match.
bool MayMeetAgain(const Scene& before, const Scene& scene) {
    const Round first = RoundOf(before.MatchType), second = RoundOf(scene.MatchType);
    if (first >= Round::Knockout || second >= Round::Knockout)
        return first < Round::Knockout || second < Round::Knockout;
    return before.MatchType == scene.MatchType && before.IsHome != scene.IsHome;
}

/// A first opponent from the player's own continent gives way to a stranger that nobody meets, and the game
/// does not take one at place 0.
void CheckStrangers(Check& check, const Tables& tables, const Scene& first, const std::set<int>& met) {
    for (const Nation& nation : tables.Nations) {
        const Club* own = Find(tables.Clubs, "National_" + nation.Id);
        for (const auto& id : nation.CompetitionIds.at(first.MatchType)) {
            const auto& teams = Find(tables.Competitions, id)->Clubs;
            bool hasOne = false;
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

void StagesFitTheKindOfMatch(Check& check) {
    const Tables tables = ReadCareerTables(check);
    for (const Scene& scene : tables.Scenes) {
        const auto fail = [&](const char* column, const char* why) {
            check.Fail("scenes.csv", RowOf(scene), column, why);
        };
        if (scene.MatchType == club_champion_cup) fail("MatchType", "needs its stage: group or knockout");
        if (scene.MatchType > olympic_games_knockout_final) fail("MatchType", "there are no youth cups");
        if (!NamesItsStage(scene)) fail("InfoStr", "is not the stage of this kind of match");
        const Round round = RoundOf(scene.MatchType);
        if (round >= Round::Knockout && scene.MyScore == scene.OppoScore)
            fail("MyScore", "a knockout is never drawn");
        if (round == Round::Final && scene.SeasonRank != (scene.MyScore > scene.OppoScore))
            fail("SeasonRank", "1 = won, 0 = lost");
    }
    for (const auto& [draw, fixtures] : FixturesOf(tables)) {
        MatchType reached = league;
        for (const Scene* scene : fixtures) {
            if (scene->MatchType <= league) continue;
            if (scene->MatchType < reached)
                check.Fail("scenes.csv", RowOf(*scene), "MatchType", "comes after a later stage of its cup");
            reached = std::max(reached, scene->MatchType);
        }
    }
}

void OpponentsExistAndVary(Check& check) {
    const Tables tables = ReadCareerTables(check);
    CheckTogether(tables);   // every id below names something
    for (const auto& [key, fixtures] : FixturesOf(tables)) {
        const Draw& draw = *key.second;
        std::set<int> met;
        for (const Scene* scene : fixtures) met.insert(scene->ClubOrderId);
        for (const Scene* scene : fixtures) {
            const auto fail = [&](const std::string& why) {
                check.Fail("scenes.csv", RowOf(*scene), "ClubOrderId", why);
            };
            for (const Scene* before : fixtures)
                if (before->Id < scene->Id && before->ClubOrderId == scene->ClubOrderId &&
                    !MayMeetAgain(*before, *scene))
                    fail(rt::Format("this opponent was already met in scene {0}", before->Id));
            for (const Competition* competition : PossibleCompetitions(tables, *scene)) {
                const int places =
                    competition ? std::min<int>(draw.places, std::ssize(competition->Clubs)) : 0;
                const std::string name = competition ? competition->Id : "a missing competition";
                if (scene->ClubOrderId < 0 || scene->ClubOrderId >= places)
                    fail(rt::Format("{0} has {1} places", name, places));
                if (std::ssize(met) >= places) fail(name + " needs a place that nobody meets");
            }
        }
        if (draw.first == world_cup_group || draw.first == olympic_games_group)
            CheckStrangers(check, tables, *fixtures.front(), met);
    }
}

}   // namespace content
