/*
 * Measures colour difference in several ways over red, green and blue as floats, and judges
 * brightness by a weighted sum.
 */
#include "game/foundation/Colors.h"

#include <cmath>

namespace Common::Util {
namespace {

rt::Vec3 Rgb(const rt::Color& color) {
    return {color.r, color.g, color.b};
}

}   // namespace

float DistanceOfRGB(const rt::Color& color1, const rt::Color& color2, float bN) {
    const rt::Vec3 d = Rgb(color1) - Rgb(color2);
    return std::sqrt(d.x * d.x + d.y * d.y + d.z * d.z * bN);
}

bool ColorApproximate(const rt::Color& color1, const rt::Color& color2) {
    // Two greys 0.3 apart in each channel are about 0.5196 apart here and still pass.
    return DistanceOfRGB(color1, color2, 1) < 0.52f;
}

float DvalueOfRGB(const rt::Color& color1, const rt::Color& color2) {
    const rt::Vec3 d = Rgb(color1) - Rgb(color2);
    return std::abs(d.x) + std::abs(d.y) + std::abs(d.z);
}

float PerceptualDistance(const rt::Color& a, const rt::Color& b) {
    constexpr float twoOverPi = 0.63661975f;
    // Rounding can lift the dot product just above 1, where acos gives NaN, so it is clamped
    // first. The angle then lies between 0 and pi/2, and the last factor below between 0.8 and 1.
    const float hue = std::acos(rt::Clamp01(Dot(rt::Normalized(Rgb(a)), rt::Normalized(Rgb(b)))));
    const float light = Length((Rgb(a) - Rgb(b)) * rt::Vec3{0.3f, 0.59f, 0.11f});
    return light * 2.5851502f * (0.8f + 0.2f * hue * twoOverPi);
}

bool IsBrightColor(const rt::Color& color) {
    return 0.299f * color.r + 0.587f * color.g + 0.114f * color.b >= 193 / 255.0f;
}

}   // namespace Common::Util
