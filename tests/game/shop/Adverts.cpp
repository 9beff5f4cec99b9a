/*
 * Runs the adverts facade against scripted outside services and checks what the player gets, what
 * is asked of the services and what is saved. A test serves its flags through ShopGame, scripts
 * the answers, starts the adverts and then moves game time by hand, because loads, shows and
 * retries finish only as frames pass. Script lines for the same operation answer successive
 * requests in order, and a last line goes on answering. Flags must be served before the start, and
 * a script before the request that it is to answer.
 */
#include <gmock/gmock.h>

#include "game/foundation/AppState.h"
#include "game/gamedata/career/OfferTables.h"
#include "game/shop/ads/StadiumAdsSwitch.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "runtime/assets/Settings.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tests/game/shop/ShopGame.h"

using PZ::ABTest;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Counts the answers of the facade.
struct AdOutcome : rt::Referable {
    bool Watch() {
        return AdsManager::Instance().WatchVideo({this, [this] { ++successes; }},
                                                 {this, [this] { ++failures; }}, VideoTunnel::number, false);
    }
    // Passes no failure callback, so `failures` tells nothing about interstitials. The return
    // value says whether the request was accepted; `successes` rises later, when the advert has
    // ended.
    bool Interstitial(float frequence, bool ignoreFrequency = false) {
        return AdsManager::Instance().ShowInterstitialAd(
            "level_win", frequence, {this, [this] { ++successes; }}, {}, ignoreFrequency);
    }
    int successes = 0, failures = 0;
};

}   // namespace

// Each row is one video from request to end. What decides is whether "earned" came before the end:
// a failure after it still pays, while an "earned" that follows the closing does not.
TEST(Video, PaysOnceAndOnlyWhenItWasEarned) {
    struct Case {
        const char* answers;
        int successes, failures;
    };
    const Case cases[] = {
        {"opened worker; earned after 0.2 worker; closed after 0.3 worker", 1, 0},
        {"opened; earned; earned; closed after 0.1; closed after 0.3", 1, 0},
        {"opened; earned; failed after 0.1", 1, 0},
        {"opened; closed after 0.1; earned after 0.4", 0, 1},
        {"opened; closed after 0.1", 0, 1},   // the late word of the one before counts for nothing
        {"failed text=broken", 0, 1},
    };
    ShopGame game;
    StartAdverts(game);
    for (const auto& [answers, successes, failures] : cases) {
        SCOPED_TRACE(answers);
        game.Script(std::string("ads.rewarded.show: ") + answers);
        AdOutcome outcome;
        ASSERT_TRUE(outcome.Watch());
        // The refused call shares the callbacks of the first, so the counts below also show that a
        // refusal calls neither of them: the first row must still end with 1 and 0.
        EXPECT_FALSE(outcome.Watch());
        // Long enough for the slowest answer and for the next video to load; otherwise the
        // ASSERT_TRUE of the next row would find nothing to show.
        game.Wait(2.5);
        EXPECT_EQ(outcome.successes, successes);
        EXPECT_EQ(outcome.failures, failures);
        EXPECT_FALSE(PZ::AppState::Instance().ShowingAd);
    }
    // Three of the six rows were earned, and only those may be counted in the save.
    EXPECT_EQ(EasySave::GetInt("rv_count", 0), 3);
    EXPECT_EQ(EasySave::GetInt("video_vurire_count", 0), 3);
}

TEST(Video, SlotsAreAskedInTurnEverMoreRarely) {
    ShopGame game(ServedFlags{{"multi_level_rv", "5|7|9"}});
    game.Script("ads.rewarded.load: failed code=3");
    game.ExpectError("Rewarded ad failed to load");
    AdsManager::Instance().Init();
    std::vector<double> times;
    for (size_t request = 1; request <= 5; ++request) {
        // Stops in the frame in which the next request goes out, so the time taken below belongs
        // to that request.
        ASSERT_TRUE(game.WaitUntil([&] { return game.Asked("ads.rewarded.load").size() == request; }));
        times.push_back(rt::Clock::GameTime());
    }
    EXPECT_THAT(game.Asked("ads.rewarded.load"),
                ElementsAre("rewarded-5", "rewarded-7", "rewarded-9", "rewarded-5", "rewarded-7"));
    // The gaps are 1.5, 2.25, 3.375 and 5.0625 seconds, each one and a half times the one before.
    // The pause keeps growing when the slots start over at the first.
    const double wanted[] = {0, 1.5, 3.75, 7.125, 12.1875};
    for (size_t place = 0; place < 5; ++place)
        EXPECT_NEAR(times[place] - times[0], wanted[place], 0.04 * place);   // a frame to answer, one to wake
}

