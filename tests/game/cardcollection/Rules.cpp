/*
 * Plays the card album through its rules: bags are opened, cards and stars booked, bonuses queued
 * and claimed, until a round or the whole event ends. Config holds the tables, Save the stored
 * state and Rules the actions that join them, so most tests load small tables, act through Rules
 * and compare what Save has written. The damaged-input tests announce the expected errors before
 * the reading that raises them. One test instead simulates a thousand rounds to guard the pace of
 * the real tables.
 */
#include <cstdio>

#include "game/avatar/collection/TourChestManager.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/foundation/log/EventLog.h"
#include "game/level/CareerRewards.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "runtime/core/Random.h"
#include "tests/game/cardcollection/Album.h"

using testing::ElementsAre;

struct CardRules : WithAlbum {};

TEST_F(CardRules, ARoundInOneBag) {
    UseTinyAlbum();
    std::map<std::string, int> events;
    EventLog::SetReady();
    // The blacklist hook serves as a counter: it sees each event's name, and since a count is
    // never below zero it blocks none. It refers to the local map, so it is removed as soon as the
    // bag is open.
    EventLog::Logger().IsEventBlackList = [&](std::string_view name) {
        return ++events[std::string(name)] < 0;
    };
    // These wait before the round ends and must survive the change to round 2.
    Save::AddPendingBags({2});
    Save::AddPendingWildcards(1);

    const CardCollectionBagResult bag = Rules::OpenBag(1);
    EventLog::Logger().IsEventBlackList = {};

    // Nine new cards complete nine binders, and the last of them also brings the tenth step for
    // the full album, so progress runs from 0 to 10. No card is a duplicate, hence no stars.
    EXPECT_EQ(
        std::tuple(bag.NewCount, bag.StarsGained, bag.ProgressBefore, bag.ProgressAfter, bag.RoundCompleted),
        std::tuple(9, 0, 0, 10, true));
    EXPECT_THAT(bag.CompletedBinders, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9));
    EXPECT_EQ(
        std::tuple(Save::Round(), Stored("cards"), Stored("pending_bags"), Save::PendingWildcardCount()),
        std::tuple(2, "", "2", 1))
        << "what waits begins the next album";
    // Each entry reads progress, binder and a 1 for the full-album bonus. Binder 9 therefore
    // appears twice, once for itself and once for the album.
    EXPECT_EQ(Stored("pending_bonus"), "1:1:0,2:2:0,3:3:0,4:4:0,5:5:0,6:6:0,7:7:0,8:8:0,9:9:0,10:9:1");
    EXPECT_EQ(std::pair(events["card_collection"], events["card_binder_collection"]), std::pair(1, 9));
}

TEST_F(CardRules, TheFirstPoolIsOwnedBeforeTheSecondOpensAndPityEndsARunOfDuplicates) {
    Config::Load({{"card_collection_bag_drop1.csv",
                   dropHeader + std::string("1,0,0,100")}});   // one card of three stars
    // Binders 1 to 4 make up the first pool for three-star cards, so until four cards are owned no
    // draw may come from a later binder.
    for (bool wasDuplicate = false; Save::CollectedCount() < 9;) {
        const bool hadFirstPool = Save::CollectedCount() >= 4;
        const int stars = Save::StarBalance();
        const CardCollectionDraw draw = Rules::OpenBag(1).Cards.at(0);
        EXPECT_TRUE(hadFirstPool || draw.BinderId <= 4);
        // A duplicate must be followed by a new card. The assertion stops the test, since endless
        // duplicates would keep the loop from ending.
        ASSERT_TRUE(draw.IsNew || !wasDuplicate);
        // A duplicate pays as many stars as the card has, here 3; a new card pays none.
        EXPECT_EQ(Save::StarBalance() - stars, draw.IsNew ? 0 : 3);
        wasDuplicate = !draw.IsNew;
    }
}

