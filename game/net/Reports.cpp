/*
 * Writes the save's events to the log and keeps the player's values in memory, where the last
 * value set under a name wins.
 */
#include "game/net/Reports.h"

#include <map>

#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace SaveReports {

void Event(std::string_view name) {
    rt::Log::Info("event {0}", name);
}

void Event(std::string_view name, std::string_view parameter, int value) {
    rt::Log::Info("event {0} {1}:{2}", name, parameter, value);
}

void ItemGained(int item, int count, int before) {
    rt::Log::Info("event item_get item_name:{0} count:{1} current_count:{2}", item, count, before);
}

namespace {
// The transparent comparison lets find take a string_view without building a string.
rt::Static<std::map<std::string, int, std::less<>>> playerInfo;
}

void PlayerInfo(std::string_view name, int value) {
    (*playerInfo)[std::string(name)] = value;
    rt::Log::Info("SetPlayerInfo {0} {1}", name, value);
}

std::string GetPlayerInfo(std::string_view name) {
    const auto found = playerInfo->find(name);
    // A name never set reads as "0", just like one set to 0.
    return found == playerInfo->end() ? "0" : std::to_string(found->second);
}

}   // namespace SaveReports
