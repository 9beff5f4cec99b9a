#pragma once

#include <cstdint>

#include "football/world/Vector.h"

/// The ball: how it flies, bounces, rolls, meets the goals' frames and nets, and how hard to kick it.
/// Plain data and functions that never allocate. Also the ball of the shooting practice.
namespace football {

/// What the ball moves in. Lengths in metres, accelerations in m/s².
struct BallRules {
    float radius = 0.11f;
    float gravity = -9.81f;
    float groundFriction = 1.6f;
    float goalLine = 55;   // |x| of the posts' axes
    float goalHalfWidth = 3.73f;
    float goalHeight = 2.51f;
};

/// Where the ball is for the nets: a net yields to the ball and throws it back to the side it came from.
enum class NetSide : uint8_t { Outside, Inside, BehindBack, OnTop, BesideLeft, BesideRight };

struct Ball {
    Vec3 position{0, 0, 0.11f};
    Vec3 velocity;
    Vec3 spin;   // rad/s
    Quat rotation;
    NetSide net = NetSide::Outside;
};

/// What the ball met in one step.
struct BallStep {
    float landing = 0;    // speed into the grass, m/s
    float woodwork = 0;   // speed into post or bar, m/s
    bool bar = false;     // the woodwork was the bar
    bool net = false;
};

/// What the ball felt of the grass in one step.
struct Ground {
    float contact = 0;   // 0 in the air, 1 on the soil
    float bounce = 0;    // how hard it landed, 0-1
    float landing = 0;   // m/s
};

// The forces of one step, in this order; whoever uses them moves the ball afterwards.

/// Gravity, air, the bounce and the grass's brake.
Ground FallToGround(Ball& ball, const BallRules& rules);
/// The grass turns spin into speed and speed into spin, until the ball rolls. Only with contact.
void GripGround(Ball& ball, const Ground& ground, float radius);
/// The lift of its spin.
void Bend(Ball& ball);

/// One step in free air and on the grass, without goals.
BallStep FlyBall(Ball& ball, const BallRules& rules);

/// One step on the pitch with the goals' frames and nets. Never passes through either, at any speed.
BallStep MoveBall(Ball& ball, const BallRules& rules);

/// The same for a ball that is only foreseen: nobody looks at its `rotation`.
BallStep MoveBallUnturned(Ball& ball, const BallRules& rules);

/// Size of the nets behind the goals.
struct NetBox {
    static constexpr float Width = 7.3f, Height = 2.5f, Depth = 2.3f;
    static constexpr float Line = 55.06f;   // |x| where the net begins
};

struct Kick {
    Vec3 velocity;
    Vec3 spin;        // the wanted one, or less if no flight with it meets the aim
    float miss = 0;   // m, from the aim after the wanted time
};

/// The kick that brings a ball from `from` to `aim` in `seconds`.
Kick SolveKick(Vec3 from, Vec3 aim, float seconds, Vec3 spin, const BallRules& rules);

}   // namespace football
