/*
 * Plays the Champion Road event through its windows and save keys: failed runs and the lock they
 * bring, chapter unlocking, daily chapters, badges, and its separation from the career. The
 * fixture starts at level 34 on a fixed afternoon. A test stages its case with save keys and
 * remote values, opens a window or moves the time, and reads the outcome from the window, the save
 * or ChampionRoad. Staging comes before the window is opened, and maps are awaited before a test
 * that needs them goes on.
 */
#include <gmock/gmock.h>

#include "game/avatar/collection/TourChestManager.h"
#include "game/career/WindowID.h"
#include "game/career/entries/MapRules.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/loading/ScenePath.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/FeatureTables.h"
#include "game/level/events/ChampionRoad.h"
#include "game/level/events/EventFlags.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/windows/rewind/Win_UseEnergy.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/assets/Settings.h"
#include "runtime/ui/Controls.h"
#include "tests/game/match/WindowsGame.h"
#include "tests/game/match/WonMatch.h"
#include "tests/game/shop/Adverts.h"

namespace {

namespace WindowID = Common::WindowID;

struct Road : testing::Test, WindowsGame {
    Road() : WindowsGame(34) {
        StartAdverts(*this);
        SetTime(1791205200);   // 5 October 2026, 13:00
        EasySave::SetInt("champion_road_unlocked_level", 34);
    }
    // Sets the driver's clock, in milliseconds, and the network time, in seconds, to the same
    // moment. Moving one alone would leave the two disagreeing about the day.
    static void SetTime(int64_t seconds) {
        rt::ClockDriver::SetUtc(seconds * 1000);
        PZ::Utils::SetNetworkTime(std::chrono::sys_seconds(std::chrono::seconds(seconds)));
    }
    // Loses chapter 1 at its second match: progress 2 is stored, the settlement window is left by
    // the back key, and the run must then stand at match 1. It returns void because ASSERT_TRUE
    // needs that.
    void GiveUp() {
        EasySave::SetInt("champion_road_progress1", 2);
        ASSERT_TRUE(PZ::GameDataEffective::SetupForInstance(2));
        Open(WindowID::Win_InstanceSettlement, false);
        PressBack();
        Press("Sheet/Confirm");   // it has answered already
        Windows().CloseAllWindow(false);
        EXPECT_EQ(ChampionRoad::NextMatch(1), 1);
        Wait(0.6);   // or the next tap would still be meant for this window
    }
    static bool CanOpen(const std::string& row) { return Node(row).Get<rt::Button>()->IsInteractable(); }
};

}   // namespace

TEST_F(Road, TheDaysFirstFailedRunIsFreeAndTheSecondLocksUntilMidnight) {
    // Reads the quit warning as it is worded now, and closes the window so that the next call
    // opens it afresh.
    const auto stakes = [this] {
        Windows().OpenWindow(WindowID::Win_QuitInstanceConfirm);
        const std::string words = Says("Sheet/Words");
        Windows().CloseAllWindow(false);
        return words;
    };
    EXPECT_THAT(stakes(), testing::EndsWith("start again from its first match."));
    GiveUp();
    EXPECT_EQ(EasySave::GetInt("champion_road_refresh", 0), 0);
    // From 13:00 to midnight are 11 hours, which read as 11H 00M or, a moment later, as 10H and
    // some minutes; hence 1[01].
    EXPECT_THAT(stakes(), testing::ContainsRegex("the road closes for 1[01]H [0-9]+M\\.$"));
    GiveUp();
    // The key holds the moment the lock ends: 1791205200 + 11 * 3600 = 1791244800, the coming
    // midnight.
    EXPECT_EQ(EasySave::GetInt("champion_road_refresh", 0), 1791244800);
    EXPECT_GT(ChampionRoad::Cooldown(), 0);
    // Seen from 400 days earlier, the stored end is over 400 days away. Such a wait is not
    // believed, and the cooldown reads as over.
    SetTime(1791205200 - 400 * 86400);
    EXPECT_LT(ChampionRoad::Cooldown(), 0) << "the clock was ahead";
}

