/*
 * Pins down the exact results of separate helpers: axis conversion, searches in an object tree,
 * parsing, shuffling, times and dates, cutting text, and camp scores. The tests share no fixture.
 * Those that build objects, need a known time or read the log create a TestGame first and keep it
 * until they end.
 */
#include "game/foundation/Extentions.h"

#include <gtest/gtest.h>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/JsonUtil.h"
#include "game/foundation/data/LimitedText.h"
#include "game/net/link/CampScore.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Uptime.h"
#include "tests/TestGame.h"

using namespace Common::Extentions;

TEST(Extentions, TheEngineHasOtherAxes) {
    EXPECT_EQ(ToSceneVector({1, 2, 3}), (rt::Vec3{1, 3, 2}));
    EXPECT_EQ(ToEngineVector(ToSceneVector({1, 2, 3})), (football::Vec3{1, 2, 3}));
    // Swapping y and z mirrors the space, so a turn has those two parts swapped and all three
    // negated. The local form also swaps them but negates only the new y. ToEngineQuaternion
    // undoes the first form, not the local one.
    const football::Quat turn{0.1f, 0.2f, 0.3f, 0.9f};
    const rt::Quat scene = ToSceneQuaternion(turn), local = ToSceneLocalQuaternion(turn);
    EXPECT_EQ((std::tuple{scene.x, scene.y, scene.z, scene.w}), (std::tuple{-0.1f, -0.3f, -0.2f, 0.9f}));
    EXPECT_EQ((std::tuple{local.x, local.y, local.z, local.w}), (std::tuple{0.1f, -0.3f, 0.2f, 0.9f}));
    EXPECT_EQ(ToEngineQuaternion(scene), turn);
}

TEST(Extentions, FindsNodesInTheStatedOrder) {
    TestGame game;
    //      root ( a ( hand ), b ( hand, Foot ) )
    rt::Object& root = rt::Object::Create("root");
    rt::Object& a = rt::Object::Create("a", root);
    rt::Object& firstHand = rt::Object::Create("hand", a);
    rt::Object& b = rt::Object::Create("b", root);
    rt::Object::Create("hand", b);
    rt::Object& foot = rt::Object::Create("Foot", b);

    EXPECT_EQ(FindInChildren(root, "hand"), &firstHand);
    EXPECT_EQ(FindChildRecursive(root, "foot", false), nullptr);
    EXPECT_EQ(FindChildRecursive(root, "foot", true), &foot);
    EXPECT_EQ(GetChild(root, [](const rt::Object& node) { return node.Name() != "root"; }), &a);
    EXPECT_EQ(GetChilds(root)->size(), 6u);
    // The list holds the root itself and goes level by level: root, a, b, then their children.
    // Going down branch by branch would put the first hand at index 2.
    EXPECT_EQ((*GetChilds(root))[2], &b);
    // A node without children gives no list at all, not one holding only itself.
    EXPECT_FALSE(GetChilds(foot));

    std::map<std::string, rt::Object*> nodes{{"hand", nullptr}, {"Foot", nullptr}};
    // Has to start as the number of names still without a node. The search succeeds when all of
    // them are found, and a name that occurs twice keeps its first node.
    int missing = 2;
    EXPECT_TRUE(FindNodesByName(root, nodes, missing));
    EXPECT_EQ(nodes["hand"], &firstHand);
    std::map<std::string, rt::Object*> none{{"tail", nullptr}};
    missing = 1;
    EXPECT_FALSE(FindNodesByName(root, none, missing));

    // With 1, the child at index 0 stays active and the one at index 1 is hidden.
    HideChilds(root, 1);
    EXPECT_TRUE(a.IsActive());
    EXPECT_FALSE(b.IsActive());
}

TEST(Extentions, ReadsVectorsAndTurnsRectangles) {
    EXPECT_FALSE(ToVector3("1,2", ','));
    // Empty parts are skipped before the numbers are counted, so this text still has three.
    EXPECT_EQ(ToVector3("1,,2,3", ','), (rt::Vec3{1, 2, 3}));
    // A quarter turn makes the 3 by 4 rectangle 4 by 3 over the same corner: it starts at x = 1 +
    // 4 = 5 and runs back to 1 with a width of -4. A turn of 45 degrees leaves it as it was.
    EXPECT_EQ(Rotation({1, 2, 3, 4}, 90), (rt::Rect{5, 2, -4, 3}));
    EXPECT_EQ(Rotation({1, 2, 3, 4}, 45), (rt::Rect{1, 2, 3, 4}));
    EXPECT_EQ(Common::JsonUtil::FromJson<int>(R"({"Items": [1, 2]})"), (std::vector{1, 2}));
    EXPECT_EQ(Common::JsonUtil::FromJson<int>(Common::JsonUtil::ToJson<int>({3, 4})), (std::vector{3, 4}));
}

