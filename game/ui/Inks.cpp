/*
 * Weighs a colour's linearised sRGB parts into one brightness: black 0, white 1, pure green
 * 0.7152.
 */
#include "game/ui/Inks.h"

#include <cmath>

float inks::Luminance(rt::Color color) {
    const auto light = [](float part) {
        return part <= 0.03928f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * light(color.r) + 0.7152f * light(color.g) + 0.0722f * light(color.b);
}
