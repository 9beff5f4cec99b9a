/*
 * Turns a level and the settings of a match into the text that configures the engine.
 * `WriteConfigText` gathers the lines in a fixed order: first the level's own numbers and toggles,
 * then what the match lays over them. That order matters, since a key may be written twice and the
 * later line wins. Some settings leave as separate pairs instead of lines, and the prefix and the
 * hero's lines are built by functions of their own.
 */
#include "game/engine/ConfigText.h"

#include "game/protocol/level_generated.h"
#include "runtime/core/Text.h"

namespace {

// Without this overload a bool would turn into an int and be written as 1 or 0.
std::string ValueText(bool value) {
    return value ? "true" : "false";
}
std::string ValueText(int value) {
    return rt::ToText(value);
}
std::string ValueText(float value) {
    return rt::ToText(value);
}

// Collects the lines in the order of the calls, which decides between two lines of the same key.
class Lines {
public:
    template <class Value>
    void Add(std::string_view key, Value value) {
        // `Add("goal_shootable", true)` appends `"goal_shootable" "true"` and a line feed. Nothing
        // is escaped, so a key must not contain quotes.
        text.append("\"").append(key).append("\" \"").append(ValueText(value)).append("\"\n");
    }
    // Moves the text out, so it is the last call on the object.
    std::string Take() { return std::move(text); }

private:
    std::string text;
};

void AddFormationBox(Lines& lines, const PZLevel::LevelData& level) {
    lines.Add("formationOffMinX", level.FormationOffMinX());
    lines.Add("formationOffMaxX", level.FormationOffMaxX());
    lines.Add("formationOffMinY", level.FormationOffMinY());
    lines.Add("formationOffMaxY", level.FormationOffMaxY());
    lines.Add("formationDefMinX", level.FormationDefMinX());
    lines.Add("formationDefMaxX", level.FormationDefMaxX());
    lines.Add("formationDefMinY", level.FormationDefMinY());
    lines.Add("formationDefMaxY", level.FormationDefMaxY());
}

void AddTactics(Lines& lines, const PZLevel::LevelData& level) {
    lines.Add("formationOffXLength", level.FormationOffXLength());
    lines.Add("formationOffYLength", level.FormationOffYLength());
    lines.Add("formationOffDCToBall", level.FormationOffDCToBall());
    lines.Add("formationOffDCLineMin", level.FormationOffDCLineMin());
    lines.Add("formationOffDCLineMax", level.FormationOffDCLineMax());
    lines.Add("formationOffFCLineMin", level.FormationOffFCLineMin());
    lines.Add("formationOffFCLineMax", level.FormationOffFCLineMax());
    lines.Add("formationOffYFactor", level.FormationOffYFactor());
    lines.Add("formationDefXLength", level.FormationDefXLength());
    lines.Add("formationDefYLength", level.FormationDefYLength());
    lines.Add("formationDefYLengthMin", level.FormationDefYLengthMin());
    lines.Add("formationDefDCToBall", level.FormationDefDCToBall());
    lines.Add("formationDefDCLineMin", level.FormationDefDCLineMin());
    lines.Add("formationDefDCLineMax", level.FormationDefDCLineMax());
    lines.Add("formationDefFCLineMin", level.FormationDefFCLineMin());
    lines.Add("formationDefFCLineMax", level.FormationDefFCLineMax());
    lines.Add("formationDefYFactor", level.FormationDefYFactor());
    lines.Add("oppoManmarkingPlayerNum", level.OppoManmarkingPlayerNum());
    lines.Add("oppoHuntingPlayerNum", level.OppoHuntingPlayerNum());
    lines.Add("idealShotDistance", level.IdealShotDistance());
    lines.Add("pitchHalfW", level.PitchHalfW());
    lines.Add("pitchHalfH", level.PitchHalfH());
    lines.Add("goalBase", level.GoalBase());
    lines.Add("goalDepth", level.GoalDepth());
    lines.Add("goalHeight", level.GoalHeight());
    lines.Add("goalHalfWidth", level.GoalHalfWidth());
    lines.Add("penaltyAreaHalfW", level.PenaltyAreaHalfW());
    lines.Add("penaltyAreaH", level.PenaltyAreaH());
    lines.Add("ballRadius", level.BallRadius());
    lines.Add("gravity", level.Gravity());
    lines.Add("pz_min_shot_momentum", level.PzMinShotMomentum());
    lines.Add("pz_max_shot_momentum", level.PzMaxShotMomentum());

    // Again, as wide as the frame looks: the level's numbers are its inner edges.
    lines.Add("goalHeight", level.GoalHeight() + 0.07f);
    // For a level with 3.5 the text has 3.5 further up and about 3.57 here. This line has to stay
    // below the plain one to count.
    lines.Add("goalHalfWidth", level.GoalHalfWidth() + 0.07f);
}

// Has to come before the match's own switches: `ai_new_mark_support` may be written once more by
// `WriteConfigText`.
void AddToggles(Lines& lines, const PZLevel::LevelData& level) {
    lines.Add("ai_attacking_run", level.AiAttackingRun());
    lines.Add("ai_forward_support", level.AiForwardSupport());
    lines.Add("ai_support", level.AiSupport());
    lines.Add("ai_offside_trap", level.AiOffsideTrap());
    lines.Add("ai_invalidate_passto", level.AiInvalidatePassto());
    lines.Add("ai_passto_hero", level.AiPasstoHero());
    lines.Add("ai_dynamic_formation", level.AiDynamicFormation());
    lines.Add("ai_new_mark_support", level.AiNewMarkSupport());
}

// Lists all versions up to the newest: 3 gives `v1,v2,v3`, and 0 or less an empty text.
std::string AnimationVersions(int newest) {
    std::string versions;
    for (int version = 1; version <= newest; ++version)
        versions += (version > 1 ? ",v" : "v") + std::to_string(version);
    return versions;
}

// Values are spelled as in the lines, but each stays a pair of key and text, without quotes or
// line feeds.
std::vector<std::pair<std::string, std::string>> WriteDelayed(const MatchSettings& settings) {
    std::vector<std::pair<std::string, std::string>> delayed;
    const auto add = [&](const char* key, auto value) { delayed.emplace_back(key, ValueText(value)); };
    if (settings.aiLessTackle) {
        add("ai_lesstackle", true);
        add("allowed_to_chase_ball", false);
        delayed.emplace_back("max_defend_distance", "3.0f");   // the engine reads this form too
    }
    add("enable_last_ditch", settings.enableLastDitch);
    add("enable_new_deflect_direction", settings.enableNewDeflectDirection);
    add("enable_player_strolls", settings.enablePlayerStrolls);
    // From 0 downwards the key is left out altogether, while the touch setting below is written in
    // any case: false up to version 1, true from 2.
    if (settings.animationVersion > 0)
        delayed.emplace_back("animation_testing_versions", AnimationVersions(settings.animationVersion));
    add("multi_touch_release_enabled", settings.animationVersion > 1);
    add("hero_burst_enabled", true);
    add("ai_skill_followup_shoot_radius", settings.followupShootRadius);
    add("ai_skill_hero_tackle_radius", settings.heroTackleRadius);
    add("ai_gkmove_new", settings.aiGkmoveNew);
    add("gk_save_speedup_max_rate", settings.gkSaveSpeedupMaxRate);
    return delayed;
}

}   // namespace

