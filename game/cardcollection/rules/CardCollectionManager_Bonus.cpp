// A bonus chest is first planned, then paid; the offer of a video only plans.

#include <algorithm>
#include <cmath>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/BadgeList.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace {

// Works out what a bonus chest holds, pays it and describes it. A plan is built from the table
// row, the pools and what the player owns, without changing anything; a claim then turns that one
// plan into the answer for the screen and into the payment, so both agree. A preview stops after
// the answer. Pieces are counted for an item and its chest type together, and an item is unlocked
// once that count reaches its full quantity. The payment changes memory only, and the claim writes
// the save after the queue has moved on.
constexpr const char* bonusTag = CardCollectionConfig::LogTag;

bool OwnsAvatar(int id) {
    return AvatarManager::Instance().IsItemUnLocked(id, false);
}

// The pools are used up in this order. Only `itemId` 2 puts the hero pool first; other values,
// pinned rows included, start with the basic one.
std::array<const CardCollectionConfig::CardBonusPool*, 3> BuildCardPoolPriority(int itemId = 1) {
    std::array pools{&CardCollectionConfig::BasicCardPool(), &CardCollectionConfig::HeroCardPool(),
                     &CardCollectionConfig::ActivityCardPool()};
    if (itemId == 2) std::swap(pools[0], pools[1]);
    return pools;
}

// A pool that is not loaded does not count as unlocked, so missing tables do not make the pools
// look exhausted. A loaded pool without items does count.
bool IsCardPoolFullyUnlocked(const CardCollectionConfig::CardBonusPool* pool) {
    return pool->Loaded && std::ranges::all_of(pool->Items, OwnsAvatar, &CollectionConfig::Id);
}

}   // namespace

// Past the table, the rows of the last round repeat. If that round began at row 31 and had 10
// nodes, progress 47 would give (47 - 31) % 10 + 31 = 37, and progress 41 row 31 again.
int CardCollectionManager::ResolveBonusRow(int progress) {
    constexpr int first = CardCollectionConfig::LastRoundFirstRow;
    return progress <= CardCollectionConfig::LastBonusRow ? progress
                                                          : (progress - first) % BonusNodesPerRound + first;
}

TourChestConfig CardCollectionManager::ClaimCardCollectionBonus(int progress, bool bBonus) {
    if (!IsActiveEvent()) {
        rt::Log::Error("{0} claim card bonus {1} skipped: no active event save", bonusTag, progress);
        return {.SceneId = progress};
    }
    const CardBonusPlan plan = BuildCardBonusPlan(progress, bBonus);
    const TourChestConfig answer = BuildCardBonusConfig(plan);
    ApplyCardBonusPlan(plan);
    if (!bBonus) {
        if (const auto head = CardCollectionSave::PeekPendingBonus(); head && head->Progress != progress)
            rt::Log::Error("{0} pending bonus mismatch: queue head {1}, claiming {2}", bonusTag,
                           head->Progress, progress);
        // The entry goes before `BeginPendingRound`, because a new round waits for the last bonus
        // of the old one to be claimed.
        CardCollectionSave::RemoveFirstPendingBonus();
        BeginPendingRound();
    }
    PlayerSetting::Save();
    LastClaimSummary() = DescribeCardBonusPlan(plan);
    rt::Log::Info("{0} claim card bonus progress={1} bonus={2} slots={3} success={4} claimed={5}", bonusTag,
                  progress, bBonus, int(plan.Slots.size()), answer.Success, answer.Claimed);
    return answer;
}

// Plans as a video claim would, with no chance involved, so the claim gives the same as long as
// the owned items, pieces and claim indexes stay as they are. Paying the chest itself changes
// them, so a preview made before that can differ.
TourChestConfig CardCollectionManager::PreviewCardCollectionBonusVideo(int progress) {
    return IsActiveEvent() ? BuildCardBonusConfig(BuildCardBonusPlan(progress, true))
                           : TourChestConfig{.SceneId = progress};
}

// Gives a reference, so a caller can also clear or replace the text. The next claim overwrites it.
std::string& CardCollectionManager::LastClaimSummary() {
    static rt::Static<std::string> summary;
    return *summary;
}

// --- Planning

