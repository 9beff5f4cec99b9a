/*
 * Rebuilds the list of won trophies from the scenes and the player's progress, and keeps no store
 * of its own. `Collect` walks the scenes, asks `HonoursOf` what each may have brought, lets
 * `TrophyOf` confirm and describe it, and groups the results by kind. `TrophyOf` can also be asked
 * alone for one match. Prizes and competitions take separate paths there, told apart by the sign
 * of the match type.
 */
#include "game/rewards/glory/TrophyShelves.h"

#include <algorithm>
#include <ranges>

#include "game/career/map/Titles.h"
#include "game/career/map/UI_TourPitch.h"
#include "game/gamedata/FeatureTables.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/core/Text.h"

namespace TrophyShelves {

namespace {

using PZ::GameData::MatchType;
using PZ::GameData::Scene;

struct PlainTrophy {
    const char* picture;
    int priority;
};

std::optional<PlainTrophy> PlainTrophyOf(const Scene& scene, MatchType type) {
    using enum MatchType;
    if (type == olympic_games_knockout_final) return PlainTrophy{"trophy_olympic", 10};
    if (type == youth_world_cup_final || type == youth_continental_cup_knockout_final)
        return PlainTrophy{"trophy_league", 10};
    // The finals above count whatever the rank; from here on only rank 1 does. Hence
    // `isSecondPlace`, which is set for rank 0, can be true only for those Olympic and youth
    // finals.
    if (scene.SeasonRank != 1) return std::nullopt;
    switch (type) {
        case league:
            return PlainTrophy{"trophy_league", 10};
        case league_cup_final:
            return PlainTrophy{"trophy_leaguecup", 16};
        case club_champion_cup_knockout_final:
            return PlainTrophy{"trophy_championcup", 4};
        case continental_cup_knockout_final:
            return PlainTrophy{"trophy_continentalcup", scene.CompId == "Comp_YouthAsianCup" ? 4 : 3};
        case world_cup_final:
            return PlainTrophy{"trophy_worldcup", 0};
        default:
            return std::nullopt;
    }
}

/// As match types; those of the prizes lie below 0.
std::vector<MatchType> HonoursOf(const Scene& scene) {
    // When the next scene id has a prize, that prize takes the place of this match's own type, so
    // the scene yields no competition trophy.
    std::vector<MatchType> types{PZ::GameData::HavePrize(scene.Id + 1) ? MatchType::prize : scene.MatchType};
    // Season awards hang on scenes whose id divides by 20. Such a scene can give up to three
    // honours: the one above, the globe and the boot.
    if (scene.Id % 20 != 0) return types;
    if (PZ::SeasonAwardManager::IsActivated(scene.SeasonId)) {
        for (const MatchType award : {MatchType::prize_goldenglobe, MatchType::prize_goldenboot})
            if (PlayerSeasonDataSave::HasSeasonTrophy(scene.SeasonId, int(award))) types.push_back(award);
    } else if (PZ::GameData::HasGoldenGlobeNew(scene.SeasonId)) {
        types.push_back(MatchType::prize_goldenglobe);
    }
    return types;
}

}   // namespace

const std::map<std::string, int, std::less<>>& TrophyTypeDict() {
    // clang-format off
    static const std::map<std::string, int, std::less<>> priorities = {
        {"Comp_EuropeanCupA", 3}, {"Comp_AmericanCupA", 3}, {"Comp_AmericanGoldCupA", 3}, {"Comp_AsianCupA", 3},
        {"Comp_AfricanCupA", 3}, {"Comp_AsianChampionshipCup", 4}, {"Comp_SouthAmericanChampionshipCup", 4},
        {"Comp_EnglishLeagueA", 5}, {"Comp_SpanishLeagueA", 6}, {"Comp_ItalianLeagueA", 7},
        {"Comp_GermanLeagueA", 8}, {"Comp_FrenchLeagueA", 9}, {"Comp_BrazilLeagueA", 10},
        {"Comp_DutchLeagueA", 10}, {"Comp_PortugueseLeagueA", 10}, {"Comp_EnglishCup", 11},
        {"Comp_SpanishCup", 12}, {"Comp_ItalianCup", 13}, {"Comp_GermanCup", 14}, {"Comp_FrenchCup", 15},
        {"Comp_BrazilCup", 16}};
    // clang-format on
    return priorities;
}

TrophyType KindOfPrize(const std::string& prize) {
    const std::string name = rt::ToLower(prize);
    if (name.find("goldenglobe") != std::string::npos) return {1, SeasonAwardGlobeTitle};
    if (name.find("goldenboot") != std::string::npos) return {1, SeasonAwardBootTitle};
    return {2, "goldenboy"};
}

std::optional<Trophy> TrophyOf(const Scene& scene, int matchType) {
    // With raw progress at 40, scene 39 counts and scene 40 does not.
    if (scene.Id >= GameProgress::RawProgress()) return std::nullopt;
    Trophy trophy{.season = scene.SeasonId, .matchType = matchType};
    if (trophy.IsPrize()) {
        const std::string prize =
            MatchType(matchType) == MatchType::prize_goldenboot ? "goldenboot" : Titles::PrizeAfter(scene.Id);
        trophy.kind = KindOfPrize(prize);
        trophy.picture = "trophy_" + prize;
        trophy.plainPicture = "trophy_bestyoungplayer";
        return trophy;
    }
    // Without a plain trophy the competition stays null as well, so the single test below covers
    // both before `plain` is read.
    const std::optional<PlainTrophy> plain = PlainTrophyOf(scene, MatchType(matchType));
    const PZ::GameData::Competition* competition =
        plain ? PZ::GameData::GetCompetitionByScene(scene, {}) : nullptr;
    if (!competition) return std::nullopt;
    const auto own = TrophyTypeDict().find(competition->Id);
    // A priority of the competition's own beats that of the match type: a `league_cup_final` of
    // Comp_EnglishCup gets 11, not 16.
    trophy.kind = {own == TrophyTypeDict().end() ? plain->priority : own->second, competition->NameStr};
    trophy.picture = UI_TourPitch::TrophyRuleNewDict(competition->Id);
    trophy.plainPicture = plain->picture;
    trophy.isSecondPlace = scene.SeasonRank == 0;
    const PZ::GameData::Club* team = PZ::GameData::IsNationalMatch(scene, {})
                                         ? PZ::GameData::GetNationalTeam(PlayerSetting::Nationality(), false)
                                         : PZ::GameDataEffective::GetSeasonClub(scene.SeasonId, false);
    if (team) trophy.team = team->NameStr;
    return trophy;
}

std::vector<Shelf> Collect() {
    std::vector<Shelf> shelves;
    for (const Scene& scene : PZ::GameData::GetScenes()) {
        if (scene.SeasonId < 1 || scene.Id >= GameProgress::RawProgress()) continue;
        for (const MatchType type : HonoursOf(scene)) {
            std::optional<Trophy> trophy = TrophyOf(scene, int(type));
            if (!trophy) continue;
            // Priority and title must both match, so competitions of equal priority keep separate
            // shelves. `one[0]` needs a filled shelf, which the `push_back` right after
            // `emplace_back` provides.
            const auto shelf =
                std::ranges::find(shelves, trophy->kind, [](const Shelf& one) { return one[0].kind; });
            (shelf == shelves.end() ? shelves.emplace_back() : *shelf).push_back(std::move(*trophy));
        }
    }
    // The second key puts the boot below the globe, as both have priority 1. The stable sort
    // leaves other ties, such as the leagues at 10, in the order in which their shelves were
    // begun.
    std::ranges::stable_sort(shelves, {}, [](const Shelf& shelf) {
        return std::pair(shelf[0].kind.Priority, shelf[0].kind.Title == SeasonAwardBootTitle);
    });
    return shelves;
}

}   // namespace TrophyShelves
