/*
 * Stores flag values as texts in two maps in the local part of the save: one for the values in
 * force, one for those of the next start. Lookups go through the free Find, which tells a missing
 * key from an empty text. Changes to the values in force go through Write, which also serves the
 * two downloaded copies. Setting a value in the player's own save marks it as changed; setting one
 * in a copy does not.
 */
#include "game/net/save/ABTestSave.h"

#include <algorithm>

#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace {

using Values = google::protobuf::Map<std::string, std::string>;

/// The stored values; a flag asked for before there is a save finds none, and a value set then is lost.
const Values& Read(const Srv::AllSettings& setting, std::string_view name) {
    if (!setting.has_localdata()) rt::Log::Error("PlayerSetting.{0}.Localdata is null", name);
    // Without local data protobuf returns its default instance, so callers get an empty map and
    // need no check of their own.
    return setting.localdata().abtest();
}

void Write(Srv::AllSettings& setting, std::string_view name, std::string_view key, std::string_view value) {
    // Leaves before mutable_localdata, which would create the missing part.
    if (!setting.has_localdata()) return rt::Log::Error("PlayerSetting.{0}.Localdata is null", name);
    (*setting.mutable_localdata()->mutable_abtest())[std::string(key)] = rt::ValidUtf8(value);
}

const std::string* Find(const Values& values, std::string_view key) {
    const auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

const Values& NextStart() {
    // Unlike Read, this logs nothing: missing local data simply looks like no values.
    return PlayerSetting::setting().localdata().abtestnextstart();
}

}   // namespace

const std::string* ABTestSave::Find(std::string_view key) {
    // The leading :: is needed, as the member of the same name hides the helper with two
    // arguments.
    return ::Find(Read(PlayerSetting::setting(), "setting"), key);
}

bool ABTestSave::HasKey(std::string_view key) {
    return Find(key) != nullptr;
}

std::string ABTestSave::GetString(std::string_view key) {
    const std::string* value = Find(key);
    // A missing key and a stored empty text look the same here; HasKey tells them apart.
    return value ? *value : "";
}

void ABTestSave::SetString(std::string_view key, std::string_view value) {
    Write(PlayerSetting::setting(), "setting", key, value);
    PlayerSetting::MarkLocalDirtyFlag();
}

bool ABTestSave::HasKeyNextStart(std::string_view key) {
    return ::Find(NextStart(), key) != nullptr;
}

std::string ABTestSave::GetStringNextStart(std::string_view key) {
    const std::string* value = ::Find(NextStart(), key);
    return value ? *value : "";
}

// Creates the local data if there is none, unlike SetString. The value goes to the second map, so
// Find and GetString don't see it.
void ABTestSave::SetABForNextStart(std::string_view key, std::string_view value) {
    (*PlayerSetting::setting().mutable_localdata()->mutable_abtestnextstart())[std::string(key)] =
        rt::ValidUtf8(value);
    PlayerSetting::MarkLocalDirtyFlag();
}

// The key given to `isKnown` is a view into the map and must not be kept, since a refused entry is
// erased right after the call.
void ABTestSave::ClearNotSupportKey(const std::function<bool(std::string_view key)>& isKnown) {
    Values& values = *PlayerSetting::setting().mutable_localdata()->mutable_abtest();
    // The loop header has no step: erase already returns the entry that follows, and stepping
    // again would skip it.
    for (auto entry = values.begin(); entry != values.end();)
        entry = isKnown(entry->first) ? std::next(entry) : values.erase(entry);
}

std::vector<std::pair<std::string, std::string>> ABTestSave::DumpABTest() {
    const Values& values = Read(PlayerSetting::setting(), "setting");
    // Copied because a protobuf map has no fixed order to rely on and cannot be sorted in place.
    std::vector<std::pair<std::string, std::string>> sorted(values.begin(), values.end());
    std::ranges::sort(sorted,
                      [](const auto& a, const auto& b) { return rt::CompareKeys(a.first, b.first) < 0; });
    return sorted;
}

void ABTestSaveOL::SetString(std::string_view key, std::string_view value) {
    Write(PlayerSetting::settingOL(), "settingOL", key, value);
}

// Clears just the next-start map, so it may run before or after SetString.
void ABTestSaveOL::ForgetNextStart() {
    PlayerSetting::settingOL().mutable_localdata()->clear_abtestnextstart();
}

void ABTestSaveExternal::SetString(std::string_view key, std::string_view value) {
    Write(PlayerSetting::settingExternal(), "settingExternal", key, value);
}

void ABTestSaveExternal::ForgetNextStart() {
    PlayerSetting::settingExternal().mutable_localdata()->clear_abtestnextstart();
}
