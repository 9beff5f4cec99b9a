/*
 * Checks the classes through which the game reads and changes its save in memory: which changes
 * make it dirty, what limits and defaults apply on reading, and how lists and entries come into
 * being when they are asked for. The tests work on one loaded save of a new player and restart
 * nothing. Several set a value through one class and look at the stored record through another, so
 * as to tell what is kept from what is shown.
 */
#include <gtest/gtest.h>

#include "game/net/activities/ActivitySave.h"
#include "game/net/save/CareerTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/GuildSave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "tests/TestGame.h"

namespace {

class SaveViews : public testing::Test {
protected:
    // The folder must be known before `Load()`. `Settle()` then clears what loading a new player
    // has changed, so that a test sees only its own changes.
    SaveViews() {
        rt::Folders::SupplySave(game.Folder() + "/save");
        EXPECT_TRUE(PlayerSetting::Load());
        Settle();
    }
    /// Whether anything has changed since the last call.
    bool Settle() {
        // Asked before `Save()`, which takes the changes over and leaves the save undirtied for
        // the next call.
        const bool wasDirty = PlayerSetting::IsDirty();
        PlayerSetting::Save();
        return wasDirty;
    }
    TestGame game;
};

TEST_F(SaveViews, OnlyRealChangesAreSaved) {
    GameProgress::SetMedal(250);
    EasySave::SetInt("a", 1);
    Settle();
    // None of these three makes the save dirty: a value that is already there, a deletion, and a
    // flag set to what it was.
    EasySave::SetInt("a", 1);
    EasySave::DeleteInt("a");
    LocalDataBase::SetFemaleHero(false);
    EXPECT_FALSE(Settle());

    GameProgress::SetMedal(251);
    EXPECT_TRUE(Settle());
    LocalDataBase::SetItemUnlockGuided(2);
    EXPECT_TRUE(Settle());
    LocalDataBase::SetItemUnlockGuided(2);
    EXPECT_FALSE(Settle());
}

TEST_F(SaveViews, ProgressEndsWithTheCareer) {
    GameProgress::SetProgress(0);
    EXPECT_EQ(GameProgress::Progress(), 1);
    GameProgress::SetProgress(6000);
    // The limit applies on reading only. The stored number stays 6000, as `RawProgress()` shows,
    // so a longer career would let the player go on from there.
    EXPECT_EQ(GameProgress::Progress(), 5680);   // no tables yet: the flag alone
    CareerTables::Supply({.highestScene = 60});
    EXPECT_EQ(GameProgress::Progress(), 60);
    EXPECT_EQ(GameProgress::RawProgress(), 6000);
}

TEST_F(SaveViews, ListsGrowToWhatIsAskedFor) {
    game.ExpectError("no counter has slot 11");
    GameProgress::SetClubChoice(ClubChoice(7), SeasonId(4));
    EXPECT_EQ(GameProgress::GetClubChoice(4), 7);
    EXPECT_EQ(GameProgress::GetClubChoice(9), 0);
    // Seasons count from 1, so season 4 needs four entries. Asking for season 9 gives 0 and adds
    // none.
    EXPECT_EQ(SyncDataBase::Data().club_choices_size(), 4);

    auto& counters = *SyncDataBase::Data().mutable_intdata();
    counters.Clear();
    // One counter, in slot 0, as an old save might have it. `hero_star_rewarded` finds its 5
    // there, while a slot past the end answers with its own default, here -1. The number of slots
    // is itself no slot, hence 0 and the expected error.
    counters.Add(5);
    EXPECT_EQ(SyncIntData::GetInt(Srv::free_rewind_newbie), -1);
    EXPECT_EQ(SyncIntData::GetInt(Srv::hero_star_rewarded), 5);
    EXPECT_EQ(SyncIntData::GetInt(Srv::int_data_count), 0);   // no such slot
    EXPECT_TRUE(Settle());
}

TEST_F(SaveViews, PiecesOfEventsAreShownFirst) {
    enum { Avatar = 1, Activity = 3, DailyChallenge = 5 };
    LocalDataBase::AddAvatarJigsawQuantity(8, 1, Avatar);
    EXPECT_EQ(LocalDataBase::GetAvatarJigsawQuantity(8, Avatar), 1);
    LocalDataBase::AddAvatarJigsawQuantity(8, 2, Activity);
    // The two pieces of the event hide the one of the avatar and are not added to it, which would
    // give 3. The daily challenge then hides both with its own 3.
    EXPECT_EQ(LocalDataBase::GetAvatarJigsawQuantity(8, Avatar), 2);
    LocalDataBase::AddAvatarJigsawQuantity(8, 3, DailyChallenge);
    EXPECT_EQ(LocalDataBase::GetAvatarJigsawQuantity(8, Avatar), 3);
}

TEST_F(SaveViews, ANewRoundOfAnActivityBeginsAtNothing) {
    ActivitySave::GetProgressByID("star_tournament", 7, false).set_score(5);
    EXPECT_EQ(ActivitySave::GetProgressByID("star_tournament", 7, false).score(), 5);
    // The last argument asks for a new round and clears the score under the same number. Another
    // number, as in the next line, does so by itself, and the old entry is used again, so that the
    // list stays at one.
    EXPECT_EQ(ActivitySave::GetProgressByID("star_tournament", 7, true).score(), 0);
    EXPECT_EQ(ActivitySave::GetProgressByID("star_tournament", 8, false).score(), 0);
    EXPECT_EQ(SyncDataBase::Data().star_tournament_size(), 1);

    ActivitySave::SetPrompted("carnival", 3);
    EXPECT_TRUE(ActivitySave::HasPrompted("carnival", 3));
    EXPECT_FALSE(ActivitySave::HasPrompted("legendary_match", 3));
}

TEST_F(SaveViews, TheWaitForEnergyRunsDown) {
    EXPECT_EQ(GuildSave::GetReqEnergyRemainTime(), 0);
    GuildSave::RefreshReqEnergyRemainTime(30);
    rt::ClockDriver::AdvanceRealTime(10);
    EXPECT_EQ(GuildSave::GetReqEnergyRemainTime(), 20);
    // 40 s have passed of 30, and the rest stops at 0 instead of going to -10.
    rt::ClockDriver::AdvanceRealTime(30);
    EXPECT_EQ(GuildSave::GetReqEnergyRemainTime(), 0);
}

TEST_F(SaveViews, ASaveFromBeforeTheSeasonsWereRecordedIsCompleted) {
    // Ten scenes make a season: (31 + 9) / 10 = 4, and scene 41 would be the first of season 5.
    CareerTables::Supply({.highestScene = 60, .seasonOfScene = [](int scene) { return (scene + 9) / 10; }});
    GameProgress::SetProgress(31);   // season 4
    Srv::AvatarData worn;
    // Nothing was ever recorded for season 2, but the player is past it, so it has an entry.
    // Season 5 still lies ahead of him and has none.
    EXPECT_TRUE(PlayerSeasonDataSave::GetAvatarDataBySeason(2, worn));
    EXPECT_FALSE(PlayerSeasonDataSave::GetAvatarDataBySeason(5, worn));

    EXPECT_FALSE(PlayerSeasonDataSave::HasTrophy());
    PlayerSeasonDataSave::ClaimSeasonTrophy(2, 7);
    EXPECT_TRUE(PlayerSeasonDataSave::HasSeasonTrophy(2, 7));
}

}   // namespace
