#pragma once

#include "runtime/math/Vec.h"

/// A flat ink and its shade. Every picture of the game is printed with these; nothing else is mixed.
struct Ink {
    rt::Color color, shade;

    constexpr Ink() = default;
    constexpr Ink(uint32_t color, uint32_t shade)
        : color(rt::Color::Hex(color)), shade(rt::Color::Hex(shade)) {}
    constexpr bool operator==(const Ink&) const = default;
};

namespace inks {

constexpr Ink Paper{0xF6E6C8, 0xDCC8A4};
constexpr Ink Chalk{0xFFF6E4, 0xB9A9B0};
constexpr Ink Night{0x1B1A3A, 0x0F0F28};
constexpr Ink Sun{0xFFC01E, 0xD98A12};   // only what the player can do, has chosen or has earned
constexpr Ink Pitch{0x1E9159, 0x167A4C};
constexpr rt::Color PitchShadow = rt::Color::Hex(0x0E4F3F);

// Clubs.
constexpr Ink Flare{0xEE3F24, 0x8C1A33};
constexpr Ink Claret{0x8C1A33, 0x561029};
constexpr Ink Sky{0x5FB8D6, 0x2B7FA8};
constexpr Ink Orange{0xF47B20, 0xA53F1C};
constexpr Ink Straw{0xF2DB8C, 0xBF9A4C};
constexpr Ink Rose{0xF08FA6, 0xA8426B};
constexpr Ink Violet{0x6D45A8, 0x3F2569};
constexpr Ink Royal{0x2C5FC4, 0x1B3479};
constexpr Ink Teal{0x12828A, 0x0B4F5E};
constexpr Ink Mint{0x8FD3A8, 0x4B9474};
constexpr Ink Bottle{0x12593F, 0x0A3530};
constexpr Ink Stone{0xA3AAB8, 0x666F87};
constexpr Ink Plum{0x2C2A57, 0x0F0F28};
constexpr Ink Lime{0xC6DC3A, 0x7F9A32};   // referees only

// People, from light to dark.
constexpr Ink Skins[] = {
    {0xF2B98A, 0xB96E4E}, {0xD98F5C, 0x8E4B3A}, {0xA8623C, 0x5E2F2E}, {0x6E3D2C, 0x37202B}};
constexpr Ink GoldenSkin{0xE8AC68, 0xA8643F};
constexpr Ink BrownHair{0x5A2F2A, 0x2B1724};
constexpr Ink BlackHair{0x2A1A30, 0x0F0F28};
constexpr Ink RedHair{0xA8431F, 0x642327};
constexpr Ink BlondHair{0xD9A45A, 0x94602F};
constexpr Ink GreyHair{0xA3AAB8, 0x666F87};

/// How light an ink looks, 0 to 1. Letters on it are Night above 0.3, else Chalk.
float Luminance(rt::Color color);
inline const Ink& LettersOn(const Ink& field) {
    return Luminance(field.color) > 0.3f ? Night : Chalk;
}

}   // namespace inks
