#pragma once

#include <span>
#include <string>
#include <vector>

#include "runtime/math/Vec.h"

namespace rt {

enum class Ease {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack
};

constexpr float defaultOvershoot = 1.70158f;

/// Share of the way at `time` 0 to 1. The back eases leave 0 to 1 on purpose.
float Eased(Ease ease, float time, float overshoot = defaultOvershoot);

/// Values over time, joined by straight or smooth steps. Holds its first and last value outside.
struct Curve {
    struct Key {
        float time = 0;
        float value = 0;
    };
    std::vector<Key> keys;   // by rising time
    bool isSmooth = true;    // level at every key

    float At(float time) const;
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
};

/// A smooth way through all points (Catmull-Rom, 10 samples a part), taken at an even speed.
class Path {
public:
    explicit Path(std::span<const Vec3> points);
    Vec3 At(float share) const;   // 0 to 1
    float Length() const { return samples.empty() ? 0 : samples.back().distance; }

private:
    struct Sample {
        Vec3 place;
        float distance = 0;   // from the first point
    };
    std::vector<Sample> samples;
};

}   // namespace rt
