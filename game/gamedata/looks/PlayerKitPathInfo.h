#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "runtime/math/Vec.h"

/// The values are the ids of the three sleeve items.
enum class SleeveType : int { NoneSleeve = 14001, ShowSleeve, ShowLongSleeve, Count };

/// One garment: the mask of its pattern and its two colours.
struct Cloth {
    std::string ClothPath;
    std::optional<rt::Color> MainColor, AuxilColor;

    int32_t GetHashCode() const;
    bool Equals(const Cloth& other) const { return GetHashCode() == other.GetHashCode(); }
};

/// What a player wears. Paths name textures; those of flag and logos name sprites, "atlas/sprite".
///
/// It is a key of the composed textures, and **two are equal when their hashes are**. The hash leaves out
/// `CoatColor`, the shorts' number, the colours of the numbers and the sleeves.
struct PlayerKitPathInfo {
    Cloth Sock, Shorts, Coat;
    rt::Color CoatColor{0, 0, 0, 0};   // stands for the team; nothing is painted with it
    std::string PlayerName;
    std::vector<std::string> CoatNumberPath;     // a texture for each digit
    std::vector<std::string> ShortsNumberPath;   // empty = those of the shirt
    std::optional<rt::Color> CoatNumberColor, ShortsNumberColor;
    std::string FlagPath, ShoulderLogoPath, KitFrontBackLogoPath;
    std::string SockLogoPath;
    std::optional<rt::Color> SockLogoColor;
    std::string ShortsLogoPath;   // carried, not painted
    std::optional<rt::Color> ShortsLogoColor;
    std::string ChestLogoPath;
    std::optional<rt::Color> ChestLogoColor;
    ::SleeveType SleeveType = ::SleeveType::NoneSleeve;

    /// White pictures that the masks are printed on; set once at the start.
    static std::string& SockBasePath();
    static std::string& ShortsBasePath();
    static std::string& CoatBasePath();

    int32_t GetHashCode() const;
    bool Equals(const PlayerKitPathInfo& other) const { return GetHashCode() == other.GetHashCode(); }
};
