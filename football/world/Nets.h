#pragma once

#include <array>
#include <cstdint>

#include "football/world/Ball.h"

/// How the two nets look: they bulge where the ball pushes them and swing out afterwards. The push itself is
/// the ball's business (`Ball.h`).
namespace football {

/// One dent in one panel.
struct Bulge {
    Vec3 centre;           // on the net at rest; local: x across, y up, z back
    Vec3 out;              // direction of the dent
    float depth = 0;       // m
    float speed = 0;       // m/s
    int touched = -1000;   // frame of the last touch
};

struct Nets {
    static constexpr int Vertices = 200;          // of one net
    std::array<std::array<Bulge, 4>, 2> bulges;   // net at +x, then at -x
    int touched = -1000;                          // frame in which the ball last touched one
};

/// After each step of the ball.
void MoveNets(Nets& nets, const Ball& ball, const BallStep& step, int frame);

/// 3 numbers for each vertex, net at +x first.
void WriteNets(const Nets& nets, float* vertices);

}   // namespace football
