#include "game/engine/ScoreGates.h"

#include <algorithm>
#include <cmath>

#include "game/protocol/level_generated.h"
#include "runtime/core/Log.h"

namespace {

constexpr float gateHeight = 1;   // m: higher balls fly over it

bool IsInside(const ScoreGates::Gate& gate, rt::Vec3 ball) {
    const rt::Vec3 way = ball - gate.place;
    if (way.y > gateHeight) return false;
    if (gate.isRound) return std::hypot(way.x, way.z) <= 2 * gate.size;
    return std::abs(way.x) <= 3 * gate.size && std::abs(way.z) <= 4 * gate.size;
}

/// Looks at the way in steps of half the gate, so that a fast ball cannot skip it.
bool Passes(const ScoreGates::Gate& gate, rt::Vec3 from, rt::Vec3 to) {
    const float width = std::max(0.05f, gate.size * (gate.isRound ? 2 : 4));
    const int steps =
        static_cast<int>(std::clamp(std::ceil(rt::Length(to - from) / (width / 2)), 1.0f, 64.0f));
    for (int step = 1; step <= steps; ++step)
        if (IsInside(gate, rt::Lerp(from, to, static_cast<float>(step) / static_cast<float>(steps))))
            return true;
    return false;
}

}   // namespace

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
            return value == -1 ? static_cast<int>(0 - a) : score / value;
    }
    return score;
}

ScoreGates::ScoreGates(const PZLevel::LevelData& level) {
    if (level.OriScore() >= level.TarScore()) return;
    score = level.OriScore();
    target = level.TarScore();
    given = static_cast<int>(std::ceil(target * 0.05));
    if (!level.OperatorTools()) return;
    for (const PZLevel::OperatorTool* from : *level.OperatorTools()) {
        const PZLevel::Vector3* place = from->Position();
        if (from->Id() < 0 && (!place || !from->Rotation())) {
            rt::Log::Error("a gate has no place and is left out");
            continue;
        }
        gates.push_back({.player = from->Id(),
                         .isRound = from->Id() == -1,
                         .place = from->Id() < 0 ? rt::Vec3{place->X(), place->Y(), place->Z()} : rt::Vec3{},
                         .size = from->Param(),
                         .type = from->OperatorType(),
                         .value = from->OperatorValue()});
    }
}

void ScoreGates::BallMoved(rt::Vec3 ball) {
    for (Gate& gate : gates)
        if (gate.player < 0 && !gate.hasCounted && Passes(gate, hasBall ? lastBall : ball, ball)) Count(gate);
    lastBall = ball;
    hasBall = true;
}

void ScoreGates::Touched(int player) {
    if (player < 0) return;
    for (Gate& gate : gates)
        if (gate.player == player && !gate.hasCounted) Count(gate);
}

void ScoreGates::GoalTouched() {
    target -= given;
}

void ScoreGates::Count(Gate& gate) {
    gate.hasCounted = true;
    score = ScoreAfterGate(score, gate.type, gate.value);
}
