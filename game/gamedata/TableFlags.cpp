/*
 * Turns remote flag texts and saved statistics into typed values for the difficulty and the
 * challenges. No result is kept here: a call reads its flag or save again, splits the text and
 * converts the parts. The longest path is the difficulty rank, where a sum of saved differences is
 * divided by the player's sensitivity and then cut to a range.
 */
#include "game/gamedata/TableFlags.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/Numbers.h"
#include "game/gamedata/Difficulty.h"
#include "game/gamedata/EnumNames.h"
#include "game/net/EasySave.h"
#include "game/net/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

using Common::IntUS;
using Flag = ABTest::CONFIG_NAME;

/// Towards zero, so the 24 hours before a start count as day 0 too.
int DaysFrom(std::chrono::sys_days start) {
    return static_cast<int>((Utils::NetworkNow() - start) / std::chrono::days(1));
}

float SumOfDifferences(int mode) {
    constexpr int byWindow = 2;
    float sum;
    if (mode != byWindow) {
        // Written with "," between thousands.
        Common::FloatUS::TryParse(
            rt::Replace(EasySave::GetString("sum_level_standard_difference1", "0"), ",", ""), sum);
        return sum;
    }
    const auto all = rt::Split(EasySave::GetString("sum_level_standard_difference_window", ""), '|');
    const size_t window = std::max(ABTest::AutoDifficultyDiffWindow(), 0);
    float total = 0;
    // A window longer than the list starts at 0 instead of wrapping below it: 5 entries with a
    // window of 3 start at 2, with a window of 9 at 0.
    for (size_t i = all.size() - std::min(all.size(), window); i < all.size(); ++i) {
        Common::FloatUS::TryParse(all[i], sum);
        total += sum;
    }
    return total;
}

}   // namespace

// Both ends are excluded: with 10 and 20 as the first two parts, scenes 11 to 19 qualify. The
// third part must exist but is not read here.
bool AutoDifficultyRangeEnable() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(Flag::AutoDifficultyRange), ',');
    if (parts.size() != 3) return false;
    const int scene = GameProgress::RawProgress();
    return IntUS::Parse(parts[0]) < scene && scene < IntUS::Parse(parts[1]);
}

int GetAutoDifficultyRank(int mode) {
    if (mode == 0) mode = ABTest::AutoDifficultyDiffMode();
    const auto cap = static_cast<float>(ABTest::IntPart(Flag::AutoDifficultyRankRange, ',', 2, 1, 7));
    const float sum = SumOfDifferences(mode);
    const UserTag tag = GetUserTagConfig(mode);
    const float rank = sum / (sum > 0 ? tag.UpSensitivity : tag.DownSensitivity);
    // Zero divided by zero gives NaN, which is unequal to itself and becomes rank 0 before the
    // cast. A sum of 7 with a sensitivity of 2 gives 3.5, hence rank 3 if the cap allows it.
    return rank == rank ? static_cast<int>(std::clamp(rank, -cap, std::max(cap, -cap))) : 0;
}

ThemeManager::Theme DailyChallengeUIPlan() {
    using Theme = ThemeManager::Theme;
    // The position in this list is cast to the theme, so the order must follow the enum.
    constexpr std::string_view names[] = {"Common",        "Instance",   "DailyChallenge", "Thanksgiving2026",
                                          "Christmas2026", "PlaceHolde", "PlaceHolder1"};
    const auto theme = FindEnum(names, ABTest::ReadFromPrefs(Flag::DailyChallengeUIPlan), LetterCase::Exact);
    return theme ? static_cast<Theme>(*theme) : Theme::DailyChallenge;
}

int DailyChallengeProgress() {
    return DaysFrom(
        Utils::StringToDate(rt::Split(ABTest::ReadFromPrefs(Flag::DailyChallengeCalendar), ',')[0]));
}

int DailyChallengeActuallyProgress() {
    if (ABTest::DailyChallengeLevelorder() != 1) return -1;
    // Once today's challenge is counted, one is taken off so that the index holds for the rest of
    // the day: a stored 5 gives 4.
    const bool isCounted = EasySave::GetInt("last_daily_challenge_add_date", 0) == Utils::Today();
    return std::max(EasySave::GetInt("daily_challenge_actually_progress", 0) - (isCounted ? 1 : 0), 0);
}

std::map<int, std::pair<int, int>> DailyChallengeClubOrders() {
    std::map<int, std::pair<int, int>> orders;
    for (const auto& item : rt::Split(ABTest::ReadFromPrefs(Flag::DailyChallengeClubOrders), ',')) {
        const auto halves = rt::Split(item, ':');
        const auto clubs = halves.size() == 2 ? rt::Split(halves[1], '|') : halves;
        if (halves.size() == 2 && clubs.size() == 2)
            orders[IntUS::Parse(halves[0])] = {IntUS::Parse(clubs[0]), IntUS::Parse(clubs[1])};
    }
    return orders;
}

std::map<int, int> ChampionRoadRotationChapter() {
    std::map<int, int> chapters;
    for (const auto& item : rt::Split(ABTest::ReadFromPrefs(Flag::ChampionRoadRotationChapter), ',')) {
        const auto halves = rt::Split(item, '|');
        if (halves.size() != 2) continue;
        int day = IntUS::Parse(halves[0]);
        // A key with a '-' is a date and becomes a day counted from 1: the start itself gives 1,
        // two days later gives 3, and earlier dates share 0.
        if (halves[0].find('-') != halves[0].npos) {
            const auto start = Utils::StringToDate(ABTest::ReadFromPrefs(Flag::ChampionRoadRotationStart));
            const int passed = static_cast<int>((Utils::StringToDate(halves[0]) - start).count());
            day = passed < 0 ? 0 : passed + 1;
        }
        chapters[day] = IntUS::Parse(halves[1]);
    }
    return chapters;
}

}   // namespace PZ::GameData
