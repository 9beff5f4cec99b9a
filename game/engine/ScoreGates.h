#pragma once

#include <vector>

#include "runtime/math/Vec.h"

namespace PZLevel {
struct LevelData;
enum class OperatorType : int8_t;
}   // namespace PZLevel

/// The new score when the ball has passed a gate. Wraps round at 32 bits; divided by 0 it is 0.
int ScoreAfterGate(int score, PZLevel::OperatorType type, int value);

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
        int player = -1;   // who carries it; negative: it stands at `place`
        bool isRound = true;
        rt::Vec3 place;
        float size = 0.5f;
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
