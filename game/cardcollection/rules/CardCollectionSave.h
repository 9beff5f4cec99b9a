#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/cardcollection/rules/CardRecords.h"

/// The player's album: the one owner of the keys "card_collection_..." in the save.
///
/// Nothing here writes the file; the rules do, once for each change that must not be lost. A damaged token of
/// a list is logged and skipped, and goes with the list's next change.
class CardCollectionSave {
public:
    static constexpr int EncodeVersion = 1;
    static constexpr char CardSeparator = ',', CardIdSeparator = '-';

    // Event and round

    static int EventId();   // 0: none
    static bool IsInitialized() { return EventId() > 0; }
    static bool IsForEvent(int eventId) { return eventId >= 1 && eventId == EventId(); }
    /// The album of another event is thrown away.
    static void EnsureForEvent(int eventId, int defaultLastClaimedScene);
    static int Round();
    static void SetRound(int round);
    static void ResetAll();
    static std::string Dump();

    static int CollectionProgress();   // a step for each binder and each whole album; never reset by a round
    static void AddCollectionProgress(int value);
    static int LastClaimedScene();
    static void MarkSceneClaimed(int sceneId);   // never lowers it
    static int JoinProgress();
    static bool HasJoinProgress() { return JoinProgress() > 0; }
    static void SetJoinProgress(int progress);

    // Stars

    static int StarBalance();
    static void AddStars(int value);
    [[nodiscard]] static bool TrySpendStars(int amount);
    static bool StoreNotification();
    static void SetStoreNotification(bool value);

    // Cards

    static std::string Token(int binderId, int cardId);   // "3-12"
    static bool IsCollected(int binderId, int cardId);
    static void CollectCard(int binderId, int cardId);   // and marks it and its binder as new
    static int CollectedCount();
    static int CollectedCount(int binderId);
    static void ClearCards();
    static bool IsCardNew(int binderId, int cardId);
    static bool IsBinderNew(int binderId);
    static bool HasNewBinder();
    /// True when it was new.
    static bool MarkCardViewed(int binderId, int cardId);
    static bool MarkBinderViewed(int binderId);
    static void ClearNewMarks();
    static int GetPity(int cardStar);   // duplicates in a row
    static void SetPity(int cardStar, int value);
    static void ClearPity();

    // Won and not yet shown, oldest first

    static std::vector<int> PendingBags();
    static bool HasPendingBags() { return !PendingBags().empty(); }
    static void AddPendingBags(const std::vector<int>& bagTypes);
    static void RemoveFirstPendingBag();
    static void ClearPendingBags();
    static int PendingWildcardCount();
    static bool HasPendingWildcards() { return PendingWildcardCount() > 0; }
    static void AddPendingWildcards(int count);
    static void RemovePendingWildcard();
    static void ClearPendingWildcards();
    static std::vector<CardCollectionPendingBonus> PendingBonuses();
    static int PendingBonusCount() { return static_cast<int>(PendingBonuses().size()); }
    static bool HasPendingBonus() { return PendingBonusCount() > 0; }
    static std::optional<CardCollectionPendingBonus> PeekPendingBonus();
    static void AddPendingBonus(int progress, int binderId) {
        AddPendingBonusCore(progress, binderId, false);
    }
    static void AddPendingFullBonus(int progress, int binderId) {
        AddPendingBonusCore(progress, binderId, true);
    }
    static void RemoveFirstPendingBonus();

    // The end

    /// Whether there was nothing left to win when that round began; none unless it is the last that began.
    static std::optional<bool> TryGetBonusExhaustRound(int round);
    static void SetBonusExhaustRound(int round, bool exhausted);
    static int ClosedRound();
    static bool IsClosed() { return ClosedRound() > 0; }
    static void SetClosed(int round);
    static bool IsClosedForEvent(int eventId);

    // The round in figures, for the analytics

    static int StatsRound();
    static int StatsStartLevel();
    static int StatsBagCount();
    static void ResetRoundStats(int round, int startLevel);
    static void ClearRoundStats() { ResetRoundStats(0, 0); }
    // Each gives its new count
    static int AddStatsBag();
    static int AddStatsBinder();
    static int AddStatsStarTurn();
    static bool IsStatsStarDone(int cardStar);
    static void MarkStatsStarDone(int cardStar);

private:
    static void StartAfresh(int eventId, int lastClaimedScene);
    static void AddPendingBonusCore(int progress, int binderId, bool isFull);
    static void FlushPendingBags(const std::vector<int>& bags);
    static void FlushPendingBonuses(const std::vector<CardCollectionPendingBonus>& bonuses);
};
