/*
 * Drives the store, the medal shop and the buttons that pay with a video through their real
 * windows, with scripted billing and advert answers. A purchase goes from a pressed button to the
 * billing answer, then to delivery and, for goods that are used up, to consumption; the tests
 * interrupt this path at each stage and check that nothing is lost or delivered twice. Tickets are
 * the usual measure: a Store test starts with 5, the first pack brings 10 and the second 30.
 * Answers that are due after 600 seconds stay open until a test steps past them.
 */
#include <gmock/gmock.h>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/career/WindowID.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/OfferTables.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "game/shop/medals/ShopView.h"
#include "game/shop/store/IAPManager.h"
#include "game/shop/store/IAPResult.h"
#include "game/shop/store/ShowIAPItem.h"
#include "game/shop/store/Win_Store.h"
#include "game/shop/video/RewardWithVideo.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "runtime/services/PlayScript.h"
#include "tests/game/match/controller/ControlledMatch.h"
#include "tests/game/net/FullDisk.h"
#include "tests/game/shop/ShopGame.h"
#include "tools/common/OwnContent.h"

namespace WindowID = Common::WindowID;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* secondPack = "List/Content/Packs/Pack2/Buy";

// A new fixture, and with it a new game, is built for each TEST_F, so no purchase carries over
// from one test to the next.
class Store : public testing::Test, public ShopGame {
protected:
    Store()
        : ShopGame(ServedFlags{{"iap_send_to_firebase", "true"},
                               {"iap_subscription_level", "19"},
                               {"iap_starter_pack_level", "19"}}) {
        StartAdverts(*this);
        // The starting count behind the sums below, for instance 5 + 30 = 35 after the second
        // pack.
        RewindCoinData::SetCount(5);
    }
    void Buy(std::string_view button, const std::string& answers) {
        // The answer must be scripted before the press, which sends the request. The wait takes in
        // immediate answers and leaves those with a long delay open.
        Script("billing.pay: " + answers);
        Press(button);
        Wait(0.6);
    }
    void Dismiss() {
        Wait(0.6);   // a quicker tap would still be meant for what lay there before
        Press("Sheet/Yes");
        Wait(0.4);
    }
    // The buy button of the second pack stands for the whole window: it is blocked while a payment
    // is awaited.
    static bool TakesInput() { return Node(secondPack).Get<rt::Button>()->IsInteractable(); }
    void AnswerSheet(const char* button) {
        // A failed ASSERT leaves only this helper, not the test that called it, but it keeps the
        // next line from using a missing sheet.
        ASSERT_TRUE(StandInSheet::Shown());
        Click(StandInSheet::Shown()->Owner().Find(button)->Path());
        Wait(0.4);
    }
};

}   // namespace

TEST_F(Store, DeliversOnlyThePackThatWasAskedFor) {
    Open(WindowID::Win_Store, true);
    // The answer names the other pack. Nothing may be delivered for it, yet the window must take
    // input again.
    Buy(secondPack, "paid id=skip_ticket_1 token=secret1");
    EXPECT_EQ(RewindCoinData::Count(), 5);
    EXPECT_TRUE(TakesInput());

    // The same order is answered twice, the second time a little later. Only one delivery may
    // follow: 5 + 30 = 35.
    Buy(secondPack,
        "paid id=skip_ticket_2 token=secret2; paid id=skip_ticket_2 token=secret2 after 0.2 worker");
    EXPECT_EQ(RewindCoinData::Count(), 35);
    EXPECT_THAT(Events("skip_ticket_2"),
                ElementsAre("shop_click id=skip_ticket_2", "shop_click id=skip_ticket_2",
                            "iap id=skip_ticket_2", "skip_ticket_2 value=599"));
    EXPECT_EQ(Asked("billing.consume").size(), 1u);

    // What the store still holds: the other pack is delivered now, and neither of them twice.
    Script(
        "billing.owned: owned id=skip_ticket_1 token=\"secret;1\"; owned id=skip_ticket_2 token=secret2; "
        "done");
    // The first query adds the 10 tickets of the other pack, 35 + 10 = 45. The second gets the
    // same orders again and must change nothing.
    for (int query = 0; query < 2; ++query) {
        IAPManager::Instance().CheckUnconsumedOrder();
        Wait(0.1);
        EXPECT_EQ(RewindCoinData::Count(), 45);
    }
    EXPECT_EQ(Log().Count("secret"), 0);
    // Goes through the whole call list and not just the part since Forget, so a purchase token
    // that leaked at any point of this test would be found.
    for (const auto& call : rt::ServiceScript::Calls())
        EXPECT_EQ(call.details.find("secret"), std::string::npos);
}

