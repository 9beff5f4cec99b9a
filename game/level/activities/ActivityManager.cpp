/*
 * Runs the round of one activity and turns what matches collect into steps, score and rank.
 * SetConfig takes a round and starts a routine that asks for the next one after its end. The
 * totals live in ActivitySave and are read through TotalsOf, which goes there only while a round
 * runs. SaveCollection books a match, and ClaimCollection pays a step and, after the last one,
 * turns the collection into score.
 */
#include "game/level/activities/ActivityManager.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/MonoHelper.h"
#include "game/level/activities/RewardAmounts.h"
#include "game/net/activities/ActivityRequests.h"
#include "game/net/activities/ActivitySave.h"
#include "game/net/save/GameProgress.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Json.h"

namespace {

constexpr int retryWithoutRound = 61;   // s

/// Asking the save for another round would drop the record of the last one.
const Srv::CommonActivityProgress& TotalsOf(const Activity& activity) {
    // The default instance reads as zeros and lives as long as the program, so a reference to it
    // may be returned.
    return activity.HasConfig() ? ActivitySave::GetProgressByID(activity.Config)
                                : Srv::CommonActivityProgress::default_instance();
}

/// They also pass while the machine sleeps.
auto SecondsOfWallClock(int64_t seconds) {
    // The deadline is one fixed moment, copied into the check. Setting the clock forward therefore
    // ends the wait early.
    const int64_t due = rt::Clock::UtcMilliseconds() + seconds * 1000;
    return rt::Until([due] { return rt::Clock::UtcMilliseconds() >= due; });
}

template <class Record>
Record ReadActivityText(const std::string& json) {
    Record record;
    // Empty text gives a default record and is no error. Text that cannot be read throws, which
    // TakeRound turns into false.
    if (!json.empty()) rt::FromJson(json, record);
    return record;
}

}   // namespace

void Activity::SetConfig(const Srv::CommonActivityConfig* config) {
    rt::Log::Info("-------------------------------Load {0}------------------------------", Config.Tag);
    int64_t delay = retryWithoutRound;
    Config.id = -1;
    awaitsConfig = false;
    // The wait runs to one second past the end: an end at 1000 seen at 900 gives 101 seconds. A
    // round that is already over gives 2, and no usable round leaves 61.
    if (config && config->start_time() != 0 && TakeRound(*config))
        delay = std::max<int64_t>(config->end_time() - rt::Clock::UtcSeconds(), 1) + 1;
    // The former routine is stopped first, so that only one asks for this activity.
    reload.Stop();
    reload = Common::MonoHelper::StartCoroutine(LoadNext(delay));
}

// The texts are parsed before the id is set. If one throws, the id keeps the -1 from SetConfig and
// HasConfig stays false, though the entries may already be replaced.
bool Activity::TakeRound(const Srv::CommonActivityConfig& round) try {
    rt::Log::Info("{0},{1},{2},{3},{4},{5}", round.id(), round.level_limit(), round.start_time(),
                  round.end_time(), round.entries(), round.rewards());
    Config.entries = ReadActivityText<ActivityEntries>(round.entries());
    Config.rewards = ReadActivityText<ActivityRewards>(round.rewards());
    Config.id = round.id();
    Config.levelLimit = round.level_limit();
    Config.startTime = PZ::Utils::GetUtcTime(round.start_time());
    Config.endTime = PZ::Utils::GetUtcTime(round.end_time());
    return true;
} catch (const rt::DataError& error) {
    rt::Log::Error("{0}", error.what());
    return false;
}

/// Asks until there is an answer: a week may end while the link is down.
rt::Routine Activity::LoadNext(int64_t delay) {
    co_await SecondsOfWallClock(delay);
    // SetConfig clears the flag, which ends the loop; until then the request is repeated every 61
    // seconds.
    for (awaitsConfig = true; awaitsConfig;) {
        rt::Log::Info("Load next activity {0}", Config.Tag);
        ActivityRequests::LoadActivity(Config);
        co_await SecondsOfWallClock(retryWithoutRound);
    }
}

