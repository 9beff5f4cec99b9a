/*
 * Checks the daily challenge from its saved text up to its pages on the map. The plain tests set
 * flags, save values and the clock by hand, call a rule and read the save back. The DailyChallenge
 * tests open the game through LadderGame, tap controls by name and compare coins, windows and
 * texts. Flags, save and clock are shared state that outlasts a call, so the steps within a test
 * build on one another and their order matters.
 */
#include <gmock/gmock.h>

#include "game/avatar/collection/BadgeList.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/events/daily/DailyOffer.h"
#include "game/events/daily/Win_DailyChallengeCalendar.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/daily/DailyChallengeSave.h"
#include "game/level/CareerRewards.h"
#include "game/match/controller/GameView.h"
#include "game/net/web/BattleServer.h"
#include "game/remoteconfig/DailyFlags.h"
#include "server/host/Host.h"
#include "tests/game/events/LadderGame.h"
#include "tests/game/gamedata/CareerGame.h"
#include "tests/game/shop/Adverts.h"
#include "tools/common/wire/TestWire.h"

namespace {

using namespace std::chrono_literals;
namespace WindowID = Common::WindowID;
using PZ::ABTest;

std::string MonthText() {
    return EasySave::GetString("daily_challenge_save_monthly", "");
}

// Text entries count from 1 within the current month, while the vector counts from the calendar's
// first day. The saved index joins the two: entry n is day index + n - 1.
TEST(DailyResults, BeginAnewWithTheMonthAndReadBackEqual) {
    CareerGame game;
    // Forty scenes fix the length of the list: with the month starting at day 12, the text has to
    // end at entry 28.
    const_cast<std::vector<PZ::GameData::Scene>&>(PZ::GameData::GetDailyScenes()).resize(40);
    ABTest::SetRemoteValue("daily_challenge_calendar1", "2026-3-20,2026-5-1");
    EasySave::SetString("daily_challenge_save_monthly", "1:1-101,2:0-,");
    SetClockTo(2026y / 3 / 21);
    EXPECT_EQ(DailyResults::ReadDailyChallengeSave()[0], (DailyChallengeSave{true, {true, false, true}}));

    // Counted from 20 March, 1 April is day 12, hence the index below. Reading alone starts the
    // new month and empties the text; nothing is written in between.
    SetClockTo(2026y / 4 / 2);
    std::vector<DailyChallengeSave> days = DailyResults::ReadDailyChallengeSave();
    EXPECT_THAT(days, testing::Each(DailyChallengeSave{}));
    EXPECT_EQ(EasySave::GetInt("daily_challenge_save_index", 0), 12);
    EXPECT_EQ(MonthText(), "");

    // Day 13 is 2 April and so becomes entry 2: 13 - 12 + 1.
    days[13] = {true, {true, false, true}};
    DailyResults::WriteDailyChallengeSave(days);
    EXPECT_EQ(DailyResults::ReadDailyChallengeSave(), days);
    EXPECT_THAT(MonthText(),
                testing::AllOf(testing::StartsWith("1:0-,2:1-101,"), testing::EndsWith(",28:0-,")));
    // Fifty days would reach entry 38, but the text stops at 32, and without a closing comma.
    days.resize(50);
    DailyResults::WriteDailyChallengeSave(days);
    EXPECT_THAT(MonthText(), testing::EndsWith(",32:0-"));

    // Broken entries are passed over without spoiling their neighbours. "4:1" has no dash and
    // still counts as finished; it lands on 12 + 4 - 1 = 15.
    EasySave::SetString("daily_challenge_save_monthly", ":,x,,4:1,5:-1-");
    EXPECT_TRUE(DailyResults::ReadDailyChallengeSave()[15].Finished);
}

// DailyChallenge() is more than a question: asked under a new event id, it clears the coins and
// days of the event before. Outside the calendar it answers false and leaves the coins alone.
TEST(DailyFlags, CoinsOutlastAClosedCalendarButNotANewEvent) {
    CareerGame game({.progress = 14});
    EXPECT_FALSE(PZ::DailyFlags::DailyChallenge());   // as built in
    ABTest::SetRemoteValue("daily_challenge_level", "13");
    ABTest::SetRemoteValue("daily_challenge_event_id", "10006");
    ABTest::SetRemoteValue("daily_challenge_calendar1", "2026-6-1,2026-7-1");
    EXPECT_TRUE(PZ::DailyFlags::DailyChallenge());
    EasySave::SetInt("daily_challenge_coins", 30);
    EasySave::SetString("daily_challenge_save_monthly", "1:1-1,");

    // One date lies before the calendar, the other a year late but in the right month, so a check
    // of month and day alone would fail here.
    for (const auto elsewhen : {2026y / 5 / 3, 2027y / 6 / 3}) {
        SetClockTo(elsewhen);
        EXPECT_FALSE(PZ::DailyFlags::DailyChallenge());
        EXPECT_EQ(EasySave::GetInt("daily_challenge_coins", 0), 30);
    }

    // Hour 0 is the first moment of the new calendar. Id and calendar both change before the
    // question is asked, because asking does the clearing.
    SetClockTo(2026y / 7 / 1, 0);
    ABTest::SetRemoteValue("daily_challenge_event_id", "10007");
    ABTest::SetRemoteValue("daily_challenge_calendar1", "2026-7-1,2026-8-1");
    EXPECT_TRUE(PZ::DailyFlags::DailyChallenge());
    EXPECT_EQ(EasySave::GetInt("daily_challenge_coins", 0), 0);
    EXPECT_FALSE(DailyResults::ReadDailyChallengeSave()[0].Finished);
}

TEST(DailyFlags, TheMonthIsWholeAgainWhenAWrongClockIsPutRight) {
    CareerGame game({.progress = 14});
    // Asking is what switches the save to the event, and the answer does not matter here. The pair
    // holds collected coins, then waiting ones.
    const auto coinsIn = [](const char* event) {
        ABTest::SetRemoteValue("daily_challenge_event_id", event);
        (void)PZ::DailyFlags::DailyChallenge();
        return std::pair(EasySave::GetInt("daily_challenge_coins", 0),
                         EasySave::GetInt("daily_challenge_uncollect_coins", 0));
    };
    // Makes 10006 the current event before its coins are put in, so that they are kept under its
    // id.
    coinsIn("10006");
    EasySave::SetInt("daily_challenge_coins", 30);
    EasySave::SetInt("daily_challenge_uncollect_coins", 4);
    EasySave::SetString("daily_challenge_save_monthly", "1:1-1,");

    for (const char* elsewhen : {"10005", "100018"}) {
        EXPECT_EQ(coinsIn(elsewhen), std::pair(0, 4)) << "what was won last goes along";
        // Seven coins won under a wrong event must neither show up in the next one nor mix with
        // the 30 that come back.
        EasySave::SetInt("daily_challenge_coins", 7);
    }
    EXPECT_EQ(coinsIn("10006"), std::pair(30, 4)) << "and comes back once";
    EXPECT_EQ(MonthText(), "1:1-1,");
}

TEST(DailyFlags, ItsSplashStaysOnlyWhileItRuns) {
    CareerGame game({.progress = 33});
    ABTest::SetRemoteValue("daily_challenge_calendar1", "2026-6-1,2026-7-1");
    for (const auto& [flag, month, stays] :
         {std::tuple{"true", 6, true}, {"false", 6, false}, {"true", 7, false}}) {
        SetClockTo(2026y / month / 2);
        ABTest::SetRemoteValue("daily_challenge_splash", flag);
        // Set afresh in each round, since the refresh may have replaced it in the round before.
        rt::Settings::SetInt("splash_style", 2);
        PZ::DailyFlags::RefreshDailyChallengeSplash();
        EXPECT_EQ(rt::Settings::GetInt("splash_style", 0) == 2, stays) << flag << month;
    }
}

// The flag holds a level, a first day and an end day. With progress 9, a level of 9 is too high
// and 8 will do. An end on 1 June is already over that day, and a flag without an end loses the
// coins too.
TEST(DailyFlags, TrainingNeverOpensAndKeepsItsCoinsOnlyWithinItsCalendar) {
    CareerGame game({.progress = 9});
    struct Case {
        const char* flag;
        int coins;
    };
    for (const auto& [flag, coins] : {Case{"9,2026-5-29,2026-6-3", 0},
                                      {"8,2026-5-1,2026-6-1", 0},
                                      {"8,2026-5-29", 0},
                                      {"8,2026-5-29,2026-6-3", 5}}) {
        ABTest::SetRemoteValue("daily_training", flag);
        EasySave::SetInt("daily_training_coins", 5);
        EXPECT_FALSE(PZ::DailyFlags::DailyTraining());
        EXPECT_EQ(EasySave::GetInt("daily_training_coins", 0), coins) << flag;
    }
    // Both read the flag of the last case, so that one must stay last. From 29 May to 1 June is 3
    // days; from noon on 1 June to the start of 3 June is 1 day and 12 hours.
    EXPECT_EQ(PZ::DailyFlags::DailyTrainingProgress(), 3);
    EXPECT_EQ(PZ::DailyFlags::DailyTrainingRemain(), "1D 12H");
}

TEST(DailyOffer, IsFreeOnceThenByVideoThenTomorrow) {
    using Start = DailyOffer::Start;
    // Days count from 1 June as 0. The clock is set to `today`, `played` goes to For, and the
    // other numbers are saved, with -1 for none yet.
    struct Case {
        const char* what;
        int today, played, begun, used, videos;
        Start start;
    };
    // A start is used up when `used` equals the day played: after a win on day 3 it costs a video,
    // and on day 4 it is free again. Videos count only from then on, so 0 videos with `used` at -1
    // is still Free. A played day ahead of today means Tomorrow, even with 2 videos left.
    const Case cases[] = {
        {"the first start", 3, 3, -1, -1, 2, Start::Free},
        {"left", 3, 3, 3, -1, 2, Start::Free},
        {"won", 3, 3, 3, 3, 1, Start::ByVideo},
        {"the last video, not used yet", 3, 3, 3, -1, 0, Start::Free},
        {"no video left", 3, 3, 3, 3, 0, Start::Tomorrow},
        {"the morning after", 4, 4, 3, 3, 0, Start::Free},
        {"won, without camps", 3, 4, 3, 3, 2, Start::Tomorrow},
        {"no video left on the last day", 30, 30, 30, 30, 0, Start::Over},
        {"beyond the scenes", 33, 30, -1, -1, 2, Start::Over},
    };
    CareerGame game;
    // Running to August keeps the calendar's end out of the Over cases: days 30 and 33 are 1 and 4
    // July.
    ABTest::SetRemoteValue("daily_challenge_calendar1", "2026-6-1,2026-8-1");
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        SetClockTo(std::chrono::sys_days(2026y / 6 / 1) + std::chrono::days(one.today));
        EasySave::SetInt("daily_challenge_progress", one.begun);
        EasySave::SetInt("daily_challenge_used_start", one.used);
        EasySave::SetInt("pk_video_count", one.videos);
        EXPECT_EQ(DailyOffer::For(one.played).start, one.start);
    }
    EXPECT_TRUE(DailyOffer::For(30).isPast);   // 1 July on 4 July
    EXPECT_TRUE(DailyOffer::For(20).isPast);   // 21 June, though its day of the month is higher
}

