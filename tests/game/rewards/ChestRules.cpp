/*
 * Checks the arithmetic and bookkeeping of reward chests without opening a screen: a test writes
 * small tables or saved values, runs the chest manager, and reads back the claim, the stored
 * pieces and the coins. Init reads the tables, so a test that writes one calls Init before it
 * claims. Piece counts, claim counters and coins are kept in the save between claims, which is why
 * the order of steps inside a test matters. Other tests look at the shipped rewards, the
 * achievement thresholds and the reading of damaged records.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/BadgeList.h"
#include "game/avatar/collection/ChestSources.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Error.h"
#include "tests/game/gamedata/CareerGame.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Members are built before the constructor body runs, so the career game already stands when
// AvatarManager is initialised. The member chests refers to the shared manager and is no copy of
// it.
struct ChestRules : testing::Test {
    ChestRules() { AvatarManager::Instance().Init(); }
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before Init reads it. Opening it truncates, so a second call with the same name replaces the
    // former rows. The header is added here; rows holds data lines only, each with its own line
    // end.
    void Table(const std::string& name, const std::string& rows) {
        std::ofstream(game.OwnTables() + name) << "a,b,c,d,e\n" << rows;
    }
    static int Pieces(int id, ChestType type = ChestType::Avatar) {
        return LocalDataBase::GetAvatarJigsawQuantity(id, int(type));
    }
    static bool Owns(int id) { return AvatarManager::Instance().IsItemUnLocked(id, false); }

    CareerGame game;
    TourChestManager& chests = TourChestManager::Instance();
};

}   // namespace

TEST_F(ChestRules, WhatIsLeftOverGoesToTheNextSlotAndTheBonusKeepsTheCounter) {
    Table("collection_avatar_jigsaw_trail_1.csv", "2001,C,10,5|5\n2002,B,12,4|4|4\n");
    Table("tourchest_avatar_jigsaw.csv", "5,2,2,1.5|1,1\n");
    // Item 2001 must start unowned, because the first claim is expected to unlock it.
    AvatarManager::Instance().ClearAvatar(2001, false);
    chests.Init();
    // With 8 of 10 pieces held, only 2 of the step of 5 still fit. The other 3 join the 4 of item
    // 2002, which makes 7, and the third slot stays 0.
    LocalDataBase::AddAvatarJigsawQuantity(2001, 8, 0);

    auto chest = chests.ClaimReward(5, false);
    EXPECT_THAT(chest->JigsawId, ElementsAre(2001, 2002, 0));
    EXPECT_THAT(chest->Amount, ElementsAre(2, 7, 0));
    EXPECT_EQ(std::pair(Pieces(2001), Pieces(2002)), std::pair(10, 7));
    EXPECT_TRUE(Owns(2001) && !Owns(2002) && rt::Settings::Has("new_avatar_collected_2001"));
    EXPECT_EQ(LocalDataBase::TourChestProgress(), 5);

    // Item 2001 is complete now, so 2002 moves into the first slot. It holds 7 of 12 and gets the
    // missing 5. Its claim index stays at the 1 left by the first claim: a bonus uses up no step.
    chest = chests.ClaimReward(5, true);
    EXPECT_THAT(chest->JigsawId, ElementsAre(2002, 0, 0));
    EXPECT_EQ(chest->Amount[0], 5);
    EXPECT_EQ(Pieces(2002), 12);
    EXPECT_TRUE(Owns(2002));
    EXPECT_EQ(LocalDataBase::GetAvatarJigsawClaimIndex(2002, 0), 1);
    // A lookup without a chest type still finds the row of scene 5 and reports it as a Player
    // chest.
    EXPECT_EQ(chests.GetConfig(5, ChestType::None)->ChestType, ChestType::Player);
}

TEST_F(ChestRules, AnOverflowCountsOnceAndOddCountersAreTamed) {
    Table("collection_avatar_jigsaw_trail_1.csv", "2002,C,2,5\n2003,C,20,4|9\n2004,C,20,\n");
    Table("tourchest_avatar_jigsaw.csv", "5,3,0,1,1\n");
    chests.Init();
    // Item 2002 takes 2 of its 5 and passes on 3. An index of -7 counts as the first step, 4, so
    // 2003 gets 3 + 4 = 7. That fits into 20, nothing more is passed on, and 2004 with its empty
    // step list gets 1.
    LocalDataBase::SetAvatarJigsawClaimIndex(2003, -7, 0);
    EXPECT_THAT(chests.ClaimReward(5, false)->Amount, ElementsAre(2, 7, 1));
}

TEST_F(ChestRules, AnEventChestKeepsItsOverflowAndMovesTheCoinsUpToItsStep) {
    Table("collection_avatar_jigsaw_challenge.csv", "2002,C,10,5\n2003,C,10,5\n");
    // The second number of a row is the coin mark of the step and the third its reward: 191 is a
    // badge, -2003 stands for item 2003, and -1 for tickets. Level 0 marks the last step.
    Table("daily_challenge_bonus.csv", "1,50,191,1,19\n2,100,-2003,1,19\n0,160,-1,3,19\n");
    chests.Init();
    PZ::GameDataEffective::Now().DailyChallenge = true;
    LocalDataBase::AddAvatarJigsawQuantity(2003, 8, int(ChestType::DailyChallenge));
    EasySave::SetInt("daily_challenge_coins", 90);
    EasySave::SetInt("daily_challenge_uncollect_coins", 80);
    const auto coins = [] {
        return std::pair(EasySave::GetInt("daily_challenge_coins", 0),
                         EasySave::GetInt("daily_challenge_uncollect_coins", 0));
    };

    // Item 2003 lacks only 2 pieces, yet it is paid the full step of 5. Unlike a tour chest, this
    // one hands no surplus to another slot, so the count passes 10 and ends at 13.
    const auto chest = chests.ClaimChallengeReward(1, false, ChestType::DailyChallenge);
    EXPECT_EQ(std::pair(chest->JigsawId[0], chest->Amount[0]), std::pair(2003, 5));
    // The 8 pieces were added under DailyChallenge and are read here under Avatar, so both types
    // must share one count for an item.
    EXPECT_EQ(Pieces(2003), 13);
    // Coins stand at 90 with 80 waiting. Reaching the mark at 100 takes 10 of them, which leaves
    // 70.
    chests.StepCoinsBack(false);
    EXPECT_EQ(coins(), std::pair(100, 70));

    chests.ClaimChallengeReward(1, false, ChestType::DailyChallengeBasic);
    // From the mark at 100 to the last one at 160 it is 60, so the waiting coins fall from 70 to
    // 10 while the count stays at 100.
    chests.StepCoinsBack(false);   // the last chest repeats
    EXPECT_EQ(coins(), std::pair(100, 10));

    // The second call must find the badge granted already, so the record names 191 once.
    chests.SupplementChallengeBonus(false);
    chests.SupplementChallengeBonus(false);
    EXPECT_EQ(EasySave::GetString("daily_challenge_badge", ""), "191:2026.6.1,");
}

TEST_F(ChestRules, NoEventChestIsEmptyWhenItsItemIsOwnedAlready) {
    ChestSources::Now().setChapterCollected = [](int, bool) {};
    for (const ChestType type : {ChestType::Instance, ChestType::PvPSpecial, ChestType::Minigame}) {
        // With all items of the type unlocked there are no pieces to give, so the claim carries
        // item id 0 and 3 tickets instead.
        for (const auto& [id, item] : chests.CollectionOf(type)) TourChestManager::Unlock(item);
        const auto chest = chests.ClaimChallengeReward(1, false, type);
        EXPECT_EQ(std::pair(chest->JigsawId[0], chest->TicketCount), std::pair(0, 3)) << int(type);
    }
}

TEST_F(ChestRules, ThePlainJigsawChestPassesOverEverySecondItemThatIsBegun) {
    Table("collection_avatar_jigsaw_activity_basic.csv", "2002,C,9,1\n2003,C,9,1\n2004,C,9,1\n");
    chests.Init();
    // All three items are begun, with 1 piece of 9. The walk takes 2002, passes over 2003 and
    // takes 2004, which fills the two places that ItemCount allows.
    for (int id : {2002, 2003, 2004})
        LocalDataBase::AddAvatarJigsawQuantity(id, 1, int(ChestType::ActivityBasic));
    auto chest = std::make_shared<TourChestConfig>();
    chest->ChestType = ChestType::ActivityBasic;
    chest->ItemCount = 2;
    EXPECT_THAT(chests.IsChestAvailable(1, false, 0, chest).items,
                ElementsAre(testing::Field(&CollectionConfig::Id, 2002),
                            testing::Field(&CollectionConfig::Id, 2004)));
}

TEST_F(ChestRules, ABadTableIsNamedAndChangesNothing) {
    // Read once before the loop, so each failed Init is measured against the same size.
    const size_t before = chests.Collections.Size();
    for (const auto& [rows, why] : {std::pair{"2002,X,9,1\n", "no rank"},
                                    {"2002,C,9,1\n2002,C,9,1\n", "twice"},
                                    {"3017,C,9,1\n", "counted elsewhere"}}) {
        Table("collection_avatar_jigsaw_pvp_special.csv", rows);
        // The matcher needs something it can call, hence the lambda. The message has to name both
        // the table and the reason.
        EXPECT_THAT([&] { chests.Init(); }, testing::ThrowsMessage<rt::DataError>(
                                                AllOf(HasSubstr("pvp_special.csv"), HasSubstr(why))));
        EXPECT_EQ(chests.Collections.Size(), before);
    }
}

TEST_F(ChestRules, AThemeWithoutItsLadderTakesThePlainOne) {
    PZ::ABTest::SetRemoteValue("daily_challenge_ui_plan", "Christmas2026");
    chests.Init();
    EXPECT_FALSE(chests.DailyChallengeBonuses().empty());
}

TEST_F(ChestRules, EveryShippedRewardIsAnItemThatItsChestCanGive) {
    // The casts rely on the chest types from Avatar to Minigame being numbered without gaps.
    for (int type = int(ChestType::Avatar); type <= int(ChestType::Minigame); ++type) {
        const Collection collection = chests.CollectionOf(ChestType(type));
        EXPECT_FALSE(collection.Empty()) << type;
        for (const auto& [id, item] : collection) {
            EXPECT_TRUE(AvatarManager::Instance().GetInfoById(id)) << id;
            EXPECT_EQ(item.Rank, "C") << id << " would shut out all items of a lower rank, in every event";
        }
    }
    // Pairs each ladder with the collection that must hold its items. Only an Id below -1 names an
    // item; tickets at -1 and badges above it pass unchecked.
    for (const auto& [ladder, collection] :
         {std::pair{&chests.dailyChallengeBonuses, &chests.ChallengeCollections},
          {&chests.jigsawActivityBonuses, &chests.ActivityCollections},
          {&chests.InstanceBonuses, &chests.InstanceCollections},
          {&chests.MinigameBonuses, &chests.MinigameCollections},
          {&chests.PvPSpecialBonuses, &chests.PvPSpecialCollections}})
        for (const DailyChallengeBonus& step : *ladder)
            EXPECT_TRUE(step.Id >= -1 || collection->Has(-step.Id)) << step.Id;
}

TEST_F(ChestRules, AnAchievementClimbsItsThresholdsWithoutAGap) {
    struct Case {
        std::vector<int> thresholds;
        int count, level, target;
        float fraction;
    };
    // A count of 7 has reached 5 but not 10, so the level is 1 and the fraction (7 - 5) / (10 - 5)
    // = 0.4. With {5, 3} and a count of 4 the climb stops at the 5, although 3 is reached, so the
    // level stays -1.
    for (const Case& one : {Case{{1, 5, 10}, 0, -1, 1, 0}, Case{{1, 5, 10}, 7, 1, 10, 0.4f},
                            Case{{1, 5, 10}, 12, 2, 10, 0}, Case{{5, 3}, 4, -1, 5, 0}}) {
        EasySave::SetInt("heading", one.count);
        const auto step = TourChestManager::CheckAchievement({3, one.thresholds});
        // The tuples compare floats exactly, which holds because 2 / 5 rounds to the same float as
        // 0.4f.
        EXPECT_EQ(std::tie(step.level, step.target, step.fraction),
                  std::tie(one.level, one.target, one.fraction));
    }
}

TEST_F(ChestRules, NoAchievementWaitsForATransferAfterTheCareer) {
    struct Case {
        int id, count, level, target;
        bool isLast;
    };
    const auto expect = [](std::initializer_list<Case> cases) {
        for (const Case& one : cases) {
            EasySave::SetInt("same_club_count", one.count);
            const auto step = TourChestManager::CheckAchievement({one.id, {2, 3}});
            EXPECT_EQ(std::tie(step.level, step.target, step.isLast),
                      std::tie(one.level, one.target, one.isLast))
                << one.id << ": " << one.count;
        }
    };
    expect({{13, 1, -1, 2, false}, {13, 2, 0, 3, false}, {13, 3, 1, 3, true}});
    GameProgress::SetProgress(PZ::ABTest::MaxSceneId() + 1);
    // Past the last scene the target of item 13 no longer runs ahead: at a count of 2 it drops
    // from 3 to 2 and isLast turns true. Item 3 does not read this counter, so it stays at level
    // -1.
    expect({{13, 1, -1, 2, true}, {13, 2, 0, 2, true}, {13, 3, 1, 3, true}, {3, 2, -1, 2, false}});
}

TEST_F(ChestRules, DamagedRecordsAreSkipped) {
    // Of two records for one badge the first is kept. The empty entry and the one without a
    // numeric id are dropped.
    EasySave::SetString("daily_challenge_badge", "191:2025.1.5,191:2025.2.1,,x:1,");
    EXPECT_THAT(BadgeList::Read(), ElementsAre(testing::FieldsAre(191, 19, "2025.1.5")));

    // The state must have as many entries as there are items. The empty second field and the
    // absent fourth both become -1.
    chests.AchievementItems.resize(4);
    EasySave::SetString("achievement", "2||1");
    EXPECT_THAT(chests.GetAchievementState(), ElementsAre(2, -1, 1, -1));

    // Reading and writing back keeps one entry: the first has a day that no calendar has, the 5
    // has no date, and for item 4 the later record replaces the earlier, the reverse of the badge
    // rule.
    EasySave::SetString("achievement_time", "3:2026.02.30|4:2025.01.09||5|4:2026.03.05");
    TourChestManager::SetAchievementTime(TourChestManager::GetAchievementTime());
    EXPECT_EQ(EasySave::GetString("achievement_time", ""), "4:2026.03.05");
}
