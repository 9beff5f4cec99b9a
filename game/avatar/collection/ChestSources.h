#pragma once

#include "game/avatar/collection/ChestRecords.h"
#include "game/foundation/Seam.h"

/// What the chests ask of the events that hand them out. Each fills in its part at start-up.
struct ChestSources {
    template <class Signature>
    using Seam = Common::Seam<Signature>;

    /// The card event is open, and the album in the save is its own.
    Seam<bool()> areCardsRunning{"ABTest::CardCollectionEnabled, CardCollectionSave::IsForEvent"};
    Seam<bool(int id)> unlockWholeCardItem{"CardCollectionManager::TryUnlockCompletedCardAvatar"};
    Seam<const CollectionConfig*(int id)> cardItem{"CardCollectionConfig::FindCardPoolCollection"};
    Seam<Collection()> outerBuildCollection{"OuterBuildManager::CollectionRewards"};
    Seam<BonusLadder()> outerBuildBonuses{"OuterBuildManager::Bonuses"};
    Seam<void(int chapter, bool isRotation)> setChapterCollected{
        "Win_ChapterInfoInstance::SetInstanceCollectedRotation"};
    Seam<int()> duelTier{"PvPTierInfo::CurrentTierId"};

    static ChestSources& Now();
};
