#pragma once

#include <vector>

#include "runtime/math/Vec.h"

namespace PZLevel {
struct LevelData;
enum class OperatorType : int8_t;
}   // namespace PZLevel

/// The new score when the ball has passed a gate. Wraps round at 32 bits; divided by 0 it is 0.
int ScoreAfterGate(int score, PZLevel::OperatorType type, int value);

/// Where a gate on the pitch counts: a disc or a rectangle that lies on the grass or stands across the pitch.
struct GateArea {
    rt::Vec3 place;
    rt::Vec3 angles;   // degrees; about x or z makes it stand
    float size = 0.5f;
    bool isRound = true;

    bool IsFlat() const { return angles.x == 0 && angles.z == 0; }
    rt::Vec2 HalfSize() const {
        return isRound ? rt::Vec2{2 * size, 2 * size} : rt::Vec2{3 * size, 4 * size};
    }
    bool IsPointInArea(rt::Vec3 ball) const;
    /// Looks at the way in steps of half the gate, so that a fast ball cannot skip it.
    bool IsCrossed(rt::Vec3 from, rt::Vec3 to) const;
};

/// The running score of a score level. Its gates stand on the pitch or are carried by players of side 1; each
/// counts once. The goal is open as long as the score has reached its target.
class ScoreGates {
public:
    /// Without gates for a level that is not played for a score: then the goal is always open.
    explicit ScoreGates(const PZLevel::LevelData& level);

    /// Every frame of play, in the axes of the level. Between two frames the ball flies straight.
    void BallMoved(rt::Vec3 ball);
    /// This player of side 1 has touched the ball.
    void Touched(int player);
    /// The ball has hit the closed goal: a twentieth of the level's target is given, at least a point.
    void GoalTouched();

    int Score() const { return score; }
    int Target() const { return target; }
    bool IsGoalOpen() const { return score >= target; }

    struct Gate {
        int player = -1;   // who carries it; negative: it stands on the pitch
        GateArea area;
        PZLevel::OperatorType type{};
        int value = 0;
        bool hasCounted = false;
    };
    const std::vector<Gate>& Gates() const { return gates; }

private:
    void Count(Gate& gate);

    std::vector<Gate> gates;
    int score = 0, target = 0;
    int given = 0;   // points for each touch of the goal
    bool hasBall = false;
    rt::Vec3 lastBall;
};
