#pragma once

#include <cmath>
#include <cstdint>

#include "football/world/Vector.h"

/// Chance, from a number that is part of the state: same state, same luck.
namespace football {

/// 64 well-mixed bits; `random` moves on.
inline uint64_t NextBits(uint64_t& random) {
    uint64_t z = random += 0x9E3779B97F4A7C15ull;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
    return z ^ (z >> 31);
}

/// 0 up to, but not, 1.
inline float Chance(uint64_t& random) {
    return static_cast<float>(NextBits(random) >> 40) * (1.0f / (1 << 24));
}

/// Normal distribution with the mean 0 and the deviation 1.
inline float Spread(uint64_t& random) {
    const float radius = std::sqrt(-2 * std::log(1 - Chance(random)));
    return radius * std::cos(2 * Pi * Chance(random));
}

}   // namespace football
