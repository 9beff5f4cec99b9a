/*
 * Checks how a score level counts: the arithmetic of a gate, when a moving ball or a touching
 * player sets one off, and how hits on the closed goal bring the target down to the score. Each
 * ScoreGates is built from a flatbuffer made in memory and then driven by calls in the order of
 * play. What it does depends on earlier calls, such as the ball's last position and the gates
 * already used.
 */
#include "game/engine/ScoreGates.h"

#include <gtest/gtest.h>

#include <climits>

#include "game/protocol/level_generated.h"

namespace {

using PZLevel::OperatorType;

/// A level that needs 3 points; its only gate adds 5.
ScoreGates OneGate(int id, float size, rt::Vec3 place = {10, 0, 0}) {
    // The buffer is gone when this function returns, so the ScoreGates must have taken over
    // everything it needs by the end of its constructor.
    flatbuffers::FlatBufferBuilder builder;
    const PZLevel::Vector3 position(place.x, place.y, place.z), rotation;
    PZLevel::OperatorToolBuilder gate(builder);
    gate.add_Id(id);
    gate.add_Position(&position);
    gate.add_Rotation(&rotation);
    gate.add_Param(size);
    gate.add_OperatorValue(5);
    const auto gates = builder.CreateVector(std::vector{gate.Finish()});
    PZLevel::LevelDataBuilder level(builder);
    level.add_TarScore(3);
    level.add_OperatorTools(gates);
    builder.Finish(level.Finish());
    return ScoreGates(*flatbuffers::GetRoot<PZLevel::LevelData>(builder.GetBufferPointer()));
}

}   // namespace

TEST(ScoreGates, CalculateWithoutOverflow) {
    struct Case {
        int score;
        OperatorType type;
        int value, result;
    };
    // Addition wraps, so INT_MAX + 1 gives INT_MIN. Division truncates towards zero (-7 / 2 is
    // -3), gives 0 for a zero divisor, and leaves INT_MIN / -1 at INT_MIN because the true
    // quotient does not fit; plain C++ would be undefined there.
    const Case cases[] = {
        {7, OperatorType::Addition, 3, 10},      {INT_MAX, OperatorType::Addition, 1, INT_MIN},
        {7, OperatorType::Multiplication, 0, 0}, {-7, OperatorType::Division, 2, -3},
        {7, OperatorType::Division, 0, 0},       {INT_MIN, OperatorType::Division, -1, INT_MIN},
    };
    for (const auto& [score, type, value, result] : cases)
        EXPECT_EQ(ScoreAfterGate(score, type, value), result) << score << " " << int(type) << " " << value;
}

TEST(ScoreGates, CountOnceWhenTheBallPasses) {
    struct Case {
        const char* what;
        int id;
        rt::Vec3 ball;
        bool counts;
    };
    // The gate stands at x = 10 with size 1. The round one reaches 1.9 to the side but not 2.1.
    // The square one takes a corner 2.9 and 3.9 away, about 4.9 in a straight line, yet refuses
    // 3.1 straight along x, so no single radius would fit it.
    const Case cases[] = {
        {"inside the round one", -1, {11.9f, 0.5f, 0}, true},
        {"above it", -1, {10, 1.5f, 0}, false},
        {"beside it", -1, {12.1f, 0, 0}, false},
        {"corner of the square one", -2, {12.9f, 0, 3.9f}, true},
        {"beside the square one", -2, {13.1f, 0, 0}, false},
    };
    for (const auto& [what, id, ball, counts] : cases) {
        ScoreGates gates = OneGate(id, 1);
        gates.BallMoved(ball);
        // The same position again must add nothing: the score stays 5 instead of 10.
        gates.BallMoved(ball);
        EXPECT_EQ(gates.Score(), counts ? 5 : 0) << what;
        EXPECT_EQ(gates.IsGoalOpen(), counts) << what;
    }
    ScoreGates skipped = OneGate(-1, 0.5f);
    // Sets the start of the path. Neither this point nor the next lies in the gate at x = 10, so
    // only the line between them can count.
    skipped.BallMoved({0, 0, 0});
    skipped.BallMoved({20, 0, 0});   // between two frames
    EXPECT_EQ(skipped.Score(), 5);

    // With a positive id the ball alone does nothing, even at the gate's centre; the gate counts
    // when the player with that id touches the ball.
    ScoreGates carried = OneGate(4, 1);
    carried.BallMoved({10, 0, 0});
    carried.Touched(3);
    EXPECT_EQ(carried.Score(), 0);
    carried.Touched(4);
    EXPECT_EQ(carried.Score(), 5);
}

TEST(ScoreGates, HitsOnTheClosedGoalLowerTheTarget) {
    flatbuffers::FlatBufferBuilder builder;
    PZLevel::LevelDataBuilder fields(builder);
    fields.add_OriScore(27);
    fields.add_TarScore(30);
    builder.Finish(fields.Finish());
    ScoreGates score(*flatbuffers::GetRoot<PZLevel::LevelData>(builder.GetBufferPointer()));
    // The first hit lowers 30 to 28, still above the score of 27, so the goal stays shut. The
    // second must bring the target to 27 or less.
    score.GoalTouched();
    EXPECT_EQ(score.Target(), 28);
    EXPECT_FALSE(score.IsGoalOpen());
    score.GoalTouched();
    EXPECT_TRUE(score.IsGoalOpen());
}
