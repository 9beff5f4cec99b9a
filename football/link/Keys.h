#pragma once

#include <string>
#include <string_view>

/// Settings that a level, the game's difficulty and the player's buffs change by name. Fields are named like
/// their keys. Lengths in metres, speeds in m/s. Formation keys hold for both teams: "Off" for the one with
/// the ball, "Def" for the other; their x counts from the half-way line towards the goal that a team attacks.
namespace football {

struct Keys {
    // box that the outfield block keeps inside; min = max: none
    float formationOffMinX = 0, formationOffMaxX = 0, formationOffMinY = 0, formationOffMaxY = 0;
    float formationDefMinX = 0, formationDefMaxX = 0, formationDefMinY = 0, formationDefMaxY = 0;
    float formationOffXLength = 35, formationOffYLength = 55;       // depth and width of the block
    float formationOffDCToBall = 7;                                 // back line stays so far behind the ball
    float formationOffDCLineMin = -40, formationOffDCLineMax = 0;   // limits of the back line
    float formationOffFCLineMin = 0, formationOffFCLineMax = 47.5f;   // limits of the front line
    float formationOffYFactor = 1;   // how far the block follows the ball sideways
    float formationDefXLength = 27, formationDefYLength = 55, formationDefYLengthMin = 55;
    float formationDefDCToBall = 25;
    float formationDefDCLineMin = -42, formationDefDCLineMax = -7;
    float formationDefFCLineMin = 0, formationDefFCLineMax = 17;
    float formationDefYFactor = 1;
    int oppoManmarkingPlayerNum = 3;   // opponents who mark a man
    int oppoHuntingPlayerNum = 1;      // opponents who go for the ball

    float idealShotDistance = 18;
    float max_shot_odds = 0.5f, min_shot_odds = 0.5f;   // readiness to shoot within it, and at 1.5 times it
    float ai_pass_weight = 1, ai_pass_minimum = 0.2f;

    float pitchHalfW = 55, pitchHalfH = 36;
    float goalBase = 0, goalDepth = 2.3f, goalHeight = 2.51f, goalHalfWidth = 3.73f;
    float penaltyAreaHalfW = 20.15f, penaltyAreaH = 16.5f;
    float ballRadius = 0.11f, gravity = -9.81f, groundFriction = 1.6f;
    float pz_min_shot_momentum = 18,
          pz_max_shot_momentum = 24;   // mean speed of a shot at shot power 0 and 1

    float match_difficulty = 0;   // adds a fifth of it to every property of team 1
    bool ai_offside = true;
    bool goal_shootable = true;   // false: the goal at +x is a wall
    bool referee_no_foul = true;
    bool enable_last_ditch = true, hero_burst_enabled = true;
    float ai_skill_followup_shoot_radius = 0, ai_skill_hero_tackle_radius = 0;   // hero burst
    bool enable_auto_dribble_past = false;
    bool ai_attacking_run = false, ai_forward_support = false, ai_support = false;
    bool ai_offside_trap = false;
    bool ai_passto_hero = false;
    bool ai_invalidate_passto = false;   // a scripted pass is skipped when its target is marked
    bool ai_dynamic_formation = false, ai_new_mark_support = false;
    bool ai_lesstackle = false;
    bool allowed_to_chase_ball = true;
    float max_defend_distance = 0;   // team 1 leaves its place by at most so much; 0: no limit
    float ai_extra_reaction_time_ms = 0;
    bool ai_curveball = false;
    bool enable_new_deflect_direction = false;
    bool ai_gkmove_new = false;
    float gk_save_speedup_max_rate = 1;
    bool heading_ball_direction_limit = false;
    bool fix_shot_direction = false;
    float new_runto_offside_time = 1;   // s a scripted runner waits on the offside line
    bool enable_player_strolls = true;
    bool log_notice = true;

    /// False when there is no such key or the value is no number; then nothing changes.
    bool Set(std::string_view key, std::string_view value);

    /// Every key with its value, one `"key" "value"` line each, not sorted.
    void Write(std::string& lines) const;
};

/// Calls `each(key, value)` for the lines of a settings text: `"key" "value"`. Skips whatever else is there.
template <typename Each>
void ReadKeyLines(std::string_view text, Each each) {
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        std::string_view parts[2];
        int found = 0;
        while (found < 2) {
            const auto open = line.find('"');
            const auto close = open == line.npos ? line.npos : line.find('"', open + 1);
            if (close == line.npos) break;
            parts[found++] = line.substr(open + 1, close - open - 1);
            line.remove_prefix(close + 1);
        }
        if (found == 2) each(parts[0], parts[1]);
    }
}

}   // namespace football