TEST_F(Store, LetsHimGoAfterAWhileAndStillDelivers) {
    Open(WindowID::Win_Store, true);
    Buy(secondPack, "paid after 600");
    // The payment is still open, so the back key does not leave the store yet.
    PressBack();
    ASSERT_EQ(Window(), WindowID::Win_Store);
    EXPECT_FALSE(TakesInput());
    // 500 seconds pass, which is enough to free the window but too early for the answer due after
    // 600.
    Step(5, 100);
    PressBack();
    Wait(0.4);
    ASSERT_EQ(Window(), "");

    Open(WindowID::Win_InGameStore, false);
    // A second purchase while the first is still unanswered. It brings its own 10 tickets: 5 + 10
    // = 15.
    Buy("List/Content/Packs/Pack1/Buy", "paid");
    EXPECT_EQ(RewindCoinData::Count(), 15);
    // Now the 600 seconds are over, and the first pack arrives although its window is long closed:
    // 15 + 30 = 45.
    Step(2, 100);
    EXPECT_EQ(RewindCoinData::Count(), 45);
}

TEST_F(Store, AnOrderStaysOwnedUntilTheDiskHasWhatItBrought) {
    ExpectError("SafeWriteFile failed");
    Open(WindowID::Win_Store, true);
    {
        // The disk is full only within this block. The tickets are given in memory, but the order
        // must not be consumed, because a consumed order could not be recovered if the save were
        // lost.
        const FullDisk full;
        Buy(secondPack, "paid token=a");
    }
    EXPECT_EQ(RewindCoinData::Count(), 35);
    EXPECT_THAT(Asked("billing.consume"), IsEmpty());

    Windows().CloseAllWindow(false);
    Script("billing.owned: owned id=skip_ticket_2 token=a; done");
    // Opening the store asks for owned orders by itself. The known token brings no second
    // delivery; the order is only consumed now that saving works.
    Open(WindowID::Win_Store, true);
    EXPECT_EQ(RewindCoinData::Count(), 35);
    EXPECT_EQ(Asked("billing.consume").size(), 1u);
}

TEST_F(Store, WhatIsPaidAtACounterComesWhenItIsPaid) {
    Open(WindowID::Win_Store, true);
    // With state=4 the order exists but is not paid. The window is free at once, and the tickets
    // wait for the second answer with the same token.
    Buy(secondPack, "paid token=a state=4; paid token=a after 600");
    EXPECT_TRUE(TakesInput());
    EXPECT_EQ(RewindCoinData::Count(), 5);
    Step(7, 100);
    EXPECT_EQ(RewindCoinData::Count(), 35);
    EXPECT_EQ(Asked("billing.consume").size(), 1u);
}

TEST_F(Store, TellsOfAFailedOrForgedPayment) {
    Open(WindowID::Win_Store, true);
    // Announced before the loop, because the forged signature in the second round logs this error.
    ExpectError("has not signed");
    for (const auto& [answer, words] : {std::pair{"failed text=declined", "failed to purchase:declined"},
                                        {"paid signature=AAAA", "failed to purchase:bad signature"}}) {
        Buy(secondPack, answer);
        EXPECT_EQ(Says("Sheet/Words"), words);
        Dismiss();
        EXPECT_TRUE(TakesInput());
    }
    EXPECT_EQ(RewindCoinData::Count(), 5);
}