TEST_F(Road, ACooldownCountsDownAndAVideoEndsIt) {
    // With 30 served, a single failed run locks the chapter, and for 30 minutes instead of until
    // midnight.
    PZ::ABTest::SetRemoteValue("champion_road_cooling", "30");
    ChampionRoad::FailRun(1);
    Windows().OpenWindow(WindowID::Win_MatchInfoInstance, std::any(1));
    EXPECT_EQ(Says("Page/PlayNow/Wait/timeText"), "Opens in 30M 00S");
    EXPECT_FALSE(Shows("Page/Play"));
    Wait(0.4);   // the label is renewed every half second
    // 0.4 + 59.6 makes the full minute, and the last 0.2 carries the frames past the half second
    // at which the label is renewed.
    rt::ClockDriver::AdvanceRealTime(59.6);
    Wait(0.2);
    EXPECT_EQ(Says("Page/PlayNow/Wait/timeText"), "Opens in 29M 00S");
    Picture("cooldown");

    Press("Page/PlayNow");
    // The default of -1 keeps a missing key from passing for the 0 that the video writes.
    ASSERT_TRUE(WaitUntil([] { return EasySave::GetInt("champion_road_refresh", -1) == 0; }));
    EXPECT_TRUE(PZ::GameDataEffective::Now().MyClub->IsWomens());
}

TEST_F(Road, AFinishedChapterStartsAgainForNothing) {
    // Progress names the next match, so 4 stands for a chapter whose three matches are won.
    EasySave::SetInt("champion_road_progress1", 4);
    EasySave::SetInt("instance_goals1", 5);
    for (const char* list : {"champion_road_finish", "champion_road_collected"})
        EasySave::SetString(list, "1");
    Open(WindowID::Win_MatchInfoInstance, 1);
    EXPECT_FALSE(Shows("Page/Play"));
    Picture("finished");
    Press("Page/Again");
    ASSERT_TRUE(WaitUntil([] { return Shows("Page/Play"); }));
    EXPECT_EQ(std::pair(ChampionRoad::NextMatch(1), ChampionRoad::Goals(1)), std::pair(1, 0));
    EXPECT_FALSE(ChampionRoad::HasUncollectedRotation(false));
}

