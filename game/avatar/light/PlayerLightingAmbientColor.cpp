/*
 * Puts one colour and a keyword into values shared by the whole scene: the last component enabled
 * sets the colour, and disabling one clears the keyword for all.
 */
#include "game/avatar/light/PlayerLightingAmbientColor.h"

#include "runtime/draw/shading/Material.h"

void PlayerLightingAmbientColor::Describe(rt::Fields<PlayerLightingAmbientColor>& saved) {
    saved("_PlayerAmbient", &PlayerLightingAmbientColor::_PlayerAmbient);
}

void PlayerLightingAmbientColor::SetGloalProperties() {
    rt::SetSceneKeyword("PLAYER_AMBIENT_COLOR", true);
    rt::SceneValues().SetColor("player_AmbientColor", _PlayerAmbient);
}

void PlayerLightingAmbientColor::Disabled() {
    rt::SetSceneKeyword("PLAYER_AMBIENT_COLOR", false);
}