TEST_F(Store, AsPlayedItAsksFirstAndTheSheetTakesTheBackKey) {
    // With this script a payment is put to the player on a sheet instead of being answered at
    // once.
    Script(rt::playSheets);
    Open(WindowID::Win_Store, false);
    Picture("store_offers");
    Windows().CloseAllWindow(false);
    Open(WindowID::Win_Store, true);
    Picture("store_tickets");
    EXPECT_EQ(Says(secondPack), "Free");

    Press(secondPack);
    Wait(0.3);
    Picture("store_question");
    EXPECT_EQ(TextOf(StandInSheet::Shown()->Owner().Path() + "/Sheet/Title"), "Tickets: 30");
    // The back key belongs to the sheet on top: it ends the question without a purchase and leaves
    // the store open beneath.
    PressBack();
    Wait(0.3);
    EXPECT_FALSE(StandInSheet::Shown());
    ASSERT_EQ(Window(), WindowID::Win_Store);
    EXPECT_EQ(RewindCoinData::Count(), 5);

    Press(secondPack);
    Wait(0.3);
    AnswerSheet("Sheet/Yes");
    EXPECT_EQ(RewindCoinData::Count(), 35);
    Dismiss();

    Press("List/Content/Free/Video");
    Wait(0.6);
    Picture("store_video");
    // Back and Close are pressed while the video is up. The player must still be in the store
    // afterwards and have his ticket, 35 + 1 = 36.
    PressBack();
    Press("Close");
    Wait(1);
    ASSERT_EQ(Window(), WindowID::Win_Store);
    EXPECT_EQ(Says("Head/Tickets"), "36");
    EXPECT_FALSE(Shows("List/Content/Free/Video"));
    Picture("store_countdown");
    // 603 seconds, after which the countdown is over and the next free video is offered.
    Step(3, 201);
    EXPECT_TRUE(Shows("List/Content/Free/Video"));
}

TEST_F(Store, OffersEndTheAdvertsForGood) {
    Open(WindowID::Win_Store, false);
    Buy("List/Content/Starter/Buy", "paid");
    Dismiss();
    // The starter pack brings 20 tickets. It also ends the adverts, so the separate offer for that
    // disappears together with it.
    EXPECT_EQ(RewindCoinData::Count(), 25);
    EXPECT_FALSE(AdsManager::EnableAD());
    EXPECT_FALSE(Shows("List/Content/Starter") || Shows("List/Content/NoAds"));

    Press("List/Content/Member/Open");
    Wait(0.4);
    Picture("store_subscription");
    Buy("Page/Bottom/Join", "paid");
    Dismiss();
    // The subscription adds 3 tickets to the 25.
    EXPECT_EQ(RewindCoinData::Count(), 28);
    EXPECT_FALSE(Shows("List/Content/Member"));
    // An empty list would let the loop below pass without checking anything.
    ASSERT_THAT(TourChestManager::Instance().VIPAvatars, testing::Not(IsEmpty()));
    for (const int id : TourChestManager::Instance().VIPAvatars)
        EXPECT_TRUE(AvatarManager::Instance().IsItemUnLocked(id, false));
    // Both purchases last, so they stay owned and are not consumed as ticket packs are.
    EXPECT_THAT(Asked("billing.consume"), IsEmpty());
}

