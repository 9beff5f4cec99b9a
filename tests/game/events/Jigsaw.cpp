/*
 * Tests the jigsaw event, first its term and then its page. The JigsawTerm tests move the clock
 * and the event id and see whether JigsawActivity() opens the event and what it leaves of the
 * coins. The Jigsaw tests put collected and waiting coins into the save, open the page from the
 * map and follow the count as it halts at rewards. Their numbers rest on the steps of event 6, so
 * another id would need other sums.
 */
#include <gmock/gmock.h>

#include <csignal>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/BadgeList.h"
#include "game/avatar/collection/JigsawEvent.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"
#include "runtime/device/Screen.h"
#include "runtime/ui/UiImage.h"
#include "tests/game/KilledGame.h"
#include "tests/game/events/LadderGame.h"
#include "tests/game/gamedata/CareerGame.h"

namespace {

using namespace std::chrono_literals;
using PZ::JigsawEvent::JigsawActivity;

// The cases share one save and JigsawActivity() remembers when an event began, so their order
// counts. Event 6 opens on 2 June and runs 14 days, to the 15th. Waiting coins hold the collected
// ones for 7 more days, to the 22nd, and on the 23rd they are gone.
TEST(JigsawTerm, KeepsItsCoinsUntilItIsOverAndWaitingOnesAWeekLonger) {
    CareerGame game({.progress = 35});
    AvatarManager::Instance().Init();
    TourChestManager::Instance().Init();
    EXPECT_FALSE(JigsawActivity());   // as built in
    PZ::ABTest::SetRemoteValue("jigsaw_duration", "2026-1-1,2099-12-31");
    PZ::ABTest::SetRemoteValue("jigsaw_id", "6");
    EXPECT_FALSE(JigsawActivity());   // on the day of installation it wants progress 40

    struct Case {
        const char* what;
        std::chrono::year_month_day day;
        const char* id;
        int waiting;
        bool isOpen;
        int coins;   // of the 20 that he had
    };
    const Case cases[] = {
        {"the next day", 2026y / 6 / 2, "6", 0, true, 20},
        {"the clock goes back", 2026y / 5 / 25, "5", 0, false, 20},
        {"its last day", 2026y / 6 / 15, "6", 0, true, 20},
        {"over, with coins waiting", 2026y / 6 / 22, "6", 3, false, 20},
        {"over for good", 2026y / 6 / 23, "6", 3, false, 0},
        {"the next event", 2026y / 7 / 1, "7", 0, true, 20},
        {"over, with none waiting", 2026y / 7 / 15, "7", 0, false, 0},
        {"an id without rows", 2026y / 8 / 1, "900", 0, false, 20},
    };
    // With the installation a day or more back, progress 35 is enough to open the event.
    EasySave::SetInt("install_date", 20260601);
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        SetClockTo(one.day);
        PZ::ABTest::SetRemoteValue("jigsaw_id", one.id);
        // Both values are put back in each round, because the case before may have cleared them.
        EasySave::SetInt("jigsaw_activity_coins", 20);
        EasySave::SetInt("jigsaw_activity_uncollect_coins", one.waiting);
        EXPECT_EQ(JigsawActivity(), one.isOpen);
        EXPECT_EQ(EasySave::GetInt("jigsaw_activity_coins", 0), one.coins);
    }
}

// A clock 8 days back keeps the event shut, as the test above shows; a year back must not, or the
// player would wait until 2027. The lower id 6 then replaces 18.
TEST(JigsawTerm, BegunByAClockAYearAheadDoesNotCloseItForThatYear) {
    CareerGame game({.progress = 45});
    AvatarManager::Instance().Init();
    TourChestManager::Instance().Init();
    PZ::ABTest::SetRemoteValue("jigsaw_duration", "2026-1-1,2099-12-31");
    for (const auto& [day, id] : {std::pair{2027y / 6 / 2, 18}, {2026y / 6 / 2, 6}}) {
        SetClockTo(day);
        PZ::ABTest::SetRemoteValue("jigsaw_id", std::to_string(id));
        EXPECT_TRUE(JigsawActivity());
        EXPECT_EQ(PZ::JigsawEvent::JigsawCurrentId(), id);
    }
}

