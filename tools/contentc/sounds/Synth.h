#pragma once

#include <cstdint>
#include <string_view>

#include "tools/contentc/sounds/Shape.h"

namespace content {

/// Chance for sounds: quick, and the same on every machine.
class Chance {
public:
    explicit Chance(std::string_view name);
    uint32_t Bits() {
        state ^= state << 13;
        state ^= state >> 7;
        state ^= state << 17;
        return static_cast<uint32_t>(state >> 16);
    }
    float Noise() { return float(static_cast<int32_t>(Bits())) * 0x1p-31f; }   // -1 to 1
    double Share() { return Bits() * 0x1p-32; }                                // 0 to 1

private:
    uint64_t state;
};

/// Plays recipes. One for each sound: the name decides the noise.
class Synth {
public:
    Synth(const Instruments& instruments, std::string_view name) : instruments(instruments), chance(name) {}

    Wave Play(const Layers& layers, const Asked& asked);
    Wave Play(const Layer& layer, const Asked& asked);   // at the common loudness, without level and start

private:
    Wave PlayStage(const Layer& layer, size_t stage, Asked asked);
    Wave PlaySource(const Layer& layer, const Asked& asked);
    Wave PlayTune(const Layer& layer, const Asked& asked);
    Wave Repeated(const Layer& layer, size_t stage, const Asked& asked);

    const Instruments& instruments;
    Chance chance;
};

constexpr double commonLoudness = -20;   // of layers, in LUFS

}   // namespace content
