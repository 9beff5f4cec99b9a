/*
 * Boils kits, appearances and portraits down to 32-bit numbers, by which kits and appearances are
 * also compared. Each `GetHashCode` feeds its fields in a fixed order into a `LookHash`; nested
 * garments and heads go in as their own finished hash. The base paths of the kit textures live
 * here too, in one shared holder.
 */
#include <array>
#include <bit>
#include <functional>
#include <string_view>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "game/gamedata/looks/ProfilePicInfo.h"
#include "runtime/core/Statics.h"

namespace {

/// h x 33 + value, wrapping. Empty texts and absent values add nothing.
class LookHash {
public:
    // The sum is unsigned because it is meant to overflow, which would be undefined for a signed
    // one. From the start value 5381, adding 1 gives 5381 x 33 + 1 = 177574.
    LookHash& operator<<(int32_t value) {
        hash = hash * 33 + static_cast<uint32_t>(value);
        return *this;
    }
    // Takes the bits, not the rounded number: a cast would turn both 0.25 and 0.75 into 0.
    LookHash& operator<<(float value) { return *this << std::bit_cast<int32_t>(value); }
    LookHash& operator<<(BodyType value) { return *this << static_cast<int32_t>(value); }
    LookHash& operator<<(const std::string& text) { return text.empty() ? *this : Bytes(text); }
    // Hashes the colour's memory as it lies, so a new member of `rt::Color` would count at once.
    LookHash& operator<<(const rt::Color& color) {
        return Bytes({reinterpret_cast<const char*>(&color), sizeof color});
    }
    template <class T>
    LookHash& operator<<(const std::optional<T>& value) {
        return value ? *this << *value : *this;
    }
    template <class T>
    LookHash& operator<<(const std::vector<T>& values) {
        for (const T& value : values) *this << value;
        return *this;
    }
    operator int32_t() const { return static_cast<int32_t>(hash); }

private:
    LookHash& Bytes(std::string_view bytes) {
        // `std::hash` promises the same result only within one run of the program, so these
        // numbers must not be saved or compared across runs. The cast keeps the low 32 bits.
        return *this << static_cast<int32_t>(std::hash<std::string_view>()(bytes));
    }

    uint32_t hash = 5381;
};

struct KitBasePaths {
    std::string sock, shorts, coat;
};
rt::Static<KitBasePaths> kitBasePaths;

// Feeds both the hash and `Equals` of a portrait, so a field added here counts in both. The
// array's size has to grow with it.
std::array<int, 13> TellingFields(const ProfilePicInfo& of) {
    return {
        of.HairId,    of.HairColorIndex, of.BeardId,    of.HeadId,       of.GlassesId,          of.ShoeId,
        of.PlanIndex, of.Level,          of.ClubChoice, of.NationNumber, of.HairSpecColorIndex, of.SleeveType,
        of.PoseId};
}

}   // namespace

// Handed out by reference, so the start can assign the path through the same call that later reads
// it.
std::string& PlayerKitPathInfo::SockBasePath() {
    return kitBasePaths->sock;
}
std::string& PlayerKitPathInfo::ShortsBasePath() {
    return kitBasePaths->shorts;
}
std::string& PlayerKitPathInfo::CoatBasePath() {
    return kitBasePaths->coat;
}

int32_t Cloth::GetHashCode() const {
    return LookHash() << ClothPath << MainColor << AuxilColor;
}

int32_t HeadMeshParam::GetHashCode() const {
    return LookHash() << param;
}

int32_t PlayerKitPathInfo::GetHashCode() const {
    return LookHash() << Sock.GetHashCode() << Shorts.GetHashCode() << Coat.GetHashCode() << PlayerName
                      << CoatNumberPath << FlagPath << ShoulderLogoPath << KitFrontBackLogoPath
                      << SockLogoPath << ShortsLogoPath << ChestLogoPath << SockLogoColor << ShortsLogoColor
                      << ChestLogoColor;
}

int32_t PlayerAppearancePathInfo::GetHashCode() const {
    LookHash hash;
    hash << SkinPath << GlassesPath << GlovePath << ShoePath << FaceTexturePaths << HairColor << HairDarkColor
         << HairSpecColor << HairMeshName << BodyType;
    // Feeding a 0 would still multiply the hash by 33, so an unset height has to be skipped, not
    // added.
    if (HeroHeight != 0) hash << HeroHeight;
    return hash << HeadMeshInfo.GetHashCode() << BeardColor << BeardColor1 << BeardColor2;
}

int32_t ProfilePicInfo::GetHashCode() const {
    // A whole look replaces the item fields, which then do not enter the hash.
    if (appearance) return appearance->GetHashCode();
    LookHash hash;
    for (const int field : TellingFields(*this)) hash << field;
    return hash;
}

bool ProfilePicInfo::Equals(const ProfilePicInfo& other) const {
    return TellingFields(*this) == TellingFields(other);
}
