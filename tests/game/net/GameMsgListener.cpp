#include "game/net/link/GameMsgListener.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

#include "game/net/link/MessageListeners.h"
#include "game/net/link/ServerLink.h"
#include "runtime/scene/Registry.h"
#include "tests/TestGame.h"

namespace {

struct Panel : rt::Component, IReceiveGameMessage {
    void ReceiveGameMessage(const Common::GameMessage&) override { ++heard; }
    int heard = 0;
};

}   // namespace

TEST(GameMsgListener, BringsEachMessageOnceAlsoWhileItIsSwitchedOff) {
    TestGame game;
    rt::Register<Panel>("Panel");
    rt::Register<GameMsgListener>("GameMsgListener");
    rt::Object& object = rt::Object::Create("Guild");
    Panel& panel = object.Add<Panel>();
    auto& listener = object.Add<GameMsgListener>();
    const Common::GameMessage message(7001, {});
    game.Step();
    ServerLink::ReceiveMessage(message);
    EXPECT_EQ(panel.heard, 1);

    listener.SetEnabled(false);
    ServerLink::ReceiveMessage(message);
    EXPECT_EQ(panel.heard, 2);
    listener.SetEnabled(true);   // must not listen twice now
    ServerLink::ReceiveMessage(message);
    EXPECT_EQ(panel.heard, 3);

    listener.DestroyNow();
    ServerLink::ReceiveMessage(message);
    EXPECT_EQ(panel.heard, 3);
}

TEST(MessageListeners, OneThatLeavesAndComesBackWithinADeliveryStays) {
    Common::MessageListeners listeners;
    int heard = 0;
    const Common::MessageListeners::Listener panel(nullptr, [&](const Common::GameMessage&) { ++heard; });
    listeners.Add({nullptr, [&](const Common::GameMessage&) {
                       listeners.Remove(panel);
                       listeners.Add(panel);
                   }});
    for (int message = 0; message < 3; ++message) listeners.Deliver({7001, {}});
    EXPECT_EQ(heard, 3);
}

TEST(MessagePool, BringsWhatAnotherThreadSendsInItsOrder) {
    constexpr uint16_t last = 5000;
    TestGame game;
    Common::MessagePool pool;
    std::thread sender([&pool] {
        for (uint16_t op = 1; op <= last; ++op) pool.Append(op, {});
    });
    std::vector<uint16_t> heard;
    while (heard.empty() || heard.back() != last)
        pool.Dispatch([&heard](const Common::GameMessage& message) { heard.push_back(message.OpCode); });
    sender.join();
    EXPECT_EQ(heard.size(), last);
    EXPECT_TRUE(std::ranges::is_sorted(heard));
}

TEST(MessagePool, AHandlerThatFailsCostsNoOtherMessage) {
    TestGame game;
    game.ExpectError("message 1 failed: no");
    Common::MessagePool pool;
    for (const uint16_t op : {1, 2}) pool.Append(op, {});
    int last = 0;
    pool.Dispatch([&](const Common::GameMessage& message) {
        if (message.OpCode == 1) throw rt::Error("no");
        last = message.OpCode;
    });
    EXPECT_EQ(last, 2);
}
