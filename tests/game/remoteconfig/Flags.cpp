/*
 * Checks how remote flags are stored, read and replaced by defaults, and how dated events follow
 * from them. Texts reach the store either directly through Set or through the remote path, and
 * ABTest's typed readers turn them into values when asked. Cases about reading just load the
 * player's data. Cases about starting add PlayerSetting to a running game and wait until the flags
 * are ready, so scripts, remote values and files must be in place before that.
 */
#include <gtest/gtest.h>

#include "game/net/save/ABTestSave.h"
#include "game/net/save/CareerTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "game/remoteconfig/FlagJson.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/services/RemoteConfig.h"
#include "runtime/services/Script.h"
#include "tests/TestGame.h"

namespace {

using PZ::ABTest;
using Flag = ABTest::CONFIG_NAME;

class Flags : public testing::Test {
protected:
    Flags() { Restart(); }
    void Restart() {
        // The old game is destroyed before the new one is made; a plain assignment would build the
        // second while the first still lives.
        game.reset();
        game = std::make_unique<TestGame>();
        // The save folder lies inside the game's own folder, so a test that wants to keep a save
        // over a restart has to copy it.
        rt::Folders::SupplySave(game->Folder() + "/save");
    }
    void Load() { ASSERT_TRUE(PlayerSetting::Load()); }
    // Gives false when the flags never become ready in the time allowed, which the pending case
    // relies on.
    bool WaitUntilReady() {
        return game->WaitUntil([] {
            rt::ServiceScript::Settle();   // services answer on another thread
            return ABTest::IsReady();
        });
    }
    // Writes straight to the store, past the checks and listeners of SetRemoteValue.
    static void Set(std::string_view key, std::string_view value) { ABTestSave::SetString(key, value); }
    std::unique_ptr<TestGame> game;
};

TEST_F(Flags, ATextThatDoesNotFitReadsAsTheDefault) {
    Load();
    struct Case {
        std::string_view text;
        bool asBool;     // default false
        int asInt;       // default 9
        float asFloat;   // default 1.1
    };
    // Only the exact lower-case word is true. Spaces around a number are ignored, a decimal comma
    // is not understood, and 0.5 is no int. The -3 is a good int, but as a speed it gives way to
    // the default.
    for (const auto& [text, asBool, asInt, asFloat] : {Case{"true", true, 9, 1.1f},
                                                       {"True", false, 9, 1.1f},
                                                       {"1", false, 1, 1},
                                                       {"", false, 9, 1.1f},
                                                       {" 12 ", false, 12, 12},
                                                       {"0,5", false, 9, 1.1f},
                                                       {"0.5", false, 9, 0.5f},
                                                       {"-3", false, -3, 1.1f}}) {
        SCOPED_TRACE(text);
        // One text goes to a bool, an int and a float flag, so the three readers are compared on
        // the same input.
        Set("new_star_rule", text);
        Set("simple_interstitial_win_level", text);
        Set("time_scale", text);
        EXPECT_EQ(ABTest::NewStarRule(), asBool);
        EXPECT_EQ(ABTest::SimpleInterstitialWinLevel(), asInt);
        EXPECT_EQ(ABTest::TimeScale(), asFloat);
    }
}

TEST_F(Flags, NoValueStopsTheMatchDuringAHerosBurst) {
    Load();
    // Zero would stop the match and a negative speed makes no sense, so both give way to 1.1.
    for (const auto& [text, speed] : {std::pair{"0", 1.1f}, {"-2", 1.1f}, {"1.5", 1.5f}}) {
        Set("time_scale_herobuff", text);
        // The speed is the fourth part of this list. Both flags get the same text, so both
        // arguments below must agree.
        Set("video_capability_buff", rt::Format("8;4;0;{0}", text));
        EXPECT_EQ(ABTest::TimeScaleHerobuff(false), speed) << text;
        EXPECT_EQ(ABTest::TimeScaleHerobuff(true), speed) << text;
    }
}

TEST_F(Flags, NoValueTurnsTheCameraAwayFromTheBall) {
    Load();
    // The angle is held between 0 and 40: 100 becomes 40, -100 becomes 0, and 12.5 passes
    // unchanged.
    for (const auto& [text, angle] : {std::pair{"100", 40.f}, {"-100", 0.f}, {"12.5", 12.5f}}) {
        Set("camera_auto_tan_angle", text);
        EXPECT_EQ(ABTest::CameraAutoTanAngle(), angle) << text;
    }
}

TEST_F(Flags, EveryDefaultSuitsItsReaders) {
    Load();
    ABTest::UsingDefaults();
    // Lines from loading are dropped here, so anything in the log afterwards comes from reading
    // the defaults.
    game->Log().Clear();
    ABTest::ReadAll();
    PZ::Calendar::CheckAll();
    EXPECT_TRUE(game->Log().Lines().empty());
}

TEST_F(Flags, PartsOfAListNeedTheWholeList) {
    game->ExpectError("is *NOT* int");
    Load();
    // Four parts are there, so each is read alone: the x gives 0 and the fourth part still gives
    // 4.
    Set("level_redirect", "1,x,3,4");
    EXPECT_EQ(ABTest::LevelRedirect(), 1);
    EXPECT_EQ(ABTest::LevelRedirectConfig1(), 0);
    EXPECT_EQ(ABTest::LevelRedirectADPlan(), 4);
    // With one part missing none is used, and even the good first part gives way to the default of
    // 10000.
    Set("level_redirect", "1,2,3");
    EXPECT_EQ(ABTest::LevelRedirect(), 10000);

    Set("outer_build_config_new", "x");
    // An unreadable text falls back to the flag's default list first. The caller's 5 is used where
    // that gives nothing for the index, as for index 2.
    EXPECT_EQ(ABTest::ReadIntFromPrefs(Flag::OuterBuildConfigNew, 0, 5), 1);   // from the default
    EXPECT_EQ(ABTest::ReadIntFromPrefs(Flag::OuterBuildConfigNew, 2, 5), 5);
}

struct Plan {
    // Starts at 0, so the 35 expected below can only come from the flag's default record.
    float DefaultSightAngle = 0;
    static void Describe(rt::Fields<Plan>& saved) { saved("DefaultSightAngle", &Plan::DefaultSightAngle); }
};

TEST_F(Flags, ARecordThatCannotBeReadIsTheDefault) {
    Load();
    for (const auto& [text, angle] : {std::pair{R"({"DefaultSightAngle": 12.5})", 12.5f},
                                      {"{", 35.f},
                                      {R"({"DefaultSightAngle": "x"})", 35.f}}) {
        Set("buff_plan", text);
        EXPECT_EQ(ABTest::SerializeStringValueFromPrefs<Plan>(Flag::BuffPlan).DefaultSightAngle, angle)
            << text;
    }
}

TEST_F(Flags, AFlagWithoutValueIsItsDefaultAndSaysSo) {
    game->ExpectError("Localdata is null");
    game->ExpectError("accessing PlotPlan");
    // Nothing is loaded yet, so the default is given together with an error. Once the defaults are
    // in use the same answer comes silently.
    EXPECT_EQ(ABTest::ABPlan(), "B");
    EXPECT_EQ(game->Log().Count("accessing PlotPlan before being assigned!"), 1);
    Load();
    ABTest::UsingDefaults();
    game->Log().Clear();
    EXPECT_EQ(ABTest::ABPlan(), "B");
    EXPECT_TRUE(game->Log().Lines().empty());
}

TEST_F(Flags, TheCareerEndsWithTheFlagOrTheTables) {
    // The lower of flag and tables wins: 99999 is cut to 60, but 40 stays. A negative or
    // unreadable flag counts as 5680 until tables are supplied.
    Load();
    for (const auto& [text, withoutTables, withSixty] :
         {std::tuple{"40", 40, 40}, {"-5", 5680, 60}, {"abc", 5680, 60}, {"99999", 99999, 60}}) {
        SCOPED_TRACE(text);
        Set("max_scene_id", text);
        CareerTables::Supply({});
        EXPECT_EQ(ABTest::MaxSceneId(), withoutTables);
        CareerTables::Supply({.highestScene = 60});
        EXPECT_EQ(ABTest::MaxSceneId(), withSixty);
    }
    Set("tour_name_modifier", "a|b,c,d|e,a|f");
    // The part without a bar is skipped, and the later of the two entries for a replaces the
    // first.
    EXPECT_EQ(ABTest::TourNameModifier(), (std::map<std::string, std::string>{{"a", "f"}, {"d", "e"}}));
}

TEST_F(Flags, WhatShapedTheStartWaitsForTheNextOne) {
    game->ExpectError("one owner fails");
    Load();
    int changes = 0;
    ABTest::OnChanged(Flag::LockerPlan, [&] { ++changes; });
    // The listener in the middle throws, and the one after it must still be called.
    ABTest::OnChanged(Flag::LockerPlan, [] { throw std::runtime_error("one owner fails"); });
    ABTest::OnChanged(Flag::LockerPlan, [&] { ++changes; });

    // Before the flags are ready a value applies at once, and the defaults that follow do not
    // overwrite it.
    ABTest::SetRemoteValue("max_scene_id", "40");
    ABTest::UsingDefaults();
    ABTest::SetReady();
    // From here on a new last scene is kept for the next start. Sending the present 40 again does
    // not cancel the waiting 50.
    ABTest::SetRemoteValue("max_scene_id", "50");
    ABTest::SetRemoteValue("max_scene_id", "40");   // as it is now: what waits still waits
    ABTest::SetRemoteValue("locker_plan", "3");
    ABTest::SetRemoteValue("locker_plan", "3");
    ABTest::SetRemoteValue("no_such_flag", "1");

    EXPECT_EQ(ABTest::MaxSceneId(), 40);
    EXPECT_EQ(ABTest::LockerPlan(), 3);
    // Two counting listeners were called for one change; the repeated 3 told nobody.
    EXPECT_EQ(changes, 2);
    EXPECT_FALSE(ABTestSave::HasKey("no_such_flag"));
    PlayerSetting::InitialSetting();   // the next start
    EXPECT_EQ(ABTest::MaxSceneId(), 50);
}

TEST_F(Flags, TheServiceFillsTheStoreOnceItAnswers) {
    struct Case {
        const char* what;
        const char* script;
        bool isReady;
        const char* starRule;
    };
    // A failed, cancelled or missing service still makes the flags ready, with the default of 0.
    // Just the pending one keeps the game waiting.
    for (const auto& [what, script, isReady, starRule] :
         {Case{"filled", "remote-config.fetch: success after 0.1 worker", true, "2"},
          {"failed", "remote-config.fetch: failure reason=error", true, "0"},
          {"cancelled", "remote-config.fetch: cancelled", true, "0"},
          {"pending", "remote-config.fetch: pending", false, "0"},
          {"no service", "remote-config.bootstrap: missing", true, "0"}}) {
        SCOPED_TRACE(what);
        // Each case needs a fresh game, or a value filled by an earlier one would still be in the
        // store.
        Restart();
        if (std::string_view(script).find("missing") != std::string_view::npos)
            game->ExpectError("Could not resolve");
        game->Script(script);
        rt::RemoteConfig::SetValues({{"simple_star_rule", "2"}, {"unknown", "x"}});
        game->Add<PlayerSetting>();
        EXPECT_EQ(WaitUntilReady(), isReady);
        EXPECT_EQ(ABTestSave::GetString("simple_star_rule"), starRule);
    }
}

TEST_F(Flags, AGameThatIsLeftOpenTakesOverTheNextMonthsEvents) {
    rt::RemoteConfig::SetValues({{"jigsaw_id", "{n}"}, {"pvp_level", "15"}});
    game->Add<PlayerSetting>();
    ASSERT_TRUE(WaitUntilReady());
    EXPECT_EQ(ABTest::JigsawId(), 6);
    // The service had given 15. This later value must outlast the change of month, which may renew
    // the jigsaw's number but not this one.
    ABTest::SetRemoteValue("pvp_level", "2");   // as a developer does
    // From any day, 31 days ahead lies outside the present month. The product is 2678400000
    // milliseconds, too large for a 32-bit int.
    rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() + int64_t{31} * 86'400'000);
    PZ::FollowTheMonth();
    EXPECT_EQ(std::pair(ABTest::JigsawId(), ABTest::PvpLevel()), std::pair(7, 2));
}

