#include "game/trainmode/ShotSolver.h"

#include <algorithm>
#include <cmath>

namespace TrainMode {

namespace {

constexpr float maxShotDistance = 35;   // m; from here on he kicks with all his power

/// The tuning of a shot.
namespace pz_shot {
constexpr float height_offset_distance_factor = 0.305f;   // upward tilt at full distance
constexpr float forwardness = 0.8f;                       // top spin for each metre
constexpr float base = 30;                                // m/s
constexpr float power_rot_damping = 0;                    // what side spin takes off power and lift
constexpr float power_base = 0.6f, power_scale = 0.644f, power_distance_exp = 0.4f;
constexpr float zrot_factor = 150;   // side spin for each unit of bend
}   // namespace pz_shot

/// From the target to where the ball first comes nearest to it.
Vec3 MissOf(const Ball& ball, Vec3 target) {
    Vec3 miss = -target;
    float best = 10000;
    for (int index = 0; index < Ball::stateCount; ++index) {
        const Vec3 off = ball.GetPrediction(index).position - target;
        if (Dot(off, off) >= best) break;
        best = Dot(off, off);
        miss = off;
    }
    return miss;
}

float CorrectionFor(float miss) {
    return std::abs(miss) <= 0.01f ? 0 : std::copysign(std::max(0.01f, std::abs(miss) / 2), miss);
}

}   // namespace

Shot GetShot(Vec3 manualTarget, Vec3 ballPos, float rot) {
    using football::Clamp01;
    const Vec3 way = manualTarget - ballPos;
    const float distance = std::min(Length(way), maxShotDistance), far = distance / maxShotDistance;
    const float damping = far * Clamp01(std::abs(rot) / 0.389f) * pz_shot::power_rot_damping;
    const float tilt = (1 - 4 * damping) * pz_shot::height_offset_distance_factor *
                       Clamp01(Length(way.Flat()) / maxShotDistance);
    const Vec3 direction = Unit(Unit(way, {}) + Vec3{0, 0, tilt}, {});
    const float power =
        pz_shot::power_base + pz_shot::power_scale * std::pow(far, pz_shot::power_distance_exp);
    const float topSpin = pz_shot::forwardness * (1 - 8 * damping) * distance;
    return {direction * ((1 - damping) * pz_shot::base * power), direction.y * topSpin, direction.x * topSpin,
            -pz_shot::zrot_factor * rot};
}

void AlterBallTouch(Ball& ball, bool shot, Vec3 manualTarget, Shot kick) {
    for (int corrections = 0;; ++corrections) {
        ball.Touch(kick.touchVec, kick.xRot, kick.yRot, kick.zRot, 1);
        const Vec3 miss = MissOf(ball, manualTarget);
        const Vec3 correction{shot ? 0 : CorrectionFor(miss.x), CorrectionFor(miss.y),
                              shot ? CorrectionFor(miss.z) : 0};
        if (corrections == 50 || Length(miss) < 0.2f || correction == Vec3{}) return;
        kick.touchVec -= correction;
    }
}

}   // namespace TrainMode
