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
        /// Returns the items that it has paid, whole or in pieces.
        Seam<std::vector<int>(int scene, bool withBonus)> claim{"TourChestManager::ClaimReward"};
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
        struct Opened {
            int newCards = 0, stars = 0;
            bool endsRound = false;
        };
        /// Unseen.
        Seam<Opened(Bag)> open{"CardCollectionManager::OpenPendingBagAndAdvance"};
        Seam<void(Bag)> prepareScene{"UI_CardCollectionOpen::Prepare"};
        Seam<std::optional<Bag>(int scene)> bagAt{"CardCollectionConfig::GetTourChestPoint"};
        Seam<int(int from)> nextBagScene{"CardCollectionConfig::GetNextTourChestScene"};
        Seam<int()> lastClaimedScene{"CardCollectionSave::LastClaimedScene"};
        /// Nothing while the save has no album.
        Seam<void(int scene)> markClaimed{"CardCollectionSave::MarkSceneClaimed"};

        std::optional<Bag> UnclaimedAt(int scene) const;
    } cards;

    /// What the way back to the map has paid without a screen of its own: for matches that were won in the
    /// other style, or behind a jump. It stays in the save until the map tells of it.
    struct Unseen {
        std::vector<int> items;        // whole or in pieces, each once
        int newCards = 0, stars = 0;   // the others have turned into stars
        int tickets = 0;               // for bags and wildcards that an event has left over

        bool IsAny() const { return !items.empty() || newCards + stars + tickets > 0; }
        static Unseen Stored();
        void Store() const;
    };

    static CareerRewards& Now();
};
