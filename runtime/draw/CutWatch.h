#pragma once

#include <optional>

#include "runtime/math/Vec.h"

namespace rt {

struct View;

/// Notices where a camera leaps from one shot to the next.
class CutWatch {
public:
    /// For each picture once. True for the first one.
    bool IsCut(const View& view);

private:
    struct Place {
        Vec3 position;
        float yaw = 0;   // degrees
    };
    std::optional<Place> last;
};

/// Of the direction in which it looks; also from above.
float YawOf(const View& view);

}   // namespace rt
