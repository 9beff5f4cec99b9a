/*
 * Steers a man by changing his horizontal velocity, turn rate and facing once a frame; his
 * position is only read. `RunOn` and `MeetPlace` both work through `Push`, which remembers the
 * last acceleration in `body.stride.push`, while `SlowDown` sets the speed directly and clears
 * that memory. `WantedFacing` only chooses an angle in degrees, and `TurnTo` turns him towards the
 * angle it is given.
 */
#include "football/bodies/Steering.h"

#include "football/bodies/Goals.h"
#include "football/world/State.h"

namespace football {
namespace {

constexpr float Braking = 8;          // m/s²
constexpr float Sprint = 8.5f;        // m/s
constexpr float Jerk = 0.9f;          // m/s² more or less in one frame
constexpr float ArrivalBraking = 5;   // planned, so that something is left to correct with

/// The body leans before it moves: acceleration changes only so fast.
void Push(Player& player, Vec2 acceleration, float jerk) {
    // The push is kept from frame to frame, so from rest it takes ten frames to build up 9 m/s² at
    // a jerk of 0.9.
    Vec2& now = player.body.stride.push;
    now += Limit(acceleration - now, jerk);
    player.velocity += Raise(now * FrameTime, 0);
}

}   // namespace

void RunOn(Player& player, float acceleration) {
    const Intent& intent = player.intent;
    const Vec2 velocity = player.velocity.Flat();
    const Vec2 way = WayRoundNets(player.position.Flat(), intent.point.Flat());
    const float distance = Length(way);
    float speed = intent.speed;
    if (intent.arrives) {
        const float room = std::max(0.0f, distance - 0.05f - Length(velocity) * 0.06f);
        // The speed from which `ArrivalBraking` just stops him in the room left: 2.5 m of room
        // allow 5 m/s.
        speed = std::min(speed, std::sqrt(2 * ArrivalBraking * room));
    }
    const Vec2 wanted = distance > 0.03f ? way * (speed / distance) : Vec2{};
    const Vec2 change = (wanted - velocity) * 9;   // 1/s: soft near the wanted speed
    const float pace = Length(velocity);
    // 1 when the change points straight against his way, 0 when it points along or across it; so
    // braking may be harder than speeding up.
    const float brakes = pace > 0.5f ? Clamp01(-Dot(Unit(change), velocity) / pace) : 0;
    Push(player, Limit(change, Mix(acceleration, std::max(Braking, acceleration), brakes)), Jerk);
}

void MeetPlace(Player& player, Vec2 place, float seconds) {
    const Vec2 way = place - player.position.Flat();
    const float t = std::max(seconds, 0.04f);
    // An acceleration that fades evenly to nothing over t covers a third of a·t², hence the 3. If
    // he would end 0.5 m short in 0.5 s, he gets 6 m/s². The least t keeps the division finite.
    Push(player, Limit((way - player.velocity.Flat() * t) * (3 / (t * t)), 10), 2.0f);
    player.velocity = Raise(Limit(player.velocity.Flat(), Sprint), player.velocity.z);
}

void SlowDown(Player& player, float deceleration, float pace) {
    const float speed = Length(player.velocity.Flat());
    // A man already slower than `pace` keeps his speed; this never makes him faster.
    const float slower = std::max(std::min(pace, speed), speed - deceleration * FrameTime);
    player.body.stride.push = {};
    if (speed > 1e-4f) player.velocity = Raise(player.velocity.Flat() * (slower / speed), player.velocity.z);
}

float WantedFacing(const Player& player) {
    const Vec2 velocity = player.velocity.Flat();
    const float speed = Length(velocity);
    const Intent& intent = player.intent;
    if (!intent.faces) {
        if (speed > 0.8f) return FacingAngle(velocity);
        const Vec2 way = WayRoundNets(player.position.Flat(), intent.point.Flat());
        return intent.speed > 0.3f && Length(way) > 0.3f ? FacingAngle(way) : player.facing;
    }
    if (speed < 2.5f) return intent.facing;
    // The faster he runs, the more his hips keep to his way; his head looks where he wants.
    const float run = FacingAngle(velocity);
    // At 2.5 m/s the hips may still face any way, at 6 m/s and above they stay within 29 degrees
    // of his run.
    const float most = Mix(180, 29, Clamp01((speed - 2.5f) / 3.5f));
    return run + std::clamp(WrapDegrees(intent.facing - run), -most, most);
}

void TurnTo(Player& player, float facing) {
    Body& body = player.body;
    const float now = Radians(player.facing);
    const float way = WrapAngle(Radians(facing) - now);
    const float speed = Length(player.velocity.Flat());
    float most = Mix(6.0f, 8.0f, Clamp01(speed / 2));
    // On the spot the hips wait for the feet.
    const Foot* feet = body.stride.feet;
    // Positive when the hips are already ahead of the feet to that side. Up to 0.83 radians for
    // both feet together cost nothing; from about 2.1 on, only a quarter of the rate is left.
    const float twist = WrapAngle(now - feet[0].yaw) + WrapAngle(now - feet[1].yaw);
    if (twist * way > 0) most *= std::clamp(1.5f - 0.6f * std::fabs(twist), 0.25f, 1.0f);
    const float wanted = std::clamp(way * 9, -most, most);
    // The rate itself changes by at most 0.7 rad/s a call, so turns start and end smoothly.
    body.turnRate += std::clamp(wanted - body.turnRate, -0.7f, 0.7f);
    player.facing = Degrees(WrapAngle(now + body.turnRate * FrameTime));
}

}   // namespace football
