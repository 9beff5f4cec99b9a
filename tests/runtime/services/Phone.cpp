/*
 * Checks what reaches the phone's services and how their answers come back. A request returns at
 * once and its reply runs during a later game.Step; game.Script sets the answer for a request that
 * follows, and rt::ServiceScript keeps the calls made.
 */
#include "runtime/services/Phone.h"

#include <gtest/gtest.h>

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "tests/TestGame.h"

TEST(Phone, OpensWebAddressesOnly) {
    TestGame game;
    for (const char* address : {"https://example.org/help", "file:///etc/passwd", "-e rm", "javascript:x"})
        rt::Phone::OpenAddress(address);
    ASSERT_EQ(rt::ServiceScript::Count("phone.open"), 1);
    EXPECT_EQ(rt::ServiceScript::Calls().back().details, "https://example.org/help");
}

TEST(Share, LeavesACopyOfThePicture) {
    TestGame game;
    const std::string picture = game.Folder() + "/goal.png";
    ASSERT_TRUE(rt::Files::Write(picture, "pixels"));
    std::string answers;
    const auto reply = [&](const rt::ServiceAnswer& answer) {
        // Reads the file while the reply runs; an answer without a path falls back to one that
        // yields no content, which adds an empty text.
        answers += answer.result + " " + rt::Files::Read(answer.Text("path", "/none")).value_or("") + "; ";
    };
    rt::Share::Picture(picture, "My goal", reply);
    rt::Share::Picture(game.Folder() + "/missing.png", "My goal", reply);
    EXPECT_EQ(answers, "");   // never inside the call
    // Applies to the request after it: the two before keep their own results, shared and failed,
    // although their replies are still to come.
    game.Script("share.picture: cancelled");
    rt::Share::Picture(picture, "My goal", reply);
    game.Step();
    EXPECT_EQ(answers, "shared pixels; failed ; cancelled ; ");
}

TEST(TimeAndPlace, AnswersWithTheSystemsTimeUnlessScripted) {
    TestGame game;
    std::vector<int64_t> times;
    const auto reply = [&](const rt::ServiceAnswer& answer) { times.push_back(answer.Int("utc")); };
    rt::TimeAndPlace::Time(reply);
    game.Step();
    game.Script("time.ask: time utc=1700000000");
    rt::TimeAndPlace::Time(reply);
    game.Step();
    EXPECT_EQ(times, (std::vector<int64_t>{rt::Clock::UtcSeconds(), 1700000000}));
}