TEST_F(Store, AnOfferThatWasPaidAndNeverAnsweredComesOnce) {
    Open(WindowID::Win_Store, false);
    // The window closes before the answer comes, so the order is first heard of through the query
    // for owned orders.
    Buy("List/Content/Starter/Buy", "paid token=a after 600");
    Windows().CloseAllWindow(false);
    Script(
        "billing.owned: owned id=start_package_1 token=a; owned id=no_ads_3 token=b; "
        "owned id=subscription_weekly token=c state=4; done");
    // Two queries stand for two starts of the game. The 20 tickets come with the first, and the
    // count stays at 25.
    for (int start = 0; start < 2; ++start) {
        IAPManager::Instance().CheckUnconsumedOrder();
        Wait(0.1);
        EXPECT_EQ(RewindCoinData::Count(), 25);
    }
    // The late answer carries the token that the query has already delivered, so it must add
    // nothing.
    Step(7, 100);   // now the answer comes
    EXPECT_EQ(RewindCoinData::Count(), 25);
    EXPECT_EQ(LocalIntSave::GetInt(Srv::remove_ad), 1);
    EXPECT_EQ(LocalIntSave::GetInt(Srv::subscription), 0);   // not paid yet
    EXPECT_THAT(Asked("billing.consume"), IsEmpty());
}

TEST_F(Store, AVideoFillsUpEnergy) {
    Open(WindowID::Win_BuyEnergy);
    Press("Sheet/Video");
    Wait(2);
    EXPECT_THAT(Events("energy_add"), ElementsAre("energy_add video=4"));
    // The window closes by itself once the energy has been given.
    EXPECT_EQ(Window(), "");
}

TEST_F(Store, ReadsPricesWithoutTheirCurrencyCodes) {
    IAPResult& receiver = *Find("IAPListener").Get<IAPResult>();
    // Entries are divided by semicolons, and the one without a colon is skipped without losing
    // those after it. The subscription has a trial at 0.00, which is shown as Free.
    receiver.GetSkuDetails(
        "Successed;a:US$0.99;broken;b:0,99 "
        "EUR;c:|€0,99;subscription_weekly:subscription-weekly-offer#trial#US$0.00|$2");
    const IAPManager& store = IAPManager::Instance();
    for (const auto& [id, price] :
         {std::pair{"a", "$0.99"}, {"b", "0,99 E"}, {"c", "€0,99"}, {"subscription_weekly", "Free"}})
        EXPECT_EQ(store.GetLocalPriceByProductID(id), price);
    EXPECT_TRUE(store.CanDiscountVIP);
    // Answers that break off early. There is nothing to compare; both receivers only have to get
    // through them.
    for (const char* cut : {"", "Success", "Success;a", "Failed"}) {
        receiver.GooglePayResultMessgae(cut);
        receiver.QueryPurchasesedResult(cut);
    }
}

TEST_F(Store, TheOfferOfATicketLearnsFromTheAnswer) {
    for (int declined = 0; declined < 2; ++declined) {
        Open(WindowID::Win_VideoSkipTicket);
        Wait(0.6);
        Press("Sheet/No");
        Wait(0.4);
    }
    // Two refusals raise the saved preference; accepting the offer further down brings it back to
    // 1.
    EXPECT_EQ(EasySave::GetString("video_skip_ticket_preference", ""), "1.3");

    // Without tickets and with this interval saved, the window offers the videos. Both values must
    // be set before it opens.
    RewindCoinData::SetCount(0);
    EasySave::SetInt("video_level_interval", 15);
    Open(WindowID::Win_VideoSkipTicket);
    Picture("store_ticket_offer");
    Press("Sheet/Two");
    Wait(2);
    EXPECT_EQ(RewindCoinData::Count(), 2);
    EXPECT_EQ(EasySave::GetString("video_skip_ticket_preference", ""), "1");
}

TEST_F(Store, ARewindThatIsNotFreeWaitsForItsVideo) {
    RewindCoinData::SetCount(0);
    // The first video closes without being earned, the second one is earned.
    Script("ads.rewarded.show: opened; closed after 5\nads.rewarded.show: opened; earned; closed after 5");
    int rewinds = 0, declines = 0;
    const auto offer = Open<Win_UseEnergy>(WindowID::Win_RewindConfirmSimple);
    offer->InitWindow(false, {nullptr, [&] { ++declines; }},
                      {nullptr, [&](Win_UseEnergy::RewindType) { ++rewinds; }}, 0);
    Wait(0.1);
    Picture("store_rewind");
    // `paid` is the number of rewinds expected after each round: none for the unearned video, one
    // for the earned. The wait covers the five seconds until the closing.
    for (const int paid : {0, 1}) {
        Press("Sheet/Rewind");
        Wait(6.2);
        EXPECT_EQ(rewinds, paid);
    }
    // A video that was not earned is no refusal: the offer stays open for another try.
    EXPECT_EQ(declines, 0);
}