TEST(Video, TheLastFullSlotIsShownAndThePreloaderKeepsItsBuffer) {
    {
        // The inner block ends this game before the next one is built with other flags.
        ShopGame game(ServedFlags{{"multi_level_rv", "5|7|9"}});
        StartAdverts(game);
        game.Wait(6);
        // Two loaded videos are enough: the third slot is not asked even after six seconds. The
        // show below takes the later of the two.
        EXPECT_THAT(game.Asked("ads.rewarded.load"), ElementsAre("rewarded-5", "rewarded-7"));
        AdOutcome().Watch();
        EXPECT_THAT(game.Asked("ads.rewarded.show"), ElementsAre("rewarded-7"));
    }
    ShopGame game(ServedFlags{{"ad_preloading_admob_rv", "1,3,4"}});
    StartAdverts(game);
    game.Wait(1);
    AdOutcome outcome;
    outcome.Watch();
    game.Wait(2);
    EXPECT_EQ(outcome.successes, 1);
    // Counts from the end of the constructor, so loads before and after the show are both in the
    // four.
    EXPECT_EQ(game.Asked("ads.rewarded.load").size(), 4u);
}

TEST(Interstitial, IsPacedByCreditIntervalAndPurchase) {
    ShopGame game;
    game.Script("ads.interstitial.load: loaded\nads.interstitial.show: opened; closed after 0.5");
    StartAdverts(game);
    // A reference to the live accumulator, so the later checks read its value of that moment.
    const float& credit = AdsManager::Instance().InterstitialFrequencyAccumulator;
    AdOutcome outcome;
    // At a frequence of 2 the first request is refused but remembered, and the second one is
    // shown.
    EXPECT_FALSE(outcome.Interstitial(2));
    EXPECT_TRUE(outcome.Interstitial(2));
    // The key exists while an interstitial is on the screen and is gone once it has closed.
    EXPECT_TRUE(EasySave::HasInt("iv_time"));
    ASSERT_TRUE(game.WaitUntil([&] { return outcome.successes == 1; }));
    EXPECT_FALSE(EasySave::HasInt("iv_time"));

    game.Step(10, 1);
    // Even a frequence of 1 is refused this soon after the last advert, and a request refused for
    // the interval gathers no credit for later.
    EXPECT_FALSE(outcome.Interstitial(1));
    EXPECT_EQ(credit, 0);

    LocalIntSave::SetInt(Srv::remove_ad, 1);
    game.Step(11, 1);
    game.Forget();
    // The interval is over by now, so this refusal comes from the purchase. It leaves no credit
    // and sends no event about a needed interstitial.
    EXPECT_FALSE(outcome.Interstitial(1));
    EXPECT_EQ(credit, 0);
    EXPECT_THAT(game.Events("need_interstitial"), IsEmpty());
    EXPECT_TRUE(outcome.Interstitial(1, true));
    // Still 1, because an accepted request does not call back at once.
    EXPECT_EQ(outcome.successes, 1);

    LocalIntSave::SetInt(Srv::remove_ad, 0);
    game.Step(2, 1);
    // One day in milliseconds. If the interval were measured against this clock alone, the last
    // advert would lie in the future and the request below would be refused for a day.
    rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() - 86'400'000);   // somebody sets the clock back
    game.Step(11, 1);
    EXPECT_TRUE(outcome.Interstitial(1));
}

