#pragma once

#include <string>

#include "game/net/save/SaveKeys.h"

/// The player's term in the jigsaw event. Its pieces are the steps of `TourChestManager`'s ladder.
namespace PZ::JigsawEvent {

// Keys in `EasySave`
inline constexpr const char* JigsawActivityCoinString = saveKey::jigsawActivityCoins;
inline constexpr const char* JigsawActivityUncollectCoinString = saveKey::jigsawActivityUncollectCoins;
inline constexpr const char* RecordCoinString =
    "jigsaw_activity_record_coins";   // what its window last showed

/// **Writes the save:** begins his term when the event is first found open, and clears all once it is over.
bool JigsawActivity();
std::string JigsawActivityRemain();   // begins with "-" once it is over
int JigsawCurrentId();
/// The collected coins have reached the last piece.
bool IsComplete();

}   // namespace PZ::JigsawEvent
