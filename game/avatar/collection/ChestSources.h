#pragma once

#include "game/avatar/collection/ChestRecords.h"
#include "game/foundation/Seam.h"

namespace rt {
class Sprite;
}

/// What the chests ask of the events that hand them out. Each fills in its part at start-up.
struct ChestSources {
    template <class Signature>
    using Seam = Common::Seam<Signature>;

    /// The card event is open, and the album in the save is its own.
    Seam<bool()> areCardsRunning{"CardFlags::CardCollectionEnabled, CardCollectionManager::IsActiveEvent"};
    /// Of a ladder's step: 1 to 4 a pack, -2 a wildcard. False: not given. `CareerRewards` then shows it.
    Seam<bool(int id, int count)> grantCards{"CardCollectionManager::TryGrantCardReward"};
    Seam<std::shared_ptr<rt::Sprite>(int id)> cardSprite{"CardCollectionManager::GetCardRewardSprite"};
    Seam<bool(int id)> unlockWholeCardItem{"CardCollectionManager::TryUnlockCompletedCardAvatar"};
    Seam<const CollectionConfig*(int id)> cardItem{"CardCollectionConfig::FindCardPoolCollection"};
    Seam<Collection()> outerBuildCollection{"OuterBuildManager::CollectionRewards"};
    Seam<BonusLadder()> outerBuildBonuses{"OuterBuildManager::Bonuses"};
    Seam<void(int chapter, bool isRotation)> setChapterCollected{
        "ChampionRoad::SetInstanceCollectedRotation"};

    /// The player's own; 0 until the server has told it.
    Seam<int()> duelTier{"PvPTierInfo::CurrentTierId"};

    static ChestSources& Now();
};
