#pragma once

#include "runtime/scene/Object.h"

/// Names of the scene's layers. The scene turns a name into its number at the moment of use.
namespace Common::Layers {

inline constexpr const char* Default = "Default";
inline constexpr const char* TransparentFX = "TransparentFX";
inline constexpr const char* IgnoreRaycast = "Ignore Raycast";
inline constexpr const char* Water = "Water";
inline constexpr const char* UI = "UI";
inline constexpr const char* GamePlayer = "GamePlayer";
inline constexpr const char* GameWidget = "GameWidget";
inline constexpr const char* GameWidgetWithOutline = "GameWidgetWithOutline";
inline constexpr const char* HighPolyPlayer = "highpoly_player";
inline constexpr const char* Barrier = "barrier";
inline constexpr const char* Ball = "ball";
inline constexpr const char* ProfilePicModel = "ProfilePicModel";
inline constexpr const char* Bag = "Bag";
inline constexpr const char* IgnoreBall = "ignore_ball";
inline constexpr const char* TextGlow = "TextGlow";
inline constexpr const char* PvPTimelinePlayer = "PvPTimelinePlayer";

inline void SetLayerRecursively(rt::Object& obj, int layer) {
    obj.SetLayerBelow(layer);
}

}   // namespace Common::Layers
