/*
 * Plays the main menu as a player would, tapping nodes by path and reading back what the screen
 * shows, then checks what that did to the wallet, the stars, the save and the loaded scenes.
 * Fourteen tests start from a MenuGame, which already stands on the menu at the progress it is
 * given; the last three need no menu and call the star managers directly. Much of the state sits
 * in singletons such as ShopData, HeroStarManager and LocalDataBase, so several tests change it
 * there and then call ComeBack() to have the menu show it. Panels, windows and counters move in
 * game time, which is why taps are followed by waits.
 */
#include <gmock/gmock.h>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/career/WindowID.h"
#include "game/career/transfer/UI_NumberCard.h"
#include "game/foundation/GameTime.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/GameView.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/online/menu/UI_Start.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/LevelChestManager.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/TextField.h"
#include "tests/game/online/MenuGame.h"
#include "tools/robot/Books.h"
#include "tools/robot/Footballer.h"
#include "tools/robot/Player.h"

namespace {

// Asks the menu's own component, whatever the panels' positions say. The lookup is dereferenced
// directly, so the menu has to be loaded when this is called.
UI_Start::MainMenuTab ShownTab() {
    return rt::Object::FindInScenes("Menu")->Get<UI_Start>()->CurrentTab();
}

/// The first hour's endless energy is over, and so much is left.
void LeaveEnergy(int energy) {
    ShopData& wallet = ShopData::Instance();
    // The wallet counts in seconds and the clock driver in milliseconds: 1,780,000,000 becomes
    // 1,780,000,001,000, which needs 64 bits. The added second puts the clock past the end. The
    // loop then only takes energy away, so a wallet that has less already keeps it; a refused
    // UseEnergy() ends this helper but not the calling test.
    rt::ClockDriver::SetUtc((wallet.InfinitEnergyTime() + 1) * int64_t{1000});
    while (wallet.Energy() > energy) ASSERT_TRUE(wallet.UseEnergy());
}

}   // namespace

// Two things could leave a wrong panel in view: a tap during a slide, and a window that changes
// its width while panels are parked beside the screen. Both are tried, and afterwards the Back
// button is followed from the shop to Home and on to the question about leaving.
TEST(MainMenu, ShowsOnePanelAlsoWhenTabsAreTappedInTheMiddleOfASlide) {
    MenuGame game(12);
    game.ExpectError("SEND MESSSAGE:QueryReceiveEnergyMsgs");   // the tab of gifts finds no server
    // Names each panel that overlaps the middle one's place at all, in the order of the children.
    // A neighbour parked exactly one width away doesn't count: at width 1080 an offset of 1080 is
    // not below 1079, while a panel stuck at 600 is reported.
    const auto shownPanels = [&] {
        std::vector<std::string> names;
        for (const rt::Object* panel : game.Find("Menu/Safe/Tabs").Children())
            if (const rt::UiBox& box = rt::UiBox::Of(*panel);
                std::abs(box.AnchoredPosition().x) < box.Size().x - 1)
                names.push_back(panel->Name());
        return names;
    };
    // No tab has been touched yet, so a change of width alone must not bring a neighbour into
    // view.
    for (const int width : {1900, 1080}) {
        rt::Screen::SetWindow(width, 1920);
        game.Wait(0.1);
        EXPECT_THAT(shownPanels(), testing::ElementsAre("Home")) << width;
    }
    // Click() and not Press(), which would wait 0.6 seconds after each tap and let the slide end.
    for (const char* tab : {"Energy", "Team", "Home", "Energy", "Shop"})
        game.Click(std::string("Menu/Safe/Bar/Toggles/") + tab);
    // Only the slide to the last tab tapped is waited for.
    game.Wait(0.6);
    game.Picture("menu_shop");
    // The check stands before the resize, so each pass judges what the one before has left: first
    // the end of the slide, then the 1280 by 800 window. The check after the loop judges the
    // return to 1080 by 1920.
    for (const auto& [width, height] : {std::pair(1280, 800), {1080, 1920}}) {   // there only Home is as wide
        EXPECT_THAT(shownPanels(), testing::ElementsAre("Shop"));
        rt::Screen::SetWindow(width, height);
        game.Wait(0.1);
    }
    EXPECT_THAT(shownPanels(), testing::ElementsAre("Shop"));
    // The mark has to follow its toggle through the changes of width too; one unit is allowed for
    // rounding.
    EXPECT_NEAR(game.Find("Menu/Safe/Bar/Mark").Place().Position().x,
                game.Find("Menu/Safe/Bar/Toggles/Shop").Place().Position().x, 1);
    game.Press("Menu/Safe/Tabs/Shop/Shop/More");
    game.Picture("menu_shop_all");

    // The tap is refused, so the tab that was open stays the current one.
    game.Press("Menu/Safe/Bar/Toggles/Rank");   // this game has no server
    EXPECT_EQ(ShownTab(), UI_Start::ShopTab);
    // Back leads from another tab to Home first; only from there does the second Back ask about
    // leaving.
    game.PressBack();
    game.Wait(0.6);
    EXPECT_THAT(shownPanels(), testing::ElementsAre("Home"));
    game.PressBack();
    EXPECT_TRUE(game.ReachWindow("ExitGameSimple"));
}