class Jigsaw : public LadderGame {
    void SetUp() override {
        ReachMap({{"jigsaw_activity_forcelevel", "8"},
                  {"jigsaw_duration", "2026-1-1,2099-12-31"},
                  {"jigsaw_id", "6"}});
        // With these marks set the map does not announce the event, so the first tap reaches its
        // button.
        EasySave::SetInt("new_jigsaw_activity_start", 1);
        EasySave::SetInt("jigsaw_multipled", 1);
    }

protected:
    void OpenWith(int collected, int waiting) {
        SetCoins(true, collected, waiting);
        EasySave::SetInt("jigsaw_activity_record_coins", collected);
        Press("Jigsaw");
    }
};

// The coins add up to 93 all the way: 45 + 48, then 50 + 43 at the bag, then 93 + 0 after the
// badge. Piece 6 asks for 115 - 80 = 35 and has 93 - 80 = 13 of them.
TEST_F(Jigsaw, PlacesPieceAfterPieceAndLeadsOnToTheCareer) {
    ASSERT_EQ(TourChestManager::Instance().JigsawActivityBonuses().size(),
              9u);      // as many as the picture has
    OpenWith(45, 48);   // a bag at 50, a badge at 80, the next piece at 115
    EXPECT_EQ(Shown("Sheet/Board/Piece6/puzzle/Needed"), "35") << "as much as it will ask for";
    PressBack();   // not while it counts
    Wait(2.5);
    Picture("jigsaw_flight");
    TakeChest();
    EXPECT_EQ(Coins(true), std::pair(50, 43));
    Press("Claim");
    Wait(2);
    Press("bonus");
    Picture("jigsaw_half");
    EXPECT_EQ(Coins(true), std::pair(93, 0));
    EXPECT_EQ(Shown("Sheet/Board/Piece6/puzzle/Slider/Text"), "13/35");
    EXPECT_EQ(EasySave::GetString("daily_challenge_badge", ""), "211:2026.6.1,");

    Press("Continue");
    EXPECT_EQ(robot::WindowName(), "MatchInfoSimple1");
    EXPECT_FALSE(PZ::CurrentMode().JigsawActivity);
}

TEST_F(Jigsaw, APackThatItPaysOpensAtOnceAndThePictureComesBack) {
    BeginAlbum();
    OpenWith(10, 5);   // cards at 12
    Picture("jigsaw_cards");
    EXPECT_FALSE(InWindow("Sheet/Board/Piece2/puzzle/bonus/Image").IsActiveInScene()) << "no bag";
    TakeChest();
    // Nothing is left pending: the pack has been opened and its cards are in the album. The page
    // then returns and counts the rest, 10 + 5 = 15.
    EXPECT_TRUE(CardCollectionSave::PendingBags().empty());
    EXPECT_GT(CardCollectionSave::CollectedCount(), 0);
    ASSERT_TRUE(WaitUntil([] { return robot::WindowName() == "JigsawActivity"; }));
    Wait(2);
    EXPECT_EQ(Coins(true), std::pair(15, 0));
}

TEST_F(Jigsaw, ABadgeAsLastPieceIsGivenOnceThoughCoinsAreLeft) {
    // Makes the ninth and last step pay a badge. It has to happen before the page opens and reads
    // the steps.
    for (DailyChallengeBonus& step : TourChestManager::Instance().jigsawActivityBonuses)
        if (step.Level == 9) step.Id = 211;
    // The last step lies at 250, so 5 of the 9 coins are used and 4 stay waiting. Opening the page
    // again must neither count those 4 nor give the badge twice.
    OpenWith(245, 9);
    Press("Claim");
    Wait(0.5);
    Picture("jigsaw_whole");
    Press("End");
    Press("Jigsaw");
    Wait(6);
    Press("End");
    EXPECT_EQ(Coins(true), std::pair(250, 4));
    EXPECT_EQ(EasySave::GetString("daily_challenge_badge", ""), "211:2026.6.1,");
}