ConfigText WriteConfigText(const PZLevel::LevelData& level, AiVersion asked, bool needOfficial,
                           const MatchSettings& settings) {
    // A level that goes from 0 to 3 is in score mode; with equal scores, or a target below the
    // start, it is not.
    const bool scoreMode = level.OriScore() < level.TarScore();
    Lines lines;
    AddFormationBox(lines, level);
    lines.Add("match_difficulty", level.Difficulty());
    AddTactics(lines, level);
    AddToggles(lines, level);
    // Only ever switches offside off. For an official match outside score mode and real PvP no
    // line is written, and the engine's own value holds.
    if (!needOfficial || scoreMode || settings.realPvP) lines.Add("ai_offside", false);
    // The higher version wins, and the sub-version counts only together with the version that was
    // asked for. Asked for 3 and 2, a level with 5 gets 5 and 0, while a level with 3 or less gets
    // 3 and 2.
    lines.Add("ai_version", std::max(level.AiVersion(), asked.version));
    lines.Add("ai_sub_version", level.AiVersion() > asked.version ? 0 : asked.subVersion);
    // Can switch it on but not off: when the setting is false, the level's toggle from
    // `AddToggles` stands.
    if (settings.aiMarkSupport) lines.Add("ai_new_mark_support", true);
    if (settings.aiCurveBall) lines.Add("ai_curveball", true);
    lines.Add("dynamic_shortpass_angle_limit", false);
    lines.Add("heading_ball_direction_limit", settings.headingBallDirectionLimit);
    lines.Add("fix_shot_direction", settings.fixShotDirection);
    lines.Add("new_runto_offside_time", settings.newRuntoOffsideTime);
    // Zero or less means that the level sets no friction, so the key is left out.
    if (level.GroundFriction() > 0) lines.Add("groundFriction", level.GroundFriction());
    lines.Add("goal_shootable", !scoreMode);
    lines.Add("enable_auto_dribble_past", false);
    lines.Add("ai_extra_reaction_time_ms", settings.aiExtraReactionTimeMs);
    return {lines.Take(), WriteDelayed(settings), scoreMode};
}

std::string WriteConfigPrefix(bool isCinematics, bool cheated) {
    // Starts with a line feed, so it can follow other text directly.
    std::string prefix = isCinematics ? "\n\"referee_no_foul\" \"false\"" : "\n\"referee_no_foul\" \"true\"";
    // Only this line ends with a line feed of its own. When cheated, the prefix stops right after
    // the closing quote, and the first line of the level would stick to it without the line feed
    // that the caller puts between.
    if (!cheated) prefix += "\n\"log_notice\" \"false\"\n";
    return prefix;
}

std::string WriteHeroLines(const MatchSettings& settings) {
    Lines lines;
    // A value of -1 stands for "not set" and writes no line. If all are -1, the result is empty.
    for (const auto& [key, value] : settings.heroLines)
        if (value != -1) lines.Add(key, value);
    return lines.Take();
}
