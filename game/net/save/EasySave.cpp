/*
 * Looks up and stores numbers and texts in two maps in the local part of the save. Get and Set do
 * the work for both types; Set also marks the save as changed. The two copies can only be read
 * here, by the same Get.
 */
#include "game/net/save/EasySave.h"

#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"

namespace {

// Creates the local part if it is missing, even when the caller just reads.
Srv::LocalSave& Local() {
    return *PlayerSetting::setting().mutable_localdata();
}

template <class Map, class Value>
Value Get(const Map& map, std::string_view key, const Value& missing) {
    const auto found = map.find(key);
    return found == map.end() ? missing : found->second;
}

template <class Map, class Value>
void Set(Map& map, std::string_view key, const Value& value) {
    const auto found = map.find(key);
    // An equal value ends here, so repeated writes cause no saving. A missing key is stored even
    // with 0, after which HasInt is true.
    if (found != map.end() && found->second == value) return;
    map[std::string(key)] = value;
    PlayerSetting::MarkLocalDirtyFlag();
}

}   // namespace

int EasySave::GetInt(std::string_view key, int missing) {
    return Get(Local().easyint(), key, missing);
}
void EasySave::SetInt(std::string_view key, int value) {
    Set(*Local().mutable_easyint(), key, value);
}
bool EasySave::HasInt(std::string_view key) {
    return Local().easyint().contains(key);
}
void EasySave::DeleteInt(std::string_view key) {
    Local().mutable_easyint()->erase(std::string(key));
}

std::string EasySave::GetString(std::string_view key, std::string_view missing) {
    // The fallback becomes a std::string so that Get returns a copy and not a view into the map.
    return Get(Local().easystring(), key, std::string(missing));
}
void EasySave::SetString(std::string_view key, std::string_view value) {
    // Cleaned before Set compares, so the comparison is with the text as it would be stored.
    Set(*Local().mutable_easystring(), key, rt::ValidUtf8(value));
}
bool EasySave::HasString(std::string_view key) {
    return Local().easystring().contains(key);
}
void EasySave::DeleteString(std::string_view key) {
    Local().mutable_easystring()->erase(std::string(key));
}

int EasySaveOL::GetInt(std::string_view key, int missing) {
    // The const accessor creates nothing: a copy without local data yields an empty map, hence
    // `missing`.
    return Get(PlayerSetting::settingOL().localdata().easyint(), key, missing);
}
std::string EasySaveOL::GetString(std::string_view key, std::string_view missing) {
    return Get(PlayerSetting::settingOL().localdata().easystring(), key, std::string(missing));
}

int EasySaveExternal::GetInt(std::string_view key, int missing) {
    return Get(PlayerSetting::settingExternal().localdata().easyint(), key, missing);
}
std::string EasySaveExternal::GetString(std::string_view key, std::string_view missing) {
    return Get(PlayerSetting::settingExternal().localdata().easystring(), key, std::string(missing));
}
