#include "game/net/Reports.h"

#include "runtime/core/Log.h"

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

void PlayerInfo(std::string_view name, int value) {
    rt::Log::Info("SetPlayerInfo {0} {1}", name, value);
}

}   // namespace SaveReports