bool Activity::HasConfig() const {
    // A round ends by the clock without any call: with an end at 1000 it runs at 999 and no longer
    // at 1000.
    return Config.id >= 0 && Config.endTime.time_since_epoch().count() > rt::Clock::UtcSeconds();
}

bool Activity::CollectingAvailable() const {
    return Config.Collecting && GetCurrentEntry();
}

bool Activity::RankingAvailable() const {
    // An activity that collects opens its ranking only when no step is left to claim. One that
    // does not collect ranks from the start of the round.
    return Config.Ranking && HasConfig() && !CollectingAvailable();
}

bool Activity::ReachesLevelLimit() const {
    return GameProgress::RawProgress() >= int64_t{Config.levelLimit};
}

bool Activity::CheckPrompt() const {
    return Available() && !ActivitySave::HasPrompted(Config.Tag, Config.id);
}

void Activity::SetPrompted() {
    ActivitySave::SetPrompted(Config.Tag, Config.id);
}

void Activity::SaveCollection() {
    // Taking the count and zeroing it in one step means a second call books only what came in
    // between.
    const int count = std::exchange(CollectionCount, 0);
    if (count == 0) return;
    if (HasConfig()) ActivitySave::CollectionChanged(Config, count);
    // While steps are open this adds nothing, since the last claim turns the whole collection into
    // score. Afterwards each match counts for both totals.
    if (RankingAvailable()) ActivitySave::ScoreChanged(Config, count);
}

const ActivityEntry* Activity::GetCurrentEntry() const {
    // The saved step is the index of the next entry to claim. A negative one becomes huge in the
    // cast and fails the range check like one past the end.
    const auto step = static_cast<size_t>(TotalsOf(*this).reward_step());
    return HasConfig() && step < Config.entries.entries.size() ? &Config.entries.entries[step] : nullptr;
}

int Activity::GetTotalCollection() const {
    return TotalsOf(*this).collection();
}

int Activity::GetStepCollection() const {
    const auto& steps = Config.entries.entries;
    // Bounded by the number of entries, in case the save has claimed more steps than the round
    // lists. With objectives 5, 10 and 20, two steps claimed and 18 collected, 18 - 5 - 10 leaves
    // 3 towards the third.
    const int claimed = std::min(TotalsOf(*this).reward_step(), static_cast<int>(steps.size()));
    int left = GetTotalCollection();
    for (int step = 0; step < claimed; ++step) left -= steps[step].objective;
    return left;
}

int Activity::GetTotalScore() const {
    return TotalsOf(*this).score();
}

/// The totals first: when they begin anew, the rank of the last round is forgotten.
int Activity::MyRank() const {
    return GetTotalScore() > 0 ? ActivitySave::GetLeaderboardRank(Config.Tag) : -1;
}

bool Activity::Collectable() const {
    const ActivityEntry* entry = GetCurrentEntry();
    return entry && GetStepCollection() >= entry->objective;
}

void Activity::ClaimCollection() {
    if (!Config.Collecting || !Collectable()) return;
    for (const CommonReward& reward : GetCurrentEntry()->rewards) {
        // A fresh object for each reward, because Set replaces an amount of the same kind; two
        // medal rewards in one step are both paid.
        RewardAmounts one;
        one.Set(reward.type, reward.amount);
        one[RewardAmounts::Energy] = one[RewardAmounts::Avatar] = 0;   // only ranks pay these
        one.Grant("star_tournament");                                  // sic: for every activity
    }
    ActivitySave::RewardStepChanged(Config);
    // Asked after the step has moved on: no entry now means that was the last one, and the ranking
    // starts with all that was collected.
    if (!GetCurrentEntry()) ActivitySave::ScoreChanged(Config, GetTotalCollection());
}
