#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <utility>

#include "runtime/math/Vec.h"

namespace rt {

/// Draws the same numbers from the same seed on every machine.
class Random {
public:
    explicit Random(uint64_t seed);

    int Int(int from, int below);        // [from, below); `from` when the range is empty
    float Float(float from, float to);   // both ends possible
    float Float() { return Float(0, 1); }
    Vec2 InDisc();
    uint32_t Bits();

    template <class T>
    void Shuffle(std::span<T> items) {
        for (int last = static_cast<int>(items.size()) - 1; last > 0; --last)
            std::swap(items[last], items[Int(0, last + 1)]);
    }
    /// The empty value when there is nothing to pick from.
    template <class List>
    auto Pick(const List& items) -> typename List::value_type {
        if (items.empty()) return {};
        return items[Int(0, static_cast<int>(items.size()))];
    }

    /// The shared generator, main thread.
    static Random& Shared();
    /// For what is only looked at: the device decides how much of that there is, and must not change the
    /// game.
    static Random& ForLooks();
    /// What game code calls. A seed set by a test survives it.
    static void SeedShared(uint64_t seed);
    static void FixSeedForTest(std::optional<uint64_t> seed);

private:
    uint64_t state[2];
};

}   // namespace rt
