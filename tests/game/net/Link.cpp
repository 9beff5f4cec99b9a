#include <gmock/gmock.h>

#include <set>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/GameConnection.h"
#include "game/net/link/PlayerCenter.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/net/link/ServerTrouble.h"
#include "game/protocol/KickReason.h"
#include "game/protocol/message.pb.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Digest.h"
#include "runtime/core/Uptime.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "runtime/web/Client.h"
#include "tests/game/OpenedGame.h"
#include "tools/common/wire/TestWire.h"

namespace {

using testing::ElementsAre;

class Link : public testing::Test {
protected:
    Link() {
        game.ReachStartPage();
        wire.emplace();
        ServerLink::GameServerDisconnected().AddListener({nullptr, [this] { ++losses; }});
        ServerLink::ConnectionRestoredAfterResume().AddListener({nullptr, [this] { ++restorations; }});
    }
    void LogIn() {
        ServerLink::Connect();
        ASSERT_TRUE(game.WaitUntil(ServerLink::IsServerReachable));
    }
    void StayAway(double seconds) {
        rt::AppLife::Leave();
        game.Step();
        rt::SleepForTest(seconds);   // the lid is closed
        rt::AppLife::Return();
        game.Step();
    }
    void Push(Srv::OpCode op, const std::string& body) {
        wire->Inject(*Framing::Pack(uint16_t(op), body));
        game.Step();
    }

