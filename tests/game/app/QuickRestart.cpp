/*
 * Checks what happens when a game starts while the one before it still holds its seat or its
 * server folder. A `Seat` asks with `Look` and the holder replies with `AnswerOthers`, so the
 * order of looks, steps and answers decides each result.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <optional>
#include <thread>

#include "game/app/OwnServer.h"
#include "game/app/Seat.h"
#include "game/net/link/ServerAddress.h"
#include "runtime/assets/Files.h"
#include "runtime/device/AppLife.h"
#include "server/host/Host.h"
#include "tests/TestGame.h"

using namespace std::chrono_literals;

TEST(QuickRestart, WhoGoesOnPlayingIsNoticedAndWhoEndsIsWaitedFor) {
    using enum Seat::Owner;
    TestGame game;
    // One frame of a running game: the step comes first, then the answer to whoever has asked.
    const auto play = [&game](Seat& seat) {
        game.Step();
        seat.AnswerOthers();
    };
    std::optional<Seat> first(std::in_place), second(std::in_place);
    Seat third;
    EXPECT_EQ(first->Look(), Own);
    play(*first);
    EXPECT_EQ(second->Look(), Ending) << "that frame had begun before it asked";
    first.reset();   // killed
    EXPECT_EQ(second->Look(), Own);
    for (int frame = 0; frame < 3; ++frame) {   // it misses the first, asks the second and is heard
        EXPECT_EQ(third.Look(), Ending);
        play(*second);
    }
    EXPECT_EQ(third.Look(), Other);

    Seat fourth;
    play(*second);
    rt::AppLife::Quit();   // closed before that frame was over; only the next one notices
    play(*second);
    EXPECT_EQ(fourth.Look(), Ending);
    second.reset();
    EXPECT_EQ(fourth.Look(), Own);
}

TEST(QuickRestart, TheGameGetsItsServerAsSoonAsThatCanStart) {
    OwnServer own;
    TestGame game;
    // Occupies the folder that the game's own server needs, so that one can't start until `older`
    // is reset.
    std::optional<server::Host> older(std::in_place,
                                      server::Host::Options{.folder = rt::Folders::Persistent() + "/server"});
    game.ExpectError("no server yet");
    own.Start();
    own.HandToGame();
    EXPECT_FALSE(ServerAddress::Current());
    older.reset();
    // `Start` and `HandToGame` aren't called again: the address turns up by itself while frames go
    // on, and the short sleep gives the server real time to start.
    while (!ServerAddress::Current()) {   // ctest ends it when that never comes
        game.Step();
        std::this_thread::sleep_for(10ms);
    }
}
