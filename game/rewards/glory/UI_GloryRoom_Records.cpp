// What the glory room keeps in the save and reads from tables.

#include <algorithm>

#include "game/avatar/collection/TourChestManager.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/data/TableRow.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/glory/UI_GloryRoom.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

// One save entry per season holds its trophies as items of match type and year, each closed by a
// comma: after two wins in season 3, trophy_time3 may read "1:2022,2:2022,".
static std::string TrophyRecordKey(int seasonId) {
    return "trophy_time" + rt::ToText(seasonId);
}

int UI_GloryRoom::CurrentYear() {
    return int(
        std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(PZ::Utils::GetLocalTime())).year());
}

// The new item is put behind the old text and nothing is replaced. A second save for the same
// match type therefore leaves two items, and GetTrophyTime takes the later one.
void UI_GloryRoom::SaveTrophyTime(int seasonId, int matchType, int time) {
    const std::string key = TrophyRecordKey(seasonId);
    EasySave::SetString(key, rt::Format("{0}{1}:{2},", EasySave::GetString(key, ""), matchType, time));
    EventLog::LogEvent("new_trophy_collected", "progress", GameProgress::Progress());
    EasySave::SetInt(saveKey::newTrophyCollected, 1);
    rt::Settings::SetInt(rt::Format("new_trophy_collected{0}{1}", seasonId, matchType), 1);
    PZ::UI_LevelTour::RefreshHonourMark();
}

int UI_GloryRoom::GetTrophyTime(int seasonId, int matchType) {
    int year = 0;
    // The loop runs to the end without a break, so the last item of a match type wins. An empty
    // piece, such as one behind the closing comma, passes without a warning.
    for (const std::string& item : rt::Split(EasySave::GetString(TrophyRecordKey(seasonId), ""), ',')) {
        const std::vector<std::string> parts = rt::Split(item, ':');
        if (parts.size() == 2 && rt::ToInt(parts[0]) == matchType) year = rt::ToInt(parts[1]);
        if (parts.size() != 2 && !item.empty())
            rt::Log::Warning("damaged trophy record \"{0}\" is skipped", item);
    }
    if (year != 0) return year;
    // Season 1 gives 2020 and season 4 gives 2023, but never a year that is still to come. Saving
    // the guess keeps the answer the same on later calls, and also logs the event and sets the
    // marks for a new trophy.
    year = std::min(CurrentYear(), seasonId + 2019);
    SaveTrophyTime(seasonId, matchType, year);
    return year;
}

const std::vector<ChallengeEvent>& UI_GloryRoom::InitChallengeEvent() {
    static rt::Static<std::vector<ChallengeEvent>> challengeEventCache;
    // The table is read on the first call and kept. Callers get a reference into this cache, so it
    // must not be refilled while they hold one.
    if (challengeEventCache->empty())
        for (const Common::Util::TableRow row : Common::Util::TableFile("daily_challenge_name.csv"))
            challengeEventCache->push_back({row.Int(0), row.Text(1)});
    return *challengeEventCache;
}

const ChallengeEvent& UI_GloryRoom::GetCurrentChallenge() {
    const std::vector<ChallengeEvent>& events = InitChallengeEvent();
    const auto running = std::ranges::find(events, PZ::ABTest::DailyChallengeEventId(), &ChallengeEvent::Id);
    // With no event of the running id the first row stands in. An empty table makes at(0) throw.
    return running == events.end() ? events.at(0) : *running;
}

std::vector<Badge> UI_GloryRoom::GetCurrentEventBadges() {
    std::vector<Badge> badges;
    for (const DailyChallengeBonus& step : TourChestManager::Instance().DailyChallengeBonuses())
        if (step.IsBadge()) badges.push_back({step.RewardId(), step.RewardId() / 10, {}});
    return badges;
}
