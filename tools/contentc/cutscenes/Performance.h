#pragma once

#include <map>

#include "tools/contentc/cutscenes/Script.h"

namespace content::cutscene {

/// One take, played through: where everybody and everything is, at any time of it.
class Performance {
public:
    struct Man {
        football::Pose pose;
        std::optional<float> smile;
    };
    struct Thing {
        football::Vec3 place;                   // of its foot, or of the middle of a ball
        std::optional<football::Quat> turned;   // none: it faces the lens
        float risen = 1;                        // share of its height
    };
    static constexpr float margin = 0.4f;   // seconds that are known before its start and behind its end

    explicit Performance(const Take& take);

    const Take& take;

    // By their places in the take's lists.
    Man ManAt(size_t role, float time) const;
    Thing ThingAt(size_t prop, float time) const;

private:
    std::vector<std::vector<Man>> men;   // a frame of the engine apart
    std::vector<std::vector<Thing>> things;
};

}   // namespace content::cutscene
