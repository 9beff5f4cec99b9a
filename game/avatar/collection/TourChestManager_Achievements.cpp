// Achievements: counters of the career, each with a ladder of thresholds.

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/data/TableRow.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

// Works out how far the player is on each achievement's ladder of thresholds, and keeps the
// recorded levels and dates in the save. InitAchievement has to run first: CheckAchievement takes
// one of its rows and GetAchievementState sizes its list by them. A row's id picks the counter
// here, and an unknown id counts as 0. Levels are saved by the place of the row but dates by id,
// so moving rows in the table shifts the saved levels and leaves the dates right.
static int AchievementCounter(int id) {
    const auto saved = [](const char* key) { return EasySave::GetInt(key, 0); };
    switch (id) {
        case 0:
            return PZ::Utils::GetAllHeroGoalRecordCount();
        case 1:
            return PZ::Utils::GetAllHeroAssistRecordCount();
        case 2:
            return saved("team_goals");
        case 3:
            return saved(saveKey::heading);
        case 4:
            return saved("longshot");
        case 5:
            return saved("champion_league");
        case 6:
            return saved("champion_continental");
        case 7:
            return saved("champion_league_cup");
        case 8:
            return saved("champion_club_champion_cup");
        case 9:
            return saved("champion_worldcup");
        case 10:
            return saved("save_shot");
        case 11:
            return saved("woodwork_shot");
        case 12:
            return saved(saveKey::rewindCount);
        case 13:
            return saved(saveKey::sameClubCount);
        case 14:
            return saved(saveKey::differentClubCount);
        case 15:
            return saved(saveKey::differentTop5Club);
        case 16:
            return saved("golden_boy_count");
        case 17:
            return saved("golden_globe_count");
        case 18:
            return PZ::Utils::GetAllLevelStarPerfectCount();
        case 19:
            return saved(saveKey::seasonWinningStreakMax);
        case 20:
            // Progress is one ahead of the matches won. With a MaxSceneId of 100, progress 11
            // gives 10, and progress 150 is held at 100.
            return std::min(GameProgress::RawProgress() - 1, PZ::ABTest::MaxSceneId());   // won matches
        case 21:
            return saved("failed_finish_count");
        case 22:
            // Starts from 1, unlike the other counters: a save without the key is already on its
            // first day.
            return EasySave::GetInt(saveKey::dailyLoginCount, 1);
        case 23:
            return AvatarManager::Instance().AvatarUnlockedCount(false);
        default:
            return 0;
    }
}

/// Transfers end with the career. So do runs of matches where only legendary ones are left to play.
static bool CanStillRise(int id) {
    // Up to the last scene the career still runs and each counter can grow. Past it the club
    // counters (13 to 15) stop, and the streak (19) stops too unless SimpleStyle is on.
    if (GameProgress::RawProgress() <= PZ::ABTest::MaxSceneId()) return true;
    const bool countsClubs = id >= 13 && id <= 15, countsRuns = id == 19;
    return !countsClubs && !(countsRuns && !PZ::ABTest::SimpleStyle());
}

void TourChestManager::InitAchievement() {
    // The table of the test plan wins if it exists, otherwise the common one is read. Rows are
    // gathered in a local list, so AchievementItems is replaced in one move, after the last row
    // has been read.
    const std::string ofPlan = rt::Format("achievement_config{0}.csv", PZ::ABTest::AchivementPlan());
    std::vector<AchievementItem> read;
    for (const Common::Util::TableRow row :
         Common::Util::TableFile(Common::Util::IsCsvExist(ofPlan) ? ofPlan : "achievement_config.csv"))
        read.push_back({row.Int(0), row.Ints(1)});
    AchievementItems = std::move(read);
}

// Climbs while the next threshold is met, so thresholds must ascend. With 10, 50, 100 and a count
// of 60 the level is 1, the target 100 and the fraction (60 - 50) / (100 - 50) = 0.2.
TourChestManager::AchievementStep TourChestManager::CheckAchievement(const AchievementItem& item) {
    const std::vector<int>& thresholds = item.Progress;
    const int last = static_cast<int>(thresholds.size()) - 1;
    AchievementStep step{.count = AchievementCounter(item.Id)};
    while (step.level < last && step.count >= thresholds[step.level + 1]) ++step.level;
    // A counter that can rise no more ends its ladder early: the target falls back to the
    // threshold already reached, not one that is out of reach.
    step.isLast = step.level == last || !CanStillRise(item.Id);
    // The level is below 0 until the first threshold is met, hence the clamp. A row without
    // thresholds makes at() throw.
    const int previous = thresholds.at(std::max(step.level, 0));
    step.target = step.isLast ? previous : thresholds[step.level + 1];
    // On a last step the two are equal, and dividing by their difference would be a division by
    // zero.
    if (step.target != previous) step.fraction = float(step.count - previous) / float(step.target - previous);
    return step;
}

// Reads one level for each row, in table order. Rows that the save does not reach yet stay at -1,
// and surplus parts are ignored: "2|0" with three rows gives 2, 0, -1.
std::vector<int> TourChestManager::GetAchievementState() const {
    const std::vector<std::string> parts = rt::Split(EasySave::GetString("achievement", ""), '|');
    std::vector<int> levels(AchievementItems.size(), -1);
    for (size_t row = 0; row < std::min(levels.size(), parts.size()); ++row)
        if (!parts[row].empty() && !rt::TryParse(parts[row], levels[row]))
            rt::Log::Warning("damaged achievement level \"{0}\" counts as 0", parts[row]);
    return levels;
}

// Writes the levels in the order GetAchievementState reads them, so the list must have one entry
// for each row, with -1 included.
void TourChestManager::SetAchievementState(const std::vector<int>& levels) {
    std::string text;
    for (const int level : levels) text += (text.empty() ? "" : "|") + rt::ToText(level);
    EasySave::SetString("achievement", text);
}

TourChestManager::AchievementTimes TourChestManager::GetAchievementTime() {
    AchievementTimes times;
    for (const std::string& entry : rt::Split(EasySave::GetString("achievement_time", ""), '|')) {
        if (entry.empty()) continue;
        const std::vector<std::string> parts = rt::Split(entry, ':');
        // The save has dots in the date and ParseDate is given dashes. An entry that is not
        // exactly id and date is dropped alone, and the others are kept.
        const auto date =
            parts.size() == 2 ? PZ::Utils::ParseDate(rt::Replace(parts[1], ".", "-")) : std::nullopt;
        if (date)
            times.Put(rt::ToInt(parts[0]), *date);
        else
            rt::Log::Warning("damaged achievement date \"{0}\" is skipped", entry);
    }
    return times;
}

void TourChestManager::SetAchievementTime(const AchievementTimes& times) {
    std::string text;
    for (const auto& [id, date] : times) {
        // FormatDate takes seconds since the epoch. The dotted pattern keeps ':' and '|' out of
        // the date, as they separate the parts and the entries when it is read back.
        const int64_t seconds = std::chrono::sys_seconds(date).time_since_epoch().count();
        text += (text.empty() ? "" : "|") + rt::Format("{0}:{1}", id, rt::FormatDate("yyyy.MM.dd", seconds));
    }
    EasySave::SetString("achievement_time", text);
}
