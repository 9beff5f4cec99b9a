/*
 * Turns events of the card album into analytics entries. Drawn bags, completed stars and completed
 * binders are counted in CardCollectionSave and logged with the round's figures, but only while
 * the statistics belong to the current round. OnRoundStarted therefore has to come before them in
 * each round. Clicks, videos and purchases are logged directly, without that check.
 */
#include "game/cardcollection/rules/CardCollectionAnalytics.h"

#include <algorithm>
#include <utility>

#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

void CardCollectionAnalytics::OnRoundStarted(int round) {
    CardCollectionSave::ResetRoundStats(round, GameProgress::Progress());
}

void CardCollectionAnalytics::OnBagDrawn(const std::vector<int>& completedStars) {
    if (!IsStatsReady()) return;
    // Counted before logging, so the bag that completes a star is included in its bag_count.
    CardCollectionSave::AddStatsBag();
    LogCompletedStars(completedStars);
}

void CardCollectionAnalytics::OnStarCompletedByWildcard(const std::vector<int>& completedStars) {
    if (IsStatsReady()) LogCompletedStars(completedStars);
}

void CardCollectionAnalytics::OnBinderCompleted(const std::vector<int>& binderIds) {
    if (binderIds.empty() || !IsStatsReady()) return;
    // The counter rises with each binder: after two earlier ones, the next pair is logged as 3 and
    // 4.
    for (const int binder : binderIds)
        LogRoundEvent(EventBinderCollection, "collection_count", CardCollectionSave::AddStatsBinder(),
                      "binder_id", binder);
}

void CardCollectionAnalytics::LogCompletedStars(const std::vector<int>& completedStars) {
    for (const int star : completedStars) {
        // Callers pass all completed stars every time; the mark in the save lets each through once
        // a round.
        if (CardCollectionSave::IsStatsStarDone(star)) continue;
        CardCollectionSave::MarkStatsStarDone(star);
        LogRoundEvent(EventCardCollection, "turn", CardCollectionSave::AddStatsStarTurn(), "card_type", star);
    }
}

void CardCollectionAnalytics::LogRoundEvent(const char* name, const char* countName, int count,
                                            const char* idName, int id) {
    // The first three figures are common to both events; the caller names the last two.
    EventLog::LogEvent(name, {{"round", CardCollectionSave::StatsRound()},
                              {"bag_count", CardCollectionSave::StatsBagCount()},
                              {"level", RoundLevelDelta()},
                              {countName, count},
                              {idName, id}});
}

bool CardCollectionAnalytics::IsStatsReady() {
    static rt::Static<std::optional<int>> warnedStatsRound;
    const int round = CardCollectionSave::Round();
    if (round == CardCollectionSave::StatsRound()) return true;
    // The exchange stores the round and returns the one warned of before, so repeated calls in
    // round 4 log one error, and round 5 logs again. The empty start value differs from any round.
    if (std::exchange(*warnedStatsRound, round) != round)
        rt::Log::Error(
            "[CardCollection] analytics stats not initialized for round {0} (stats round {1}); events "
            "skipped",
            round, CardCollectionSave::StatsRound());
    return false;
}

int CardCollectionAnalytics::RoundLevelDelta() {
    // Progress since the round began: from 120 to 135 gives 15. A progress below the start gives
    // 0.
    return std::max(0, GameProgress::Progress() - CardCollectionSave::StatsStartLevel());
}

void CardCollectionAnalytics::LogBagVideoSuccess(int bagType) {
    EventLog::LogEvent(EventCardBagVideoSuccess, {EventLog::Param("bag_type", bagType)});
}
void CardCollectionAnalytics::LogCardEntryClick() {
    EventLog::LogEvent(EventCardButtonClick);
}
void CardCollectionAnalytics::LogStoreEntryClick() {
    EventLog::LogEvent(EventCardStoreButtonClick);
}
void CardCollectionAnalytics::LogStorePurchase(int storeBag, int starCountAfter) {
    EventLog::LogEvent(EventCardStorePurchase,
                       {{"purchase_success", storeBag}, {"star_count_after", starCountAfter}});
}
