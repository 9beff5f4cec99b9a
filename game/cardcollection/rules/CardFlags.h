#pragma once

#include <string>

/// The flags of the card event that need the player's album to be answered.
namespace PZ::CardFlags {

/// Who has come this far when an event begins does not take part.
inline constexpr int CardCollectionJoinMaxProgress = 5000;

/// The event runs, and for this player too.
bool CardCollectionEnabled();
/// Its first day has come; not without a calendar.
bool HasCardCollectionBegun();
bool CardCollectionJoinExcluded();
void UpdateCardCollectionJoinProgress();
/// "2D 3H"; begins with "-" when the event is over; empty for one without an end.
std::string CardCollectionRemain();

}   // namespace PZ::CardFlags
