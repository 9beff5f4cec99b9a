/*
 * Keeps the score of a level whose goal opens at a target. The constructor copies the gates out of
 * the level; BallMoved then tests those on the pitch against the ball's way since the last frame,
 * and Touched takes those that a player carries. Both end in Count, which changes the score.
 * GoalTouched leaves the score alone and lowers the target instead.
 */
#include "game/engine/ScoreGates.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/protocol/level_generated.h"
#include "runtime/core/Log.h"

// Turns the ball's offset back into the gate's own axes and compares it with the half size. A flat
// rectangle of size 0.5 reaches 1.5 by 2 m; turned by 90 degrees, a ball 2 m along x gives u = 0,
// v = -2 and is inside, while unturned it would be outside.
bool GateArea::IsPointInArea(rt::Vec3 ball) const {
    constexpr float depth = 1;   // m: over a flat one, before and behind a standing one
    const rt::Vec3 way = ball - place;
    if (IsFlat() ? way.y > depth : std::abs(way.x) > depth) return false;
    const float turn = (IsFlat() ? angles.y : angles.x) * std::numbers::pi_v<float> / 180;
    const float a = IsFlat() ? way.x : way.y, b = way.z;
    const float u = a * std::cos(turn) + b * std::sin(turn), v = b * std::cos(turn) - a * std::sin(turn);
    const rt::Vec2 half = HalfSize();
    return isRound ? std::hypot(u, v) <= half.x : std::abs(u) <= half.x && std::abs(v) <= half.y;
}

bool GateArea::IsCrossed(rt::Vec3 from, rt::Vec3 to) const {
    // The lower bound keeps a gate of size 0 from dividing by zero below.
    const float width = std::max(0.05f, size * (isRound ? 2 : 4));
    // A disc of size 0.5 has width 1, so 3 m of flight make 6 steps. A resting ball still gets one
    // step, which tests its end point.
    const int steps =
        static_cast<int>(std::clamp(std::ceil(rt::Length(to - from) / (width / 2)), 1.0f, 64.0f));
    for (int step = 1; step <= steps; ++step)
        if (IsPointInArea(rt::Lerp(from, to, static_cast<float>(step) / static_cast<float>(steps))))
            return true;
    return false;
}

// An unknown type leaves the score as it is. Division cuts towards zero: 7 by -2 gives -3.
int ScoreAfterGate(int score, PZLevel::OperatorType type, int value) {
    const auto a = static_cast<uint32_t>(score),
               b = static_cast<uint32_t>(value);   // these wrap, ints must not
    switch (type) {
        case PZLevel::OperatorType::Addition:
            return static_cast<int>(a + b);
        case PZLevel::OperatorType::Subtraction:
            return static_cast<int>(a - b);
        case PZLevel::OperatorType::Multiplication:
            return static_cast<int>(a * b);
        case PZLevel::OperatorType::Division:
            if (value == 0) return 0;
            // The lowest int divided by -1 doesn't fit an int, so -1 is handled as a wrapping
            // negation.
            return value == -1 ? static_cast<int>(0 - a) : score / value;
    }
    return score;
}

ScoreGates::ScoreGates(const PZLevel::LevelData& level) {
    // Score and target both stay 0 here, which is what keeps the goal open.
    if (level.OriScore() >= level.TarScore()) return;
    score = level.OriScore();
    target = level.TarScore();
    // A target of 30 gives 1.5, rounded up to 2.
    given = static_cast<int>(std::ceil(target * 0.05));
    if (!level.OperatorTools()) return;
    const auto pointOf = [](const PZLevel::Vector3* point) {
        return point ? rt::Vec3{point->X(), point->Y(), point->Z()} : rt::Vec3{};
    };
    for (const PZLevel::OperatorTool* from : *level.OperatorTools()) {
        const PZLevel::Vector3* place = from->Position();
        // Only gates on the pitch need a place. A carried one has an id of 0 or more and is found
        // by its player.
        if (from->Id() < 0 && (!place || !from->Rotation())) {
            rt::Log::Error("a gate has no place and is left out");
            continue;
        }
        gates.push_back({.player = from->Id(),
                         .area = {pointOf(place), pointOf(from->Rotation()), from->Param(), from->Id() == -1},
                         .type = from->OperatorType(),
                         .value = from->OperatorValue()});
    }
}

// The first call has no last position and tests the ball where it is. Gates passed in one frame
// count in list order, which matters: 10 plus 5 times 2 is 30, the other way round 25.
void ScoreGates::BallMoved(rt::Vec3 ball) {
    for (Gate& gate : gates)
        if (gate.player < 0 && !gate.hasCounted && gate.area.IsCrossed(hasBall ? lastBall : ball, ball))
            Count(gate);
    lastBall = ball;
    hasBall = true;
}

void ScoreGates::Touched(int player) {
    // A negative number would match the gates on the pitch.
    if (player < 0) return;
    for (Gate& gate : gates)
        if (gate.player == player && !gate.hasCounted) Count(gate);
}

void ScoreGates::GoalTouched() {
    // With score 27, target 30 and 2 points given, the second touch brings the target to 26 and
    // opens the goal.
    target -= given;
}

void ScoreGates::Count(Gate& gate) {
    gate.hasCounted = true;
    score = ScoreAfterGate(score, gate.type, gate.value);
}
