/*
 * Names the entries under which the album is stored, as plain constants without logic. The texts
 * are what ties a new build to existing saves: a constant can be renamed freely, but a changed
 * text no longer finds the value stored under the old one.
 */
#pragma once

/// Keys of the player's album in `EasySave`: `CardCollectionSave` alone writes them.
namespace albumKey {
constexpr const char* event = "card_collection_event";
constexpr const char* round = "card_collection_round";
constexpr const char* stars = "card_collection_stars";
constexpr const char* progress = "card_collection_progress";
constexpr const char* lastClaimedScene = "card_collection_last_claimed_scene";
constexpr const char* joinProgress = "card_collection_join_progress";
constexpr const char* cards = "card_collection_cards";
constexpr const char* newCards = "card_collection_new_cards";
constexpr const char* newBinders = "card_collection_new_binders";
// The one key that ends in an underscore, in the form of a prefix.
constexpr const char* pity = "card_collection_pity_";
constexpr const char* bags = "card_collection_pending_bags";
constexpr const char* bonuses = "card_collection_pending_bonus";
constexpr const char* wildcards = "card_collection_pending_wildcards";
constexpr const char* exhaustRound = "card_collection_bonus_exhaust_round";
constexpr const char* closed = "card_collection_closed";
constexpr const char* version = "card_collection_encode_ver";
constexpr const char* storeMark = "card_collection_store_notification";
// The statistics keep a round of their own beside the album's; CardCollectionAnalytics compares
// the two before it counts anything.
constexpr const char* statsRound = "card_collection_stats_round";
constexpr const char* statsLevel = "card_collection_stats_start_level";
constexpr const char* statsBags = "card_collection_stats_bag_count";
constexpr const char* statsBinders = "card_collection_stats_binder_count";
constexpr const char* statsTurn = "card_collection_stats_star_turn";
constexpr const char* statsDone = "card_collection_stats_star_done";
}   // namespace albumKey
