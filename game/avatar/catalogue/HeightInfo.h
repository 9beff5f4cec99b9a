#pragma once

enum class HeightType { Tall, Normal, Short };

/// A player of h metres is drawn at the scale (h / 1.8, h / 1.8, 1).
struct HeightInfo {
    ::HeightType HeightType = ::HeightType::Normal;
    float Height = 1.8f;   // m

    float Scale() const { return Height2Scale(Height); }
    static float Height2Scale(float height) { return height / 1.8f; }
    /// What a hero may choose.
    static bool Valid(float height) { return height >= 1.7f && height <= 1.9f; }
};