CardCollectionManager::CardBonusPlan CardCollectionManager::BuildCardBonusPlan(int progress, bool bBonus) {
    CardBonusPlan plan{.Progress = progress, .IsVideoBonus = bBonus};
    const CardCollectionBonus* row = CardCollectionConfig::GetBonus(ResolveBonusRow(progress));
    if (!row) {
        rt::Log::Error("{0} claim card bonus {1} skipped: no bonus row {2}", bonusTag, progress,
                       ResolveBonusRow(progress));
        return plan;
    }
    const int round = GetRewardRound(progress);
    if (!bBonus) {
        const std::optional<bool> noted = CardCollectionSave::TryGetBonusExhaustRound(round);
        // The state noted at the start of the round wins over the live one, so unlocking the last
        // item halfway does not empty the chests still to come. A video skips this and keeps
        // `RoundStartExhausted` false; its pools are simply empty if all is owned.
        plan.RoundStartExhausted = noted ? *noted : AreCardPoolsExhausted();
        if (!noted)
            rt::Log::Warning("{0} bonus {1} round {2} has no exhaust snapshot, use live state {3}", bonusTag,
                             progress, round, plan.RoundStartExhausted);
    }

    // A negative `ItemId` pins an item: -57 gives item 57 in the chest, while the video of that
    // row draws from the pools instead. An unsupported value adds no item, but the badge or ticket
    // below still applies.
    if (row->ItemId == 0 || row->ItemId > 2) {
        rt::Log::Error("{0} card bonus {1}: unsupported item_id {2}", bonusTag, progress, row->ItemId);
    } else if (row->ItemId < 0 && !bBonus) {
        plan.Slots.push_back(PinnedSlot(progress, -row->ItemId));
    } else if (!plan.RoundStartExhausted) {
        // The chest has a fixed number of cells, and the plan is copied into them by index, so the
        // count may not go beyond it.
        const int count = std::clamp(bBonus ? row->VideoBonusNum : row->ItemCount, 0, CardBonusMaxSlots);
        std::set<int> picked;
        for (const CardBonusPool* pool : BuildCardPoolPriority(row->ItemId))
            AddCardBonusSlotsFromPool(plan, *pool, count, row->BonusRating, picked);
    }
    // A video adds neither badge nor ticket, so its plan can stay empty.
    if (bBonus) return plan;

    // The badge needs a cell of its own after the items. A ticket fills a chest that has neither
    // item nor badge, unless the round started exhausted; then the chest stays empty.
    if (row->Badge > 0 && std::ssize(plan.Slots) >= CardBonusMaxSlots)
        rt::Log::Error("{0} card bonus {1}: no free cell for badge {2}", bonusTag, progress, row->Badge);
    else if (row->Badge > 0)
        plan.Slots.push_back({.Kind = TourChestConfig::RewardKindBadge, .Id = row->Badge, .Amount = 1});
    else if (plan.Slots.empty() && !plan.RoundStartExhausted)
        plan.Slots.push_back({.Kind = TourChestConfig::RewardKindTicket, .Amount = 1});
    else if (plan.Slots.empty() && progress >= CardCollectionConfig::LastRoundFirstRow)
        rt::Log::Warning("{0} round {1} starts exhausted, activity closed", bonusTag, round);
    return plan;
}

void CardCollectionManager::AddCardBonusSlotsFromPool(CardBonusPlan& plan, const CardBonusPool& pool,
                                                      int count, const std::vector<float>& ratings,
                                                      std::set<int>& picked) {
    // `count` is for the whole chest, not for one pool. With a count of 3 and one item left in the
    // first pool, the second gives up to two, and a later pool is not touched once the cells are
    // full.
    if (std::ssize(plan.Slots) >= count) return;
    if (!pool.Loaded)
        return rt::Log::Error("{0} card reward pool '{1}' not loaded, skip", bonusTag, pool.Label);
    for (const CollectionConfig& item : pool.Items) {
        // `picked` is shared by the pools, so an item listed in two of them is planned once.
        if (OwnsAvatar(item.Id) || !picked.insert(item.Id).second) continue;
        // The rating belongs to the cell the item would take, so this is read before the push. A
        // cell beyond the list has rating 1.
        const size_t cell = plan.Slots.size();
        const CardBonusSlotPlan slot =
            AvatarSlot(item, pool.Bucket, plan.IsVideoBonus, cell < ratings.size() ? ratings[cell] : 1);
        // All its pieces are there but it is still locked. It goes to the other list and takes no
        // cell, so the search goes on for an item that can still use pieces.
        if (slot.Amount < 1)
            rt::Log::Info("{0} card bonus {1}: avatar {2} reached card amount {3}, unlock only", bonusTag,
                          plan.Progress, item.Id, item.Quantity);
        (slot.Amount < 1 ? plan.CompletedAvatars : plan.Slots).push_back(slot);
        if (std::ssize(plan.Slots) >= count) return;
    }
}