TEST(Interstitial, IsNeverAskedForWithoutAPause) {
    ShopGame game(ServedFlags{{"ad_request_interval_r", "3,0"}});
    game.Script("ads.interstitial.load: failed code=3");
    game.ExpectError("interstitial ad failed to load");
    StartAdverts(game);
    game.Wait(20);
    // The served 0 must not turn into a request in every frame. Since each load fails, the count
    // over these twenty seconds shows the pause between retries.
    EXPECT_LE(game.Asked("ads.interstitial.load").size(), 8u);
}

TEST(Interstitial, OneThatNeverEndsSucceedsByItsOwnTimer) {
    ShopGame game;
    // The first show closes by itself, the second one opens and says nothing more.
    game.Script(
        "ads.interstitial.load: loaded\nads.interstitial.show: opened; closed after "
        "1\nads.interstitial.show: opened");
    StartAdverts(game);
    AdOutcome first, second;
    ASSERT_TRUE(first.Interstitial(1, true));
    game.Step(6, 1);
    ASSERT_TRUE(second.Interstitial(1, true));
    game.Step(9, 1);
    // After nine seconds the silent advert is still waited for; two seconds later it is taken as
    // finished, so the game goes on.
    EXPECT_EQ(second.successes, 0);
    game.Step(2, 1);
    EXPECT_EQ(first.successes, 1);
    EXPECT_EQ(second.successes, 1);
}

TEST(Interstitial, ItsFloorFallsFromWhatWasLastPaid) {
    ShopGame game(ServedFlags{{"ad_value_request_drop_factor", "1,1,0.5,0,0.2"}});
    game.Script(
        "ads.interstitial.load: loaded\nads.interstitial.load: failed code=3\n"
        "ads.interstitial.show: opened; paid micros=1234567 currency=USD worker; closed after 0.5");
    game.ExpectError("interstitial ad failed to load");
    StartAdverts(game);
    ASSERT_TRUE(AdOutcome().Interstitial(1, true));
    game.Wait(1);
    // 1234567 micros are 1.234567 dollars for one view, which makes 1,234.57 for a thousand.
    EXPECT_EQ(EasySave::GetString("ecpm_drop", ""), "1,234.57");
    EXPECT_THAT(game.Asked("ads.interstitial.load"),
                ElementsAre("interstitial-6 userGroup=default", "interstitial-6 userGroup=100_10000"));
    EXPECT_THAT(game.Events("iv_close"), ElementsAre("iv_close_earned_order v=1"));

    // 10 is 40 halved twice by the factor 0.5, and still above a fifth of 40, which is 8. One more
    // halving would give 5, so the next line expects the other price, 33.
    EXPECT_FLOAT_EQ(ABTest::GetFailedecpm(40, 33, 1, 14, 6), 10);
    EXPECT_FLOAT_EQ(ABTest::GetFailedecpm(40, 33, 1, 21, 6), 33);   // it would fall below a fifth
    // The changed text takes effect without another ParseOnNewValue.
    ABTestSave::SetString("ad_value_request_drop_factor", "1,0,0.5,1,1");
    EXPECT_NEAR(ABTest::GetFailedecpm(40, 33, 1, 7, 6), 24.74, 0.01);
}