TEST_F(CardRules, ARoundTakesAboutTwoSeasons) {
    PlayerSetting::StopSaving();

    const auto road = Config::GetTourChestScenesInRange(26, 201);
    std::vector<int> bags, matches;
    for (int seed = 0; seed < 1000; ++seed) {
        rt::Random::FixSeedForTest(seed);
        // Every seed needs a clean album: the save is emptied, bound to event 1 again, and only
        // then is the round started.
        Save::ResetAll();
        Save::EnsureForEvent(1, 0);
        Rules::EnsureActiveRoundStarted();
        size_t opened = 0;
        // Bags come in the order of the road. at() throws if the road ends before the round does,
        // so a round that can't be finished is not counted.
        while (!Rules::OpenBag(road.at(opened++).BagType).RoundCompleted) {
        }
        bags.push_back(static_cast<int>(opened));
        // opened has already moved past the last bag, hence the minus one. Matches are counted
        // from scene 26.
        matches.push_back(road[opened - 1].SceneId - 26);
    }
    std::ranges::sort(bags);
    std::ranges::sort(matches);
    std::printf("a round without videos and store: %d bags (worst %d), %d matches (worst %d)\n", bags[500],
                bags.back(), matches[500], matches.back());
    // Index 500 of the 1000 sorted values is the median, which may lie between 32 and 44 matches.
    EXPECT_NEAR(matches[500], 38, 6);
    EXPECT_LE(matches.back(), 70);
}

TEST_F(CardRules, DamagedTextsAreReadAsFarAsTheyAreSound) {
    // Written past Save on purpose, with blanks, gaps, words and numbers out of range, as a
    // damaged save might hold them.
    EasySave::SetString("card_collection_cards", " 4-1 ,,x-2,3-0,05-2");
    EasySave::SetString("card_collection_pending_bonus", "10:4:1,20:3,abc,0:2:0");
    EasySave::SetString("card_collection_pending_bags", "2,7,,x,1");
    EasySave::SetString("card_collection_bonus_exhaust_round", "1:");
    EasySave::SetInt("card_collection_pending_wildcards", -4);
    for (const char* kind : {"card", "pending bonus", "pending bag", "bonus exhaust round"})
        ExpectError(rt::Format("bad {0} token", kind));

    // Each addition also writes its list back, so the stored texts below show the cleaned form.
    Save::CollectCard(12, 3);
    Save::AddPendingFullBonus(30, -2);
    Save::AddPendingBags({4});
    Save::AddPendingWildcards(2);
    Rules::EnsureActiveRoundStarted();

    // 4-1 loses its blanks and 05-2 its leading zero, while x-2 and the zero-star 3-0 are dropped.
    // The order is that of text, so 12-3 comes before 4-1.
    EXPECT_EQ(Stored("cards"), "12-3,4-1,5-2");
    // 20:3 lacks its last part and gets 0, progress 0 is refused, and the binder -2 is stored as
    // 0.
    EXPECT_EQ(Stored("pending_bonus"), "10:4:1,20:3:0,30:0:1");
    EXPECT_EQ(Stored("pending_bags"), "2,1,4");
    // A negative count is taken as zero, so -4 and two more make 2.
    EXPECT_EQ(Save::PendingWildcardCount(), 2);
    EXPECT_FALSE(Rules::IsBonusRoundStartExhausted(1));
}

TEST_F(CardRules, ABadRowIsNamedAndTheRestLoads) {
    for (const char* error :
         {"drop_star out of [0,100], skip slot 2", "skip card 1-2", "duplicate card 1-1",
          "card_collection_binder_1.csv, row 5: binder 2 is the last", "missing column stars",
          "collection_avatar_jigsaw_card.csv, row 2: the pieces of 22005"})
        ExpectError(error);
    Config::Load({{"card_collection_bag_drop1.csv", dropHeader + std::string("3,0,0,0\n2,0,101,0\n1,5,5,5")},
                  {"card_collection_binder_1.csv",
                   "binder_id,card_id,card_star,drop_pool1,drop_pool2\n1,1,1,0,5\n1,2,1,100.5,0\n1,1,2,5,"
                   "5\n2,1,1,5,5"},
                  {"card_collection_store_plan0.csv", "storebag\n1"},
                  {"collection_avatar_jigsaw_card.csv", "avatar,rank,pieces,piecesByClaim\n22005,C,6,6"}});
    // Slot 2 is dropped for its 101, leaving two slots. They are sorted, so slot 1 comes first
    // although slot 3 was written above it. Binder 1 keeps one card of three rows.
    EXPECT_EQ(std::tuple(Config::GetBagDrop(1).size(), Config::GetBagDrop(1)[0].CardSlot,
                         Config::GetBinderCardCount(1)),
              std::tuple(2u, 1, 1));
    // The plan has no stars column, so it offers no bag to buy.
    EXPECT_EQ(Rules::PurchaseStoreBag(1).Error, "config");
    EXPECT_EQ(Config::GetCardString("bindername1"), "Harwick Town");
}

