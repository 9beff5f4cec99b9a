#pragma once

#include <cstdint>

#include "runtime/math/Vec.h"

namespace Common::Util {

/// 0xRRGGBBAA
constexpr rt::Color HexToColor(uint32_t hex) {
    return rt::Color::Hex(hex >> 8, static_cast<float>(hex & 255) / 255);
}

// How far two colours are apart. Alpha never counts.

/// Kit colours are compared with another weight for blue.
float DistanceOfRGB(const rt::Color& color1, const rt::Color& color2, float bN);
bool ColorApproximate(const rt::Color& color1, const rt::Color& color2);
float DvalueOfRGB(const rt::Color& color1, const rt::Color& color2);
float PerceptualDistance(const rt::Color& a, const rt::Color& b);

/// Needs dark text on it.
bool IsBrightColor(const rt::Color& color);

}   // namespace Common::Util
