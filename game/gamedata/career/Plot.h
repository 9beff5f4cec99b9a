/*
 * Describes the texts of the career and the lines that are chosen by conditions. A PlotString
 * holds only a text id, its type and up to five conditions; the words themselves are in a String,
 * with one entry for each language. The weights are kept once for each condition in
 * PlotConditions, and the lines point to them there. The tables name conditions and types by the
 * words in the lists below, so a renamed entry must be renamed in the tables as well.
 */
#pragma once

#include <array>
#include <map>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/gamedata/EnumNames.h"

namespace PZ::GameData {

/// Number of interface languages, in the order of the table's columns.
constexpr int LanguageCount = 23;

/// A text of the career: names of clubs and competitions, stories, news. Interface texts are elsewhere.
struct String {
    // Also the key of this text in the map that ReadStrings returns.
    std::string Id;
    // Index 0 comes from column 1 of the table, index 22 from column 23.
    std::array<std::string, LanguageCount> Contents;
};

// clang-format off
#define PLOT_CONDITIONS(X) \
    X(before_n_minutes) X(after_n_minutes) X(tie) X(lead) X(lag_behind) X(self_goals_n) \
    X(self_goals_more_than_n) X(self_goals_less_than_n) X(oppo_goals_n) X(oppo_goals_more_than_n) \
    X(oppo_goals_less_than_n) X(corner) X(freekick) X(throwin) X(penalty) X(kick_distance_more_than_n) \
    X(kick_distance_less_than_n) X(kick_gk) X(kick_backcourt) X(kick_midfield) X(kick_forecourt) \
    X(hero_goals_n) X(hero_goals_more_than_n) X(hero_goals_less_than_n) X(hero_assists_n) \
    X(hero_assists_more_than_n) X(hero_assists_less_than_n) X(self_lag_behind_gap_more_than_n) \
    X(self_lag_behind_gap_n) X(self_lead_gap_more_than_n) X(self_lead_gap_n) X(total_goals_more_than_n) \
    X(total_goals_n) X(rain) X(winning_streak_n) X(winning_streak_more_than_n) X(losing_streak_n) \
    X(losing_streak_more_than_n) X(league) X(continental_cup_group) X(continental_cup_knockout) \
    X(league_cup) X(continental_cup_qualifier) X(world_cup_qualifier) X(world_cup) X(home) X(away) \
    X(club_champion_cup) X(unbeaten_streak_n) X(last_match_self_lead_gap_n) X(hero_goal_streak_n) \
    X(hero_goal_streak_more_than_n) X(last_match_hero_goal_n) X(last_match_hero_goal_more_than_n) \
    X(hero_assist_streak_n) X(hero_assist_streak_more_than_n) X(hero_kick_off) X(lose_ball) \
    X(winning_ball) X(equalizer) X(ball_in_play) X(foul_penalty) X(foul_freekick) X(cine_pass_steak_n) \
    X(cine_shoot_in_restricted_zone) X(cine_header) X(cine_long_range_shoot) X(cine_freekick) \
    X(cine_penalty) X(cine_lose_possession) X(cine_goal) X(cine_self_team_penalty) \
    X(cine_self_team_goal_streak_n) X(cine_oppo_team_goal_streak_n) \
    X(kick_distance_to_sideline_less_than_n) X(kick_backcourt_defenser_less_than_n) \
    X(kick_distance_to_defenser_less_than_n) X(home_win_streak_n) X(away_win_streak_n) \
    X(recent_5_win_n) X(recent_5_lose_n) X(n_to_reach_carrier_50_goals) X(carrier_match_n) \
    X(season_remain_round_n) X(continental_cup_knockout_semi_final) X(continental_cup_knockout_final) \
    X(league_cup_semi_final) X(league_cup_final) X(world_cup_semi_final) X(world_cup_final) \
    X(club_champion_cup_group) X(world_cup_group) X(world_cup_knockout) X(club_champion_cup_knockout) \
    X(club_champion_cup_knockout_semi_final) X(club_champion_cup_knockout_final) \
    X(continental_cup_qualifier_eliminated) X(continental_cup_qualifier_promoted) \
    X(continental_cup_group_eliminated) X(continental_cup_group_promoted) \
    X(world_cup_qualifier_eliminated) X(world_cup_qualifier_promoted) X(world_cup_group_eliminated) \
    X(world_cup_group_promoted) X(club_champion_cup_group_eliminated) \
    X(club_champion_cup_group_promoted) X(olympic_games_qualifier) X(olympic_games_qualifier_promoted) \
    X(olympic_games_group) X(olympic_games_group_promoted) X(olympic_games_knockout) \
    X(olympic_games_knockout_semi_final) X(olympic_games_knockout_final) X(youth_world_cup_group) \
    X(youth_world_cup_knockout) X(youth_world_cup_semi_final) X(youth_world_cup_final) \
    X(youth_continental_cup_group) X(youth_continental_cup_knockout) \
    X(youth_continental_cup_knockout_semi_final) X(youth_continental_cup_knockout_final)
// clang-format on
/// What a commentary or news line may ask of the match.
NAMED_ENUM(PlotConditionId, PLOT_CONDITIONS)

#define PLOT_WEIGHT_TYPES(X) X(Constant) X(Variable)
NAMED_ENUM(PlotWeightType, PLOT_WEIGHT_TYPES)

#define PLOT_STRING_TYPES(X) X(Opening) X(InMatch) X(News) X(Twitter)
NAMED_ENUM(PlotStringType, PLOT_STRING_TYPES)

struct PlotCondition {
    // Repeats the key under which PlotConditions holds this entry, so that code with only a
    // pointer to the condition can still tell which one it is.
    PlotConditionId Id{};
    // Read from column 1 of the condition table; the additional weight follows in column 2.
    float WeightBase = 0;
    float WeightAdditional = 0;   // for each unit above the parameter
    PlotWeightType WeightType{};
};
using PlotConditions = std::map<PlotConditionId, PlotCondition>;

// Also sets how many column pairs ReadPlotStrings reads: five pairs take columns 2 to 11. A change
// here needs a change of the table.
constexpr int PlotStringConditionCount = 5;

// One line that may be shown, with what it asks of the match. It does not own its conditions, so a
// copy points to the same ones as the original.
struct PlotString {
    std::string Id;   // text id
    // Also the key of the group that holds this line in PlotStrings.
    PlotStringType Type{};
    std::array<const PlotCondition*, PlotStringConditionCount> Conditions{};   // none in an empty place
    // Goes with Conditions by index: Params[2] belongs to Conditions[2]. It stays 0 where there is
    // no condition.
    std::array<float, PlotStringConditionCount> Params{};
};
using PlotStrings = std::map<PlotStringType, std::vector<PlotString>>;

// Of several rows with the same id, the first counts and the others are ignored.
std::unordered_map<std::string, String> ReadStrings(const std::string& file);
// Unlike with texts, a second row for the same condition is an error.
PlotConditions ReadPlotConditions(const std::string& file);
/// The strings point into `conditions`, which must outlive them.
PlotStrings ReadPlotStrings(const std::string& file, const PlotConditions& conditions);

}   // namespace PZ::GameData
