/*
 * Hands a map of the pitch and its two placement vectors to the whole scene under one keyword.
 * These are shared values, so the component enabled last decides them.
 */
#include "game/avatar/light/PlayerLightingFieldLightmap.h"

#include "runtime/draw/shading/Material.h"

void PlayerLightingFieldLightmap::Describe(rt::Fields<PlayerLightingFieldLightmap>& saved) {
    saved("_uvTransform", &PlayerLightingFieldLightmap::_uvTransform);
    saved("_posMinMax", &PlayerLightingFieldLightmap::_posMinMax);
    saved("_lightmap", &PlayerLightingFieldLightmap::_lightmap);
}

void PlayerLightingFieldLightmap::SetGloalProperties() {
    rt::SetSceneKeyword("PLAYER_FIELD_LIGHTMAP", true);
    rt::SceneValues().SetTexture("player_FieldLightMap", _lightmap);
    rt::SceneValues().SetVector("player_FieldLightMapUVTransform", _uvTransform);
    rt::SceneValues().SetVector("player_FieldLightMapPosMinMax", _posMinMax);
}

void PlayerLightingFieldLightmap::Disabled() {
    // Only the keyword is taken back; the texture and vectors stay in the scene's values until
    // they are set again.
    rt::SetSceneKeyword("PLAYER_FIELD_LIGHTMAP", false);
}
