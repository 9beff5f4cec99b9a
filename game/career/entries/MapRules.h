#pragma once

#include <initializer_list>
#include <map>
#include <string>
#include <vector>

/// Flags and states of the device as the career map reads them.
namespace PZ::MapRules {

using Packs = std::initializer_list<const char*>;

bool IsOnline();
/// Shows the notice where the flag wants one for an offline player, and then answers true. 1 is the daily
/// challenge, 2 the locker room.
bool TellsNoInternet(int position);

bool AreLoaded(Packs packs);
/// Tells the player when they are not there: that they come, or that he must get them.
bool HasPacks(Packs packs, bool canFetch = IsOnline());
/// Asks for those that nobody has asked for, or that failed. True while one is on its way.
bool Fetch(Packs packs);
/// The grounds, rooms and pictures that every career needs.
void FetchCareerPacks();
bool IsDownloading(Packs packs);

}   // namespace PZ::MapRules