// Some of these buttons load another scene and some open a window over the menu. One loop serves
// both, since each must show its sight and each must give the menu back after a single Back.
TEST(MainMenu, ItsButtonsLeadAwayAndBackToThePoster) {
    MenuGame game(12);
    // The first entry names std::pair and so settles the types; the bare braces after it are
    // converted to the same pair of a string and a literal.
    for (const auto& [button, sight] : {std::pair{MenuGame::Home("Season"), "GloryJourney"},
                                        {MenuGame::Home("Journey"), "GloryJourney"},
                                        {MenuGame::Home("Left/Locker"), "locker_room_new2"},
                                        {MenuGame::Home("Player"), "PlayerInfo"},
                                        {MenuGame::Home("Star bag"), "Win_ChestTip"},
                                        {"Menu/Safe/Head/Settings", "InGameSetting"}}) {
        SCOPED_TRACE(button);
        game.Click(button);
        game.Wait(3);
        game.Picture(std::string("menu_") + sight);
        // A window is compared by its name. Without one the whole list of scenes must equal the
        // sight, so this also fails if the menu is still loaded beside the new scene.
        EXPECT_EQ(robot::WindowName().empty() ? robot::SceneNames() : robot::WindowName(), sight);
        // The loader is expected to be busy exactly when a window was opened, and idle when the
        // button led to another scene.
        EXPECT_EQ(LevelTimelineLoader::Instance().IsBusy(), !robot::WindowName().empty());
        game.PressBack();
        game.Wait(2);
        // These two are ASSERTs because the next button can only be tapped on a menu with nothing
        // over it.
        ASSERT_THAT(robot::SceneNames(),
                    testing::AllOf(testing::HasSubstr("MainMenu"), testing::HasSubstr("menu_season1")));
        ASSERT_EQ(robot::WindowName(), "");
    }
}

// Progress 2 is the least a MenuGame starts with: its loop over later scenes doesn't run, so no
// offer has been signed.
TEST(MainMenu, ANewPlayerHasAJourneyToo) {
    MenuGame game(2);
    game.Click(MenuGame::Home("Journey"));
    game.Wait(3);
    game.Picture("menu_first_journey");
    EXPECT_EQ(robot::SceneNames(), "GloryJourney");
}

TEST(MainMenu, HisFirstVisitToTheShopFindsAVideo) {
    MenuGame game(2);
    game.Press("Menu/Safe/Bar/Toggles/Shop");
    game.Wait(2);
    game.Picture("menu_first_shop");
    // Read before the tap, as the reward is checked as a difference. The wait ends as soon as
    // exactly 30 medals have come, and fails after 5 seconds.
    const int medals = ShopData::Instance().Medal;
    game.Press("Menu/Safe/Tabs/Shop/Shop/List/Content/Video/Watch");
    EXPECT_TRUE(game.WaitUntil([&] { return ShopData::Instance().Medal == medals + 30; }, 5));
}

