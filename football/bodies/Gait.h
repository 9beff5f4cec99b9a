#pragma once

#include <cstdint>

#include "football/bodies/Posture.h"

/// How men walk, run and stand: feet first. The ground carries a foot, and everything above follows the feet.
/// The step moves the feet; the posture is worked out only for frames that somebody looks at.
namespace football {

struct Foot {
    Vec3 ankle;            // in the world
    float yaw = 0;         // heading of the toes, radians
    float pitch = 0;       // toes down
    float hang = 0;        // 0 level, 1 the foot follows its shin
    float air = 0;         // share of its way through the air
    bool planted = true;   // a point in the world, until it leaves
    float leftAt = 0;      // phase of this foot when it left the ground
    Vec3 from;             // ankle then, relative to the root
    float fromYaw = 0, fromPitch = 0;
};

/// One man's stride. Also referees have one.
struct Stride {
    float phase = 0;      // of the left foot: 0 it lands, 1 it lands again; the right one is half a turn off
    float hurry = 0;      // strides a second, instead of those that fit the speed; 0: free
    float rate = 1;       // strides a second, without leaps: it forms the way of a foot in the air
    int8_t next = -1;     // foot that goes first from standing; -1: the one that is worse off
    int8_t plants = -1;   // foot whose next landing is not left to the rhythm ...
    Vec2 foothold;        // ... but is there: beside the ball
    Foot feet[2];         // left, right
    Vec2 push;            // m/s², what the legs do to the root now
    Vec2 velocity;        // of the root; after a collision the legs need some frames to know it
    Vec2 acceleration;    // the same, smoothed: the body leans into it
    float lookYaw = 0, lookPitch = 0;   // of the head, against the chest
    float crouch = 0;                   // 0 upright, 1 a keeper's readiness
    float habit = 0.5f;   // 0-1, his own way of holding himself; no two men stand or run quite alike
    bool jumps = false;
};

/// The root as the feet see it.
struct Motion {
    Motion(Vec3 root, Vec2 velocity, float facing, float turnRate, float height);

    Vec3 root;   // z above 0: off the ground
    Vec2 velocity;
    float facing;     // radians
    float turnRate;   // radians a second
    float height;
    // worked out
    Vec2 ahead, left;
    float speed;
    float sideways;   // 0 straight ahead or back, 1 sideways
};

/// Both feet below him, at rest.
void StandStill(Stride& stride, const Motion& motion);

/// One frame: feet leave, swing and land.
void StepFeet(Stride& stride, const Motion& motion);

/// Rate of strides at a speed, per second, and the share of one that each foot is on the ground.
float StrideRate(float speed);
float GroundShare(float speed);

/// The body above the feet. `time` in frames keeps a standing man alive.
Posture GaitPosture(const Stride& stride, const Motion& motion, int time);

/// Picks the feet up where another motion has left them.
void WalkOn(Stride& stride);

/// Where the feet are, with heels raised as far as the legs need.
void FeetTargets(const Stride& stride, const Motion& motion, const Posture& posture,
                 FootTarget (&targets)[2]);

}   // namespace football
