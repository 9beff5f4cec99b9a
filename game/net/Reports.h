#pragma once

#include <string>
#include <string_view>

/// What the save tells the analytics service. Goes to the log until the service's entry point is there.
namespace SaveReports {

void Event(std::string_view name);
void Event(std::string_view name, std::string_view parameter, int value);
void ItemGained(int item, int count, int before);
void PlayerInfo(std::string_view name, int value);
std::string GetPlayerInfo(std::string_view name);   // "0" when never told

}   // namespace SaveReports
