// Readers that the design tables and the match context ask.

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/match/Difficulty.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "game/ui/ThemeManager.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

using std::chrono::days;
using std::chrono::duration_cast;
using std::chrono::sys_days;

/// Whole days from then to now; 0 on the day before as well.
int DaysSince(sys_days start) {
    const std::chrono::seconds now(rt::Clock::UtcSeconds());
    // The cast cuts toward zero: 36 hours after the start gives 1, 12 hours before it gives 0, and
    // 36 hours before it gives -1.
    return static_cast<int>(duration_cast<days>(now - start.time_since_epoch()).count());
}

int Number(const std::string& text) {
    return Common::IntUS::Parse(text);
}

}   // namespace

bool ABTest::AutoDifficultyRangeEnable() {
    const int low = IntPart(Flag::AutoDifficultyRange, ',', 3, 0, 10000);
    const int high = IntPart(Flag::AutoDifficultyRange, ',', 3, 1, 10000);
    // Looks only at the saved progress, with both bounds exclusive. Unlike AutoDifficultyRange it
    // asks neither for the current match nor for the third part about replays.
    return low < GameProgress::RawProgress() && GameProgress::RawProgress() < high;
}

int ABTest::GetAutoDifficultyRank(int mode) {
    // Mode 0 stands for the mode set by the flag. It must be resolved first, because both the sum
    // and the sensitivities below depend on it.
    if (mode == 0) mode = AutoDifficultyDiffMode();
    const float sum = mode == 2 ? GetSumLSDByWindow() : SumLevelStandardDifference();
    const GameData::UserTag tag = GameData::GetUserTagConfig(mode);
    const float most = static_cast<float>(IntPart(Flag::AutoDifficultyRankRange, ',', 2, 1, 7));
    // Rising and falling sums have their own divisors, and a sum of 0 uses the falling one. With a
    // sum of 12, an UpSensitivity of 4 and a limit of 7 the rank is 3; a sum of 40 would give 10
    // and is held at 7.
    const float rank = sum / (sum > 0 ? tag.UpSensitivity : tag.DownSensitivity);
    return rt::ToIntClamped(std::max(-most, std::min(rank, most)));
}

int ABTest::DailyChallengeProgress() {
    return DaysSince(Calendar::DailyChallenge().start);
}

int ABTest::DailyChallengeActuallyProgress() {
    // -1 tells the caller that this count does not apply, as opposed to 0 for no earlier day.
    if (DailyChallengeLevelorder() != 1) return -1;
    const int played = EasySave::GetInt(saveKey::dailyChallengeActuallyProgress, 0);
    const auto today = std::chrono::floor<days>(Utils::NetworkNow());
    // Today's challenge is taken off again, so the result does not move during the day: 5 played
    // including today gives 4, and 5 again tomorrow. The clamp below covers a count of 0 that
    // carries today's date.
    const bool countsToday =
        EasySave::GetInt(saveKey::lastDailyChallengeAddDate, 0) == Utils::ToDateNumber(today);
    return std::max(0, played - (countsToday ? 1 : 0));
}

ThemeManager::Theme ABTest::DailyChallengeUIPlan() {
    using Theme = ThemeManager::Theme;
    // The place of a name is cast to Theme, so the order must follow that enum, and spellings must
    // match the flag's text exactly. Both "1" and "Instance" give theme 1; text that fits nothing
    // gives DailyChallenge.
    constexpr std::string_view names[] = {"Common",        "Instance",   "DailyChallenge", "Thanksgiving2026",
                                          "Christmas2026", "PlaceHolde", "PlaceHolder1"};
    const std::string text = ReadFromPrefs(Flag::DailyChallengeUIPlan);
    for (size_t theme = 0; theme < std::size(names); ++theme)
        if (text == names[theme] || text == std::to_string(theme)) return static_cast<Theme>(theme);
    return Theme::DailyChallenge;
}

std::map<int, std::pair<int, int>> ABTest::DailyChallengeClubOrders() {
    std::map<int, std::pair<int, int>> orders;
    for (const std::string& item : rt::Split(ReadFromPrefs(Flag::DailyChallengeClubOrders), ',')) {
        const auto halves = rt::Split(item, ':');
        // back() runs before the sizes are checked, so it relies on Split returning at least one
        // piece. "3:12|45" gives orders[3] = {12, 45}; items of another shape are left out.
        const auto clubs = rt::Split(halves.back(), '|');
        if (halves.size() == 2 && clubs.size() == 2)
            orders[Number(halves[0])] = {Number(clubs[0]), Number(clubs[1])};
    }
    return orders;
}

std::map<int, int> ABTest::ChampionRoadRotationChapter() {
    const sys_days firstDay = Utils::StringToDate(ReadFromPrefs(Flag::ChampionRoadRotationStart));
    const auto rotationOf = [&](const std::string& key) {
        // A key is either a rotation number or a date, told apart by the dash. The first day is
        // rotation 1 and the day two days later is 3. All earlier dates share 0, where the last
        // one listed wins.
        if (key.find('-') == std::string::npos) return Number(key);
        const sys_days day = Utils::StringToDate(key);
        return day < firstDay ? 0 : static_cast<int>((day - firstDay).count()) + 1;
    };
    std::map<int, int> chapters;
    for (const std::string& item : rt::Split(ReadFromPrefs(Flag::ChampionRoadRotationChapter), ',')) {
        const auto halves = rt::Split(item, '|');
        if (halves.size() == 2) chapters[rotationOf(halves[0])] = Number(halves[1]);
    }
    return chapters;
}

}   // namespace PZ
