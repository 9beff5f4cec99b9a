#pragma once

#include "runtime/math/Vec.h"

/// Where things are on a man's sheet: 1024 x 512 texels, each the number of an ink. The left half is the kit,
/// the right half skin and face, so that a new face or a new kit changes one half.
///
///     y 512  +--------------+--------------+------------------------------+
///            | shirt, front | shirt, back  | head, unrolled; its front    |
///       212  +--------------+--------------+ is in the middle             |
///            | shorts,front | shorts,back  |                              |
///        42  +--------------+--------------+------------------------------+  64
///            | legs, hip to toe            | arms, shoulder to wrist      |
///        21  | plain inks, 16 texels each  | plain inks                   |
///         0  +-----------------------------+------------------------------+
namespace sheet {

constexpr int Width = 1024, Height = 512;

/// What one texel may say. Each has an ink and its shade in every man's row of inks.
enum Part : uint8_t {
    Shirt,
    Second,
    Trim,
    Number,
    Shorts,
    ShortsHem,
    Inner,
    Sock,
    Cuff,
    Boot,
    Sole,
    Glove,
    Skin,
    Hair,
    Brow,
    Eye,
    Mouth,
    Teeth,
    PartCount,
};

constexpr rt::Vec2 Texel(float x, float y) {
    return {x / Width, y / Height};
}

// Rest pose, metres. Sleeves need fewer texels than the chest.
constexpr float ShirtHem = 0.93f, ShirtTop = 1.55f, ChestHalf = 0.20f, SleeveEnd = 0.40f;
constexpr float ShortsBottom = 0.62f, ShortsTop = 1.00f, ShortsHalf = 0.25f;
constexpr float HeadBottom = 1.44f, HeadTop = 1.84f;
constexpr float LegTop = 0.80f, ArmStart = 0.15f, ArmEnd = 0.95f;

/// Column within one side of the shirt, 0 to 256, and back.
constexpr float ShirtColumn(float x) {
    const float side = x < 0 ? -1 : 1, out = x * side;
    const float texels = out < ChestHalf ? out * 500 : 100 + (out - ChestHalf) * 140;
    return 128 + side * texels;
}
constexpr float ShirtX(float column) {
    const float side = column < 128 ? -1 : 1, texels = (column - 128) * side;
    return side * (texels < 100 ? texels / 500 : ChestHalf + (texels - 100) / 140);
}

constexpr rt::Vec2 OnShirt(rt::Vec3 p, bool isFront) {
    return Texel((isFront ? 0.f : 256.f) + ShirtColumn(p.x),
                 212 + (p.y - ShirtHem) / (ShirtTop - ShirtHem) * 300);
}
constexpr rt::Vec2 OnShorts(rt::Vec3 p, bool isFront) {
    return Texel((isFront ? 0.f : 256.f) + 128 + p.x / ShortsHalf * 127,
                 42 + (p.y - ShortsBottom) / (ShortsTop - ShortsBottom) * 170);
}
/// `turn`: 0 = front, -0.5 and 0.5 = back, positive towards the own left.
constexpr rt::Vec2 OnHead(float turn, float y) {
    return Texel(768 + turn * 511, 64 + (y - HeadBottom) / (HeadTop - HeadBottom) * 448);
}
constexpr rt::Vec2 OnLeg(float y) {
    return Texel(2 + (LegTop - y) / LegTop * 508, 32);
}
constexpr rt::Vec2 OnArm(float x) {
    const float out = (x < 0 ? -x : x) - ArmStart;
    return Texel(514 + out / (ArmEnd - ArmStart) * 508, 42);
}
constexpr rt::Vec2 Plain(Part part) {
    return Texel(8.f + 16 * part, 10);
}

}   // namespace sheet
