#pragma once

#include <vector>

#include "game/match/replay/Footage.h"

namespace robot {

/// A man is balls, set close together.
struct BodyPart {
    rt::Vec3 middle;
    float radius = 0;
};
std::vector<BodyPart> BodyOf(const Figure& man);

/// One of them stands on that ray, however far away. `sight` has the length 1.
bool Hides(const std::vector<BodyPart>& bodies, rt::Vec3 eye, rt::Vec3 sight);

}   // namespace robot
