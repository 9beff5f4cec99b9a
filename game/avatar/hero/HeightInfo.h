#pragma once

#include "game/avatar/hero/AvatarManager.h"

/// A player of h metres is drawn at the scale (h / 1.8, h / 1.8, 1).
struct HeightInfo {
    AvatarManager::HeightType HeightType = AvatarManager::HeightType::Normal;
    float Height = 1.8f;   // m

    float Scale() const { return Height2Scale(Height); }
    static float Height2Scale(float height) { return height / 1.8f; }
    /// What a hero may choose.
    static bool Valid(float height) { return height >= 1.7f && height <= 1.9f; }
};