// Follows the counter from the old number of stars to the new one, then claims the bag and checks
// that the stars left over count towards the next.
TEST(MainMenu, StarsLandOneByOneAndTheirBagPaysOnce) {
    MenuGame game(12);
    // Eleven stars are owned and three of them are still to land, so the counter begins at 11 - 3
    // = 8.
    SyncIntData::SetInt(Srv::hero_star_collection, 11);
    HeroStarManager::Instance().CollectionCount = 3;
    game.ComeBack();
    const std::string count = MenuGame::Home("Star bag/Face/Locked/Count");
    // The landings are caught in time: 8 after 0.8 seconds, 9 after 1.1, and the open bag after
    // 1.3. Other waits here would miss a step.
    game.Wait(0.8);
    game.Picture("menu_stars");
    EXPECT_EQ(game.TextOf(count), "8 / 10");
    game.Wait(0.3);
    EXPECT_EQ(game.TextOf(count), "9 / 10");
    game.Wait(0.2);
    EXPECT_TRUE(game.Find(MenuGame::Home("Star bag/Face/Open")).IsActive());

    const int medals = ShopData::Instance().Medal;
    game.Press(MenuGame::Home("Star bag"));
    // The claim is tapped twice, yet the medals below may rise by 20 only once.
    for (int tap = 0; tap < 2; ++tap) {
        game.Wait(1.5);
        game.Click("Treasure/Claim");
    }
    ASSERT_TRUE(game.Reach("Menu"));
    game.Wait(0.2);
    // The bag took 10 of the 11 stars, so 1 is left, and the next bag asks for 15.
    EXPECT_EQ(game.TextOf(count), "1 / 15");
    EXPECT_EQ(ShopData::Instance().Medal, medals + 20);
}

// With many bags waiting, one tap opens all of the kind tapped and leaves the other kind alone.
// The payment has to be on the disk before the player sees any of it, and looking at it or closing
// the window must not pay again.
TEST(MainMenu, AfterMatchesInTheUsualStyleAllBagsOfAKindOpenAtOnce) {
    MenuGame game(60);
    constexpr int matchBags = 9, starBags = 15;                 // the last one lies behind the plan
    // The first 20 stars after 415 make the fifteenth bag at 435. The total of 454 is one short of
    // 455, where a sixteenth would come.
    SyncIntData::SetInt(Srv::hero_star_collection, 415 + 39);   // 20 more bring a second one
    game.ComeBack();
    // Match bags first, star bags second, both asked anew at each call.
    const auto waiting = [] {
        return std::pair(LevelChestManager::Instance().WaitingCount(),
                         HeroStarManager::Instance().WaitingBags());
    };
    // Opening the window and going back must claim nothing.
    game.Press(MenuGame::Home("Star bag"));
    game.Wait(1.5);
    game.PressBack();
    ASSERT_TRUE(game.Reach("Menu"));
    EXPECT_EQ(waiting(), std::pair(matchBags, starBags)) << "he went back";
    game.Wait(0.5);
    game.Press(MenuGame::Home("Star bag"));
    game.Wait(1.5);
    game.Picture("bags_open_all");
    EXPECT_EQ(game.TextOf("Treasure/Open all"), "Open all (15)");

    const robot::Balance before = robot::Balance::Of(PlayerSetting::setting());
    // The place of the button is kept from this one look, so the second tap lands on the same spot
    // even if the first has taken the button away.
    const auto controls = robot::Pressables();
    const auto all = std::ranges::find(controls, "Open all", &robot::Pressable::name);
    ASSERT_NE(all, controls.end());
    for (int tap = 0; tap < 2; ++tap) game.Tap(all->place);
    // The writing has to be finished before the file is read, or the comparison with the disk
    // could meet the save from before the tap.
    PlayerSetting::FinishWriting();
    const robot::Balance paid = robot::Balance::Of(PlayerSetting::setting());
    EXPECT_EQ(robot::Balance::OnDisk(PlayerSetting::Paths()), paid) << "before he has seen any of it";
    // The mark of the star bags has moved to 15 while that of the match bags is still 0.
    EXPECT_EQ(std::pair(paid.matchBagMark, paid.starBagMark), std::pair(0, starBags));
    EXPECT_EQ(waiting(), std::pair(matchBags, 0));

    ASSERT_TRUE(game.ReachWindow("BagsReward"));
    game.Wait(3);
    game.Picture("bags_opened");
    // Plates that are not active are skipped, so only the rewards shown are counted.
    std::vector<std::string> counts;
    for (const rt::Object* plate : MenuGame::Window().Find("Sheet/Row")->Children())
        if (plate->IsActive()) counts.push_back(plate->Find("Count")->Get<rt::UiText>()->Text());
    // The medals of all the bags are added up on the first plate. Items are not: each has a plate
    // of its own with "×1", so the number of such plates equals the number of items gained.
    EXPECT_EQ(counts.front(), rt::Format("+{0}", paid.medals - before.medals));
    EXPECT_EQ(std::ranges::count(counts, "×1"), paid.items - before.items);
    game.PressBack();
    ASSERT_TRUE(game.Reach("Menu"));
    // Closing the window leaves the balance as it was when the second tap had been handled.
    EXPECT_EQ(robot::Balance::Of(PlayerSetting::setting()), paid);
}

