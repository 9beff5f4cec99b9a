#include "game/net/link/GameMsgListener.h"

#include <gtest/gtest.h>

#include "game/net/save/PlayerSetting.h"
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
    PlayerSetting::ReceiveMessage(message);
    EXPECT_EQ(panel.heard, 1);

    listener.SetEnabled(false);
    PlayerSetting::ReceiveMessage(message);
    EXPECT_EQ(panel.heard, 2);
    listener.SetEnabled(true);   // must not listen twice now
    PlayerSetting::ReceiveMessage(message);
    EXPECT_EQ(panel.heard, 3);

    object.Destroy();
    game.Step();
    PlayerSetting::ReceiveMessage(message);
}
