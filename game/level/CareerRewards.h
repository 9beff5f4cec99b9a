#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "game/foundation/Seam.h"

/// What lies on the career's road, as the way back to the map and the map's points ask for it. Chests and
/// cards fill in their parts at start-up.
struct CareerRewards {
    template <class Signature>
    using Seam = Common::Seam<Signature>;
    using Done = std::function<void()>;

    enum class ChestType { None, Avatar, Player };
    struct Bag {
        int scene = 0;
        int type = 0;   // 1 to 4
    };

    struct Chests {
        /// The unclaimed chest of a scene.
        Seam<ChestType(int scene)> at{"TourChestManager::IsChestAvailable"};
        Seam<bool(int scene)> isNext{"TourChestManager::IsNextConfig"};
        /// The last scene whose chest must have been opened, by what the player has got.
        Seam<int()> lastOpened{"LastOpenedChest"};
        Seam<void(int scene, bool withBonus)> claim{"TourChestManager::ClaimReward"};
        /// Before the chest's scene is shown. That calls `claim` once, and `SwitchToLevelSelect` when it
        /// closes.
        Seam<void(int scene, ChestType, std::function<void(bool withBonus)> claim)> prepareScene{
            "UI_OpenTourChest::Prepare"};
    } chests;

    /// While the card event runs, its bags take the place of the chests.
    struct Cards {
        Seam<void()> ensureRound{"CardCollectionManager::EnsureActiveRoundStarted"};
        Seam<bool()> isEnabled{"CardFlags::CardCollectionEnabled"};
        Seam<bool()> areAssetsReady{"CardCollectionManager::IsCardCollectionAssetReady"};
        Seam<bool()> hasPendingBonus{"CardCollectionFlow::HasPendingBonus"};
        Seam<bool()> hasPendingWork{"CardCollectionFlow::HasPendingWork"};
        Seam<bool()> isPlaying{"CardCollectionFlow::IsPlaying"};
        Seam<void(Done)> resume{"CardCollectionFlow::Resume"};   // calls it exactly once
        Seam<std::vector<Bag>()> pendingBags{"CardCollectionManager::CollectPendingBags"};
        Seam<bool(int type)> hasDropTable{"CardCollectionConfig::GetBagDrop"};
        /// Unseen. True when it has completed a round.
        Seam<bool(Bag)> open{"CardCollectionManager::OpenPendingBagAndAdvance"};
        Seam<void(Bag)> prepareScene{"UI_CardCollectionOpen::Prepare"};
        Seam<std::optional<Bag>(int scene)> bagAt{"CardCollectionConfig::GetTourChestPoint"};
        Seam<int(int from)> nextBagScene{"CardCollectionConfig::GetNextTourChestScene"};
        Seam<int()> lastClaimedScene{"CardCollectionSave::LastClaimedScene"};
        /// Nothing while the save has no album.
        Seam<void(int scene)> markClaimed{"CardCollectionSave::MarkSceneClaimed"};

        std::optional<Bag> UnclaimedAt(int scene) const;
    } cards;

    /// On the way to the other style's menu. That style pays bags of its own for its matches, so those of the
    /// cards count as claimed. What the map still owes goes into the album unseen.
    void PassCardBags() const;

    static CareerRewards& Now();
};