// A haircut won from a bag must be in the locker room, marked as new. One whose pieces are
// collected on the map must stay out of it, even when a first piece is already owned.
TEST(MainMenu, TheLockerRoomHasTheHaircutFromABagAndNoneThatOnlyTheMapPays) {
    MenuGame game(12);
    game.Press(MenuGame::Home("Match bag"));
    for (int tap = 0; tap < 2; ++tap) {
        game.Wait(1.5);
        game.Click("Treasure/Claim");
    }
    ASSERT_TRUE(game.Reach("Menu"));
    // The news is kept in two places: the badge on the menu's button and a mark in the settings
    // for this very item.
    EXPECT_TRUE(game.Find(MenuGame::Home("Left/Locker/notification")).IsActive());
    EXPECT_TRUE(rt::Settings::Has(AvatarManager::NewMark(3002)));

    // Takes the first hair that is still locked; at(0) throws if there is none.
    const int begun = AvatarManager::Instance().GetWholeLockedInfo(Srv::hair, false).at(0)->Id;
    LocalDataBase::AddAvatarJigsawQuantity(begun, 1, 1);   // on the map, which has the other pieces
    game.Press(MenuGame::Home("Left/Locker"));
    ASSERT_TRUE(game.Reach("Locker"));
    game.Wait(1);
    game.Picture("menu_locker");
    // The cells are named by the item's number, so finding a name tells whether the item is on
    // offer.
    const rt::Object& cells = game.Find("Locker/Floor/Items/Viewport/Content");
    EXPECT_NE(cells.Find("3002"), nullptr);
    EXPECT_EQ(cells.Find(std::to_string(begun)), nullptr);
}

