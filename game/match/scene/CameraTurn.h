#pragma once

#include "runtime/math/Vec.h"

namespace PZ {

/// How the play camera swings round to the goal by itself, when the ball is dribbled or comes down the wing.
/// It reads the design's move plan when it is made.
struct CameraTurn {
    CameraTurn();

    /// The part of the pitch in which the ball turns the camera, and the point on the long axis that it
    /// faces.
    struct Zone {
        float minX = 0, minZ = 0, aimX = 0;
        bool Holds(rt::Vec3 ball) const;
    };

    float dribbleSpeed = 0, kickSpeed = 0;   // in shares of the camera's fast speed
    Zone afterKick, afterRebound;
    bool endsWhenThere = false;   // else it steers for as long as the ball is in the zone

    /// The plan asks for a turn at this speed, and the camera is at its full height.
    static bool MayTurn(float speed);
    /// True when the turn is over for this decision.
    bool TurnTo(rt::Vec3 ball, float aimX, float speed) const;
};

}   // namespace PZ