// The host that answered last is remembered between calls. When both fail, the callback is not
// run, so three requests leave `answers` at 2.
TEST(BattleServer, TurnsToTheOtherHostAndStaysWithTheOneThatAnswers) {
    TestGame game;
    std::vector<std::string> asked;
    std::set<std::string> down{"new"};
    rt::WebClient::SendWith(
        [&](const rt::WebRequest& request, const std::function<void(rt::WebAnswer)>& done) {
            EXPECT_EQ(std::pair(request.seconds, request.redirects), std::pair(15.0, 0));
            asked.push_back(request.address.substr(0, 3));
            done({.status = down.contains(asked.back()) ? 503 : 200});
        });
    PZ::BattleServer::UseHosts({"new", "old"});
    int answers = 0;
    const auto ask = [&] {
        asked.clear();
        // This only starts the sending; the steps after it carry the request through, to the
        // second host if need be.
        rt::StartRoutine(PZ::BattleServer::Send({"/result", {}, [&](const std::string&) { ++answers; }}));
        game.Step(6);
        return asked;
    };
    EXPECT_THAT(ask(), testing::ElementsAre("new", "old"));
    EXPECT_THAT(ask(), testing::ElementsAre("old"));
    down.insert("old");
    game.ExpectError("[BattleApi] both hosts failed: /result");
    EXPECT_THAT(ask(), testing::ElementsAre("old", "new"));
    EXPECT_EQ(answers, 2);
    // Two equal hosts count as one: "old" is still down, yet it is asked a single time.
    PZ::BattleServer::UseHosts({"old", "old"});
    EXPECT_THAT(ask(), testing::ElementsAre("old"));
}