TEST_F(Store, TheMedalShopDeliversPackagesVideosAndOldOrders) {
    // Taken before anything is bought, so the sums below do not depend on what the player starts
    // with.
    const int medals = ShopData::Instance().Medal,
              mates = ItemManager::Instance().Quantity(ItemManager::ItemID::TargetMate);
    Open(WindowID::Win_Shop);
    Press("Shop/List/Content/Video/Watch");
    Wait(1.6);
    EXPECT_EQ(Says("Head/Medals"), std::to_string(medals + 30));
    Picture("store_medals_short");
    Press("Shop/More");
    Wait(0.2);
    Picture("store_medals");

    const rt::Object& package = Node("Shop/List/Content").Child(1);
    EXPECT_EQ(package.Find("Text2")->Get<rt::UiText>()->Text(), "1H");
    EXPECT_FALSE(package.Find("Icon3")->IsActive());
    Script("billing.pay: paid");
    Click(package.Find("Buy")->Path());
    Wait(0.6);
    Picture("store_bought");
    EXPECT_EQ(Says("Sheet/Item2"), "1H");
    EXPECT_EQ(ItemManager::Instance().Quantity(ItemManager::ItemID::TargetMate), mates + 3);
    Dismiss();

    // From here only the consumption of old orders is counted, not that of the package just
    // bought.
    Forget();
    Script(
        "billing.owned: owned id=unheard_of token=a; owned id=medals_2 token=b; owned id=medals_3 token=c "
        "state=4; done");
    // Switching the page on asks for owned orders. Of the three, the unknown one and the unpaid
    // one are left alone, and only one is consumed.
    Node("Shop").Get<ShopView>()->OnSwitchOn();
    Wait(1.2);
    EXPECT_EQ(ShopData::Instance().Medal, medals + 30 + 100 + 500);
    EXPECT_EQ(Asked("billing.consume").size(), 1u);
}

TEST(RemoveAdOffer, RunsOnceForItsTimeAndIsBoughtInItsWindow) {
    // Declared before the game, so the changed content folder outlives it.
    const OwnContent content(BUILD_DIR "/content");
    content.Replace("Assets/GameData/excels/iapConfig/iap_removead_plan6.csv",
                    "progress,button,seconds,popup\n5,3,3600,1\n20,4,60,0\n");
    WindowsGame game(20, {.width = 547, .height = 972, .content = content.folder});
    StartAdverts(game);
    LocalDataBase::SetTourChestProgress(19);   // he has opened them all
    SceneHelper::SwitchToMainMenu();
    ASSERT_TRUE(game.Reach("Tour/Edges/Right/No adverts 3"));
    const int end = EasySave::GetInt("removead_limit", 0);
    // Hiding and showing the column makes it choose its offer again, as a return to the page
    // would.
    const auto showAgain = [&] {
        game.Find("Tour/Edges/Right").SetActive(false);
        game.Find("Tour").Find("Edges/Right")->SetActive(true);
    };
    // 3000 of the 3600 seconds have passed. The offer is still there, and showing it again must
    // not move its end; 700 seconds more take it past the limit.
    game.Step(1, 3000);
    showAgain();
    EXPECT_EQ(ShowIAPItem::ButtonId(), 3);
    EXPECT_EQ(EasySave::GetInt("removead_limit", 0), end);
    game.Step(1, 700);
    showAgain();
    EXPECT_EQ(ShowIAPItem::ButtonId(), 0);

    // At match 20 the second row did not apply yet; past it, button 4 takes over.
    GameProgress::SetProgress(21);
    showAgain();
    ASSERT_EQ(ShowIAPItem::ButtonId(), 4);
    game.Windows().CloseAllWindow(false);
    game.Open(WindowID::Win_RemoveADNew, 4);
    game.Picture("store_remove_ads");
    game.Script("billing.pay: paid");
    game.Press("Sheet/Buy4");
    game.Wait(1);
    EXPECT_FALSE(AdsManager::EnableAD());
    EXPECT_FALSE(rt::Object::FindInScenes("Tour/Edges/Right/No adverts 4"));
}