// Walks through each point where a match asks for energy: at the kick-off, at a retry that uses
// the last of it, at a retry without any, and at a restart from the pause window.
TEST(MainMenu, WithoutEnergyAMatchNeitherBeginsNorBeginsAgain) {
    MenuGame game(5);
    ShopData& wallet = ShopData::Instance();
    LeaveEnergy(0);
    // Spends all but 70 medals. The refill before the kick-off and the one in the first pass take
    // 60 together, which leaves 10 and makes the refill in the second pass too dear.
    ASSERT_TRUE(wallet.UseMedal(wallet.Medal - 70, "test"));
    game.Press(MenuGame::Home("Kick off"));
    game.PressInWindow("Play");
    ASSERT_TRUE(game.ReachWindow("BuyEnergy"));
    game.Picture("menu_energy");
    game.PressInWindow("Yes");

    for (const int medalsLeft : {10, 10}) {   // the second refill is more than he can pay
        ASSERT_TRUE(game.WaitUntil(robot::Footballer::IsAsked, 30));
        // With one energy the first retry goes through and uses it up; the second, further down,
        // then has to ask for a refill.
        LeaveEnergy(1);
        PZ::GameView::Current()->LoseSomethingAndRetry();
        const rt::Object& paid = *PZ::GameView::Current()->Owner().Find("Menu/Paid");
        ASSERT_TRUE(game.WaitUntil([&] { return paid.IsActiveInScene(); }))
            << "it begins again, for the last";
        game.Picture("menu_paid_energy");
        EXPECT_EQ(wallet.Energy(), 0);
        ASSERT_TRUE(game.WaitUntil(robot::Footballer::IsAsked, 30));
        PZ::GameView::Current()->LoseSomethingAndRetry();
        ASSERT_TRUE(game.ReachWindow("BuyEnergy"));
        // Leaving the app during a match could open the pause window. Here the price is already
        // being asked, so it has to stay the window in front.
        rt::AppLife::Leave();
        game.Step();
        rt::AppLife::Return();
        game.Wait(1);
        game.PressInWindow("Close");   // no pause has opened over it
        ASSERT_TRUE(game.ReachWindow("InGameSettingSimple")) << "nothing has ended";
        game.Picture("menu_pause_with_price");
        game.PressInWindow("Restart");
        ASSERT_TRUE(game.ReachWindow("BuyEnergy"));
        game.Wait(1);   // it costs something
        game.PressInWindow("Yes");
        // In the first pass this is what the refill has left; in the second nothing was paid, so
        // the 10 medals are still there.
        EXPECT_EQ(wallet.Medal, medalsLeft);
    }
    ASSERT_TRUE(game.Reach("Menu"));
    game.Wait(1);
    // A refill that he can't pay for ends the match and brings him to the shop instead of to Home.
    EXPECT_EQ(ShownTab(), UI_Start::ShopTab);
}

// Each match given up costs one energy, whether the next attempt begins from the menu or from the
// pause window. The three passes go from 9 to 8, 7 and 6.
TEST(MainMenu, GivingAMatchUpCostsTheSameWhereverTheNextAttemptBegins) {
    MenuGame game(9);
    const ShopData& wallet = ShopData::Instance();
    LeaveEnergy(9);
    int left = 9;
    for (const char* way : {"Leave", "Restart", "Leave"}) {
        SCOPED_TRACE(way);
        // After "Restart" the next attempt is already running, so the kick-off is pressed only
        // when the menu has been reached.
        if (!PZ::GameView::Current()) {
            game.Press(MenuGame::Home("Kick off"));
            game.PressInWindow("Play");
        }
        ASSERT_TRUE(game.WaitUntil(robot::Footballer::IsAsked, 30));
        EXPECT_EQ(wallet.Energy(), left) << "beginning costs nothing";
        PZ::GameView::Current()->QuitGame();
        ASSERT_TRUE(game.ReachWindow("InGameSettingSimple"));
        // Both ways out must show their price before one of them is chosen.
        for (const char* button : {"Restart", "Leave"})
            EXPECT_TRUE(game.Find(MenuGame::Window().Path() + "/Bg/Ways/" + button + "/Cost").IsActive());
        game.Picture("menu_pause_with_prices");
        game.PressInWindow(way);
        // The count is still 9 only in the first pass, where one more question comes before he may
        // go. It too must name the cost.
        if (left == 9) {   // it was his first try
            ASSERT_TRUE(game.ReachWindow("QuitLevelConfirmSeasonAward"));
            EXPECT_TRUE(game.Find(MenuGame::Window().Path() + "/Sheet/Leave/Cost").IsActiveInScene());
            game.Picture("menu_question_with_energy");
            game.PressInWindow("Leave");
        }
        // Made a string so that the text is compared and not the address of the literal.
        if (way == std::string("Leave")) {
            ASSERT_TRUE(game.Reach("Menu"));
        }
        game.Wait(1);
        EXPECT_EQ(wallet.Energy(), --left);
    }
}

