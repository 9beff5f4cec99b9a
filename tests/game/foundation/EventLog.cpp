/*
 * Drives the event log against a scripted service and checks what arrives. Two tests read the
 * service's own call record through Sent(), which joins events and properties in call order into
 * one text, and look in the game's log for what is written there instead. The third hands the log
 * a link function of its own and collects the messages that come through it.
 */
#include "game/foundation/log/EventLog.h"

#include <gtest/gtest.h>

#include "game/protocol/message.pb.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Script.h"
#include "tests/TestGame.h"

namespace {

/// What the service got: "property energy=5; event start".
std::string Sent() {
    std::string all;
    // Each entry ends with "; ", the last one too, so the expected texts end with it as well.
    for (const auto& [operation, details] : rt::ServiceScript::Calls())
        if (operation == "analytics.event" || operation == "analytics.property") all += details + "; ";
    return all;
}

}   // namespace

TEST(EventLog, HoldsEverythingBackUntilTheServiceIsReady) {
    TestGame game;
    EventLog::LogEvent("start");
    EventLog::SetPlayerInfo("energy", 5);
    EventLog::SetPlayerInfo("energy", 4);
    EventLog::LogEvent("level", "level_name", "derby");
    EventLog::LogEvent("pay", {{"value", 1.5}, {"count", 2}, {"first", true}});
    EXPECT_EQ(EventLog::GetPlayerInfo("energy"), "4");
    EXPECT_EQ(EventLog::GetPlayerInfo("medal"), "0");
    EventLog::FlushProperty();
    EXPECT_EQ(Sent(), "");
    EventLog::SetReady();
    EventLog::FlushProperty();
    // The property comes first although "start" was logged before it, and only its last value, 4,
    // is sent. The held events keep their order.
    EXPECT_EQ(Sent(), "energy=4; start; level level_name=derby; pay value=1.5 count=2 first=True; ");

    EventLog::Logger().IsEventBlackList = [](std::string_view name) { return name == "noise"; };
    EventLog::LogEvent("noise");
    EventLog::LogEventOnce("won", "scene", 3);
    EventLog::LogEventOnce("won", "scene", 4);
    // The second call has the same name and key and sends nothing. Had it been sent, rfind would
    // land on "won scene=4; " instead.
    EXPECT_EQ(Sent().substr(Sent().rfind("won")), "won scene=3; ");

    EventLog::Param price("x", 1234.5);
    EXPECT_EQ(price.ToGeneralLog(), "x:1,234.5000");
    // The parameter was made from a floating-point number, and giving it a whole number as its new
    // value throws.
    EXPECT_THROW(price.UpdateLongvalue(1), rt::Error);
}

TEST(EventLog, StaysSilentOffAPhone) {
    TestGame game;
    rt::Profile::Current().isMobile = false;
    EventLog::SetReady();
    EventLog::LogEvent("pay", {{"value", 1.5}});
    EXPECT_EQ(Sent(), "");
    EventLog::LogEvent("level", "level_name", "derby");
    EXPECT_EQ(game.Log().Count("event pay value:value:1.5000"), 1);
    EXPECT_EQ(game.Log().Count("event level level_name derby"), 1);
}

TEST(EventLog, SendsMatchPicturesInFullBuffers) {
    TestGame game;
    game.ExpectError("call StartMatchLog firstly");
    EventLog::LoadID();
    // The id does not come at once: time has to pass, the service has to answer and the game has
    // to take a step. Without the id the link's check for "play" would fail.
    game.Wait(0.3);
    rt::ServiceScript::Settle();
    game.Step();
    ASSERT_EQ(EventLog::FirebaseID(), "play");

    std::vector<std::string> sent;
    const auto link = [&](int opCode, const google::protobuf::Message& message) {
        sent.push_back(std::to_string(opCode) + " " + message.GetTypeName());
        if (const auto* info = dynamic_cast<const Srv::MatchThumbnailInfo*>(&message)) {
            // The level is in the low 16 bits and the second number above them: 7 + 3 * 65536 =
            // 196615. The player counts are packed the same way by 8 bits: 11 + 10 * 256 = 2571.
            EXPECT_EQ(info->levelid(), 7 + 3 * 65536);
            EXPECT_EQ(info->playercount(), 11 + 10 * 256);
            EXPECT_EQ(info->firebaseid(), "play");
        }
        if (const auto* frames = dynamic_cast<const Srv::MatchThumbnailFrame*>(&message)) {
            EXPECT_EQ(frames->framecount(), 25);
            EXPECT_EQ(frames->framesinfo().size(), 1000u);
        }
    };
    EventLog::UseMatchLink({[] { return 7; }, [] { return 3; }, link});
    const std::vector<std::byte> frame(40);
    EventLog::LogReplay(frame);
    EventLog::FlushBuff();
    // No match has been started, and the two calls together log the error once.
    EXPECT_EQ(game.Log().Count("call StartMatchLog firstly"), 1);

    EventLog::StartMatchLog(11, 10);
    // A frame has 40 bytes, so 25 of them make the 1000 bytes of a full buffer. The other 5 of the
    // 30 do not come as a second frame message.
    for (int sample = 0; sample < 30; ++sample) EventLog::LogReplay(frame);
    EventLog::SendLevelResult(true);
    EXPECT_EQ(sent, (std::vector<std::string>{"10003 Srv.MatchThumbnailInfo", "10004 Srv.MatchThumbnailFrame",
                                              "10005 Srv.MatchThumbnailResult"}));
    EventLog::StartMatchLog(12, 11);   // more than a sample can hold
    EventLog::SendLevelResult(true);
    // After the refused start not even a result is sent, so the count stays at three.
    EXPECT_EQ(sent.size(), 3u);
}
