#pragma once

#include <optional>
#include <string>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"

/// What a portrait shows: items of the catalogue, or a whole look.
struct ProfilePicInfo {
    std::optional<PlayerAppearancePathInfo> appearance;
    int HairId = 0, HairColorIndex = 0, BeardId = 0, HeadId = 0, FaceId = 0, GlassesId = 0, ShoeId = 0;
    int GloveId = 0, BodyType = 0;
    int BeardColorIndex = 0, BeardColor1Index = 0, BeardColor2Index = 0;
    int NationClub = 0;     // kit id of the national team
    int NationNumber = 0;   // below 1 = none
    int PlanIndex = 0;
    int Level = 0;        // career progress
    int ClubChoice = 0;   // kit id; -1 = the default
    std::string Nation;
    int HairSpecColorIndex = 0;
    int SleeveType = 0;   // item id
    int PoseId = 0;       // below 1 = standing

    /// That of `appearance` where there is one. Face, gloves, build and beard colours count in neither.
    int32_t GetHashCode() const;
    bool Equals(const ProfilePicInfo& other) const;
};
