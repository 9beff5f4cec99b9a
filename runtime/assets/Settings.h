#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace rt {

/// The player's choices by key, apart from the save. Held in memory; `Flush` writes them, and so do the
/// save's own rhythm, pause and quit. A key has one value: setting a text replaces a number of that name.
class Settings {
public:
    static int GetInt(std::string_view key, int missing = 0);
    static std::string GetString(std::string_view key, std::string_view missing = {});
    static void SetInt(std::string_view key, int value);
    static void SetString(std::string_view key, std::string_view value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();
    static void DeleteAllBut(const std::function<bool(std::string_view key)>& stays);
    static void Flush();
    /// The same without waiting for the disk. What it refuses is tried again after the next change.
    static void FlushSoon();
};

/// Few texts that outlive `Settings::DeleteAll`, readable by this user only: the device id, one secret.
/// Written at once. Never log a value.
class ProtectedStore {
public:
    static std::string Get(std::string_view key);   // empty when missing
    static void Set(std::string_view key, std::string_view value);
    static void Delete(std::string_view key);
};

}   // namespace rt
