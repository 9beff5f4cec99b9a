#include <gtest/gtest.h>

#include <chrono>
#include <future>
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
    TestGame game;
    std::optional<Seat> first(std::in_place);
    EXPECT_FALSE(first->IsTaken());
    EXPECT_TRUE(Seat().IsTaken());
    EXPECT_TRUE(Seat().IsTaken()) << "the second has taken nothing away";

    first->Leave();   // and saves
    std::future<bool> next = std::async(std::launch::async, [] {
        const Seat waited;
        return waited.IsTaken() || !Seat().IsTaken();   // he answers as the first did
    });
    EXPECT_EQ(next.wait_for(100ms), std::future_status::timeout);
    first.reset();
    EXPECT_FALSE(next.get());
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
