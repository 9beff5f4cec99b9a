#pragma once

#include <functional>
#include <memory>
#include <set>

#include "game/cardcollection/rules/CardCollectionConfig.h"

namespace rt {
class Sprite;
}

/// The rules of the card event. They keep no state: all is in `CardCollectionSave` and the tables.
///
/// Each call that pays changes everything in memory and then writes the save once, so a kill leaves all of it
/// or nothing. It shows nothing; `CardCollectionFlow` shows what is pending.
class CardCollectionManager {
public:
    static constexpr const char *EventBundleName = "card_collection_event",
                                *CommonBundleName = "card_collection";
    static constexpr int CardRewardIdWildcard = -2;
    static constexpr float CardRewardIconAngle = -10;   // degrees, where other screens show a reward
    static constexpr int BonusNodesPerRound = CardCollectionConfig::BindersPerRound + 1;

    // The event and its rounds

    /// Loads the tables and makes the album this event's.
    static void Activate();
    static bool EnsureSaveReady();
    static bool IsActiveEvent();
    static bool IsCardCollectionClosed();
    static bool IsCardCollectionAssetReady();
    /// A round begins when the last bonus of the one before is claimed.
    static void EnsureActiveRoundStarted();
    static bool IsCurrentRoundStartExhausted();
    static bool IsBonusRoundStartExhausted(int progress);
    /// When the event is over for the player: a ticket for each bag and wildcard that still waits. The map
    /// tells of them. The caller writes the save.
    static void PayForWaiting();
    static int GetRewardRound(int progress) {
        return progress < 1 ? 1 : (progress - 1) / BonusNodesPerRound + 1;
    }

    // Bags and wildcards won in other events; `CardCollectionFlow::Resume` shows them

    static bool IsCardBagRewardId(int id) { return id >= 1 && id <= CardCollectionConfig::BagTypeLegendary; }
    static bool IsCardRewardId(int id) { return IsCardBagRewardId(id) || id == CardRewardIdWildcard; }
    /// False: the caller pays in his own way.
    [[nodiscard]] static bool TryGrantCardReward(int id, int count);
    static std::shared_ptr<rt::Sprite> GetCardRewardSprite(int id);

    // Bags (_Bags.cpp). `onDrawn` runs before the save is written, when the bag held a card: the place to
    // take it off a list.

    using Drawn = std::function<void()>;
    static CardCollectionBagResult OpenBag(int bagType, const Drawn& onDrawn = {});
    static CardCollectionBagResult OpenBagAtScene(int bagType, int sceneId);
    /// All that wait on the list, as one: its type is the best of theirs. One that ends the round is the
    /// last.
    static CardCollectionBagResult OpenWaitingBags();
    /// Of the matches won since the last one that was claimed.
    static std::vector<CardCollectionTourChestPoint> CollectPendingBags();
    static CardCollectionBagResult OpenPendingBagAndAdvance(CardCollectionTourChestPoint point);

    // Binders, wildcards and the star store (_Binders.cpp)

    static bool IsBinderComplete(int binderId);
    static bool HasUncollectedCard();
    [[nodiscard]] static bool UseWildcard(int binderId, int cardId);
    static CardCollectionStorePurchaseResult PurchaseStoreBag(int storeBag);

    // Bonus chests (_Bonus.cpp)

    static constexpr int CardBonusMaxSlots = TourChestConfig::Slots;
    static int ResolveBonusRow(int progress);
    /// `bBonus`: what the video adds; that leaves the queue alone.
    static TourChestConfig ClaimCardCollectionBonus(int progress, bool bBonus);
    static TourChestConfig PreviewCardCollectionBonusVideo(int progress);
    static std::string& LastClaimSummary();
    /// All that the pools hold is owned.
    static bool AreCardPoolsExhausted();
    static bool TryUnlockCompletedCardAvatar(int avatarId);

private:
    using CardBonusPool = CardCollectionConfig::CardBonusPool;
    struct CardBonusSlotPlan {
        int Kind = TourChestConfig::RewardKindNone;
        const CollectionConfig* Collection = nullptr;
        int Id = 0, Amount = 0;
        ChestType Bucket = ChestType::None;
        int ClaimIndex = 0;
    };
    struct CardBonusPlan {
        int Progress = 0;
        bool IsVideoBonus = false, RoundStartExhausted = false;
        std::vector<CardBonusSlotPlan> Slots;
        std::vector<CardBonusSlotPlan> CompletedAvatars;   // whole already: only unlocked, without a cell
    };

    static bool IsRoundDue();
    static void BeginPendingRound();

    static CardCollectionBagResult OpenBagCore(int bagType, int claimedSceneId, const Drawn& onDrawn);
    static int RollStar(const CardCollectionBagSlot& slot);
    static const CardCollectionBinderCard* DrawCard(int cardStar, const std::set<std::string>& exclude);

    static void SettleBinders(CardCollectionBagResult& result);
    static bool SettleCompletedBinders(const std::vector<int>& completedBinders);
    static bool ShouldEnqueueBonus(int progress, bool roundExhausted);
    static bool IsStarComplete(int cardStar);
    static std::vector<int> GetCompletedStars();

    static CardBonusPlan BuildCardBonusPlan(int progress, bool bBonus);
    static void AddCardBonusSlotsFromPool(CardBonusPlan& plan, const CardBonusPool& pool, int count,
                                          const std::vector<float>& ratings, std::set<int>& picked);
    static CardBonusSlotPlan PinnedSlot(int progress, int avatarId);
    static CardBonusSlotPlan AvatarSlot(const CollectionConfig& item, ChestType bucket, bool bBonus,
                                        float rating);
    static void ApplyCardBonusPlan(const CardBonusPlan& plan);
    static TourChestConfig BuildCardBonusConfig(const CardBonusPlan& plan);
    static std::string DescribeCardBonusPlan(const CardBonusPlan& plan);
    static void SettleCompletedCardAvatars();
    static bool UnlockCardBonusAvatarIfComplete(const CollectionConfig& item, ChestType bucket);
};
