/*
 * Turns a wanted length into a kick by reading rows of kicks flown beforehand. The constructor
 * fills them: each Ladder flies harder and harder balls at one angle and blends the two flights
 * around each distance. Later lookups only blend neighbouring entries, and PassKick::At reads time
 * and height from the samples kept with a kick.
 */
#include "football/play/ball/Passes.h"

namespace football {
namespace {

constexpr float GroundAngle = Radians(6);   // needs a third less speed than a flat kick
constexpr float ArrivalSpeed = 7;

enum class Way { Ground, Lofted, Cross };

// A ground kick that starts below 7 m/s has arrived after its first step. The others must be
// falling too, because they start on the grass, already below the height they are tested for.
bool HasArrived(const Ball& ball, Way way) {
    if (way == Way::Ground) return Length(ball.velocity) < ArrivalSpeed;
    return ball.velocity.z < 0 && ball.position.z < (way == Way::Cross ? PassTable::CrossHeight : 0.3f);
}

Ball Kicked(float speed, float upwards, Way way, const BallRules& rules) {
    Ball ball;
    ball.position = {0, 0, rules.radius};
    ball.velocity = {speed * std::cos(upwards), 0, speed * std::sin(upwards)};
    if (way == Way::Lofted) ball.spin = {0, -PassTable::Backspin, 0};
    return ball;
}

/// Where a ball kicked like this is when it has slowed to the speed of arrival or, lofted, has come down.
struct Flown {
    float length = 0;
    PassKick kick;
};

Flown Fly(float speed, float upwards, Way way, const BallRules& rules) {
    std::array<Vec3, 600> places;
    Ball ball = Kicked(speed, upwards, way, rules);
    int frames = 0;
    bool there = false;
    while (!there && frames < static_cast<int>(places.size())) {
        FlyBall(ball, rules);
        places[frames++] = ball.position;
        there = HasArrived(ball, way);
    }
    Flown flown{ball.position.x, {speed, upwards, frames * FrameTime, way == Way::Cross}};
    for (int point = 0; point < PassKick::Points; ++point) {
        // Each sample ends an eighth of the flight: of 80 frames, point 0 reads places[9] and
        // point 7 places[79]. Below 8 frames the first index would be -1 without the max.
        const Vec3& place = places[std::max(0, (point + 1) * frames / PassKick::Points - 1)];
        flown.kick.way[point] = place.x;
        flown.kick.height[point] = place.z;
    }
    return flown;
}

PassKick Blend(const PassKick& a, const PassKick& b, float share) {
    PassKick kick{.toHead = a.toHead};
    kick.speed = Mix(a.speed, b.speed, share);
    kick.upwards = Mix(a.upwards, b.upwards, share);
    kick.seconds = Mix(a.seconds, b.seconds, share);
    for (int i = 0; i < PassKick::Points; ++i) {
        kick.way[i] = Mix(a.way[i], b.way[i], share);
        kick.height[i] = Mix(a.height[i], b.height[i], share);
    }
    return kick;
}

/// More speed always goes farther: harder and harder kicks until one is long enough.
class Ladder {
public:
    Ladder(float upwards, Way way, const BallRules& rules) : upwards(upwards), way(way), rules(rules) {
        below = above = Fly(speed, upwards, way, rules);
    }
    // Distances must be asked for in growing order, as the speed never goes back down. If 20 m
    // lies between flights of 19 and 21 m, both kicks count half.
    PassKick At(float distance) {
        while (above.length < distance && speed < 55) {
            speed *= 1.06f;
            below = above;
            above = Fly(speed, upwards, way, rules);
        }
        const float step = above.length - below.length;
        return Blend(below.kick, above.kick, step > 0.01f ? Clamp01((distance - below.length) / step) : 1);
    }

private:
    float upwards;
    Way way;
    const BallRules& rules;
    float speed = 4;
    Flown below, above;
};

}   // namespace

PassKick::Passing PassKick::At(float distance) const {
    float before = 0, low = 0;
    for (int point = 0; point < Points; ++point) {
        if (way[point] >= distance) {
            // With 9 m at point 2 and 12 m at point 3, a place at 10 m has share 1/3 and is passed
            // after 3.33 / 8 of the time.
            const float share = (distance - before) / std::max(way[point] - before, 0.01f);
            return {seconds * (point + share) / Points, Mix(low, height[point], share)};
        }
        before = way[point];
        low = height[point];
    }
    return {seconds, height[Points - 1]};
}

PassTable::PassTable(const BallRules& rules) {
    Ladder low(GroundAngle, Way::Ground, rules), whipped(Radians(22), Way::Cross, rules);
    Ladder steep(Radians(42), Way::Lofted, rules), flat(Radians(31), Way::Lofted, rules);
    for (int i = 0; i < Count; ++i) {
        const float distance = i * Spacing;
        ground[i] = low.At(distance);
        lofted[i] = distance < 16 ? steep.At(distance) : flat.At(distance);
        cross[i] = whipped.At(distance);
    }
}

PassKick PassTable::Between(const Row& row, float distance) {
    // 25 m gives place 12.5, halfway between the entries for 24 and 26 m. The upper limit keeps
    // below + 1 within the row.
    const float place = std::clamp(distance / Spacing, 0.0f, Count - 1.001f);
    const int below = static_cast<int>(place);
    const float share = place - below;
    return Blend(row[below], row[below + 1], share);
}

}   // namespace football