TEST(BattleServer, ReachesTheRealHostOnlyWithItsPin) {
    TestGame game;
    const server::Host host({.folder = game.Folder() + "/server", .isEmbedded = true});
    const std::string origin = rt::WebClient::Origin("https", "127.0.0.1", host.Reach().webPort);
    PZ::BattleServer::UseHosts({origin, origin});
    const auto ask = [&](std::string path, std::vector<std::pair<std::string, std::string>> form = {}) {
        std::optional<std::string> reply;
        // Counted before sending, so that the loop can tell a new failure from an earlier one. The
        // loop must not end before a reply or a failure, because the callback writes into the
        // local `reply` by reference.
        const auto failures = game.Log().Count("both hosts failed");
        rt::StartRoutine(PZ::BattleServer::Send(
            {path, {form.begin(), form.end()}, [&](const std::string& body) { reply = body; }}));
        while (!reply && game.Log().Count("both hosts failed") == failures) game.Step();
        return reply;
    };
    game.ExpectError("both hosts failed");
    // A reply is due only under the host's own pin. That pin comes last and stays set for the
    // request after the loop.
    for (const std::string& pin : {std::string(64, '0'), host.Reach().pin}) {
        rt::WebClient::Pin("127.0.0.1", pin);
        EXPECT_EQ(ask("/", {{"user_id", std::string(32, 'a')}, {"score", "3"}, {"camp", "B"}}).has_value(),
                  pin == host.Reach().pin);
    }
    EXPECT_THAT(ask("/result?date=2026-06-01"), testing::Optional(testing::HasSubstr("total_score")));
}

