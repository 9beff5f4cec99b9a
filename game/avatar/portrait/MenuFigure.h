#pragma once

#include <string_view>

#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "runtime/scene/Object.h"

/// A man for menus and portraits: always fine, on the spot, looking along -z. His poses are the clips of
/// `assets/cutscenes/poses.txt`.
namespace MenuFigure {

/// Undressed, on his parent's layer.
rt::Object& Create(rt::Object& parent);
void Dress(rt::Object& man, const PlayerKitPathInfo& kit, const PlayerAppearancePathInfo& look);
/// At once, from this share of the clip.
void Strike(rt::Object& man, std::string_view pose, float share = 0);
/// Moves over from the pose that he has.
void Blend(rt::Object& man, std::string_view pose);

}   // namespace MenuFigure