TEST(Revenue, EventsFollowTheOrderOfTheirTables) {
    ShopGame game;
    // The earlier earnings must be saved before the payment, since the milestones below depend on
    // the sum so far.
    EasySave::SetInt("earn_newltv", 9000);
    game.Script("ads.rewarded.show: paid micros=52000 currency=USD worker; closed after 0.2");
    StartAdverts(game);
    AdOutcome().Watch();
    game.Forget();
    // Shorter than the 0.2 seconds until the closing: the events belong to the payment and do not
    // wait for the end of the video.
    game.Wait(0.15);
    EXPECT_THAT(
        game.Events(""),
        ElementsAre("admob_earned currency=USD value=0.052", "earned2_Rewarded vv=52000",
                    "troas_earned currency=USD value=0.052", "troas_earned_002 currency=USD value=0.052",
                    "troas_earned_005 currency=USD value=0.052", "AdLTV_OneDay_001", "AdLTV_OneDay_002",
                    "AdLTV_OneDay_003", "AdLTV_OneDay_005", "AdLTV_OneDay_004", "AdLTV_OneDay_006"));
    EXPECT_EQ(game.Asked("attribution.event").at(0), "q47rb2");
    // Attribution is told half of the 0.052 dollars that analytics gets.
    EXPECT_THAT(game.Asked("attribution.revenue"), ElementsAre("admob_sdk 0.026 USD"));

    // A doubtful device keeps its milestones to itself, and a small sum waits.
    rt::Settings::SetString("untrusted_trackers", "abc|xyz");
    EasySave::SetString("adjust_tracker_token", "xyz");
    game.Script(
        "ads.rewarded.show: paid micros=4000 currency=EUR; paid micros=6000 currency=USD after 0.3; closed "
        "after 0.5");
    game.Wait(1);
    game.Forget();
    AdOutcome().Watch();
    game.Wait(1);
    // The first 4000 micros are held back and told with the next 6000, which makes 10000 micros or
    // 0.01. The troas events carry a currency too, so their absence here shows that the listed
    // tracker keeps them in.
    EXPECT_THAT(game.Events("currency"),
                ElementsAre("wrong_adrevenue currency=EUR", "admob_earned currency=USD value=0.01"));
}

TEST(Revenue, CountsAreToldOnceAndOnlyOfNewPlayers) {
    ShopGame game(ServedFlags{
        {"User_arrive_progress_value", R"({"rv_count":{"2":"two"},"adsevent_lv_count_over":{"12":""}})"}});
    StartAdverts(game);
    // The entry for the third video arrives after the start. Three videos are watched below, yet
    // only the second is told.
    ABTestSave::SetString("User_arrive_progress_value",
                          R"({"rv_count":{"2":"two","3":"late"},"adsevent_lv_count_over":{"12":""}})");
    for (int video = 0; video < 3; ++video) {
        AdOutcome().Watch();
        game.Wait(2);
        // Called after every video, while its event may appear only once in the list below.
        AdsManager::RecordLimitAdsCountLog("adsevent_lv");
    }
    EXPECT_THAT(game.Events("_count"), ElementsAre("adsevent_lv_count_over_12", "rv_count_2"));
}

TEST(AdFlags, ReadWhatTheyCanOfOddTexts) {
    ShopGame game(ServedFlags{{"interstitial_daily_restrict", "0|2|3|20|4|6;3|5|x|60|8|2;9|1|1"},
                              {"admob_ump_config", "5;3;7,1.5|8,0.5;2|x|4"},
                              {"multi_level_iv", "6,1|x,2|7"},
                              {"ad_group_plans", "9,x,5,3,4,5,6,7,8"},
                              {"simple_interstitial_min_interval_with_rewarded", "1"},
                              {"iv_group_config", R"({"50-1000":"4,2","bad":"5,1","0-50":"3,1.2"})"},
                              {"progress_level_range", "1-10,bad,10-30"},
                              {"iv_frequency_factor_config", "1|2|1/4|0|0"}});
    EXPECT_EQ(ABTest::InterstitialMinInterval(), 20);
    EasySave::SetInt("interstitial_count", 9);
    // After nine interstitials the 60 of the second row replaces the 20 of the first. Neither the
    // x beside it nor the third row, which is too short, gets in the way.
    EXPECT_EQ(ABTest::InterstitialMinInterval(), 60);
    EXPECT_FLOAT_EQ(ABTest::SimpleInterstitialFrequencyForRetry(), 1.98f);
    // A day later the daily count starts anew, and the first row with its final 6 applies again.
    game.Step(1, 86400);
    EXPECT_EQ(ABTest::FreeRewindRandom(), 6);
    EXPECT_EQ(ABTest::InterstitialMinIntervalWithRewarded(), 10);

    EXPECT_THAT(ABTest::ThreeLevelIVPlans(), ElementsAre(6));
    // Must come after the check above: from here on the lists are read from admob_ump_config,
    // where the unreadable x is dropped from 2|x|4.
    ABTest::SetConsentDenied(true);
    EXPECT_THAT(ABTest::ThreeLevelIVFreqs(), ElementsAre(1.5f, 0.5f));
    EXPECT_THAT(ABTest::ThreeLevelRV(), ElementsAre(2, 4));
    // The unreadable second place becomes 1 instead of moving the others up, and what follows the
    // seventh place is cut off.
    EXPECT_THAT(ABTest::AdUnitPlan(), ElementsAre(9, 1, 5, 3, 4, 5, 6));

    // Without a saved price the entry with the unreadable range is taken; a saved 0 falls into
    // 0-50 and gives 3.
    EXPECT_EQ(ABTest::GetCurrentIVGroup()->first, 5);
    EasySave::SetInt("ecpm_last_iv", 0);
    EXPECT_EQ(ABTest::GetCurrentIVGroup()->first, 3);
    rt::Profile::Current().memoryMB = 1024;
    // The player is at match 20, which lies in the third range, so the unreadable second one keeps
    // its place in the count.
    EXPECT_EQ(ABTest::GetMemoryProgressGroup().at("userGroup"), "M2_P3");
    EXPECT_EQ(ABTest::GetMemoryKeyValueGroup().at("userGroup"), "1024_2048");
    EXPECT_NEAR(PZ::GameData::GetIVFrequencyFactor(60), 3.25, 1e-6);   // the final weighs 1.5
}