TEST_F(Jigsaw, APieceFitsItsPlaceThoughTheWindowChangesWhileItFlies) {
    const rt::Screen::Widened widened;
    rt::Screen::SetWindow(1920, 1080);
    OpenWith(70, 10);   // a badge at 80
    const rt::Object& place =
        *Common::ViewManager::Instance().GetCurrentWindow()->Owner().Find("Sheet/Board/Piece5");
    // The piece leaves its place while it flies, so a failed search shows that the flight has
    // begun. The window then turns from wide to tall in the middle of it.
    ASSERT_TRUE(WaitUntil([&] { return !place.Find("piece"); }));
    Wait(0.5);
    rt::Screen::SetWindow(540, 960);
    Press("Claim");
    const auto piece = rt::UiBox::Of(*place.Find("piece")).WorldCorners(),
               whole = rt::UiBox::Of(place).WorldCorners();
    // Two corners are compared, because a piece of the wrong size could still match at one.
    for (const int corner : {0, 2}) EXPECT_LT(Length(piece[corner] - whole[corner]), 1);
}

/// The map counts four coins at most, as many as one win brings.
TEST_F(Jigsaw, NoCoinWaitsForAnAnnouncementAndIsLost) {
    for (const auto& [key, value] : {std::pair{"outer_build_id", "12"},
                                     {"outer_build_forcelevel", "8"},
                                     {"outer_build_duration", "2026-1-1,2099-1-1"}})
        PZ::ABTest::SetRemoteValue(key, value);
    EasySave::SetInt("new_jigsaw_activity_start", 0);
    int coins = 4;
    SetCoins(true, coins, 0);
    // Each round adds 3 waiting coins and brings another announcement. After it is closed they
    // must be counted: 4, then 7, then 10.
    for (const char* announced : {"NewOuterBuild", "JigsawNewActivity"}) {
        SetCoins(true, Coins(true).first, Coins(true).second + 3);
        EasySave::SetInt("jigsaw_multipled", 0);
        Press("Locker");
        Press("Close");
        ASSERT_TRUE(WaitUntil([&] { return robot::WindowName() == announced; })) << announced;
        Wait(1);
        Press("Close");
        Wait(3);
        EXPECT_EQ(Coins(true), std::pair(coins += 3, 0)) << announced;
    }
}

/// The kill ends a game of its own, which tells its folders first.
TEST_F(Jigsaw, AKillDuringTheCountLeavesTheCoinsOrTheBadge) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");   // the save has a thread
    // Runs in the child process. The save must be written out completely before the kill, because
    // SIGKILL leaves no time for any cleaning up.
    const auto countAndDie = [this](double seconds) {
        OpenWith(70, 13);   // a badge at 80
        Wait(seconds);
        PlayerSetting::Save();
        PlayerSetting::FinishWriting();
        TellFolders(*this);
        raise(SIGKILL);
    };
    // The matcher gets what the child wrote to stderr and, through it, takes over the dead game's
    // save. The checks after it therefore read the child's coins and badges.
    EXPECT_EXIT(countAndDie(2.5), testing::KilledBySignal(SIGKILL),
                testing::Truly(TakeSaveOfTheDead));   // it flies
    EXPECT_EQ(std::pair(Coins(true), BadgeList::Read().size()), std::pair(std::pair(70, 13), size_t(0)));
    EXPECT_EXIT(countAndDie(5), testing::KilledBySignal(SIGKILL), testing::Truly(TakeSaveOfTheDead));
    // 10 of the 13 coins reach the badge at 80 and 3 stay waiting. Coins and badge change
    // together, so a kill finds either the old state or the new one, even before Claim is tapped.
    EXPECT_EQ(std::pair(Coins(true), BadgeList::Read().size()), std::pair(std::pair(80, 3), size_t(1)));
}

}   // namespace
