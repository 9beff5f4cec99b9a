/*
 * Plays two matches through a Conversation and demands that nothing is allocated once a level has
 * been accepted. The callback sets flags from the numbers of the replies, and the loop reads them
 * right after each request.
 */
#include <gmock/gmock.h>

#include "football/bodies/Motions.h"
#include "football/link/Conversation.h"
#include "game/protocol/game.pb.h"
#include "tests/football/Levels.h"
#include "tools/measure/football_bench/Allocations.h"

namespace football {
namespace {

/// From the reply to the start message on, through questions, answers, changed properties and a retry.
TEST(Engine, PlaysWithoutAllocating) {
    UseMotions(TestMotions());
    bool asked = false, over = false;
    int questions = 0, frames = 0;
    Conversation game(
        [&](uint16_t op, std::span<const std::byte>) {
            asked |= op == 1000;
            over |= op == 1011;
            frames += op == 3;
        },
        [](const char*) {});
    // The messages are made into strings before the counting starts, so the test's own memory does
    // not spoil the result.
    const std::string level = TestLevel(11).SerializeAsString(), request = RequestFrames(1);
    const std::string shot = ShotAt({55, 2.9f, 1}).SerializeAsString();
    EngineMessages::FloatValues property;
    for (const float number : {3.f, 9.f, 0.7f}) property.add_values(number);
    EngineMessages::IntValues back;
    back.add_values(1);
    const std::string change = property.SerializeAsString(), retry = back.SerializeAsString();
    const auto send = [&](uint16_t op, const std::string& body) {
        return game.Hear(op, std::as_bytes(std::span(body)));
    };

    for (int match = 0; match < 2; ++match) {
        ASSERT_TRUE(send(5, level));
        const long before = Allocations();
        asked = over = false;
        for (int frame = 0; frame < 2500 && !over; ++frame) {
            send(6, request);
            if (!std::exchange(asked, false)) continue;
            send(41, change);
            // The count runs on over both matches, so the retry is sent once in the whole test.
            if (++questions == 2) send(1005, retry);
            send(1001, shot);
            // A retry asks its question again and raises the flag anew. The shot has just answered
            // it, so without this the next frame would answer twice.
            asked = false;
        }
        EXPECT_EQ(Allocations() - before, 0);
    }
    EXPECT_GT(questions, 1);
    EXPECT_GT(frames, 500);
}

}   // namespace
}   // namespace football
