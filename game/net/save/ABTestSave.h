#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Where the values of the remote flags are kept: as texts, on this device. `PZ::ABTest` gives them meaning.
class ABTestSave {
public:
    static bool HasKey(std::string_view key);
    static std::string GetString(std::string_view key);   // empty when missing
    static void SetString(std::string_view key, std::string_view value);
    /// Borrowed until the next change of a flag; none when missing. For readers that run every frame.
    static const std::string* Find(std::string_view key);

    // Values that take effect with the next start

    static bool HasKeyNextStart(std::string_view key);
    static std::string GetStringNextStart(std::string_view key);
    static void SetABForNextStart(std::string_view key, std::string_view value);

    /// Removes every key that `isKnown` refuses.
    static void ClearNotSupportKey(const std::function<bool(std::string_view key)>& isKnown);

    /// For developers: all values, sorted by key whatever its case.
    static std::vector<std::pair<std::string, std::string>> DumpABTest();
};

/// The same store in a downloaded copy of the save, filled just before the copy replaces the save. What the
/// copy keeps for its next start would replace those values again, and has to go.
class ABTestSaveOL {
public:
    static void SetString(std::string_view key, std::string_view value);
    static void ForgetNextStart();
};
class ABTestSaveExternal {
public:
    static void SetString(std::string_view key, std::string_view value);
    static void ForgetNextStart();
};
