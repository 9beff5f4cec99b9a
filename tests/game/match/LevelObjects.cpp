/*
 * Builds a level in memory with one pick-up at x 5, z 3 and one without a position, then moves the
 * ball. From 1.6 m away nothing is collected, from 1.4 m it is, and a second touch finds nothing.
 */
#include "game/match/LevelObjects.h"

#include <gtest/gtest.h>

#include "game/protocol/level_generated.h"

TEST(LevelObjects, TheBallCollectsAPickUpOnceFromNear) {
    flatbuffers::FlatBufferBuilder builder;
    const PZLevel::Vector3 place(5, 7, 3);   // all lie on the grass, whatever their height
    PZLevel::BuffToolBuilder tool(builder);
    tool.add_Position(&place);
    // Finished before the level is begun, as FlatBuffers cannot nest tables.
    const auto tools = builder.CreateVector(std::vector{tool.Finish(), PZLevel::CreateBuffTool(builder)});
    PZLevel::LevelDataBuilder level(builder);
    level.add_BuffTools(tools);
    builder.Finish(level.Finish());
    LevelObjects objects(*flatbuffers::GetRoot<PZLevel::LevelData>(builder.GetBufferPointer()));

    EXPECT_FALSE(objects.BallMoved({5, 0.3f, 4.6f}));
    EXPECT_TRUE(objects.BallMoved({5, 0.3f, 4.4f}));
    EXPECT_FALSE(objects.BallMoved({5, 0.3f, 4.4f}));
}
