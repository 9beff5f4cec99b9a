/*
 * Spreads one 64-bit seed over two words of state and takes each number from them through `Bits`:
 * `Int` and `Float` scale what it gives, and `InDisc` is built on `Float`. The shared generator
 * and the one for looks are made at first use. A seed fixed by a test is kept aside and outranks
 * `SeedShared`.
 */
#include "runtime/core/Random.h"

#include <bit>
#include <random>

namespace {

uint64_t NextSeed(uint64_t& seed) {   // splitmix64
    uint64_t mixed = seed += 0x9E3779B97F4A7C15u;
    mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9u;
    mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBu;
    return mixed ^ mixed >> 31;
}

std::optional<uint64_t> testSeed;

}   // namespace

namespace rt {

// `NextSeed` moves `seed` on, and braces evaluate from left to right, so the two words come from
// successive steps.
Random::Random(uint64_t seed) : state{NextSeed(seed), NextSeed(seed)} {}

uint32_t Random::Bits() {   // xoroshiro128+
    const uint64_t result = state[0] + state[1];
    const uint64_t mixed = state[0] ^ state[1];
    state[0] = std::rotl(state[0], 24) ^ mixed ^ mixed << 16;
    state[1] = std::rotl(mixed, 37);
    return static_cast<uint32_t>(result >> 32);
}

int Random::Int(int from, int below) {
    if (below <= from) return from;
    const uint64_t range = static_cast<uint64_t>(int64_t(below) - from);
    // The product fits in 64 bits. With `Bits` at 0x80000000, Int(0, 6) gives 3.
    return static_cast<int>(from + static_cast<int64_t>(Bits() * range >> 32));
}

float Random::Float(float from, float to) {
    constexpr float highest = (1 << 24) - 1;   // the largest whole number below which a float has no gaps
    return from + (to - from) * (static_cast<float>(Bits() >> 8) / highest);
}

Vec2 Random::InDisc() {
    for (;;) {
        const Vec2 point{Float(-1, 1), Float(-1, 1)};
        if (Dot(point, point) <= 1) return point;
    }
}

Random& Random::Shared() {
    static Random shared(testSeed ? *testSeed : std::random_device{}());
    return shared;
}

Random& Random::ForLooks() {
    // Reads the state without drawing, so the shared sequence stays where it was.
    static Random looks(Shared().state[0]);
    return looks;
}

void Random::SeedShared(uint64_t seed) {
    if (!testSeed) Shared() = Random(seed);
}

void Random::FixSeedForTest(std::optional<uint64_t> seed) {
    testSeed = seed;
    Shared() = ForLooks() = Random(seed ? *seed : std::random_device{}());
}

}   // namespace rt