/// A ticket stands in for an item that is owned already.
CardCollectionManager::CardBonusSlotPlan CardCollectionManager::PinnedSlot(int progress, int avatarId) {
    const CollectionConfig* item = CardCollectionConfig::TryGetSpecialCard(avatarId);
    // Pieces of a pinned item are counted under `ChestType::None`, apart from those the pools
    // give.
    if (item && !OwnsAvatar(avatarId)) return AvatarSlot(*item, ChestType::None, false, 1);
    if (!item)
        rt::Log::Error("{0} card bonus {1}: pinned item {2} not found in collection_avatar_jigsaw_card.csv",
                       bonusTag, progress, avatarId);
    return {.Kind = TourChestConfig::RewardKindTicket, .Amount = 1};
}

/// Never more pieces than the item lacks.
CardCollectionManager::CardBonusSlotPlan CardCollectionManager::AvatarSlot(const CollectionConfig& item,
                                                                           ChestType bucket, bool bBonus,
                                                                           float rating) {
    // A negative index is treated as the first claim.
    const int claim = std::max(0, LocalDataBase::GetAvatarJigsawClaimIndex(item.Id, int(bucket)));
    const int lacking = item.Quantity - LocalDataBase::GetAvatarJigsawQuantity(item.Id, int(bucket));
    // Outside the jigsaw test one claim gives the whole item.
    int amount = std::max(1, item.Quantity);
    // The rating raises only the video's share, rounded up: 5 pieces at 1.5 are 7.5, so 8. If the
    // item lacks 6, the limit below makes it 6. A rating of 0 or less counts as 1.
    if (PZ::ABTest::CollectionAvatarJigsaw())
        amount = rt::ToIntClamped(std::ceil(item.PiecesOfClaim(claim) * (bBonus && rating > 0 ? rating : 1)));
    // Filled by position, so this must follow the order of the fields in `CardBonusSlotPlan`. The
    // inner limit can be negative when more pieces are held than needed, hence the outer 0.
    return {TourChestConfig::RewardKindAvatar,      &item,  item.Id,
            std::max(0, std::min(amount, lacking)), bucket, claim};
}

// --- Paying

void CardCollectionManager::ApplyCardBonusPlan(const CardBonusPlan& plan) {
    // Adds to what is held, so a plan may be applied only once.
    for (const CardBonusSlotPlan& slot : plan.Slots) {
        if (slot.Kind == TourChestConfig::RewardKindBadge) {
            BadgeList::Grant(slot.Id);
        } else if (slot.Kind == TourChestConfig::RewardKindTicket) {
            RewindCoinData::SetCount(RewindCoinData::Count() + slot.Amount);
        } else {
            LocalDataBase::AddAvatarJigsawQuantity(slot.Id, slot.Amount, int(slot.Bucket));
            // The index decides how many pieces the next claim gives. A video leaves it alone, so
            // it does not move the item on to its next step.
            if (!plan.IsVideoBonus)
                LocalDataBase::SetAvatarJigsawClaimIndex(slot.Id, slot.ClaimIndex + 1, int(slot.Bucket));
            // After the pieces are added, because the check reads the stored quantity.
            UnlockCardBonusAvatarIfComplete(*slot.Collection, slot.Bucket);
        }
    }
    // These have no pieces to add; the unlock is all that is left to do.
    for (const CardBonusSlotPlan& whole : plan.CompletedAvatars)
        UnlockCardBonusAvatarIfComplete(*whole.Collection, whole.Bucket);
}