// The gift of a match is given at its first attempt and is gone at the next, until the match is
// won and another takes its place.
TEST(MainMenu, AMatchHasOneGiftHoweverOftenItBegins) {
    MenuGame game(17);
    const auto& items = ItemManager::Instance();
    // Adds up both kinds of item, so the check holds whichever of the two the gift contains.
    const auto held = [&] {
        return items.Quantity(ItemManager::ItemID::Feint) + items.Quantity(ItemManager::ItemID::ForceShoot);
    };
    // Tells whether the gift is expected. The first pass takes it and leaves without winning, so
    // the second plays the same match without one; that pass wins, and the third finds the gift of
    // the next match.
    for (const bool isNext : {true, false, true}) {
        game.Press(MenuGame::Home("Kick off"));
        game.PressInWindow("Play");
        ASSERT_TRUE(game.WaitUntil(robot::Footballer::IsAsked, 30));
        game.Wait(1);
        PZ::GameView& view = *PZ::GameView::Current();
        const int before = held();
        const rt::Object& gift = *view.Owner().Find("Items/Shelf/Slots/Chest");
        ASSERT_EQ(gift.IsActiveInScene(), isNext);
        if (isNext) game.Press(gift.Path());
        // The bool adds 1 when the gift was taken and 0 otherwise.
        EXPECT_EQ(held(), before + isNext);
        if (!isNext) view.OnGameWin(1, 1);
        view.ExitGame();
        ASSERT_TRUE(game.Reach("Menu"));
        game.Wait(1);
    }
}

// A transfer takes two steps, the club and then the shirt number. It is broken off between them to
// see that it resumes at the second, and it is then done once more within a season, where goals
// already scored have to survive.
TEST(MainMenu, ATransferGoesOnWhereItWasBrokenOffAndOnlyANewSeasonLosesItsGoals) {
    MenuGame game(20);
    // Chooses the third offer where there is a choice; a single offer is signed as it stands. A
    // failed ASSERT only leaves the lambda, and the checks after each call then report it.
    const auto sign = [&] {
        ASSERT_TRUE(game.ReachWindow("ChooseSeasonClub"));
        game.Wait(1);
        const auto offers = MenuGame::Window().AllBelow<rt::Toggle>();
        if (offers.size() > 1) game.Press(offers[2]->Owner().Path());
        game.PressInWindow("Sign");
        ASSERT_TRUE(game.ReachWindow("ChooseClubNumber"));
    };
    const auto takeNumber = [&] {
        game.Wait(2);
        const auto cards = MenuGame::Window().AllBelow<UI_NumberCard>();
        // Number serves as the condition here, so the first card whose number is not zero is
        // taken.
        const auto open = std::ranges::find_if(cards, &UI_NumberCard::Number);
        ASSERT_NE(open, cards.end());
        game.Press((*open)->Owner().Path());
        // The number is confirmed twice, with time between for the second request to appear.
        for (int step = 0; step < 2; ++step) {
            game.PressInWindow("Confirm");
            game.Wait(0.6);
        }
    };
    // Round brackets make 22 records of one goal each; braces would make the two records 22 and 1.
    LocalDataBase::SetHeroGoalRecords(std::vector(22, 1));
    GameProgress::SetProgress(21);
    game.ComeBack();
    sign();
    // Signing for the new season keeps the 20 records of the first and drops the two that lay
    // beyond them.
    EXPECT_EQ(PZ::Utils::GetSeasonHeroGoalRecordCount(1), 20);
    EXPECT_EQ(PZ::Utils::GetSeasonHeroGoalRecordCount(2), 0);
    // Breaks the transfer off after the club was signed. The club must not be asked for again.
    game.ComeBack();
    ASSERT_TRUE(game.ReachWindow("ChooseClubNumber"));
    takeNumber();
    ASSERT_TRUE(game.ReachWindow("NewSeasonPrompt"));
    game.Picture("menu_new_season");
    EXPECT_EQ(Common::ViewManager::Instance().GetWindow(Common::WindowID::Win_TransferCongratulation),
              nullptr);

    LocalDataBase::SetHeroGoalRecords(std::vector(23, 1));
    GameProgress::SetProgress(24);   // the nation calls
    game.ComeBack();
    sign();
    takeNumber();
    ASSERT_TRUE(game.Reach("Menu"));
    // All 23 records are still there, and the 3 beyond the first 20 count for season 2, as no new
    // season has begun.
    EXPECT_EQ(PZ::Utils::GetSeasonHeroGoalRecordCount(2), 3);
}