class DailyChallenge : public LadderGame {
protected:
    // The game's clock stands at 1 June, so with a calendar from 28 May the day in play is number
    // 4.
    void Begin(const char* camps = "2,3,0,1", const char* theme = "") {
        ReachMap({{"daily_challenge_level", "8"},
                  {"daily_challenge_event_id", "10006"},
                  {"daily_challenge_calendar1", "2026-5-28,2026-7-1"},
                  {"daily_challenge_pk", camps},
                  {"daily_challenge_pk_record", "1"},
                  {"daily_challenge_ui_plan", theme}});
    }
    void OpenPoster() {
        EasySave::SetInt("new_activity_start", 1);
        Press("Daily");
    }
};

// Waiting and collected coins add up to 17 throughout: 4 + 13, 6 + 11, 14 + 3, 17 + 0. The count
// halts at a step until its reward is taken.
TEST_F(DailyChallenge, PaysEachStepOnceAndCarriesTheRestOn) {
    Begin("2,3,0,0");
    SetCoins(false, 4, 13);   // a bag at 6, a badge at 14, the next step at 24
    OpenPoster();
    Wait(0.3);
    Picture("daily_coins");
    PressBack();   // not while it counts
    TakeChest();
    EXPECT_EQ(Coins(false), std::pair(6, 11));
    Wait(3);
    Picture("daily_badge");
    EXPECT_EQ(Coins(false), std::pair(14, 3));
    Press("Claim");
    Wait(2);
    Picture("daily_plain");
    EXPECT_EQ(Coins(false), std::pair(17, 0));
    // The bar counts from the last step: 17 - 14 = 3 of 24 - 14 = 10.
    EXPECT_EQ(Shown("Sheet/Daily/Ladder/Slider/Text"), "3/10");
    EXPECT_EQ(EasySave::GetString("daily_challenge_badge", ""), "191:2026.6.1,");
    EXPECT_TRUE(PZ::CurrentMode().DailyChallenge);

    Press("Missions");
    Picture("daily_missions");
    Press("Close");
    Wait(0.8);
    Press("Close");
    // The mode lasts while the poster is open. Closing it has to give match 9 back, or the next
    // match would be set up as a daily one.
    EXPECT_FALSE(PZ::CurrentMode().DailyChallenge);
    EXPECT_EQ(PZ::CurrentMode().MatchSceneId, 9);
}

