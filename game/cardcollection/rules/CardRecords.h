#pragma once

#include <string>
#include <vector>

// Rows of the event's tables

/// One card of a bag: the weights, 0 to 100, with which it has one, two or three stars.
struct CardCollectionBagSlot {
    int CardSlot = 0;
    int DropStar1 = 0, DropStar2 = 0, DropStar3 = 0;
};

/// The drop table of each type of bag; -1 for none.
struct CardCollectionBagPlanRow {
    int Plan = 0;
    int Common = -1, Rare = -1, Epic = -1, Legendary = -1;
};

struct CardCollectionStoreReward {
    int Id = 0;   // 0 tickets, 1 to 4 a bag of that type, -2 a wildcard
    int Count = 1;
};

struct CardCollectionStoreBag {
    int StoreBag = 0;
    int Stars = 0;   // its price
    std::vector<CardCollectionStoreReward> Rewards;
};

struct CardCollectionBinderCard {
    int BinderId = 0, CardId = 0, CardStar = 0;
    float DropPool1 = 0, DropPool2 = 0;   // weights; pool 2 opens when all of pool 1 with its star are owned
};

/// What a step of the progress pays.
struct CardCollectionBonus {
    int Progress = 0;
    int ItemId = 0;                         // 1 basic pool first, 2 hero pool first, below 0 the item -ItemId
    int ItemCount = 0, VideoBonusNum = 0;   // cells of the claim, and of its video
    std::vector<float> BonusRating;         // by cell: factor on the video's pieces
    int Badge = 0;
};

struct CardCollectionTourChestPoint {
    int SceneId = 0, BagType = 0;
};

struct CardCollectionString {
    std::string Id;
    std::vector<std::string> Contents;   // by language
};

// What happens to the album

struct CardCollectionPendingBonus {
    int Progress = 0;
    int BinderId = 0;   // for a whole album: the last one
    bool IsFull = false;
};

struct CardCollectionDraw {
    int BinderId = 0, CardId = 0, CardStar = 0;
    bool IsNew = false;
    int StarsGained = 0;   // a duplicate pays its stars
};

struct CardCollectionBagResult {
    int BagType = 0;
    std::vector<CardCollectionDraw> Cards;
    int StarsGained = 0, NewCount = 0;
    std::vector<int> CompletedBinders;   // rising
    int ProgressBefore = 0, ProgressAfter = 0;
    bool RoundCompleted = false;
    bool Success = false;
};

struct CardCollectionStorePurchaseResult {
    bool Success = false;
    std::string Error;   // "event", "closed", "config", "reward" or "stars"
    int StoreBag = 0, StarsSpent = 0;
    std::vector<CardCollectionStoreReward> Rewards;
    std::vector<int> CardBags;   // a type for each
};
