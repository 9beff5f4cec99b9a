#pragma once

#include <string>
#include <string_view>

struct ProfilePicInfo;
namespace Srv {
class AllSettings;
}

/// `image` as a file or a server has it. False when it is empty, cut or foreign, and `copy` is as before.
[[nodiscard]] bool ReadSaveCopy(std::string_view image, Srv::AllSettings& copy);
[[nodiscard]] bool LoadSaveCopy(const std::string& path, Srv::AllSettings& copy);

/// A downloaded copy of the save, as the windows show it that offer to restore it. Nothing here is saved:
/// when the player takes the copy, it becomes the save as a whole.
class OLData {
public:
    static int Progress();
    static std::string HeroName();
    static std::string Nationality();
    static void SetNationality(std::string_view nation);
    static std::string InstanceNationality();
    static void SetInstanceNationality(std::string_view nation);
    static int LevelStarCount();
    static int LastLoginDate();   // yyyymmdd; today when unknown
    static ::ProfilePicInfo ProfilePicInfo();
};

/// The same for the copy that was uploaded without asking.
class ExternalData {
public:
    static int Progress();
    static std::string HeroName();
    static std::string Nationality();
    static void SetNationality(std::string_view nation);
    static std::string InstanceNationality();
    static void SetInstanceNationality(std::string_view nation);
    static int LevelStarCount();
    static int LastLoginDate();
    static ::ProfilePicInfo ProfilePicInfo();
};