TEST_F(CardRules, TheStoreBooksAllOrNothing) {
    Config::Load({{"card_collection_store_plan0.csv",
                   "storebag,stars,reward1_id,reward1_count,reward2_id,reward3_id\n1,30,2,3,-2,0\n2,1,7,1"}});
    const int tickets = RewindCoinData::Count();
    Save::AddStars(29);
    // At 29 stars the first bag is too dear, while the second costs only 1 but fails for its
    // unknown reward 7. Neither may take a star: one more must make exactly the 30 needed.
    EXPECT_EQ(Rules::PurchaseStoreBag(1).Error, "stars");
    EXPECT_EQ(Rules::PurchaseStoreBag(2).Error, "reward");
    Save::AddStars(1);
    EXPECT_TRUE(Rules::PurchaseStoreBag(1).Success);
    // Reward 2 with count 3 becomes three bags of type 2. The other two rewards have no count
    // column and bring one wildcard and one ticket.
    EXPECT_EQ(std::tuple(Save::StarBalance(), Stored("pending_bags"), Save::PendingWildcardCount(),
                         RewindCoinData::Count() - tickets),
              std::tuple(0, "2,2,2", 1, 1));
    EXPECT_FALSE(Save::StoreNotification());
}

TEST_F(CardRules, AVideoPaysMoreButNeverMoreThanIsLackingAndLeavesTheQueue) {
    Config::Load(
        {{"card_collection_bonus_1.csv",
          "progress,item_id,item_count,video_bonus_num,badge,bonus_rating\n25,1,1,2,0,1.5|2\n1,-4009,1,0,0,"},
         {"collection_avatar_jigsaw_trail_1.csv",
          "avatar,rank,pieces,piecesByClaim\n3006,C,12,3|9\n8003,C,12,3|9"}});
    LocalDataBase::AddAvatarJigsawQuantity(8003, 8, 0);
    Save::AddPendingBonus(1, 1);
    Save::AddPendingBonus(1, 2);
    // Step 35 has no row and is paid from that of 25. For 3006 the first claim of 3 pieces times
    // 1.5 gives 4.5, paid as 5; 8003 already has 8 of 12, so it gets no more than 4.
    EXPECT_THAT(Rules::ClaimCardCollectionBonus(35, true).Amount, ElementsAre(5, 4, 0));
    EXPECT_EQ(std::pair(Save::PendingBonusCount(), LocalDataBase::GetAvatarJigsawClaimIndex(3006, 0)),
              std::pair(2, 0));

    // Both claims use the queued steps at 1. The first gives item 4009 itself, so the second has
    // to pay a ticket instead.
    EXPECT_EQ(Rules::ClaimCardCollectionBonus(1, false).JigsawId[0], 4009);
    EXPECT_EQ(Rules::ClaimCardCollectionBonus(1, false).RewardKind[0],
              TourChestConfig::RewardKindTicket);   // it is owned now
}

