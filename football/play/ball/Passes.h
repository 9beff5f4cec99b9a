#pragma once

#include <array>

#include "football/world/Ball.h"

namespace football {

/// How a pass of a certain length is kicked and where it is on its way.
struct PassKick {
    static constexpr int Points = 8;
    float speed = 0;                             // m/s
    float upwards = 0;                           // angle of the kick, radians
    float seconds = 0;                           // until it is there
    bool toHead = false;                         // a cross: who gets it is settled in the air
    std::array<float, Points> way{}, height{};   // after 1/8, 2/8 ... of the time

    /// When it passes a place on its way, and how high.
    struct Passing {
        float seconds, height;
    };
    Passing At(float distance) const;
};

/// Passes for every length, flown once when a level begins: comparing passes by flying them would be far too
/// slow. Ground passes arrive at 7 m/s, lofted ones come down at the aim, crosses pass it at the
/// height of a head.
class PassTable {
public:
    explicit PassTable(const BallRules& rules);

    PassKick Ground(float distance) const { return Between(ground, distance); }
    PassKick Lofted(float distance) const { return Between(lofted, distance); }
    PassKick Cross(float distance) const { return Between(cross, distance); }

    static constexpr float Longest = 62;
    static constexpr float CrossHeight = 1.85f;   // m
    static constexpr float Backspin = 25;         // rad/s of a lofted pass: it stays where it comes down

private:
    static constexpr int Count = 32;
    static constexpr float Spacing = 2;
    using Row = std::array<PassKick, Count>;

    static PassKick Between(const Row& row, float distance);

    Row ground, lofted, cross;
};

}   // namespace football
