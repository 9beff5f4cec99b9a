/*
 * Defines the kinds of match as one ordered enum, built from a name list that NeedMatchType also
 * uses to read tables. The range checks below rely on that order: a new value must go inside the
 * range of its competition, and the first and last names of a range must stay at its ends.
 */
#pragma once

#include "game/gamedata/EnumNames.h"

namespace PZ::GameData {

// clang-format off
#define MATCH_TYPES(X) \
    X(prize_goldenglobe) X(prize) X(training) X(training_star) X(trial) \
    X(friendly_match) X(league) X(league_cup) X(league_cup_semi_final) X(league_cup_final) \
    X(club_champion_cup) X(club_champion_cup_group) X(club_champion_cup_group_eliminated) \
    X(club_champion_cup_group_promoted) X(club_champion_cup_knockout) \
    X(club_champion_cup_knockout_semi_final) X(club_champion_cup_knockout_final) \
    X(continental_cup_qualifier) X(continental_cup_qualifier_eliminated) \
    X(continental_cup_qualifier_promoted) X(continental_cup_group) X(continental_cup_group_eliminated) \
    X(continental_cup_group_promoted) X(continental_cup_knockout) \
    X(continental_cup_knockout_semi_final) X(continental_cup_knockout_final) X(world_cup_qualifier) \
    X(world_cup_qualifier_eliminated) X(world_cup_qualifier_promoted) X(world_cup_group) \
    X(world_cup_group_eliminated) X(world_cup_group_promoted) X(world_cup_knockout) \
    X(world_cup_semi_final) X(world_cup_final) X(olympic_games_qualifier) \
    X(olympic_games_qualifier_promoted) X(olympic_games_group) X(olympic_games_group_promoted) \
    X(olympic_games_knockout) X(olympic_games_knockout_semi_final) X(olympic_games_knockout_final) \
    X(youth_world_cup_group) X(youth_world_cup_knockout) X(youth_world_cup_semi_final) \
    X(youth_world_cup_final) X(youth_continental_cup_group) X(youth_continental_cup_knockout) \
    X(youth_continental_cup_knockout_semi_final) X(youth_continental_cup_knockout_final)
// clang-format on

/// What kind of match a scene is. The order counts: each competition is a range of values, and tables may
/// hold the number. Two prizes and `prize` lie below `training`, which is 0.
enum class MatchType : int { prize_goldenboot = -3, MATCH_TYPES(ENUM_VALUE) };
static_assert(static_cast<int>(MatchType::training) == 0);
// Together with the check above, this stops the build when a name is added or removed without
// thought for the numbers in the tables. Two names swapped between the ends would still pass.
static_assert(static_cast<int>(MatchType::youth_continental_cup_knockout_final) == 47);

MatchType NeedMatchType(const Common::Util::TableRow& row, int column);

// Both ends belong to the range.
constexpr bool Between(MatchType type, MatchType first, MatchType last) {
    return type >= first && type <= last;
}

// Covers 0 to 2. The prizes are negative and friendly_match is 3, so neither counts as training.
constexpr bool IsTrainingType(MatchType type) {
    return Between(type, MatchType::training, MatchType::trial);
}
constexpr bool IsLeagueCupType(MatchType type) {
    return Between(type, MatchType::league_cup, MatchType::league_cup_final);
}
// Covers 8 to 14, including the group results "eliminated" and "promoted".
constexpr bool IsClubChampionCupType(MatchType type) {
    return Between(type, MatchType::club_champion_cup, MatchType::club_champion_cup_knockout_final);
}
/// Continental, world and olympic matches: the hero plays for the nation.
constexpr bool IsNationalType(MatchType type) {
    // Covers 15 to 39. The youth cups, 40 to 47, lie outside, and so does friendly_match.
    return Between(type, MatchType::continental_cup_qualifier, MatchType::olympic_games_knockout_final);
}

}   // namespace PZ::GameData
