/*
 * Turns the counts of failures in the save into difficulty values and updates them after a win.
 * LevelByFailures, Tier and ReliefByFailures only read, while the functions for a win also write.
 * Scene, phase, level and daily challenge have separate counters that are cleared at different
 * moments, so order matters: RecordLevelStandard has to run while the level's failures are still
 * stored.
 */
#include "game/match/controller/StoredDifficulty.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

namespace PZ::StoredDifficulty {
namespace {

constexpr int easiestLevel = -3, hardestLevel = 5;
constexpr int easiestChallenge = 2, hardestChallenge = 10;

std::optional<float> StandardFailures(const GameData::TableMap<int, float>& table) {
    const float* standard = table.Find(GameProgress::Progress());
    // A standard of 0 is a real value and is kept; a missing or negative one gives none.
    return standard && *standard >= 0 ? std::optional(*standard) : std::nullopt;
}

float FailuresOfScene() {
    return static_cast<float>(EasySave::GetInt(saveKey::currentLevelFailedTime, 0));
}

float DifferenceTo(float standard) {
    // With a standard of 0, a win without failures would otherwise make no difference at all.
    if (standard == 0 && FailuresOfScene() == 0) return 1;
    // Failures count against the player only up to a limit: a standard of 1.5 with 5 failures
    // gives -3, not -3.5. Twice 0 would leave no room, so that standard has a limit of 2.
    const float limit = standard == 0 ? 2 : 2 * standard;
    return std::clamp(standard - FailuresOfScene(), -limit, limit);
}

int StartingChallenge() {
    if (const int known = EasySave::GetInt("daily_challenge_default_diff", 0)) return known;
    for (const auto& [progress, difficulty] : GameData::Difficulty().ChallengeDefaultDiff) {
        // The first entry below the player's progress is chosen and stored, so later progress does
        // not change it. A stored 0 reads as not chosen yet.
        if (progress >= GameProgress::Progress()) continue;
        EasySave::SetInt("daily_challenge_default_diff", difficulty);
        return difficulty;
    }
    return 0;
}

}   // namespace

int LevelByFailures() {
    // The integer division comes first: 9 failures give no relief, 25 give 4.
    const int relief = EasySave::GetInt(saveKey::failedInScene, 0) / 10 * 2;
    return std::clamp(EasySave::GetInt(saveKey::difficultyLevel, 0) - relief, easiestLevel, hardestLevel);
}

int Tier() {
    return EasySave::GetInt(saveKey::difficultyTier, 7);
}

int ReliefByFailures() {
    const auto& tables = GameData::Difficulty();
    const float standard =
        StandardFailures(ABTest::AutoDifficultyDiffMode() == 2 ? tables.LevelStandardFailedMode2
                                                               : tables.LevelStandardFailed)
            .value_or(0);
    // Also keeps the divisor below from being 0. For a standard of 1.5 and 6 failures, (6 - 3) / 2
    // is 1.5, rounded up to 2, and the result is -2.
    if (standard == 0) return 0;
    return -std::max(0,
                     rt::ToIntClamped(std::ceil((FailuresOfScene() - 2 * standard) / std::ceil(standard))));
}

void CaculateDiffOnWin() {
    // Stands before the early return because every win clears this count, not only one that ends a
    // phase.
    EasySave::SetInt(saveKey::failedInScene, 0);
    const int progress = GameProgress::Progress();
    const auto& phases = GameData::Difficulty().AdjustDiffData;
    const std::array<int, 6>* thresholds = phases.Find(progress);
    if (!thresholds || CurrentMode().DailyLevels() || CurrentMode().MatchSceneId != progress) return;

    constexpr int changeByTier[] = {2, 1, 0, 0, 0, -1, -2};
    const int failures = EasySave::GetInt(saveKey::failedInPhase, 0);
    // Counts the leading thresholds reached, 0 to 6, which fits the seven entries of
    // `changeByTier`. Without failures it stays 0 even if the first threshold is 0. A level of 4
    // at tier 0 ends at 5, not 6, because of the clamp.
    int tier = 0;
    while (failures != 0 && tier < 6 && failures >= (*thresholds)[tier]) ++tier;
    const int level = progress == phases.Last().first
                          ? 0
                          : std::clamp(EasySave::GetInt(saveKey::difficultyLevel, 0) + changeByTier[tier],
                                       easiestLevel, hardestLevel);
    EasySave::SetInt(saveKey::difficultyLevel, level);
    EasySave::SetInt(saveKey::difficultyTier, tier);
    EasySave::SetInt(saveKey::failedInPhase, 0);
    EventLog::LogEvent("diff_level", {{"level", progress}, {"id", 6 - level}});
}

void RecordLevelStandard() {
    GameData::UpdateLevelUpPer3Day();
    GameData::InitLevelStandardFailed();   // the player's tag chooses the table, and may just have changed
    float sum = ABTest::SumLevelStandardDifference();
    if (const auto standard = StandardFailures(GameData::Difficulty().LevelStandardFailed))
        sum += DifferenceTo(*standard);
    if (const auto standard = StandardFailures(GameData::Difficulty().LevelStandardFailedMode2))
        ABTest::SaveSumLSDByWindow(DifferenceTo(*standard));
    EasySave::SetString(saveKey::sumLevelStandardDifference1, rt::Format("{0:N3}", sum));

    const std::string variant = std::to_string(GameData::GetCurrentPlayerRankConfig(true).levelsVariant);
    if (GameData::Loaded().NowLevelVariant != variant &&
        (ABTest::AutoDifficultyRange() || ABTest::AutoDifficultyShortLevelRange()))
        GameData::MarkLevelsDirty();
}

int CalculateDailyChallengeDiff(bool win, bool increase) {
    int difficulty = EasySave::GetInt("daily_challenge_current_diff", 0);
    if (difficulty == 0) difficulty = StartingChallenge();
    const int failures = EasySave::GetInt(saveKey::failedInDailyChallenge, 0);
    for (const auto& [least, change] : GameData::Difficulty().ChallengeAdjustDiff) {
        // The first entry that passes is the only one applied. One that does not lower the
        // difficulty needs a win with `increase`. A win adds 2 to a decrease, so -3 becomes -1.
        if (least > failures || (change >= 0 && !(win && increase))) continue;
        difficulty += change + (win && change < 0 ? 2 : 0);
        break;
    }
    difficulty = std::clamp(difficulty, easiestChallenge, hardestChallenge);
    if (win) {
        EasySave::SetInt("daily_challenge_current_diff", difficulty);
        EasySave::SetInt(saveKey::failedInDailyChallenge, 0);
    }
    return difficulty;
}

}   // namespace PZ::StoredDifficulty