TEST(Extentions, AShuffleWithinARangeKeepsParity) {
    std::vector<int> list{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
    // Start 4 and count 4 cover places 4 to 7, where 4 may change only with 6, and 5 only with 7.
    // The order is random, so a single round could pass by luck.
    for (int round = 0; round < 50; ++round) {
        ShuffleByParityRange(list, 4, 4);
        for (int place = 0; place < 10; ++place) {
            EXPECT_EQ(list[place] % 2, place % 2);
            if (place < 4 || place > 7) {
                EXPECT_EQ(list[place], place);
            }
        }
    }
}

TEST(GameTime, RemainingTimesAndDates) {
    using namespace PZ::Utils;
    struct Case {
        int seconds;
        bool toSecond, all;
        const char* text;
    };
    // 90061 seconds are one day, one hour, one minute and one second. Without all, only the two
    // largest units are shown, and seconds only if toSecond is set. Seconds take two digits, and a
    // negative time gives a dash.
    for (auto [seconds, toSecond, all, text] : {Case{90061, false, false, "1D 1H"},
                                                {3661, true, false, "1H 1M"},
                                                {61, true, false, "1M 01S"},
                                                {61, false, false, "1M"},
                                                {61, false, true, "0D 0H 1M 01S"},
                                                {-12, true, false, "-"}})
        EXPECT_EQ(FormatRemainSeconds(seconds, toSecond, all), text);
    // Later calls pick these units up, so the cases with the default units have to come first.
    SetTimeUnits("T h m s");
    EXPECT_EQ(FormatRemainSeconds(90061, true, true), "1T 1h 1m 01s");

    TestGame game;   // noon of 1 June 2026
    EXPECT_EQ(ToDateNumber(StringToDate("2024-02-29")), 20240229);
    // Dates that don't exist, such as 30 February, fall back to the first day of 1970 just as
    // plain words do, so a caller can't tell a failure from that day.
    for (const char* text : {"2026-13-1", "2026-2-30", "2026-1", "soon", "2026-x-1", ""})
        EXPECT_EQ(ToDateNumber(StringToDate(text)), 19700101) << text;
    // The second try with this text, yet the log has one line: a bad date is reported only once.
    StringToDate("soon");
    EXPECT_EQ(game.Log().Count("'soon' is no date"), 1);
}

TEST(GameTime, LocalTimeUsesTheOffsetOfItsOwnMoment) {
    using namespace PZ::Utils;
    TestGame game;
    rt::ClockDriver::SetZone("Europe/Berlin");
    const auto hourAt = [](uint32_t time) {
        return (GetLocalTime(time).time_since_epoch().count() / 3600) % 24;
    };
    // Berlin is one hour ahead in winter and two in summer. Using the offset of the present moment
    // for both would get one of them wrong.
    EXPECT_EQ(hourAt(1767265200), 12);   // 1 January 2026, 11:00 UTC
    EXPECT_EQ(hourAt(1782903600), 13);   // 1 July, 11:00 UTC

    SetNetworkTime(std::chrono::sys_seconds(std::chrono::seconds(1782903600)));
    // It is now 11:30 UTC, 13:30 in Berlin. Hour 14 is half an hour away, while 13 has to wait for
    // tomorrow.
    rt::ClockDriver::AdvanceRealTime(1800);
    EXPECT_EQ(GetUTCTimeStamp(NetworkNow()), 1782903600 + 1800);
    EXPECT_EQ(GetNextHourLocal(14), 1782903600 + 3600);        // today
    EXPECT_EQ(GetNextHourLocal(13), 1782903600 + 24 * 3600);   // that hour has begun
    // Network time runs on through the sleep: 1800 + 7200 = 9000.
    rt::SleepForTest(7200);
    EXPECT_EQ(GetUTCTimeStamp(NetworkNow()), 1782903600 + 9000);
}

TEST(LimitedText, CountsWideLettersTwice) {
    using namespace PZ::Utils;
    struct Case {
        const char* text;
        StringCheckType type;
        int limit;
        const char* cut;
    };
    // UTF8 counts bytes, so ä takes 2 and the emoji 4. Unicode counts ä once and 漢 twice, and
    // ASCII counts the question mark twice. A letter that would pass the limit is left out whole,
    // and an unknown type gives an empty text.
    const Case cases[] = {
        {"äöü", StringCheckType::UTF8, 4, "äö"},          {"äöü", StringCheckType::Unicode, 3, "äöü"},
        {"a?b", StringCheckType::ASCII, 3, "a?"},         {"漢字", StringCheckType::Unicode, 3, "漢"},
        {"ab\U0001F600", StringCheckType::UTF8, 4, "ab"}, {"abc", StringCheckType(9), 3, ""},
    };
    for (const auto& [text, type, limit, cut] : cases)
        EXPECT_EQ(GetLimitedLengthText(text, type, limit), cut) << text;
    EXPECT_EQ(SimpleXor(SimpleXor(u"goal", u"key"), u"key"), u"goal");
}

TEST(CampScore, RepliesFillTheResultsOfTheDays) {
    using namespace PZ::Utils;
    TestGame game;
    std::string reply, asked;
    // Answers at once with whatever reply holds at that moment, so reply has to be set before each
    // query.
    SendCampRequestsWith([&](CampRequest request) {
        asked = request.path;
        request.onOk(reply);
    });
    int calls = 0;
    // Counts only calls with 3 and 5, so a score has to be read alike from the text "3" and the
    // number 5.
    const auto count = [&](int a, int b) { calls += a == 3 && b == 5; };
    for (const char* text :
         {R"({"A": {"total_score": "3"}, "B": {"total_score": 5}})", R"({"A": {}})", "<html>", "[]"}) {
        reply = text;
        QueryFactionScore("2026-5-30", count);
    }
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(asked, "/result?date=2026-5-30");

    // The 4 in the list is no result and has to be passed over without losing the day before it.
    reply = R"({"result": [{"date": "2026-5-30", "A": {"total_score": 7}, "B": {"total_score": 7}}, 4]})";
    QueryFactionRangeScore("2026-5-30");
    EXPECT_EQ(Camps().PreviousPKResult.at(StringToDate("2026-5-30")), (std::pair{1, 7}));
}
