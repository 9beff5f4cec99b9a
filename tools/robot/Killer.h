#pragma once

#include <optional>

#include "runtime/core/Random.h"

namespace robot {

/// Thrown out of the robot's step when the game has been killed and has begun to start again.
struct Killed {};

/// Draws the moments of kills. Most of a career is football, in which little can be lost; so the second after
/// a payment or a new screen is drawn far more often than any other.
class Killer {
public:
    explicit Killer(unsigned seed) : chance(seed) {}

    /// Asked once a frame, while he may still kill.
    bool Strikes(bool hasBooked, bool isNewSight) {
        if (!framesLeft && chance.Float() < (hasBooked ? 0.25f : isNewSight ? 0.06f : 1.f / 6000))
            framesLeft = chance.Int(0, 3) ? chance.Int(0, 60) : 0;
        if (!framesLeft || (*framesLeft)-- > 0) return false;
        framesLeft.reset();
        return true;
    }

private:
    rt::Random chance;
    std::optional<int> framesLeft;
};

}   // namespace robot
