#pragma once

#include <string>

/// When duels are open, and when a ticket comes back. The plain numbers are `ABTest`'s.
namespace PZ::PvpFlags {

/// **Writes the save:** while duels are closed it clears their tickets and their claimed chests.
bool PvpEnable();
std::string PvpRemain();   // of the season; see `Calendar::Remain`
/// Until the next ticket. **Writes the save:** it gives the ticket that is due, one however long ago that
/// was, and only online.
std::string PvpCDRemain();

}   // namespace PZ::PvpFlags