    OpenedGame game;
    std::optional<TestWire> wire;
    int losses = 0, restorations = 0;
};

TEST_F(Link, AnotherWindowInFrontLeavesItAlone) {
    LogIn();
    const int before = wire->Connections();
    rt::AppLife::GainFocus();
    rt::AppLife::LoseFocus();
    game.Step();
    rt::SleepForTest(90);
    rt::AppLife::GainFocus();
    game.Step(3);
    EXPECT_TRUE(ServerLink::IsServerReachable());
    EXPECT_EQ(wire->Connections(), before);
}

TEST_F(Link, TenMessagesWaitForOneLogin) {
    rt::ProtectedStore::Set("device_id", "dev-1");
    rt::Profile::Current().appVersion = "1.2.3";
    wire->Drop(Srv::LOGIN);   // this test answers it
    std::vector<std::pair<int, std::string>> marks;
    for (int level = 1; level <= 10; ++level) {
        Srv::LevelMark mark;
        mark.set_levelid(level);
        ServerLink::SendMessage(Srv::LEVEL_MARK, mark);
        marks.emplace_back(Srv::LEVEL_MARK, mark.SerializeAsString());
        game.Step(level % 2);
    }
    game.Step(60);
    ASSERT_EQ(wire->sent.size(), 1u);
    EXPECT_EQ(rt::ToHex(*Framing::Pack(uint16_t(wire->sent[0].first), wire->sent[0].second)),
              "2300e8030a056465762d311206506c617965721a0d" + rt::ToHex("DirectAndroid") + "20db4f");
    EXPECT_EQ(PlayerCenter::MyPlayerId(), -1);

    wire->sent.clear();
    wire->Inject(std::string("\x04\x00\xE8\x03\x08\x2A", 6));
    game.Step(5);

    EXPECT_EQ(wire->sent, marks);
    EXPECT_EQ(wire->Connections(), 1);
    EXPECT_EQ(PlayerCenter::MyPlayerId(), 42);
    EXPECT_EQ(game.Log().Count("dev-1"), 0);
}

TEST_F(Link, EachNamedServerKnowsHimByAnIdThatOpensNoOther) {
    const std::string device = rt::Profile::DeviceId();
    std::set<std::string> ids;
    for (const char* pin : {"", "a", "b"}) {
        ServerAddress::Use({.host = "wire.invalid", .pin = pin, .isNamed = *pin != 0});
        wire->sent.clear();
        ServerLink::ForceReconnect();
        ASSERT_TRUE(game.WaitUntil(ServerLink::IsServerReachable));
        Srv::LoginInfo login;
        login.ParseFromString(wire->sent.at(0).second);
        SaveOnServer::SaveToExternal();
        game.Step(10);
        EXPECT_EQ(wire->Answer({"POST", "/auto/load", {{"id", login.device_id()}}}).status, 200);
        EXPECT_EQ(login.device_id() == device, !*pin) << "the one inside the game is his own";
        ids.insert(login.device_id());
    }
    EXPECT_EQ(ids.size(), 3u);
}

TEST_F(Link, ItsWordGoesOnlyToTheServerThatItsLineNames) {
    const std::string word(32, '7');
    wire.emplace(server::Settings{.word = word});
    ServerAddress::Use({.host = "wire.invalid", .pin = "a", .isNamed = true, .word = word});
    LogIn();
    Srv::LoginInfo login;
    login.ParseFromString(wire->sent.at(0).second);
    EXPECT_EQ(login.device_id(), ServerAddress::SecretForIt(rt::Profile::DeviceId()) + word);

    const std::pair<const char*, bool> addresses[] = {
        {"https://wire.invalid:1236/time", true},
        {"https://wire.invalid:1235/time", false},
        {"https://wire.invalid:12366/time", false},
        {"https://wire.invalid:1236@192.0.2.1/time", false},
        {"https://wire.invalid.example.org:1236/time", false},
        {"http://wire.invalid:1236/time", false},
    };
    for (const auto& [address, isHis] : addresses) {
        rt::WebRequest request{.address = address};
        ServerAddress::AddWord(request);
        EXPECT_EQ(request.headers.size(), isHis ? 1u : 0u) << address;
        EXPECT_EQ(request.redirects == 0, isHis) << "one would take it along";
    }
    for (const bool isNamed : {true, false}) {   // inside a game there is none
        rt::WebRequest request{.address = "https://wire.invalid:1236/time"};
        ServerAddress::Use({.host = "wire.invalid", .isNamed = isNamed, .word = isNamed ? "" : word});
        ServerAddress::AddWord(request);
        EXPECT_TRUE(request.headers.empty());
    }
    EXPECT_EQ(game.Log().Count(word), 0);
}

TEST_F(Link, AnotherMachineWithHisIdEndsItOnceAndHeReadsWhy) {
    ServerAddress::Use({.host = "wire.invalid", .pin = "a", .isNamed = true});
    game.ExpectError("cannot be reached: 192.0.2.9 has logged in with the same id");
    LogIn();
    const auto copy = wire->Open("192.0.2.9");
    wire->Write(*copy, *Framing::Pack(Srv::LOGIN, wire->sent.at(0).second));
    game.Step(1, 3);
    for (int minute = 0; minute < 5; ++minute) {
        ServerLink::SendMessage(Srv::LEVEL_MARK);
        game.Step(1, 60);
        wire->Write(*copy, *Framing::Pack(Srv::HEART_BEAT, ""));
    }
    EXPECT_TRUE(copy->isOpen);
    EXPECT_EQ(wire->Connections(), 1);
    Win_NoConnection::Show("warning_can_not_connect");
    game.Step(30);
    game.Picture("sent_away");
    EXPECT_THAT(game.TextOf("Win_NoConnection/Plate/Words"),
                testing::StartsWith("192.0.2.9 has logged in with your id."));

    ServerTrouble::TryAgain();
    LogIn();
    EXPECT_FALSE(copy->isOpen);
}

TEST_F(Link, HeReadsWhyTheServerRefusesHim) {
    ServerAddress::Use({.host = "wire.invalid", .pin = "a", .isNamed = true});
    game.ExpectError("cannot be reached");
    wire->Drop(Srv::LOGIN);
    for (const auto& [reason, words] : {std::pair{KickReason::Full, "is full"},
                                        {KickReason::TooManyNew, "Too many new players"},
                                        {KickReason::ServerFailed, "has a fault"},
                                        {KickReason::NotInvited, "has its whole line"}}) {
        ServerLink::ForceReconnect();
        game.Step(10);
        Srv::KickOutMessage told;
        told.set_reason_code(static_cast<int>(reason));
        Push(Srv::KICK_OUT, told.SerializeAsString());
        wire->Cut();
        game.Step(10);
        rt::ClockDriver::AdvanceRealTime(2);
        Win_NoConnection::Show("warning_can_not_connect");
        game.Step(30);
        game.Picture(words);
        EXPECT_THAT(game.TextOf("Win_NoConnection/Plate/Words"), testing::HasSubstr(words));
        Common::ViewManager::Instance().CloseAllWindow(false);
    }
}

TEST_F(Link, CutsTheStreamIntoFramesAndDropsABrokenOne) {
    LogIn();
    const std::vector<std::pair<int, std::string>> frames = {
        {901, "a"}, {902, ""}, {903, "ccc"}, {904, "d"}, {905, std::string(65533, 'e')}, {906, "f"}};
    std::vector<std::pair<int, std::string>> heard;
    ServerLink::AddMsgListener(
        {nullptr, [&](const Common::GameMessage& message) {
             heard.emplace_back(message.OpCode, std::string(message.Body().begin(), message.Body().end()));
         }});
    const auto inject = [&](size_t first) {
        for (const auto& [op, body] : std::span(frames).subspan(first, 3))
            wire->Inject(*Framing::Pack(uint16_t(op), body));
    };

    wire->Trickle(1);
    inject(0);
    game.Step(16);
    EXPECT_EQ(heard.size(), 3u);
    wire->Trickle(0);
    inject(3);
    wire->Inject(std::string("\1\0\7", 3));
    game.Step();

    EXPECT_TRUE(heard == frames);
    EXPECT_FALSE(ServerLink::Connected());
    EXPECT_EQ(losses, 1);
    LogIn();
    game.ExpectError("message 10002 is too long");
    ServerLink::WriteAsync(Srv::LEVEL_REVIEW, std::string(65534, 'x'));
    game.Step();
    EXPECT_EQ(wire->CountSent(Srv::LEVEL_REVIEW), 0);
    EXPECT_TRUE(ServerLink::IsConnectionAlive());
}

TEST_F(Link, ComesBackFromTheBackground) {
    LogIn();
    StayAway(59);
    game.Step(10);
    EXPECT_THAT((std::array{wire->Connections(), wire->CountSent(Srv::LOGIN), restorations}),
                ElementsAre(1, 1, 0));
    StayAway(61);
    game.Step(150);
    EXPECT_THAT((std::array{wire->Connections(), wire->CountSent(Srv::LOGIN), restorations}),
                ElementsAre(2, 2, 1));

    for (const auto& [seconds, told] : {std::pair{1.9, 0}, {2.0, 1}}) {
        LogIn();
        StayAway(1);
        wire->Cut();
        game.Step(1, seconds);
        EXPECT_EQ(losses, told) << seconds;
    }
}

TEST_F(Link, KeepsAliveByRealTimeAndGivesUpASilentLogin) {
    wire->Drop(Srv::LOGIN);
    for (int message = 0; message < 400; ++message) ServerLink::SendMessage(Srv::LEVEL_MARK);
    game.Step(2);
    game.Step(1, 29.9);
    EXPECT_TRUE(ServerLink::Connected());
    game.Step(1, 0.2);
    EXPECT_FALSE(ServerLink::Connected());

    wire->Drop(Srv::LOGIN, false);
    LogIn();
    rt::Clock::SetTimeScale(0);
    game.Step(40, 10);

    EXPECT_GT(wire->CountSent(Srv::LEVEL_MARK), 100);   // what the server takes at once
    EXPECT_EQ(wire->CountSent(Srv::HEART_BEAT), 6);
    EXPECT_TRUE(ServerLink::IsConnectionAlive());
    EXPECT_EQ(losses, 0);
}

TEST_F(Link, AnAnswerServesThoseWhoWaitOnceAndWhoFailsCostsNobodyElse) {
    LogIn();
    std::string told;
    const auto tell = [&](const rt::Referable* owner, char who) {
        return rt::Delegate<Srv::Ranking>(owner, [&told, who](const Srv::Ranking&) { told += who; });
    };
    wire->Drop(Srv::RANKING_LOAD);
    auto closedWindow = std::make_unique<rt::Referable>();
    ServerLink::RankingLoadAsync(tell(closedWindow.get(), 'x'), true);
    ServerLink::RankingLoadAsync({nullptr,
                                  [&](const Srv::Ranking&) {
                                      ServerLink::RankingLoadAsync(tell(nullptr, 'b'), true);
                                      throw rt::Error("a broken window");
                                  }},
                                 true);
    ServerLink::RankingLoadAsync(tell(nullptr, 'a'), true);
    closedWindow.reset();
    game.ExpectError("a broken window");
    game.ExpectError("cannot be read");

    for (const char* expected : {"a", "ab", "ab"}) {
        Push(Srv::RANKING_LOAD, "");
        EXPECT_EQ(told, expected);
    }
    ServerLink::RankingLoadAsync(tell(nullptr, 'y'), true);
    Push(Srv::RANKING_LOAD, "\xff");
    Push(Srv::RANKING_LOAD, "");
    EXPECT_EQ(told, "ab");

    Push(Srv::UPDATE_INFO, "\x08\xdb\x4f");
    const auto* prompt = Common::ViewManager::Instance().GetWindow(Common::WindowID::Win_AlertBox);
    ASSERT_TRUE(prompt);
    EXPECT_THAT(game.TextOf(prompt->Name() + "/Sheet/Words"), testing::HasSubstr("1.2.3"));
}

TEST_F(Link, APolicyBridgesThreeSecondsAndTellsOfMore) {
    int failures = 0;
    const auto send = [&](float seconds) {
        GameConnection::SendWithErrorHandler(Srv::LEVEL_MARK, {nullptr, [&] { ++failures; }}, seconds);
    };
    wire->Refuse();
    ServerLink::SendMessage(Srv::LEVEL_MARK);
    send(0);
    EXPECT_EQ(failures, 1);
    send(3);
    game.Step(29, 0.1);
    EXPECT_EQ(failures, 1);
    game.Step(2, 0.1);
    EXPECT_EQ(failures, 2);

    wire->Refuse(false);
    wire->Silence(2.5);
    send(3);
    game.Step(40, 0.1);
    EXPECT_EQ(failures, 2);
    EXPECT_EQ(wire->CountSent(Srv::LEVEL_MARK), 1) << "only the last";
}

}   // namespace