// The prompt comes by itself once a plan is in use. When it has been dismissed, the button on Home
// keeps the time left and leads to the description.
TEST(MainMenu, ABuffEventIsAnnouncedOnceAndKeepsAButton) {
    MenuGame game(12);
    BuffManager::Instance().UsePlan({{{1, {1, 4, 7}, "2026-05-01", "2026-06-04"}}});
    ASSERT_TRUE(game.ReachWindow("BuffPrompt"));
    game.PressBack();
    game.Wait(3);
    game.Picture("menu_buffs");
    // The end of the plan lies 2 days and 11 hours ahead of the clock of the test.
    EXPECT_EQ(game.TextOf(MenuGame::Home("Left/Buffs/Time")), "2D 11H");
    game.Press(MenuGame::Home("Left/Buffs"));
    EXPECT_EQ(robot::WindowName(), "BuffDescription");
}

TEST(MainMenu, AnItemOfTheClassicBoardIsAnnouncedOnce) {
    MenuGame game(10);   // it unlocks the wide aim
    // Nothing is announced while the flag still selects the other board. After it is set to
    // "false", the same progress brings the prompt at the next visit, and the visit after that is
    // quiet again.
    EXPECT_EQ(robot::WindowName(), "");
    ABTestSave::SetString("simple_bonus_item", "false");
    game.ComeBack();
    ASSERT_TRUE(game.ReachWindow("UnlockItemPrompt"));
    game.Picture("menu_new_item");
    EXPECT_EQ(game.TextOf(MenuGame::Window().Find("Sheet/Title")->Path()), "Wide aim");
    game.ComeBack();
    EXPECT_EQ(robot::WindowName(), "");
}

TEST(MainMenu, OnlyADeveloperTypesTheMatchThatBegins) {
    MenuGame game(12);
    EXPECT_FALSE(game.Find(MenuGame::Home("Kick off")).Parent()->Find("Developer")->IsActive());
    // The mark only shows after the menu is entered anew, hence the ComeBack().
    LocalDataBase::Data().set_cheated(true);
    game.ComeBack();
    // The progress stays 12, so match 4 can only come from the typed number.
    game.Find(MenuGame::Home("Developer/Match")).Get<rt::TextField>()->SetText("4");
    game.Picture("menu_developer");
    game.Press(MenuGame::Home("Kick off"));
    game.PressInWindow("Play");
    ASSERT_TRUE(game.WaitUntil(robot::Footballer::IsAsked, 30));
    EXPECT_EQ(PZ::CurrentMode().MatchSceneId, 4);
}

// Plays one match from scene 20 with a career already filled with goals, and looks for the prize
// on the way into season 2.
TEST(MainMenu, TheSeasonIsSettledAndItsPrizeShownBeforeTheTransfer) {
    // The session reads its content from this folder, so it has to be set before one is made.
    rt::Folders::SetData(BUILD_DIR "/content");
    robot::Session session({.scene = 20, .levels = {11000}, .otherStyle = true});
    robot::Player player(session);
    LocalDataBase::SetHeroGoalRecords(std::vector(20, 3));
    player.PlayCareer(1);
    EXPECT_TRUE(session.HasSeen("UI_Prize"));
    EXPECT_EQ(GameProgress::SeasonID(), 2);
}

