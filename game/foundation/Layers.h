/*
 * Gives the scene's layers fixed names and turns a name into its number or into a bit mask. Both
 * conversions rest on one table in Number, whose positions are the layer numbers; Mask looks up
 * each name it gets there. The names and both conversions are constexpr, so a mask can be worked
 * out at compile time and kept as a constant.
 */
#pragma once

#include <initializer_list>
#include <string_view>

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
inline constexpr const char* Tool = "Tool";

/// As objects and templates hold it; -1 for a name that is no layer.
constexpr int Number(std::string_view name) {
    // The position is the layer number, so the order is data: UI is 5, Ball 13 and Tool 19. It
    // differs from the order of the constants above, where IgnoreBall follows Bag. An entry put in
    // or taken out would shift the number of each later one.
    constexpr std::string_view names[] = {Default,
                                          TransparentFX,
                                          IgnoreRaycast,
                                          "",
                                          Water,
                                          UI,
                                          "",
                                          "",
                                          GamePlayer,
                                          GameWidget,
                                          GameWidgetWithOutline,
                                          HighPolyPlayer,
                                          Barrier,
                                          Ball,
                                          IgnoreBall,
                                          ProfilePicModel,
                                          Bag,
                                          TextGlow,
                                          PvPTimelinePlayer,
                                          Tool};
    for (int layer = 0; layer < static_cast<int>(std::size(names)); ++layer)
        if (!name.empty() && names[layer] == name) return layer;
    return -1;
}

/// One bit for each, as cameras and rays want them.
constexpr int Mask(std::initializer_list<std::string_view> names) {
    int mask = 0;
    // An unknown name adds no bit, since shifting by -1 is undefined. Mask({UI, Ball}) is 1 << 5 |
    // 1 << 13, that is 32 + 8192 = 8224.
    for (const std::string_view name : names)
        if (Number(name) >= 0) mask |= 1 << Number(name);
    return mask;
}

inline void SetLayerRecursively(rt::Object& obj, int layer) {
    obj.SetLayerBelow(layer);
}

}   // namespace Common::Layers
