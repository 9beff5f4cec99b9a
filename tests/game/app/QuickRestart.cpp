#include <gtest/gtest.h>

#include <chrono>
#include <optional>
#include <thread>

#include "game/app/OwnServer.h"
#include "game/app/Seat.h"
#include "game/net/link/ServerAddress.h"
#include "runtime/assets/Files.h"
#include "server/host/Host.h"
#include "tests/TestGame.h"

using namespace std::chrono_literals;

TEST(QuickRestart, WhoPlaysIsNoticedAtOnceAndWhoEndsIsWaitedFor) {
    using enum Seat::Owner;
    TestGame game;
    std::optional<Seat> first(std::in_place);
    EXPECT_EQ(first->Look(), Own);
    EXPECT_EQ(Seat().Wait(), Other);
    EXPECT_EQ(Seat().Wait(), Other) << "the second has taken nothing away";

    first->Leave();   // and saves
    Seat second, third;
    EXPECT_EQ(second.Look(), Ending);
    EXPECT_EQ(third.Look(), Ending);
    first.reset();
    EXPECT_EQ(second.Look(), Own);
    EXPECT_EQ(third.Wait(), Other);
}

TEST(QuickRestart, TheGameGetsItsServerAsSoonAsThatCanStart) {
    OwnServer own;
    TestGame game;
    std::optional<server::Host> older(std::in_place,
                                      server::Host::Options{.folder = rt::Folders::Persistent() + "/server"});
    game.ExpectError("no server yet");
    own.Start();
    own.HandToGame();
    EXPECT_FALSE(ServerAddress::Current());
    older.reset();
    while (!ServerAddress::Current()) {   // ctest ends it when that never comes
        game.Step();
        std::this_thread::sleep_for(10ms);
    }
}