TEST(VideoInMatch, AnInterstitialComesAfterAMatchThatWasLeft) {
    ControlledMatch game({.scene = 25}, "season_award_mode=0");
    game.Script("ads.interstitial.load: loaded");
    ASSERT_TRUE(game.ReachDecision());
    game.Wait(2);
    LocalDataBase::SetTourChestProgress(24);
    // Sets the credit directly, so that leaving the match is enough for an interstitial without
    // earlier requests.
    AdsManager::Instance().InterstitialFrequencyAccumulator = 1;
    game.PressBack();
    ASSERT_TRUE(game.ReachWindow(WindowID::Win_InGameSettingSimple));
    game.Press(WindowID::Win_InGameSettingSimple, "Leave");
    ASSERT_TRUE(game.Reach("Tour"));
    game.Wait(2);
    EXPECT_EQ(game.Log().Count("Interstitial_open-position-level_quit"), 1);
    // The key is gone again, so the advert has not only opened but also ended.
    EXPECT_FALSE(EasySave::HasInt("iv_time"));
}

TEST(VideoInMatch, AWonMatchCanBeMadeToAskForOneBeforeItsReplay) {
    ShopGame game(ServedFlags{{"replay_video", "true"}});
    StartAdverts(game);
    PZ::SeasonAwardManager::InitSeasonAward(1);
    ASSERT_TRUE(PZ::GameDataEffective::SetupForSeason(12));
    int starts = 0;
    const auto poster = game.Open<Win_MatchInfo>(WindowID::Win_MatchInfoSimple1);
    poster->OnStartMatch.Add({nullptr, [&] { ++starts; }});
    game.Click(poster->Owner().GetBelow<RewardWithVideo>()->Owner().Path());
    // One second after the click the video is still running and the match has not started; after
    // the next second it has started exactly once.
    for (const int begun : {0, 1}) {
        game.Wait(1);
        EXPECT_EQ(starts, begun);
    }
}

TEST(VideoInMatch, ABuffComesAfterItsVideoOrAtOnceForATicket) {
    for (const int tickets : {0, 1}) {
        SCOPED_TRACE(tickets);
        PlayedMatch game({.scene = 31}, {.width = 547, .height = 972});
        ASSERT_TRUE(game.ReachDecision());
        game.Script(rt::playSheets);
        RewindCoinData::SetCount(tickets);
        rt::Object& button = *PZ::GameView::Current()->Owner().FindBelow("Video2");
        // Switched on by hand, so the test does not depend on the match offering the button.
        button.SetActive(true);
        game.Wait(0.1);
        game.Picture(rt::Format("match_video{0}", tickets));
        const auto isCharged = [&] {
            return game.Match().ballDestInput->BuffType == PZ::BallCharge::PowerByVideo;
        };

        game.Click(button.Path());
        game.Wait(0.5);
        // With a ticket the charge is there after half a second; without one the video is still
        // running.
        EXPECT_EQ(isCharged(), tickets == 1);
        game.Wait(1.5);
        EXPECT_TRUE(isCharged());
        // Zero in both rounds: the one ticket was spent, or there was none to begin with. The
        // video count below is the reverse, 1 without a ticket and 0 with one.
        EXPECT_EQ(RewindCoinData::Count(), 0);
        EXPECT_EQ(EasySave::GetInt("rv_count", 0), 1 - tickets);
    }
}
