// Gates, goal blocks, pick-ups and props in shipped levels.
#include "game/match/tools/PitchTools.h"

#include <gtest/gtest.h>

#include "game/engine/ToolShapes.h"
#include "game/level/Court.h"
#include "game/match/scene/Match.h"
#include "game/match/tools/BuffTool.h"
#include "game/match/tools/OperatorTool.h"
#include "game/protocol/frame_generated.h"
#include "game/protocol/game.pb.h"
#include "game/protocol/level_generated.h"
#include "tests/game/match/controller/ControlledMatch.h"

namespace {

using Settings = std::vector<std::string>;
constexpr int gateLevel = 12179, coneLevel = 12175, mannequinLevel = 12174, pickUpLevel = 12188;

// Places the ball and runs the touch check once by hand, so each call stands for one frame and a
// test decides exactly how many frames the ball spends at a spot.
void MoveBallTo(ControlledMatch& game, rt::Vec3 place) {
    game.Match().SetBallPos(place);
    game.Match().tools->TouchGatesAndBuffs();
}

// Runs the same steps live and as a replay. In a replay the score stays at 4 and no setting is
// sent, however many gates the ball meets.
TEST(PitchTools, GatesOpenAndCloseTheGoalAgainAfterARewindButNotInAReplay) {
    for (const bool isReplay : {false, true}) {
        SCOPED_TRACE(isReplay);
        ControlledMatch game({.scene = 9, .levels = {gateLevel}});
        ASSERT_TRUE(game.ReachDecision());
        game.Picture("gates");
        EXPECT_NEAR(game.Match().tools->Owner().Find("GoalBlockRed")->Place().Position().x, 55, 0.6f);
        PZ::PitchTools& tools = *game.Match().tools;
        const auto gates = tools.Owner().AllBelow<OperatorTool>();
        // With a start of 4 and a target of 8, the first gate gives 4 * 2 = 8 and opens the goal,
        // and the second gives 8 - 2 = 6 and shuts it.
        gates.at(0)->InitText(-1, 0.5f, PZLevel::OperatorType::Multiplication, 2);
        gates.at(1)->InitText(-1, 0.5f, PZLevel::OperatorType::Subtraction, 2);
        tools.CurrentScore = 4;
        tools.TargetScore = 8;
        game.Match().IsReplay = isReplay;
        // SentSettings keeps adding up from here on, which is why the expected lists below grow
        // from one entry to three.
        game.ForgetSent();

        // Two frames on the same gate must count once: the score is 8, not 16.
        for (int frame = 0; frame < 2; ++frame) MoveBallTo(game, gates[0]->Place().Position());
        EXPECT_EQ(tools.CurrentScore, isReplay ? 4 : 8);
        EXPECT_EQ(game.SentSettings("goal_shootable"), isReplay ? Settings{} : Settings{"true"});
        game.Wait(0.5);
        game.Picture("gates_open");

        // The second gate gets a frame number of its own, so that taking back from this frame
        // undoes it and leaves the first gate passed.
        const int frame = ++game.Match().FrameCount;
        MoveBallTo(game, gates[1]->Place().Position());
        EXPECT_EQ(tools.CurrentScore, isReplay ? 4 : 6);
        EXPECT_EQ(game.SentSettings("goal_shootable"), (isReplay ? Settings{} : Settings{"true", "false"}));
        EXPECT_EQ(game.HudSays("Comments/CommentaryNew"), isReplay ? "" : "The goal is shut!");
        // The shown score is read only after this wait, whereas TakeBack below must correct it at
        // once. In the replay it still reads 0, since writing CurrentScore directly does not reach
        // the HUD.
        game.Wait(1.1);
        EXPECT_EQ(game.HudSays("ScoreMode"), isReplay ? "0" : "6");
        if (isReplay) continue;

        tools.TakeBack(frame);
        EXPECT_EQ(game.HudSays("ScoreMode"), "8");
        EXPECT_EQ(game.SentSettings("goal_shootable"), (Settings{"true", "false", "true"}));
        MoveBallTo(game, gates[1]->Place().Position());
        EXPECT_EQ(tools.CurrentScore, 6) << "the first gate stays passed, the second counts again";
    }
}

TEST(PitchTools, AGateOnTheBallsWayCountsForTheDecisionBehindIt) {
    ControlledMatch game({.scene = 66, .levels = {11121}});   // two gates between the ball and the goal
    ASSERT_TRUE(game.ReachDecision());
    const PZ::PitchTools& tools = *game.Match().tools;
    const rt::Vec3 ball = game.Match().GetBallPos(), first = tools.OpenGates(ball).at(0).place,
                   second = tools.OpenGates(ball).at(1).place;
    EXPECT_EQ(tools.OpenGates(first).size(), 1);
    EXPECT_FALSE(tools.WillOpenGoal(first));
    // Puts the ball half a gap before the first gate, on the line through both: gates at x = 20
    // and 30 would give 15. The way to the second gate then leads through the first, and both
    // count.
    game.Match().SetBallPos(first - (second - first) / 2);
    EXPECT_TRUE(tools.WillOpenGoal(second));
}

TEST(PitchTools, AGateCountsWhereItLiesOrStands) {
    struct Case {
        const char* what;
        GateArea area;
        rt::Vec3 from, to;
        bool counts;
    };
    // A default area is a flat disc of radius 1. The turned one is not round and has its long side
    // along x, and the standing one is upright, so its rim limits the height.
    const GateArea disc{}, turned{.angles = {0, 90, 0}, .isRound = false}, standing{.angles = {0, 90, 90}};
    const Case cases[] = {
        {"inside the rim", disc, {0.99f, 0, 0}, {0.99f, 0, 0}, true},
        {"outside it", disc, {1.01f, 0, 0}, {1.01f, 0, 0}, false},
        {"above it", disc, {0, 1.5f, 0}, {0, 1.5f, 0}, false},
        {"through it between two frames", disc, {-1.5f, 0, 0}, {1.5f, 0, 0}, true},
        {"along the long side", turned, {1.9f, 0, 0}, {1.9f, 0, 0}, true},
        {"along the short side", turned, {0, 0, 1.9f}, {0, 0, 1.9f}, false},
        {"through a standing one", standing, {-3, 0.9f, 0}, {3, 0.9f, 0}, true},
        {"over it", standing, {-3, 1.1f, 0}, {3, 1.1f, 0}, false},
    };
    // Equal ends stand for a resting ball. With different ends the whole way between them counts,
    // so a fast ball is caught although both ends lie outside.
    for (const auto& [what, area, from, to, counts] : cases)
        EXPECT_EQ(area.IsCrossed(from, to), counts) << what;
}

TEST(PitchTools, WhateverGoesThroughTheRingOfADuelIsInTheGoal) {
    constexpr float radius = 0.8f;
    for (int cell = 1; cell <= 12; ++cell) {
        const rt::Vec3 ring = PZ::PitchTools::GetRealPvPGoalTargetPosition(cell);
        EXPECT_GT(ring.y, radius) << cell;
        EXPECT_LT(ring.y + radius, Court::goalHeight) << cell;
        EXPECT_LT(std::abs(ring.z) + radius, Court::goalHalfWidth) << cell;
        // Cells run in rows of four, and the last two columns lie on the positive z side: cell 7
        // gives 6 % 4 = 2 and is there, cell 5 gives 0 and is not.
        EXPECT_EQ(ring.z > 0, (cell - 1) % 4 > 1) << cell;
    }
}

/// The levels are balanced without a scene, with bodies from a list.
TEST(PitchTools, TheEngineGetsTheBodiesThatTheLevelsWereBalancedWith) {
    for (const int level : {coneLevel, mannequinLevel}) {
        ControlledMatch game({.scene = 9, .levels = {level}});
        ASSERT_TRUE(game.ReachDecision());
        game.Picture("props_" + std::to_string(level));
        const auto sent = game.SentAs<EngineMessages::MatchConfig>(OpCode::StartMatch).at(0);
        auto listed = sent;
        // The copy loses its shapes first, so that what AddToolShapes fills in comes from the list
        // alone and can be compared with what was sent.
        for (auto& tool : *listed.mutable_tools()) tool.clear_shapes();
        AddToolShapes(listed);
        // Without tools the loop below would pass without comparing anything.
        ASSERT_GT(sent.tools_size(), 0);
        for (int id = 0; id < sent.tools_size(); ++id)
            EXPECT_EQ(sent.tools(id).DebugString(), listed.tools(id).DebugString());
    }
}

TEST(PitchTools, APropBreaksWhenItsPoseIsGoneAndIsWholeAgainWhenItComesBack) {
    ControlledMatch game({.scene = 9, .levels = {mannequinLevel}});
    ASSERT_TRUE(game.ReachDecision());
    PZ::PitchTools& tools = *game.Match().tools;
    // Shows one frame in which object 0 has the given pose; an empty pose means that it is gone.
    const auto show = [&](std::vector<float> pose) {
        flatbuffers::FlatBufferBuilder builder;
        const auto objects = builder.CreateVector(
            {EngineMessages::CreatePhysicsObject(builder, 0, builder.CreateVector(pose))});
        // A flatbuffers table must not be started before its nested vectors are finished, so the
        // objects are built above.
        EngineMessages::FrameDetailBuilder frame(builder);
        frame.add_PhysicsObjs(objects);
        builder.Finish(frame.Finish());
        tools.ShowFrame(*flatbuffers::GetRoot<EngineMessages::FrameDetail>(builder.GetBufferPointer()),
                        nullptr, 0);
    };
    const rt::Object& prop = *tools.GetTool(0);
    const rt::Transform& head = prop.Find("pieces/6")->Place();
    // Copied before the break, because head follows the piece as it falls.
    const rt::Vec3 onItsNeck = head.LocalPosition();

    show({});
    game.Wait(0.6);
    game.Picture("props_broken");
    EXPECT_FALSE(prop.Find("whole")->IsActive());
    EXPECT_LT(head.Position().y, 0.1f);

    // The second number of a pose lands on z and the third on y, so 30, 2, 0 becomes (30, 0, 2).
    // There is no wait: the prop must be whole within this very call.
    show({30, 2, 0, 0, 0, 0, 1});
    EXPECT_TRUE(prop.Find("whole")->IsActive());
    EXPECT_EQ(head.LocalPosition(), onItsNeck);
    EXPECT_EQ(prop.Place().Position(), (rt::Vec3{30, 0, 2}));
    EXPECT_EQ(tools.GetTool(-1), nullptr);
}

TEST(PitchTools, TheBallTakesAPickUpOnceAndARewindPutsItBack) {
    ControlledMatch game({.scene = 9, .levels = {pickUpLevel}});
    ASSERT_TRUE(game.ReachDecision());
    game.Picture("pick_ups");
    const rt::Vec3 place = game.Match().tools->Owner().GetBelow<BuffTool>()->Place().Position();
    // Adds up the two buttons, as either kind may be given; 1 means exactly one is shown.
    const auto buttons = [&] { return game.HudShows("Pickups/Power") + game.HudShows("Pickups/Curve"); };

    // 1.6 away is out of reach and 1.4 is within it, which pins the reach between the two.
    MoveBallTo(game, place + rt::Vec3{1.6f, 0, 0});
    EXPECT_EQ(buttons(), 0);
    // The second round can only pass if the rewind at the end of the first took the button away
    // and put the pick-up back.
    for (int attempt = 0; attempt < 2; ++attempt) {
        for (int frame = 0; frame < 2; ++frame) MoveBallTo(game, place + rt::Vec3{1.4f, 0, 0});
        game.Wait(1.1);
        EXPECT_EQ(buttons(), 1);
        EXPECT_FALSE(game.HudShows("Pickups/Power/Count") || game.HudShows("Pickups/Curve/Count"));
        game.Match().tools->TakeBack(game.Match().FrameCount);
    }
}

}   // namespace
