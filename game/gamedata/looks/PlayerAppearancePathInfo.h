#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "runtime/math/Vec.h"

enum class BodyType : int { Thin, Strong, Normal, Count };

// clang-format off
#define HEAD_MESH_PARAMS(X)                                                                                   \
    X(MouthAhead) X(MouthSize) X(NoseXpos) X(NoseZpos) X(EyesZPos) X(EyesXPos) X(MouthZpos) X(JawSize)        \
    X(Cheeks) X(EyesForm) X(EyesRotation) X(NoseLength) X(Forehead) X(arabic) X(african) X(asian) X(metis)    \
    X(nordic) X(EyesXPos_negative) X(EyesZPos_negative) X(NoseZpos_negative) X(MouthZpos_negative)            \
    X(MouthSize_negative) X(JawSize_negative) X(Cheeks_negative) X(wink) X(smile) X(EyesSize)                 \
    X(EyesSize_negative)
/// The blend shapes of a head, in the order of its mesh. Kit files name them.
enum class HeadMeshParamType : int {
#define HEAD_MESH_PARAM(name) name,
    HEAD_MESH_PARAMS(HEAD_MESH_PARAM)
#undef HEAD_MESH_PARAM
};
inline constexpr const char* HeadMeshParamTypeString[] = {
#define HEAD_MESH_PARAM(name) #name,
    HEAD_MESH_PARAMS(HEAD_MESH_PARAM)
#undef HEAD_MESH_PARAM
};
// clang-format on

struct HeadMeshParam {
    std::vector<float> param;   // weights by `HeadMeshParamType`, 0 to 100; empty leaves the head as it is

    int32_t GetHashCode() const;
    bool Equals(const HeadMeshParam& other) const { return GetHashCode() == other.GetHashCode(); }
};

/// What a player looks like. Like the kit it is a key, equal by its hash; that leaves out the three switches.
struct PlayerAppearancePathInfo {
    std::string SkinPath;
    std::string GlassesPath;                     // its file name also chooses the mesh
    std::string GlovePath, ShoePath;             // empty: bare hands, the boots of the skin picture
    std::vector<std::string> FaceTexturePaths;   // the face, then the beard
    std::optional<rt::Color> HairColor, HairDarkColor, HairSpecColor;
    rt::Color BeardColor{0, 0, 0, 0};
    std::optional<rt::Color> BeardColor1, BeardColor2;   // further materials of a beard that is a mesh
    std::string HairMeshName;   // "name" or "name|overlay"; "hair_bald" hides the hair, empty removes it
    std::optional<::BodyType> BodyType;
    int HeroHeight = 0;   // cm; below 1 = as modelled
    bool ChristmasSet = false;
    HeadMeshParam HeadMeshInfo;
    bool HighHeel = false;
    bool UV2 = false;

    /// The face tells.
    bool IsFemale() const {
        return !FaceTexturePaths.empty() && FaceTexturePaths[0].find("female") != std::string::npos;
    }

    int32_t GetHashCode() const;
    bool Equals(const PlayerAppearancePathInfo& other) const { return GetHashCode() == other.GetHashCode(); }
};