TEST_F(DailyChallenge, CardsThatCannotOpenYetAreShownAndKept) {
    ReachMap({{"daily_challenge_level", "8"},
              {"daily_challenge_event_id", "10006"},
              {"daily_challenge_calendar1", "2026-5-28,2026-7-1"}});
    // With the album active, the step at 6 pays cards instead of a bag.
    BeginAlbum();
    // While this answers true the pack cannot open. It waits in PendingBags, and the count runs on
    // to 4 + 3 = 7.
    CareerRewards::Now().cards.isPlaying = [] { return true; };
    SetCoins(false, 4, 3);   // cards at 6
    OpenPoster();
    Picture("daily_cards");
    Wait(4);
    Picture("daily_cards_won");
    EXPECT_EQ(Shown("Sheet/Daily/Badge/Title"), "New cards");
    Press("Claim");
    Wait(2);
    EXPECT_EQ(Coins(false), std::pair(7, 0));
    EXPECT_EQ(CardCollectionSave::PendingBags().size(), 1u);
    Press("Missions");
    Picture("daily_cards_missions");
}

TEST_F(DailyChallenge, TheLastBagCanBeEarnedAgain) {
    Begin();
    SetCoins(false, 100, 5);   // it lies at 104, the step before it at 84
    OpenPoster();
    TakeChest();
    Wait(2);
    // Paying the last bag sets the count back to the step before it: of 105 coins, 104 reach the
    // bag, the count returns to 84, and the coin left over makes 85.
    EXPECT_EQ(Coins(false), std::pair(85, 0));
}

TEST_F(DailyChallenge, TellsItsEndOnceAndLeavesTheMap) {
    Begin();
    EasySave::SetInt("new_activity_start", 1);
    // The end day no longer belongs to the calendar, so the end is due on 1 July itself.
    SetClockTo(2026y / 7 / 1);
    const auto returnToMap = [this] {
        Press("Locker");
        Press("Close");
    };
    returnToMap();
    ASSERT_TRUE(WaitUntil([] { return robot::WindowName() == "NewActivity1"; }));
    Wait(1);
    Picture("daily_end");
    Press("Go");
    EXPECT_EQ(robot::WindowName(), "");

    returnToMap();
    Wait(5);
    EXPECT_NE(robot::WindowName(), "NewActivity1");
    // A window over the map could hide the button and let the check below pass for the wrong
    // reason.
    Common::ViewManager::Instance().CloseAllWindow(false);
    Wait(1);
    EXPECT_EQ(std::ranges::count(robot::Pressables(), "Daily", &robot::Pressable::name), 0);
}

TEST_F(DailyChallenge, OnlyAWinUsesUpAStart) {
    Begin("2,3,0,1", "Thanksgiving2026");
    StartAdverts(*this);
    Press("Daily 3");
    Picture("daily_themed");
    Press("Go");
    Press("Play");
    Press("Close");
    // Looking at the camps and closing them begins nothing, so the value is still missing.
    EXPECT_EQ(EasySave::GetInt("daily_challenge_progress", -1), -1);
    // Read while camp B is still the opponent; choosing it must turn the sides round.
    const PZ::GameData::Club* campB = PZ::GameDataEffective::Now().OppoClub;

    Press("Play");
    Press("CampB");
    Press("Choose");
    ASSERT_TRUE(WaitUntil([] { return robot::SceneNames().ends_with("InGame"); }));
    EXPECT_TRUE(PZ::CurrentMode().DailyChallenge);
    EXPECT_EQ(PZ::GameDataEffective::Now().MyClub, campB);

    using Start = DailyOffer::Start;
    const auto offer = [] { return DailyOffer::For(4); };
    // Paying takes one video off and makes the start free again, which is why the second round
    // begins with 1 left.
    for (const int videosLeft : {2, 1}) {
        EXPECT_EQ(offer().start, Start::Free) << "he may leave now";
        EXPECT_EQ(offer().videosLeft, videosLeft);
        PZ::GameView::Current()->OnGameWin(1, 1);
        EXPECT_EQ(offer().start, Start::ByVideo);
        offer().PayByVideo();
    }
}

