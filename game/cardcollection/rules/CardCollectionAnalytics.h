#pragma once

#include <vector>

/// Tells the analytics how a round goes. Its figures lie in the save, so they outlast a restart.
class CardCollectionAnalytics {
public:
    static constexpr const char* EventBinderCollection = "card_binder_collection";
    static constexpr const char* EventCardCollection = "card_collection";
    static constexpr const char* EventCardBagVideoSuccess = "card_bag_video_success";
    static constexpr const char* EventCardButtonClick = "card_button_click";
    static constexpr const char* EventCardStoreButtonClick = "card_store_button_click";
    static constexpr const char* EventCardStorePurchase = "card_store_purchase";

    static void OnRoundStarted(int round);
    /// `completedStars`: those whose cards are all owned. Each is told once in a round.
    static void OnBagDrawn(const std::vector<int>& completedStars);
    static void OnStarCompletedByWildcard(const std::vector<int>& completedStars);
    static void OnBinderCompleted(const std::vector<int>& binderIds);

    static void LogBagVideoSuccess(int bagType);
    static void LogCardEntryClick();
    static void LogStoreEntryClick();
    static void LogStorePurchase(int storeBag, int starCountAfter);

private:
    static bool IsStatsReady();
    static void LogCompletedStars(const std::vector<int>& completedStars);
    static void LogRoundEvent(const char* name, const char* countName, int count, const char* idName, int id);
    static int RoundLevelDelta();
};