TourChestConfig CardCollectionManager::BuildCardBonusConfig(const CardBonusPlan& plan) {
    // `Success` says that at least one cell is filled. `Claimed` is set for a preview too, so it
    // is no proof of payment.
    TourChestConfig chest{.SceneId = plan.Progress, .Success = !plan.Slots.empty(), .Claimed = true};
    if (const CardCollectionBonus* row = CardCollectionConfig::GetBonus(ResolveBonusRow(plan.Progress))) {
        // These are the numbers of the table row; the cells really filled can be fewer.
        chest.ItemCount = row->ItemCount;
        chest.BonusItemCount = row->VideoBonusNum;
        chest.BonusItemRating = row->BonusRating;
        chest.BadgeId = plan.IsVideoBonus ? 0 : row->Badge;
    }
    for (size_t cell = 0; cell < plan.Slots.size(); ++cell) {
        const CardBonusSlotPlan& slot = plan.Slots[cell];
        chest.JigsawId[cell] = slot.Id;
        chest.Amount[cell] = slot.Amount;
        chest.RewardKind[cell] = slot.Kind;
        chest.RewardChestType[cell] = slot.Bucket;
        // A copy, so the answer does not depend on the pool's own item. Badges and tickets have no
        // collection and leave the cell's pointer alone.
        if (slot.Collection)
            chest.RewardCollection[cell] = std::make_shared<CollectionConfig>(*slot.Collection);
    }
    return chest;
}

std::string CardCollectionManager::DescribeCardBonusPlan(const CardBonusPlan& plan) {
    std::string slots, completed;
    // Three pieces of item 57 in the first cell and a ticket in the second read
    // `0:57x3(None),1:0x1(None)` when both have no chest type. Any other type is written as
    // Activity.
    for (int cell = 0; const CardBonusSlotPlan& slot : plan.Slots)
        slots +=
            (slots.empty() ? "" : ",") + rt::Format("{0}:{1}x{2}({3})", cell++, slot.Id, slot.Amount,
                                                    slot.Bucket == ChestType::None ? "None" : "Activity");
    for (const CardBonusSlotPlan& whole : plan.CompletedAvatars)
        completed += (completed.empty() ? "" : ",") + rt::ToText(whole.Id);
    return rt::Format("progress={0} rv={1} roundStartExhausted={2} slots=[{3}] completed=[{4}]",
                      plan.Progress, plan.IsVideoBonus, plan.RoundStartExhausted, slots, completed);
}

// --- Whole items

bool CardCollectionManager::AreCardPoolsExhausted() {
    return std::ranges::all_of(BuildCardPoolPriority(), IsCardPoolFullyUnlocked);
}

// True only when this call did the unlocking, so an item that is owned already gives false and
// repeating the call does no harm. Pieces under another chest type do not help: with 10 needed, 7
// in one and 3 in the other leave it locked.
bool CardCollectionManager::UnlockCardBonusAvatarIfComplete(const CollectionConfig& item, ChestType bucket) {
    // With the jigsaw test off and the bonus chest test on, a whole item stays locked here, even
    // with all its pieces.
    const bool isKeptForAVideo = !PZ::ABTest::CollectionAvatarJigsaw() && PZ::ABTest::BonusTourChest();
    if (isKeptForAVideo || OwnsAvatar(item.Id) ||
        LocalDataBase::GetAvatarJigsawQuantity(item.Id, int(bucket)) < item.Quantity)
        return false;
    TourChestManager::Unlock(item);
    return true;
}

// Goes through the pools for items that are whole but still locked. It adds no pieces and does not
// call `PlayerSetting::Save`.
void CardCollectionManager::SettleCompletedCardAvatars() {
    for (const CardBonusPool* pool : BuildCardPoolPriority())
        for (const CollectionConfig& item : pool->Items)
            if (UnlockCardBonusAvatarIfComplete(item, pool->Bucket))
                rt::Log::Info("{0} card pool settle: avatar {1} unlocked at card amount {2}", bonusTag,
                              item.Id, item.Quantity);
}

bool CardCollectionManager::TryUnlockCompletedCardAvatar(int avatarId) {
    if (!PZ::CardFlags::CardCollectionEnabled()) return false;
    for (const CardBonusPool* pool : BuildCardPoolPriority()) {
        const CollectionConfig* item = CardCollectionConfig::FindInCardPool(*pool, avatarId);
        // An item may be in more than one pool with its own count in each, so an incomplete one
        // here does not end the search.
        if (!item || !UnlockCardBonusAvatarIfComplete(*item, pool->Bucket)) continue;
        rt::Log::Info("{0} card avatar {1} unlocked at card amount {2}", bonusTag, avatarId, item->Quantity);
        return true;
    }
    return false;
}
