#pragma once

#include <string>
#include <string_view>

/// Numbers and texts of features, each under a key of its own. A key may hold both at once.
/// Saved within half a second, and part of both copies on the server.
class EasySave {
public:
    static int GetInt(std::string_view key, int missing);
    static void SetInt(std::string_view key, int value);
    static bool HasInt(std::string_view key);
    /// Reaches the disk with the next change of something else.
    static void DeleteInt(std::string_view key);

    static std::string GetString(std::string_view key, std::string_view missing);
    static void SetString(std::string_view key, std::string_view value);
    static bool HasString(std::string_view key);
    static void DeleteString(std::string_view key);
};

/// The same in the copy from the cloud.
class EasySaveOL {
public:
    static int GetInt(std::string_view key, int missing);
    static std::string GetString(std::string_view key, std::string_view missing);
};

/// The same in the copy that was uploaded by itself.
class EasySaveExternal {
public:
    static int GetInt(std::string_view key, int missing);
    static std::string GetString(std::string_view key, std::string_view missing);
};
