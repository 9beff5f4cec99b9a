/*
 * Works out ahead of play how hard and how steeply to kick a ball so that it covers a given
 * distance, and blends those answers on request. The constructor fills a ground row and a lofted
 * row, one kick per Spacing of distance, by flying trial balls through FlyBall. Between only mixes
 * two neighbours, so it costs no flight, but the rows hold only for the BallRules they were built
 * with.
 */
#include "football/Passes.h"

namespace football {
namespace {

constexpr float GroundAngle = Radians(6);   // needs a third less speed than a flat kick
constexpr float ArrivalSpeed = 7;

Ball Kicked(float speed, float upwards, bool lofted, const BallRules& rules) {
    Ball ball;
    ball.position = {0, 0, rules.radius};
    ball.velocity = {speed * std::cos(upwards), 0, speed * std::sin(upwards)};
    if (lofted) ball.spin = {0, -PassTable::Backspin, 0};
    return ball;
}

/// Flies until the ball has come so far, or (lofted) has come down again.
struct Flight {
    float distance = 0, speed = 0;
    int frames = 0;
};

Flight Fly(float speed, float upwards, float distance, bool lofted, const BallRules& rules) {
    Ball ball = Kicked(speed, upwards, lofted, rules);
    Flight flight;
    for (flight.frames = 1; flight.frames < 500; ++flight.frames) {
        FlyBall(ball, rules);
        flight.speed = Length(ball.velocity.Flat());
        flight.distance = ball.position.x;
        const bool there =
            lofted ? ball.velocity.z < 0 && ball.position.z < 0.3f : ball.position.x >= distance;
        if (there || flight.speed < 0.5f) break;
    }
    return flight;
}

/// The speed is found by halving: more speed always goes farther and arrives faster.
PassKick Find(float distance, bool lofted, const BallRules& rules) {
    PassKick kick;
    kick.upwards = lofted ? Radians(distance < 16 ? 42 : 31) : GroundAngle;
    float slow = 2, fast = 45;
    // Eleven halvings narrow the range from 43 to 43 / 2048, about 0.02. fast is the slowest speed
    // seen to be enough, so it is the one kept; if none was enough, it is still 45.
    for (int halving = 0; halving < 11; ++halving) {
        kick.speed = (slow + fast) / 2;
        const Flight flight = Fly(kick.speed, kick.upwards, distance, lofted, rules);
        const bool enough = lofted ? flight.distance >= distance
                                   : flight.distance >= distance && flight.speed >= ArrivalSpeed;
        (enough ? fast : slow) = kick.speed;
    }
    kick.speed = fast;
    const int frames = Fly(kick.speed, kick.upwards, distance, lofted, rules).frames;
    kick.seconds = frames * FrameTime;
    Ball ball = Kicked(kick.speed, kick.upwards, lofted, rules);
    for (int frame = 1, point = 0; frame <= frames; ++frame) {
        FlyBall(ball, rules);
        // Point k comes from the first frame at or past (k + 1) / Points of the flight. Were
        // Points 10 and frames 25, point 0 would come from frame 3, as 30 >= 25. A flight with
        // fewer frames than Points fills several from one frame, hence the loop.
        while (point < PassKick::Points && frame * PassKick::Points >= (point + 1) * frames) {
            kick.way[point] = ball.position.x;
            kick.height[point++] = ball.position.z;
        }
    }
    return kick;
}

}   // namespace

PassTable::PassTable(const BallRules& rules) {
    for (int i = 0; i < Count; ++i) {
        ground[i] = Find(std::max(0.5f, i * Spacing), false, rules);
        lofted[i] = Find(std::max(3.0f, i * Spacing), true, rules);
    }
}

PassKick PassTable::Between(const Row& row, float distance) {
    // Stays just short of the last entry so that below + 1 exists; longer distances get nearly the
    // last kick.
    const float place = std::clamp(distance / Spacing, 0.0f, Count - 1.001f);
    const int below = static_cast<int>(place);
    const float share = place - below;
    const PassKick &a = row[below], &b = row[below + 1];
    PassKick kick;
    kick.speed = Mix(a.speed, b.speed, share);
    kick.upwards = Mix(a.upwards, b.upwards, share);
    kick.seconds = Mix(a.seconds, b.seconds, share);
    for (int i = 0; i < PassKick::Points; ++i) {
        kick.way[i] = Mix(a.way[i], b.way[i], share);
        kick.height[i] = Mix(a.height[i], b.height[i], share);
    }
    return kick;
}

}   // namespace football
