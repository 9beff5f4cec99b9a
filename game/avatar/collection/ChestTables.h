#pragma once

#include "game/avatar/collection/ChestRecords.h"

/// All tables of chests, collections and ladders, as the flags choose them.
struct ChestTables {
    Collection Collections, CollectionsHero;   // of the career's chests
    Collection ActivityCollections, ActivityBasicCollections;
    Collection ChallengeCollections, ChallengeBasicCollections;
    Collection InstanceCollections, InstanceRotationCollections;
    Collection PvPSpecialCollections, MinigameCollections;

    PZ::GameData::TableMap<int, std::shared_ptr<TourChestConfig>> localPlan;   // by career scene
    std::vector<int> VIPAvatars;

    BonusLadder dailyChallengeBonuses, jigsawActivityBonuses;   // of all events
    BonusLadder InstanceBonuses, InstanceRotationBonuses, MinigameBonuses, PvpBonuses, PvPSpecialBonuses;

    static ChestTables Read();   // throws `rt::DataError`
    /// 1 for C to 5 for SS; 0 for anything else.
    static int RankMap(const std::string& rank);
};
