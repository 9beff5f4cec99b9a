#pragma once

#include <string>
#include <vector>

/// Lets a simple player play levels many times and prints what a player would feel: how often he wins, how
/// soon he is asked, what he can do then. No ids: every playable level.
/// The content folder must be set. False when a level is out of bounds.
bool PrintOdds(std::vector<int> levels, int rounds);

/// One such round as a sheet of small pictures from above.
void DrawSheet(int level, int round, const std::string& file);
