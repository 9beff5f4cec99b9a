/*
 * Keeps the results of this month's daily scenes as one text in the save, beside the index of the
 * month's first day. Reading spreads the entries over a list with a place for each daily scene,
 * beginning at that index, and writing takes the same stretch out again. Writing trusts the stored
 * index, which only reading brings up to date, so a read has to come first.
 */
#include "game/gamedata/daily/DailyChallengeSave.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/gamedata/GameData.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/DailyFlags.h"
#include "runtime/core/Text.h"

namespace DailyResults {

namespace {

constexpr const char* indexKey = "daily_challenge_save_index";
constexpr const char* textKey = saveKey::dailyChallengeSaveMonthly;
constexpr size_t mostEntries = 32;

/// Days from the start of the challenge to the first of this month.
int MonthIndex() {
    using namespace std::chrono;
    // With a start on 10 March, any day in April gives 22. A start later than the first of this
    // month would give a number below 0, hence the bound.
    const year_month_day today(floor<days>(PZ::Utils::NetworkNow()));
    const days passed = sys_days(today.year() / today.month() / 1) - PZ::DailyFlags::DailyChallengeStart();
    return std::max(static_cast<int>(passed.count()), 0);
}

// "2:1-101" is cut at the colon, then at the dash: finished, coins 1 and 3 taken. The place before
// the colon is not looked at, since the order of the entries decides. A piece without a second
// half, as after a closing comma, is an unplayed day.
DailyChallengeSave ReadEntry(const std::string& entry) {
    const std::vector<std::string> halves = rt::Split(entry, ':');
    if (halves.size() < 2 || halves[1].empty()) return {};
    const std::vector<std::string> fields = rt::Split(halves[1], '-');
    DailyChallengeSave day{.Finished = fields[0] == "1"};
    if (fields.size() > 1)
        for (const char coin : fields[1]) day.HeroStarRecord.push_back(coin == '1');
    return day;
}

}   // namespace

std::vector<DailyChallengeSave> ReadDailyChallengeSave() {
    const int first = MonthIndex();
    // Must come before the text is read, or last month's results would land on the days of this
    // one.
    if (first != EasySave::GetInt(indexKey, 0)) {
        EasySave::SetInt(indexKey, first);
        EasySave::SetString(textKey, "");
    }
    std::vector<DailyChallengeSave> days(PZ::GameData::GetDailyScenes().size());
    auto day = static_cast<size_t>(first);
    for (const std::string& entry : rt::Split(EasySave::GetString(textKey, ""), ','))
        if (day < days.size()) days[day++] = ReadEntry(entry);
    return days;
}

void WriteDailyChallengeSave(const std::vector<DailyChallengeSave>& days) {
    const auto first = static_cast<size_t>(std::max(EasySave::GetInt(indexKey, 0), 0));
    std::string text;
    // With 22 as the index, place 1 is `days[22]`. Days outside this stretch are not written.
    for (size_t place = 1; place <= mostEntries && first + place <= days.size(); ++place) {
        const DailyChallengeSave& day = days[first + place - 1];
        text += rt::Format("{0}:{1}-", place, day.Finished ? 1 : 0);
        for (const bool isTaken : day.HeroStarRecord) text += isTaken ? '1' : '0';
        if (place < mostEntries) text += ',';
    }
    EasySave::SetString(textKey, text);
}

}   // namespace DailyResults