TEST(Banner, GivesWayToSlowFramesAfterElevenSeconds) {
    ShopGame game(ServedFlags{{"highlight_banner", "true"}});
    game.Script("ads.banner.load: loaded");
    StartAdverts(game);
    const auto hasFrame = [] { return rt::Object::FindInScenes("HighlightBanner") != nullptr; };
    Win_HighlightBanner::ShowBanner("enter_game");
    // 336 frames of 1/32 second are 10.5 seconds, just short of the limit. The 40 frames after the
    // check make it 11.75.
    game.Step(10 * 32 + 16, 1.0 / 32);
    EXPECT_TRUE(hasFrame());
    game.Step(40, 1.0 / 32);
    EXPECT_FALSE(hasFrame());
    EXPECT_EQ(game.Asked("ads.banner.hide").size(), 1u);

    Win_HighlightBanner::ShowBanner("quit_store");
    EXPECT_TRUE(hasFrame());
    game.Wait(13);
    EXPECT_TRUE(hasFrame());
    // One load serves both shows: the hidden banner is kept and shown again.
    EXPECT_EQ(game.Asked("ads.banner.load").size(), 1u);

    const auto gpu = rt::Gpu::Offscreen(8, 8);
    if (!gpu) return;
    gpu->isWatched = false;
    rt::Presenter presenter(*gpu);   // sees that nothing moves
    // Fifteen seconds of frames even slower than those that removed the banner above. Present
    // comes before each step so that the presenter has seen the unchanged picture.
    for (int frame = 0; frame < 15 * 30; ++frame) {
        presenter.Present();
        game.Step(1, 1.0 / 30);
    }
    EXPECT_TRUE(hasFrame()) << "a still menu is slow on purpose";
}

TEST(StadiumAds, StartOnceAndReportSmallSumsTogether) {
    ShopGame game(ServedFlags{{"ad_gadsme_plan", "1"}});
    game.Script(
        "stadium-ads.start: visible worker; impression currency=USD revenue=0.00004; impression currency=USD "
        "revenue=0.00007");
    StadiumAdsSwitch::Instance().EnableStadiumAds();
    // The second call must not start the service again, which the count of one below checks.
    StadiumAdsSwitch::Instance().EnableStadiumAds();
    game.Wait(0.2);
    EXPECT_EQ(game.Asked("stadium-ads.start", "requests=4").size(), 1u);
    // 0.00004 and 0.00007 dollars are told as one sum.
    EXPECT_THAT(game.Events("gadsme"), ElementsAre("gadsme_earned currency=USD value=0.00011"));
}
