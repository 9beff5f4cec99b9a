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

/// Through all points, evenly in time from point to point (Catmull-Rom, 10 samples a part).
class Path {
public:
    explicit Path(std::span<const Vec3> points);
    Vec3 At(float share) const;   // 0 to 1
    float Length() const { return length; }

private:
    std::vector<Vec3> samples;
    float length = 0;
};

}   // namespace rt