TEST_F(CardRules, TheThirdRoundWithNothingToWinClosesTheEventAndPaysForWhatWaits) {
    // With every item of all three pools unlocked, no bonus has anything left to win.
    for (const auto pool : {Config::BasicCardPool, Config::HeroCardPool, Config::ActivityCardPool})
        for (const CollectionConfig& item : pool().Items) TourChestManager::Unlock(item);
    for (const char* last : {"bag", "bag of the road", "wildcard"}) {
        SCOPED_TRACE(last);
        Save::ResetAll();
        GameProgress::SetProgress(30);
        Rules::Activate();
        UseTinyAlbum();
        Rules::OpenBag(1);
        // Each claim must take its entry off the queue, or this loop would not end.
        while (const auto bonus = Save::PeekPendingBonus())
            Rules::ClaimCardCollectionBonus(bonus->Progress, false);
        // Round 2 is marked as begun with nothing left to win, but the event stays open until that
        // round is finished too.
        EXPECT_EQ(Stored("bonus_exhaust_round"), "2:1");
        EXPECT_TRUE(PZ::CardFlags::CardCollectionEnabled());

        Save::AddPendingBags({1, 3});
        Save::AddPendingWildcards(2);
        GameProgress::SetProgress(41);
        const auto road = Rules::CollectPendingBags();
        ASSERT_GT(road.size(), 1u);
        const int tickets = RewindCoinData::Count();
        // last is a plain pointer, so one side is made a std::string to compare the text and not
        // the address.
        if (last == std::string("bag")) {   // none of its steps has a badge or an item of its own
            Rules::OpenBag(1, Save::RemoveFirstPendingBag);
        } else if (last == std::string("wildcard")) {
            // Eight cards are collected directly, so that the wildcard supplies the ninth and ends
            // the round.
            for (int binder = 1; binder <= 8; ++binder) Save::CollectCard(binder, 1);
            EXPECT_TRUE(Rules::UseWildcard(9, 1));
        } else {
            Rules::OpenPendingBagAndAdvance({road[0].SceneId, 1});
        }
        EXPECT_EQ(std::pair(Save::PendingBonusCount(), Save::ClosedRound()), std::pair(0, 3));
        EXPECT_EQ(std::pair(Stored("pending_bags"), Save::PendingWildcardCount()),
                  std::pair(std::string(), 0));
        // One ticket for each of the two bags, two wildcards and the road's bags, less the one
        // just used up. With three bags on the road that makes 6.
        EXPECT_EQ(RewindCoinData::Count() - tickets, 2 + 2 + std::ssize(road) - 1);   // one is opened
        EXPECT_FALSE(PZ::CardFlags::CardCollectionEnabled());
        EXPECT_EQ(Rules::PurchaseStoreBag(1).Error, "closed");
    }
}

TEST_F(CardRules, TheNextEventPaysForWhatTheLastOneHasLeft) {
    EasySave::SetInt("card_collection_event", 5);
    Save::AddPendingBags({4});
    Save::AddPendingWildcards(1);
    const int tickets = RewindCoinData::Count();
    // The second start must find nothing left to pay: one bag and one wildcard make 2 tickets, not
    // 4.
    for (int start = 0; start < 2; ++start) Rules::Activate();
    EXPECT_EQ(std::pair(RewindCoinData::Count() - tickets, Stored("pending_bags")),
              std::pair(2, std::string()));
    EXPECT_EQ(CareerRewards::Unseen::Stored().tickets, 2);
}

TEST_F(CardRules, AnEventThatThisVersionDoesNotKnowLeavesTheAlbumAlone) {
    for (const char* table : {"binder", "bonus", "event"})
        ExpectError(rt::Format("csv not exist: card_collection_{0}_7.csv", table));
    // These stars show whether the album survives. A change of event normally clears what is left,
    // but event 7 has no tables, so Activate must leave the save untouched for the return to event
    // 1.
    Save::AddStars(5);
    PZ::ABTest::SetRemoteValue("card_collection_event_id", "7");
    Rules::Activate();
    EXPECT_FALSE(PZ::CardFlags::CardCollectionEnabled());   // the map hands out plain chests
    PZ::ABTest::SetRemoteValue("card_collection_event_id", "1");
    Rules::Activate();
    EXPECT_EQ(std::pair(PZ::CardFlags::CardCollectionEnabled(), Save::StarBalance()), std::pair(true, 5));
}