// Checks the arithmetic of the bags without the menu. The plan names totals, while progress and
// objective are counted from the last bag claimed.
TEST(StarBags, FollowThePlanAndThenComeEveryTwentyStars) {
    OpenedGame game;   // the simple style reads no plan of its own
    game.ReachStartPage();
    HeroStarManager& stars = HeroStarManager::Instance();
    // Without a plan there is no objective, and a claim returns nothing.
    EXPECT_EQ(stars.GetCollectionObjective(), 0);
    EXPECT_FALSE(stars.ClaimReward());

    PZ::ABTest::SetRemoteValue("hero_star_plan", R"({"HeroStarConfig": [{"id": 1, "Count": 10, "medal": 5},
        {"id": 2, "Count": 25, "medal": 5}, {"id": 3, "Count": 45, "medal": 5}]})");
    // What is expected before each claim. After the bag at 10, a total of 12 gives 2 of 25 - 10 =
    // 15. After the bag at 25, a total of 50 gives 25 of 20. Behind the last entry at 45 each bag
    // takes 20 more, so 65 gives 20 of 20 and then 0 of 20.
    const struct {
        int total, progress, objective;
    } beforeClaim[] = {{12, 12, 10}, {12, 2, 15}, {50, 25, 20}, {65, 20, 20}, {65, 0, 20}};
    int claims = 0;
    for (const auto& [total, progress, objective] : beforeClaim) {
        SyncIntData::SetInt(Srv::hero_star_collection, total);
        EXPECT_EQ(std::pair(stars.GetCollectionProgress(), stars.GetCollectionObjective()),
                  std::pair(progress, objective));
        const int medals = ShopData::Instance().Medal;
        // The ids go on counting to 5 although the plan ends at 3, and the bags behind it pay the
        // same 5 medals.
        EXPECT_EQ(stars.ClaimReward().value().id, ++claims);
        EXPECT_EQ(ShopData::Instance().Medal, medals + 5);
    }
}

// A plan from outside may skip ids, fall in its counts or carry absurd amounts. Bags must still be
// claimable, and the wallet must neither lose anything nor overflow.
TEST(StarBags, BearAServedPlanWithGapsAndWildNumbers) {
    OpenedGame game;
    game.ReachStartPage();
    HeroStarManager& stars = HeroStarManager::Instance();
    PZ::ABTest::SetRemoteValue("hero_star_plan", R"({"HeroStarConfig": [
        {"id": 2, "Count": 25, "medal": -50, "energy": 2000000000, "itemFeint": 4000000000},
        {"id": 5, "Count": 20}]})");
    SyncIntData::SetInt(Srv::hero_star_collection, 27);
    EXPECT_EQ(std::pair(stars.GetCollectionProgress(), stars.GetCollectionObjective()), std::pair(27, 25));

    const int medals = ShopData::Instance().Medal;
    ASSERT_TRUE(stars.ClaimReward());
    // The negative medals are neither paid nor taken away.
    EXPECT_EQ(ShopData::Instance().Medal, medals);
    EXPECT_GT(ShopData::Instance().InfinitEnergyTime(), PZ::Utils::GetUtcTime());
    // Four thousand million doesn't fit in 32 bits; a number that wrapped round could end up below
    // zero.
    EXPECT_GT(ItemManager::Instance().Quantity(ItemManager::ItemID::Feint), 0);
    // Of 27 stars the first bag took 25, so 2 are left. The next count, 20, lies below 25, and the
    // objective is held at 1 instead of going negative.
    EXPECT_EQ(std::pair(stars.GetCollectionProgress(), stars.GetCollectionObjective()), std::pair(2, 1));
}

TEST(RatingStars, ScoreGoalsPassesAndUnusedKicks) {
    OpenedGame game;
    game.ReachStartPage();
    using Rating = RatingStarManager;
    // The same short pass is worth 30 from the hero and 20 from another player; the bonus term
    // adds nothing by itself.
    const struct {
        Rating::Term term;
        bool hero;
        int score;
    } cases[] = {{Rating::goal, true, 150},
                 {Rating::short_pass, true, 30},
                 {Rating::short_pass, false, 20},
                 {Rating::step_score, true, 30},
                 {Rating::hero_goal_bonus, true, 0}};
    for (const auto& [term, hero, score] : cases) {
        // Cleared before each term, so the score is that of one term and not a running sum.
        Rating::Instance().ClearCollection();
        Rating::Instance().AddScore(term, false, hero);
        EXPECT_EQ(Rating::Instance().Score, score) << term;
    }
    // A limit is reached at its exact value: 299 gives no star and 300 gives one, 799 gives two
    // and 800 gives three.
    for (const auto& [score, stars] : {std::pair{299, 0}, {300, 1}, {799, 2}, {800, 3}})
        EXPECT_EQ(Rating::StarsFor(score, {300, 500, 800}), stars);
}
