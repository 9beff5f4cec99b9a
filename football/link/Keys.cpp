/*
 * Reads and writes settings by name through one table that pairs a key's text with a pointer to
 * its field. Set looks the key up, turns the text into a float and converts that to the field's
 * type; Write walks the same table and prints the values in a form that Set can read again. A
 * field without an entry in the table can neither be set by name nor written out.
 */
#include "football/link/Keys.h"

#include <charconv>
#include <cmath>
#include <optional>
#include <variant>

namespace football {
namespace {

using Field = std::variant<float Keys::*, int Keys::*, bool Keys::*>;

// The alternative that the variant holds also tells the field's type, so Set and Write need no
// separate tag.
struct Entry {
    std::string_view name;
    Field field;
};

// The key's text is made from the field's own name, so renaming a field also renames the key that
// levels use.
#define KEY(name)          \
    Entry {                \
#name, &Keys::name \
    }
// Write prints in this order. Set takes the first entry whose name matches exactly, including
// upper and lower case.
constexpr Entry entries[] = {
    KEY(formationOffMinX),
    KEY(formationOffMaxX),
    KEY(formationOffMinY),
    KEY(formationOffMaxY),
    KEY(formationDefMinX),
    KEY(formationDefMaxX),
    KEY(formationDefMinY),
    KEY(formationDefMaxY),
    KEY(formationOffXLength),
    KEY(formationOffYLength),
    KEY(formationOffDCToBall),
    KEY(formationOffDCLineMin),
    KEY(formationOffDCLineMax),
    KEY(formationOffFCLineMin),
    KEY(formationOffFCLineMax),
    KEY(formationOffYFactor),
    KEY(formationDefXLength),
    KEY(formationDefYLength),
    KEY(formationDefYLengthMin),
    KEY(formationDefDCToBall),
    KEY(formationDefDCLineMin),
    KEY(formationDefDCLineMax),
    KEY(formationDefFCLineMin),
    KEY(formationDefFCLineMax),
    KEY(formationDefYFactor),
    KEY(oppoManmarkingPlayerNum),
    KEY(oppoHuntingPlayerNum),
    KEY(idealShotDistance),
    KEY(max_shot_odds),
    KEY(min_shot_odds),
    KEY(ai_pass_weight),
    KEY(ai_pass_minimum),
    KEY(pitchHalfW),
    KEY(pitchHalfH),
    KEY(goalBase),
    KEY(goalDepth),
    KEY(goalHeight),
    KEY(goalHalfWidth),
    KEY(penaltyAreaHalfW),
    KEY(penaltyAreaH),
    KEY(ballRadius),
    KEY(gravity),
    KEY(groundFriction),
    KEY(pz_min_shot_momentum),
    KEY(pz_max_shot_momentum),
    KEY(match_difficulty),
    KEY(ai_offside),
    KEY(goal_shootable),
    KEY(referee_no_foul),
    KEY(enable_last_ditch),
    KEY(hero_burst_enabled),
    KEY(ai_skill_followup_shoot_radius),
    KEY(ai_skill_hero_tackle_radius),
    KEY(enable_auto_dribble_past),
    KEY(ai_attacking_run),
    KEY(ai_forward_support),
    KEY(ai_support),
    KEY(ai_offside_trap),
    KEY(ai_passto_hero),
    KEY(ai_invalidate_passto),
    KEY(ai_dynamic_formation),
    KEY(ai_new_mark_support),
    KEY(ai_lesstackle),
    KEY(allowed_to_chase_ball),
    KEY(max_defend_distance),
    KEY(ai_extra_reaction_time_ms),
    KEY(ai_curveball),
    KEY(enable_new_deflect_direction),
    KEY(ai_gkmove_new),
    KEY(gk_save_speedup_max_rate),
    KEY(heading_ball_direction_limit),
    KEY(fix_shot_direction),
    KEY(new_runto_offside_time),
    KEY(enable_player_strolls),
    KEY(log_notice),
};
#undef KEY

/// "3", "3.0f" and "1E-05" are numbers, "true" and "false" are 1 and 0.
std::optional<float> Number(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    // Just the start of the text is compared, and only in these two spellings; "TRUE" goes on to
    // the number parser and is refused.
    if (text.starts_with("true") || text.starts_with("True")) return 1.0f;
    if (text.starts_with("false") || text.starts_with("False")) return 0.0f;
    // from_chars takes a minus sign but no plus, so "+5" would fail without this.
    if (text.starts_with('+')) text.remove_prefix(1);
    float value = 0;
    // Parsing stops at the first character that does not fit, which is how "3.0f" gives 3.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars also accepts "inf" and "nan", hence the check for finite values. The limit keeps
    // the cast to int in Set within range; 1000000 itself still passes.
    if (error != std::errc() || !std::isfinite(value) || std::fabs(value) > 1e6f) return std::nullopt;
    return value;
}

}   // namespace

bool Keys::Set(std::string_view key, std::string_view value) {
    for (const Entry& entry : entries) {
        if (entry.name != key) continue;
        const auto number = Number(value);
        // Leaves before anything is assigned, so a bad value keeps the old setting.
        if (!number) return false;
        // get_if gives null for the alternatives that are not held, so exactly one of these three
        // assignments runs.
        if (auto* real = std::get_if<float Keys::*>(&entry.field)) this->** real = *number;
        // The cast cuts towards zero: "2.9" becomes 2 and "-0.5" becomes 0.
        if (auto* whole = std::get_if<int Keys::*>(&entry.field)) this->** whole = static_cast<int>(*number);
        if (auto* flag = std::get_if<bool Keys::*>(&entry.field)) this->** flag = *number != 0;
        return true;
    }
    return false;
}

// Appends to the text and keeps what is already in it.
void Keys::Write(std::string& lines) const {
    for (const Entry& entry : entries) {
        // Declared outside the lambda because the view in text points into it until the line is
        // appended. 32 characters hold the longest float or int printed here.
        char number[32];
        std::string_view text;
        const auto print = [&](auto value) {
            // Without a format, to_chars prints the shortest text that reads back as the same
            // value, so 0.2f comes out as 0.2.
            const auto end = std::to_chars(number, number + sizeof number, value).ptr;
            text = {number, static_cast<std::size_t>(end - number)};
        };
        if (auto* real = std::get_if<float Keys::*>(&entry.field)) print(this->**real);
        if (auto* whole = std::get_if<int Keys::*>(&entry.field)) print(this->**whole);
        if (auto* flag = std::get_if<bool Keys::*>(&entry.field)) text = this->**flag ? "true" : "false";
        lines.append("\"").append(entry.name).append("\" \"").append(text).append("\"\n");
    }
}

}   // namespace football
