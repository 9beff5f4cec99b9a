/*
 * Posts match scores for two camps to a server world and checks the daily sums it hands back, then
 * checks that malformed players, camps, scores and dates get a 400.
 */
#include <gtest/gtest.h>

#include "tools/common/wire/TestWorld.h"

namespace {

int ScoreForCamp(TestWorld& world, std::string id, std::string camp, std::string score) {
    return world.Answer({"POST", "/", {{"user_id", id}, {"camp", camp}, {"score", score}}}).status;
}

TEST(Camps, AddUpEachDayAndTellEveryDayUpToYesterday) {
    const std::string ada(32, 'a'), bo(32, 'b');
    TestWorld world;
    // Eleven times 100 would make 1100, yet 1000 is expected below: the eleventh post is still
    // answered 200 but adds nothing.
    for (int match = 0; match < 11; ++match) ASSERT_EQ(ScoreForCamp(world, ada, "A", "100"), 200);
    ScoreForCamp(world, bo, "B", "3");
    world.Jump(2 * 86400);
    ScoreForCamp(world, ada, "B", "7");
    world.Restart();

    EXPECT_EQ(world.Answer({"GET", "/result", {{"date", "2026-06-03"}}}).body,
              R"({"A":{"total_score":0},"B":{"total_score":7}})");
    // Today is 2026-06-03 after the jump, so the list stops at 2026-06-02, and a day without posts
    // is listed with zeros.
    EXPECT_EQ(world.Answer({"GET", "/rangeresult", {{"date", "2026-06-01"}}}).body,
              R"({"result":[{"date":"2026-06-01","A":{"total_score":1000},"B":{"total_score":3}},)"
              R"({"date":"2026-06-02","A":{"total_score":0},"B":{"total_score":0}}]})");
}

TEST(Camps, RefuseWhatNoGameSends) {
    const std::string id(32, 'c');
    TestWorld world;
    EXPECT_EQ(ScoreForCamp(world, "me", "A", "1"), 400);
    EXPECT_EQ(ScoreForCamp(world, id, "C", "1"), 400);
    for (const char* score : {"-1", "101", "many"})
        EXPECT_EQ(ScoreForCamp(world, id, "A", score), 400) << score;
    for (const char* date : {"", "2026-02-30", "2026-257-1", "today"})
        EXPECT_EQ(world.Answer({"GET", "/rangeresult", {{"date", date}}}).status, 400) << date;
}

}   // namespace