TEST_F(DailyChallenge, SuggestsTheSameSideWheneverHeLooks) {
    Begin();
    std::set<bool> sides;
    // If the side were tossed at each look, eight looks would still agree in 2 of 256 runs, so
    // fewer looks would prove less.
    for (int look = 0; look < 8; ++look) {
        OpenPoster();
        Press("Play");
        sides.insert(InWindow("Sheet/Camps/CampB").Get<rt::Toggle>()->IsOn());
        Common::ViewManager::Instance().CloseAllWindow(false);
        Wait(0.5);
    }
    EXPECT_EQ(sides.size(), 1u);
}

TEST_F(DailyChallenge, ResultsStandOnTheirOwnDaysAlsoWhenOneIsMissing) {
    Begin();
    PZ::Utils::Camps() = {.CampAScore = 1204, .CampBScore = 377, .PreviousWinner = 1, .PreviousScore = 9};
    // The second number is the score shown. 30 April lies before the calendar and gets no row; 29
    // May has no result and is left out, without moving the later ones to a wrong date.
    PZ::Utils::Camps().PreviousPKResult = {{2026y / 4 / 30, {0, 5}},
                                           {2026y / 5 / 28, {0, 70}},
                                           {2026y / 5 / 30, {1, 0}},
                                           {2026y / 5 / 31, {1, 9}}};
    OpenPoster();
    Picture("daily_camps");
    Press("previous");
    Wait(0.5);
    Picture("daily_results");
    std::vector<std::string> rows;
    for (const rt::Object* row : InWindow("Sheet/List/Viewport/Content").Children())
        if (row->IsActive())
            rows.push_back(row->Find("date")->Get<rt::UiText>()->Text() + " " +
                           row->Find("score")->Get<rt::UiText>()->Text());
    EXPECT_THAT(rows, testing::ElementsAre("5/28 70", "5/30 0", "5/31 9", "6/1 ???", "6/2 ???"));

    Common::ViewManager::Instance().OpenWindow(WindowID::Win_PKShare);
    Wait(0.5);
    Picture("daily_share");
    // Camp A's share of all points: 1204 of 1581, about 0.76.
    EXPECT_FLOAT_EQ(InWindow("Card/bg/Slider").Get<rt::Slider>()->Value(), 1204.f / (1204 + 377));
}

TEST_F(DailyChallenge, OpensWhileTheCampServiceIsSilent) {
    TestWire wire;
    Begin();
    wire.Silence(100);
    ExpectError("[BattleApi] both hosts failed");
    PZ::Utils::AddFactionScore("A", 3);
    OpenPoster();
    // Two tries of 15 seconds each can take 30, so the default wait is not relied on.
    ASSERT_TRUE(WaitUntil([this] { return Log().Count("both hosts failed") > 0; }, 40));
    Press("Play");
    EXPECT_EQ(robot::WindowName(), "ChooseMatchSide1");
}

TEST_F(DailyChallenge, ItsCalendarChoosesTheFirstDayNotWonAndPaysOneStep) {
    Begin();
    SetClockTo(2026y / 6 / 10);
    std::vector<DailyChallengeSave> days = DailyResults::ReadDailyChallengeSave();
    days[4].Finished = days[5].Finished = true;   // 1 and 2 June
    DailyResults::WriteDailyChallengeSave(days);
    SetCoins(false, 6, 10);
    const auto* window = Common::ViewManager::Instance().OpenWindow<Win_DailyChallengeCalendar>(
        WindowID::Win_DailyChallengeCalendar);
    Wait(0.5);
    Picture("daily_calendar");
    // Day 6 is 3 June. Days 0 to 3 are not won either, but they lie in May and the choice stays
    // within the month.
    EXPECT_EQ(window->ChosenDay(), 6);
    Press("Day9");
    Press("Day10");   // today is not won yet
    // Day 12 is 9 June; the tap on the 10th, which would be 13, changed nothing.
    EXPECT_EQ(window->ChosenDay(), 12);

    Press("Step2");
    // The step at 14 takes 8 of the 10 waiting coins. The other 2 stay, since a tap pays a single
    // step.
    EXPECT_EQ(Coins(false), std::pair(14, 2));
    EXPECT_EQ(BadgeList::Read().size(), 1u);
}

}   // namespace
