#pragma once

#include <vector>

#include "game/foundation/Singleton.h"
#include "game/net/activities/ActivityConfig.h"
#include "runtime/scene/Routine.h"

namespace Srv {
class CommonActivityConfig;
}

/// The rules that the four activities share: `docs/activities.md`.
///
/// A won match books what it has collected. One that collects counts it towards its steps; when the last step
/// is claimed the whole collection becomes score. The others count score from the start.
class Activity {
public:
    virtual ~Activity() = default;

    // The round

    /// None, or one without a start: there is no round. Asks again a second after the end, or in a minute.
    void SetConfig(const Srv::CommonActivityConfig* config);
    bool HasConfig() const;   // a round runs
    bool CollectingAvailable() const;
    bool RankingAvailable() const;
    /// It is offered to this player.
    virtual bool Available() const { return CollectingAvailable() || RankingAvailable(); }
    /// This round has yet to be announced. One that he has opened by himself needs no more of that.
    virtual bool CheckPrompt() const;
    void SetPrompted();

    // A match

    virtual void ApplyCollection() { ++CollectionCount; }
    virtual bool CheckCollection() const { return CollectionCount > 0; }
    /// For a won match. Later calls add what has come since. Without a round the count is dropped.
    void SaveCollection();
    virtual void Clear() {}

    // Totals; 0 without a round

    const ActivityEntry* GetCurrentEntry() const;   // none when all steps are claimed
    int GetTotalCollection() const;
    int GetStepCollection() const;
    int GetTotalScore() const;
    bool Collectable() const;
    int MyRank() const;   // from 0, as its board has last shown it; -1: none yet
    /// Pays the current step, when it is reached.
    void ClaimCollection();

    ActivityConfig Config;
    int CollectionCount = 0;                    // in the running match
    std::vector<int> UnclaimedRankingRewards;   // ended rounds, oldest first

protected:
    explicit Activity(ActivityConfig config) : Config(std::move(config)) {}
    bool ReachesLevelLimit() const;

private:
    /// False when its texts cannot be read: there is no round then.
    bool TakeRound(const Srv::CommonActivityConfig& round);
    rt::Routine LoadNext(int64_t delay);

    rt::RoutineHandle reload;
    bool awaitsConfig = false;
};

template <class TConfig, class TDerived>
class ActivityManager : public Activity, public Common::Singleton<TDerived> {
protected:
    ActivityManager() : Activity(TConfig()) {}
};