TEST_F(Flags, AClockThatHasForgottenItsYearHidesNoDuels) {
    const std::string shipped = rt::Files::Read(SOURCE_DIR "/assets/remote_values.txt").value();
    ASSERT_TRUE(rt::Files::Write(rt::Folders::Config() + "/remote_values.txt", shipped));
    game->Add<PlayerSetting>();
    ASSERT_TRUE(WaitUntilReady());
    // The clock now stands one minute after the start of 1970, long before any event.
    rt::ClockDriver::SetUtc(60'000);
    EXPECT_TRUE(PZ::Calendar::Duel().IsOpen());
}

TEST_F(Flags, MonthThirteenClosesTheEventAndNothingElse) {
    Load();
    Set("jigsaw_duration", "2026-13-1,2027-1-31");
    Set("minigame_duration", "2026-5-1,2026-7-1");
    PlayerSetting::SaveBeforeLeaving();
    // The bytes are kept in memory because the restart brings a new folder.
    const std::string saved = rt::Files::Read(game->Folder() + "/save/player2.dat").value();

    Restart();
    // The file has to be there before PlayerSetting is added, which loads it.
    ASSERT_TRUE(rt::Files::Write(game->Folder() + "/save/player2.dat", saved));
    game->Add<PlayerSetting>();
    ASSERT_TRUE(WaitUntilReady());

    EXPECT_FALSE(PZ::Calendar::Jigsaw().IsOpen());
    EXPECT_TRUE(PZ::Calendar::MiniGame().IsOpen());
    // The bad date is reported once, however often the event is asked about.
    EXPECT_EQ(game->Log().Count("2026-13-1"), 1);
    // A change is made and written out, to show that the unreadable date does not keep the game
    // from saving.
    EasySave::SetInt("played on", 1);
    game->Wait(1);
    PlayerSetting::FinishWriting();
    EXPECT_NE(rt::Files::Read(game->Folder() + "/save/player2.dat").value(), saved);
}

TEST_F(Flags, RangesOfAValueGrowWider) {
    // The width grows by one from stage to stage: with a step of 10, 7 has width 1, 25 has 2, 31
    // has 3 and 99 has 4. With a step of 1 the ranges run 0 to 1, 1 to 3 and 3 to 6, so 5 gives 3
    // to 6. Negative values share one empty range, and from the maximum on the range is open up to
    // 10000.
    const std::tuple<int, int, int, std::pair<int, int>> cases[] = {
        {-5, 10, 100, {0, 0}},    {0, 10, 100, {0, 1}},
        {7, 10, 100, {7, 8}},     {10, 10, 100, {10, 11}},
        {25, 10, 100, {24, 26}},  {31, 10, 100, {30, 33}},
        {99, 10, 100, {96, 100}}, {100, 10, 100, {100, 10000}},
        {5, 0, 100, {3, 6}},   // a step of 0 counts as 1
    };
    for (const auto& [value, step, most, range] : cases)
        EXPECT_EQ(ABTest::GetRangeValue(value, step, most), range) << value;
}

}   // namespace