TEST_F(Road, NoAnnouncementOpensOverTheChaptersNextMatch) {
    const auto play = [this] {
        ASSERT_TRUE(ChampionRoad::PrepareMatch(1));
        SceneHelper::StartMatch();
        ASSERT_TRUE(WaitUntil([] { return !SceneHelper::IsLoading() && PZ::GameView::Current(); }));
        Wait(1);
    };
    PZ::MapRules::Fetch({"activity"});
    ASSERT_TRUE(WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
    PZ::ABTest::SetRemoteValue("champion_road_level1", "33");
    LocalDataBase::SetTourChestProgress(34);
    PlayerSetting::SetHeroNameInputted(true);
    rt::Settings::SetInt("popped_match_info", 34);
    SceneHelper::LoadScenes({ScenePath::LevelTour}, {ScenePath::TimelineMainMenuB});
    Wait(3);
    Windows().CloseAllWindow(false);
    play();

    EasySave::SetInt("champion_road_start", 0);   // any that is due
    PZ::GameView::Current()->Back2Levels(false, false);
    play();
    // Still 0: going from one match straight to the next has not used up the announcement, so the
    // ordinary return below can show it.
    EXPECT_EQ(EasySave::GetInt("champion_road_start", 0), 0);

    PZ::GameView::Current()->Back2Levels(true, false);
    EXPECT_TRUE(WaitUntil([] { return Windows().IsWindowOpen(WindowID::Win_NewInstance); }));
}

/// Its scene ids lie beyond the career's progress, as those of first wins do.
TEST_F(Road, ItsMatchesLeaveTheCareersStreakAlone) {
    // Neither 0 nor 1, so that a reset and a rise would both show.
    PZ::GameDataEffective::Now().SetSeasonWinningStreakCount(4);
    ASSERT_TRUE(PZ::GameDataEffective::SetupForInstance(40));
    WinMatch(2);
    EXPECT_EQ(PZ::GameDataEffective::Now().SeasonWinningStreakCount(), 4);

    const auto offer = Open<Win_UseEnergy>(WindowID::Win_RewindConfirmInstance);
    offer->InitWindow(true, {}, {}, 0);
    // Closing the offer declines it. That ends the streak of the building event, but the career's
    // must stay at 4.
    offer->Close();
    Wait(1);
    EXPECT_EQ(PZ::GameDataEffective::Now().SeasonWinningStreakCount(), 4);
}

TEST_F(Road, ChaptersOpenByLevelAndByCollectedRewards) {
    const std::string rows = "Page/Main/Viewport/Content/Chapter";
    EasySave::SetInt("champion_road_unlocked_level", 15);   // from levels 10, 20, 30 and 40
    EasySave::SetString("champion_road_finish", "1");
    // The x is no chapter number; the 1 beside it must count all the same.
    EasySave::SetString("champion_road_collected", "1,x");
    // The rotation starts on the fixture's own day, so chapter 5 is open today although chapters 3
    // and 4 are shut.
    PZ::ABTest::SetRemoteValue("champion_road_rotation_start", "2026-10-5");
    PZ::ABTest::SetRemoteValue("champion_road_rotation", "2");
    Open(WindowID::Win_ChapterInfoInstance);
    Picture("one_list");

    EXPECT_TRUE(CanOpen(rows + "5"));   // today's
    EXPECT_TRUE(Shows(rows + "1/Face/check"));
    EXPECT_TRUE(Shows(rows + "2/Face/current") && CanOpen(rows + "2"));
    // Level 34 is past 30, so what keeps chapter 3 shut is the uncollected reward of chapter 2.
    EXPECT_TRUE(Shows(rows + "3/previous") && !CanOpen(rows + "3"));
    EXPECT_EQ(Says(rows + "4/locker"), "Opens at level 40");

    // A side chapter waits for no other, and none waits for it.
    auto& offsets = const_cast<PZ::GameData::FeatureTables&>(PZ::GameData::Features()).InstanceUnlockLevel;
    // The reference reaches the game's own table, not a copy. Offsets count from the ten of the
    // unlocked level: 95 gives 90, and chapter 2 opens at 90 + 20 = 110. An offset of -1 marks a
    // side chapter, here 3.
    offsets = {};
    for (const auto& [chapter, offset] : {std::pair{1, 0}, {2, 20}, {3, -1}}) offsets.Put(chapter, offset);
    EasySave::SetInt("champion_road_unlocked_level", 95);
    EasySave::SetString("champion_road_collected", "3");
    GoTo(90);
    Open(WindowID::Win_ChapterInfoInstance);
    EXPECT_TRUE(CanOpen(rows + "1") && CanOpen(rows + "3"));
    EXPECT_EQ(Says(rows + "2/locker"), "Opens at level 110");
    // Chapter 3 is collected, yet progress stays at 1, because a side chapter does not count
    // towards it.
    EXPECT_EQ(ChampionRoad::GetInstanceChapterProgress(), 1);

    EasySave::SetInt("champion_road_unlocked_level", 195);   // he has played in the other style until now
    EXPECT_EQ(PZ::GameData::GetInstanceUnlockLevel(2), PZ::ABTest::MaxSceneId());
}

TEST_F(Road, AVideoUnlocksADrawnChapterForOneDay) {
    PZ::ABTest::SetRemoteValue("champion_road_rotation_start", "2026-1-1");
    PZ::ABTest::SetRemoteValue("champion_road_rotation", "3");
    // Asked anew at each call, because the second chapter on offer changes with the day.
    const auto second = [] {
        return "Page/Daily/Viewport/Content/Chapter" + std::to_string(ChampionRoad::Offer().at(1));
    };
    Open(WindowID::Win_ChapterInfoInstance1);
    Picture("today");
    EXPECT_FALSE(CanOpen(second()));
    Press(second() + "/VideoStart");
    ASSERT_TRUE(WaitUntil([&] { return CanOpen(second()); }));

    Press(second());
    Wait(0.3);
    PressBack();   // the list is built anew, also its hidden tab
    Wait(0.4);
    EXPECT_TRUE(CanOpen(second()));
    EXPECT_FALSE(PZ::GameDataEffective::Now().InInstance);
    Press("Page/Story");
    EXPECT_EQ(Says("Page/Main/Viewport/Content/Chapter1/Face/About/Name"), "France");

    const std::vector<int> yesterday = ChampionRoad::Offer();
    SetTime(1791244800);
    Open(WindowID::Win_ChapterInfoInstance1);
    EXPECT_NE(ChampionRoad::Offer().at(0), yesterday.at(0));
    EXPECT_FALSE(CanOpen(second()));
}

TEST_F(Road, ABegunChapterOutlastsItsDayAndALostOneStartsAgainUntilMidnight) {
    PZ::ABTest::SetRemoteValue("champion_road_rotation_start", "2026-1-1");
    // Layout 3 has a tab for the daily chapters, layout 2 shows them in the main list; the same
    // rules must hold in both.
    for (const char* layout : {"3", "2"}) {
        SCOPED_TRACE(layout);
        PZ::ABTest::SetRemoteValue("champion_road_rotation", layout);
        // The first round leaves the clock two midnights on, so the second must go back before it
        // draws its offer.
        SetTime(1791205200);
        ChampionRoad::RenewOffer();
        const int begun = ChampionRoad::Offer().at(1);   // a video had unlocked it
        EasySave::SetInt("champion_road_progress" + std::to_string(begun), 3);
        SetTime(1791244800);
        const bool hasTabs = *layout == '3';
        const std::string row =
            (hasTabs ? "Page/Daily/Viewport/Content/Chapter" : "Page/Main/Viewport/Content/Chapter") +
            std::to_string(begun);
        Open(hasTabs ? WindowID::Win_ChapterInfoInstance1 : WindowID::Win_ChapterInfoInstance);
        Picture("begun");
        EXPECT_TRUE(CanOpen(row));
        EXPECT_FALSE(Shows(row + "/VideoStart"));
        EXPECT_EQ(Says(row + "/Face/About/matches"), "2 of 3 won");

        // The loss takes the progress, but the chapter stays open for the rest of this day. The
        // next midnight drops it from the begun ones.
        ChampionRoad::FailRun(begun);
        PressBack();
        Open(hasTabs ? WindowID::Win_ChapterInfoInstance1 : WindowID::Win_ChapterInfoInstance);
        EXPECT_TRUE(CanOpen(row));
        SetTime(1791244800 + 86400);
        ChampionRoad::RenewOffer();
        EXPECT_TRUE(ChampionRoad::BegunRotation().empty());
    }
}

TEST_F(Road, AClockBeforeTheFirstDailyChapterCostsNoChest) {
    PZ::ABTest::SetRemoteValue("champion_road_rotation_start", "2026-1-1");
    ChampionRoad::SetInstanceFinishRotation(5, true);
    // The wrong time is asked about twice, so that a chest struck off at the first asking would be
    // missed at the last.
    for (const bool isRight : {false, false, true}) {
        SetTime(isRight ? 1791205200 : 1760000000);
        EXPECT_EQ(PZ::EventFlags::ChampionRoadRotation() != 0, isRight);
        EXPECT_EQ(ChampionRoad::HasUncollectedRotation(true), isRight);
    }
}

TEST_F(Road, BadgesThatAreDueAreGivenOnce) {
    BonusLadder& rewards = TourChestManager::Instance().InstanceBonuses;
    PZ::MapRules::Fetch({"activity"});
    ASSERT_TRUE(WaitUntil([] { return PZ::MapRules::AreLoaded({"activity"}); }));
    rewards[0].Id = 191;
    rewards[1].Id = 192;
    EasySave::SetString("champion_road_finish", "2,1");
    Open(WindowID::Win_MatchInfoInstance, 2);
    Wait(1);
    Picture("road_badge");
    // Opening the window again must add nothing: the string below holds one entry for each badge.
    Open(WindowID::Win_MatchInfoInstance, 2);
    EXPECT_EQ(EasySave::GetString("daily_challenge_badge", ""), "191:2026.10.5,192:2026.10.5,");
    EXPECT_EQ(ChampionRoad::GetInstanceChapterProgress(), 3);
}
