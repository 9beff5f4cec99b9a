#pragma once

#include <array>
#include <cstdint>

#include "football/bodies/Gait.h"
#include "football/world/Ball.h"
#include "football/world/Nets.h"
#include "football/world/Tools.h"

/// The moving half of the match engine: bodies, ball, nets, tools. See `State.h` for the order of a step.
namespace football {

struct State;
struct Setup;
struct Player;
enum class Action : uint8_t;

/// A motion under way: how a man carries out an `Intent::action`. It outlives the contact with the ball until
/// he walks on.
struct ActionProgress {
    Action asked{};                 // as the intent says it
    Action action{};                // None: he only walks, runs or stands
    int16_t clip = -1, rise = -1;   // the motion, and how he gets up afterwards
    bool left = false;              // with the left foot, or to the left
    int start = 0;                  // frame in which he took it up
    int steers = 0;                 // so long before the contact the root goes to the right place
    bool runsUp = false;            // as the intent says it
    int contact = 0;                // frame of the touch; of the beginning, if there is none
    int leaves = 0;                 // frame in which he leaves the ground, if he does
    int landing = 0;                // ... and is back on it
    int risesAt = 0;                // frame in which he begins to get up
    int end = 0;                    // last frame
    Vec2 aim{1, 0};                 // where the ball will go; turns evenly when the intent changes
    Vec3 ball;                      // its centre at the contact
    Vec3 incoming;                  // as the intent says it
    bool inVain = false;            // as the intent says it
    Vec2 meet;                      // where his root should be then
    Vec2 root;                      // where it will be, as things are
    float jump = 0;                 // m he has risen by then
    float climbs = 0;               // m/s at which he is still rising then
    Vec3 nudge;                     // what is missing between head and ball, made up for by the hips
    // a dive: from there, with that speed, after a push of so many seconds, tilted by so much at the contact;
    // from then on it is braked, so that nobody dives into a post
    Vec3 from, push;
    float pushTime = 0, tilt = 0, slows = 1;
};

/// What makes a man's body move from frame to frame.
struct Body {
    int16_t clip = -1;   // line of "anims.txt", of what he does now
    int clipFrame = 0;   // frame in which it began
    Stride stride;
    float turnRate = 0;   // rad/s
    int16_t hold = -1;    // clip for his arms while he has the ball in his hands or stands in a wall
    float holds = 0;      // share of it that shows
    ActionProgress act;
    FootTarget carriedFeet[2];
    Posture carried;                            // rest of the posture before the last sudden change; it fades
    int carriedFrom = -1000, carriedFor = 16;   // frames
};

/// Puts bodies, officials, nets, tools and the ball where the level begins.
void PlaceWorld(State& state, const Setup& setup);

/// Before the first frame: he holds the ball already.
void PutInHands(State& state, const Setup& setup, int man);

/// Steps 2 and 3 of a frame.
void MoveBodies(State& state, const Setup& setup);
void MoveBall(State& state, const Setup& setup);

/// A player's or official's body as the frame shows it. Changes nothing.
Pose PosePlayer(const State& state, const Setup& setup, int player);
Pose PoseOfficial(const State& state, int official);

}   // namespace football
