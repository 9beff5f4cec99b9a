/*
 * Loads the tables for rewinds, penalties and buffs, and answers questions about them, partly by
 * drawing at random. Each Init function builds its table aside and puts it into the shared
 * `rewindTables` only when the whole file is read. The rewind questions first find the rule for
 * the player's career progress; without one they refuse the rewind or give fixed values. The
 * penalty draw also changes the shared state, since it remembers its last point for the next draw.
 */
#include "game/gamedata/match/RewindTables.h"

#include <algorithm>

#include "game/foundation/data/TableRow.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"

namespace PZ::GameData {
namespace {

/// One row of the rewind table. A miss starts with `points` and loses some for everything that makes it
/// cheap.
struct RewindRule {
    int from = 0, to = 0;   // career progress, both included
    // `chanceAtOne` is the percentage when one point is left, `chanceAtAll` when none is lost;
    // IsNewVideoRewind goes in a straight line between them.
    float points = 0, chanceAtOne = 0, chanceAtAll = 0;
    float offForTargets = 0;
    // For the first, the second, and the third or any later level.
    std::array<float, 3> offForLevel{};
    float offForShot = 0;
    // Taken off once the stored count has reached `oldRewinds`.
    float offForOldRewinds = 0, oldRewinds = 0;
    // Taken off while the stored count is not above `fewOffers`.
    float offForFewOffers = 0, fewOffers = 0;
    float shotMode = 0;   // 1 the player's own shot, 2 from the range below, 3 either
    std::array<float, 2> shotChances{};
    std::array<float, 3> shotValues{};
    float nearest = 0, farthest = 0;   // metres from the goal
};

struct RewindAndPenaltyTables {
    std::vector<RewindRule> videoRewindConfig;
    std::vector<std::string> maxpowerfactorRemove;
    std::map<int, std::vector<PenaltyShot>> penaltyLevelConfig;   // each shot as often as it weighs
    rt::Vec2 lastDropPoint;
    std::map<VideoBuff, std::vector<int>> videoBuffPlan;
};
rt::Static<RewindAndPenaltyTables> rewindTables;

// A plan without a file of its own falls back to the given one.
std::string PlannedOr(const char* pattern, int plan, const char* fallback) {
    const std::string planned = Common::Util::FileName(pattern, plan);
    return Common::Util::IsCsvExist(planned) ? planned : fallback;
}

RewindRule ReadRewindRule(const Common::Util::TableRow& row) {
    RewindRule rule{.from = row.NeedInt(0), .to = row.NeedInt(1)};
    // The list below gives the order of columns 2 to 21. A field put in between shifts all that
    // follow.
    int column = 2;
    for (float* cell :
         {&rule.points,           &rule.chanceAtOne,    &rule.chanceAtAll,     &rule.offForTargets,
          &rule.offForLevel[0],   &rule.offForLevel[1], &rule.offForLevel[2],  &rule.offForShot,
          &rule.offForOldRewinds, &rule.oldRewinds,     &rule.offForFewOffers, &rule.fewOffers,
          &rule.shotMode,         &rule.shotChances[0], &rule.shotChances[1],  &rule.shotValues[0],
          &rule.shotValues[1],    &rule.shotValues[2],  &rule.nearest,         &rule.farthest})
        *cell = row.NeedFloat(column++);
    return rule;
}

// The first rule that fits wins; progress in a gap between rules gives null.
const RewindRule* CurrentRewindRule() {
    const int progress = GameProgress::Progress();
    for (const RewindRule& rule : rewindTables->videoRewindConfig)
        if (rule.from <= progress && progress <= rule.to) return &rule;
    return nullptr;
}

// 100 and more skip the draw, so they hold whatever number would come up.
bool DrawPercent(float chance) {
    return chance >= 100 || rt::Random::Shared().Float(0, 100) < chance;
}

}   // namespace

void InitVideoRewindConfig() {
    using Common::Util::TableFile;
    std::vector<RewindRule> rules;
    for (const auto row : TableFile(
             PlannedOr("video_rewind_plan{0}.csv", ABTest::VideoRewindPlan(), "video_rewind_plan8.csv"))) {
        const RewindRule rule = ReadRewindRule(row);
        // Only the very same range is refused. Ranges that merely overlap pass, and the earlier
        // row then wins.
        for (const RewindRule& known : rules)
            if (known.from == rule.from && known.to == rule.to) row.Fail(0, "stands here twice");
        rules.push_back(rule);
    }
    std::vector<std::string> anims;
    for (const auto row : TableFile("touch_maxpowerfactorRemove.csv")) anims.push_back(row.Text(0));
    // Stored only after both files are read, so an error in the second leaves both old tables in
    // place.
    rewindTables->videoRewindConfig = std::move(rules);
    rewindTables->maxpowerfactorRemove = std::move(anims);
}

void InitPenaltyLevelConfig() {
    // Column 0 holds the level, 2 to 8 the weights, 9 to 15 the powers and 16 to 22 the curves,
    // one column for each place across the goal.
    constexpr int across = 7, weights = 2, powers = weights + across, curves = powers + across;
    std::map<int, std::vector<PenaltyShot>> levels;
    std::map<int, int> rowsRead;
    for (const auto row : Common::Util::TableFile("penalty_level_config.csv")) {
        if (row.Number() == 2) continue;   // a second header
        const int level = row.NeedInt(0);
        // The rows of a level go from top to bottom: its first is height 2, the next 1, then 0.
        // Places 0 to 6 become -3 to 3 across.
        const auto height = static_cast<float>(2 - rowsRead[level]++);
        for (int place = 0; place < across; ++place) {
            const PenaltyShot shot{{static_cast<float>(place - across / 2), height},
                                   row.NeedFloat(powers + place),
                                   row.NeedFloat(curves + place)};
            // A weight of 3 puts the shot in three times, so that a plain random pick follows the
            // weights. 0 or less leaves it out.
            levels[level].insert(levels[level].end(), std::max(0, row.NeedInt(weights + place)), shot);
        }
    }
    rewindTables->penaltyLevelConfig = std::move(levels);
}

void InitVideoBuffPlan() {
    std::map<VideoBuff, std::vector<int>> plan;
    for (const auto row : Common::Util::TableFile(
             PlannedOr("video_buff_plan{0}.csv", ABTest::VideoBuffPlan(), "video_buff_plan.csv"))) {
        std::vector<int> values;
        for (int column = 1; !row.TextIfAny(column).empty(); ++column) values.push_back(row.NeedInt(column));
        // A later row for the same buff replaces the earlier one.
        plan[NeedEnum<VideoBuff>(row, 0)] = std::move(values);
    }
    rewindTables->videoBuffPlan = std::move(plan);
}

bool IsNewVideoRewind(int targetCount, int levelIndex, bool shoot, float& points) {
    points = 0;
    const RewindRule* rule = CurrentRewindRule();
    if (!rule) return false;
    const auto stored = [](const char* key) { return static_cast<float>(EasySave::GetInt(key, 0)); };
    points = rule->points;
    if (targetCount >= 3) points -= rule->offForTargets;
    // A negative index costs nothing.
    if (levelIndex >= 0) points -= rule->offForLevel[std::min(levelIndex, 2)];
    if (shoot) points -= rule->offForShot;
    if (stored(saveKey::videoOldRewindCount) >= rule->oldRewinds) points -= rule->offForOldRewinds;
    if (stored(saveKey::videoRewindChance) <= rule->fewOffers) points -= rule->offForFewOffers;
    // `points` keeps what is left even when the answer is no, and may be below zero.
    if (points <= 0) return false;
    // With 5 points in the rule and 3 left, the share is 2 / 4. Chances of 10 and 50 then give 30
    // percent. A rule with a single point would divide by zero, so it uses `chanceAtOne`.
    const float share = rule->points == 1 ? 0 : (points - 1) / (rule->points - 1);
    return DrawPercent(rule->chanceAtOne + share * (rule->chanceAtAll - rule->chanceAtOne));
}

// Looks for `anim` inside the names of the table, so a part of a listed name is enough to refuse.
bool CheckPowerAnim(std::string_view anim) {
    return std::ranges::none_of(rewindTables->maxpowerfactorRemove,
                                [&](const std::string& name) { return name.find(anim) != name.npos; });
}

bool IsNewShootRewind(rt::Vec3 ballPos, bool aiForceShoot, bool shotCast, float angle, std::string_view anim,
                      int type) {
    const RewindRule* rule = CurrentRewindRule();
    if (ballPos.x > 48 || IsTraining(CurrentMode().MatchSceneId) || !CheckPowerAnim(anim) || !rule)
        return false;
    // Measured from the middle of the goal at x = 55. Both ends of the range are excluded.
    const float distance = Length(ballPos - rt::Vec3{55, 0, 0});
    const bool inRange = rule->nearest < distance && distance < rule->farthest && angle < 20;
    const bool isOwnShot = shotCast && !aiForceShoot;
    const bool either = rule->shotMode == 3;
    // Mode 1 asks only for the player's own shot, mode 2 only for the range and angle, and mode 3
    // is content with one of them.
    const bool fits =
        (isOwnShot && (rule->shotMode == 1 || either)) || (inRange && (rule->shotMode == 2 || either));
    return fits && DrawPercent(rule->shotChances[type == 0 ? 0 : 1]);
}

std::pair<float, float> GetNewVideoRewindShootConfig() {
    const RewindRule* rule = CurrentRewindRule();
    return rule ? std::pair{rule->shotChances[0], rule->shotChances[1]} : std::pair{0.f, 0.f};
}

std::array<float, 3> GetShootConfigNewVideoRewind() {
    const RewindRule* rule = CurrentRewindRule();
    return rule ? rule->shotValues : std::array{0.f, 0.5f, 0.5f};
}

PenaltyShot GetPenaltyLevelConfig(int level) {
    const auto found = rewindTables->penaltyLevelConfig.find(level);
    // A copy, because repeats are erased from it below.
    std::vector<PenaltyShot> shots;
    if (found != rewindTables->penaltyLevelConfig.end()) shots = found->second;

    rt::Vec2& last = rewindTables->lastDropPoint;
    // The zero point means that no shot was drawn yet, so a shot aimed there never counts as a
    // repeat.
    const auto isRepeat = [&](const PenaltyShot& shot) { return shot.aim == last && last != rt::Vec2{}; };
    // If every shot goes to the last point they all stay, as there would be nothing left to pick
    // from.
    if (!std::ranges::all_of(shots, isRepeat)) std::erase_if(shots, isRepeat);
    const PenaltyShot shot = rt::Random::Shared().Pick(shots);
    last = shot.aim;
    return shot;
}

rt::Vec2 LastPenaltyLevelDropPoint() {
    return rewindTables->lastDropPoint;
}

const std::map<VideoBuff, std::vector<int>>& VideoBuffPlan() {
    return rewindTables->videoBuffPlan;
}

}   // namespace PZ::GameData
