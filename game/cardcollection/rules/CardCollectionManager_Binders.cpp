// Full binders and the end of a round; wildcards and the star store.

#include <algorithm>

#include "game/cardcollection/rules/CardCollectionAnalytics.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SyncDataBase.h"
#include "runtime/core/Log.h"

// Settles full binders and the end of a round, and spends wildcards and stars. Bags and wildcards
// meet in one settling step, which adds one to the progress for a full binder and one more when
// the whole album is full, queues the bonuses these steps earn, and then clears the album for the
// next round. Anything that looks at the collected cards must therefore run before it. A store
// purchase only queues its bags and wildcards, to be opened later.
static bool IsValidStoreReward(const CardCollectionStoreReward& reward) {
    return reward.Count >= 1 && (reward.Id == 0 || CardCollectionManager::IsCardRewardId(reward.Id));
}

// Adds up entries that share an id: counts of 2 and 1 under the same id give 3.
static int CountReward(const std::vector<CardCollectionStoreReward>& rewards, int id) {
    int sum = 0;
    for (const CardCollectionStoreReward& reward : rewards) sum += reward.Id == id ? reward.Count : 0;
    return sum;
}

// A binder without cards in the tables is never complete, so one that is listed but empty keeps
// the round from ending.
bool CardCollectionManager::IsBinderComplete(int binderId) {
    const int cards = CardCollectionConfig::GetBinderCardCount(binderId);
    return cards > 0 && CardCollectionSave::CollectedCount(binderId) == cards;
}

bool CardCollectionManager::HasUncollectedCard() {
    return !std::ranges::all_of(CardCollectionConfig::BinderIds(), IsBinderComplete);
}

// A star count that no card has is not complete, hence `hasAny`.
bool CardCollectionManager::IsStarComplete(int cardStar) {
    bool hasAny = false;
    for (const auto& [binder, cards] : CardCollectionConfig::BinderCards())
        for (const CardCollectionBinderCard& card : cards) {
            if (card.CardStar != cardStar) continue;
            if (!CardCollectionSave::IsCollected(binder, card.CardId)) return false;
            hasAny = true;
        }
    return hasAny;
}

std::vector<int> CardCollectionManager::GetCompletedStars() {
    std::vector<int> stars = {1, 2, 3};
    std::erase_if(stars, std::not_fn(IsStarComplete));
    return stars;
}

void CardCollectionManager::SettleBinders(CardCollectionBagResult& result) {
    if (result.NewCount == 0) return;
    // A set, because two new cards of one bag can fill the same binder, which must count as one
    // step. The check runs after the whole bag is drawn, so both cards are seen.
    std::set<int> completed;
    for (const CardCollectionDraw& draw : result.Cards)
        if (draw.IsNew && IsBinderComplete(draw.BinderId)) completed.insert(draw.BinderId);
    result.CompletedBinders.assign(completed.begin(), completed.end());
    result.RoundCompleted = SettleCompletedBinders(result.CompletedBinders);
}

/// True when that was the end of the round.
bool CardCollectionManager::SettleCompletedBinders(const std::vector<int>& completedBinders) {
    using Save = CardCollectionSave;
    CardCollectionAnalytics::OnBinderCompleted(completedBinders);
    // Each call moves the progress on by one, so it must run exactly once for each step, and
    // before the progress is read for the queue. From progress 4, two full binders give steps 5
    // and 6, and a full album a seventh. The exhausted state is read once, before the first step,
    // and holds for all of them.
    const auto stepPays = [exhausted = IsCurrentRoundStartExhausted()] {
        Save::AddCollectionProgress(1);
        return ShouldEnqueueBonus(Save::CollectionProgress(), exhausted);
    };
    for (const int binder : completedBinders)
        if (stepPays()) Save::AddPendingBonus(Save::CollectionProgress(), binder);
    // Without binders nothing is uncollected either, so the count is checked first; otherwise
    // empty tables would end a round on each call.
    if (CardCollectionConfig::BinderCount() == 0 || HasUncollectedCard()) return false;

    if (stepPays())
        Save::AddPendingFullBonus(Save::CollectionProgress(),
                                  completedBinders.empty() ? 0 : completedBinders.back());
    Save::SetRound(Save::Round() + 1);
    // From here on the cards of the old round are gone; the list of full binders was made before
    // and stays valid.
    Save::ClearCards();
    Save::ClearPity();
    BeginPendingRound();
    return true;
}

// In a round that starts exhausted the pools give nothing, so only a row with a pinned item (a
// negative `ItemId`) or a badge is worth queueing.
bool CardCollectionManager::ShouldEnqueueBonus(int progress, bool roundExhausted) {
    const CardCollectionBonus* row = CardCollectionConfig::GetBonus(ResolveBonusRow(progress));
    return !roundExhausted || (row && (row->ItemId < 0 || row->Badge > 0));
}

bool CardCollectionManager::UseWildcard(int binderId, int cardId) {
    constexpr const char* tag = CardCollectionConfig::LogTag;
    if (!IsActiveEvent()) return false;
    if (IsCardCollectionClosed()) {
        rt::Log::Warning("{0} wildcard use rejected: event ended/closed", tag);
        return false;
    }
    if (!CardCollectionConfig::TryGetBinderCard(binderId, cardId) ||
        CardCollectionSave::IsCollected(binderId, cardId)) {
        rt::Log::Error("{0} wildcard use rejected: binder={1} card={2}", tag, binderId, cardId);
        return false;
    }
    CardCollectionSave::CollectCard(binderId, cardId);
    CardCollectionSave::RemovePendingWildcard();   // before a round can end, which may pay for those left
    // Read while the cards are still there, as the settling below may clear them.
    CardCollectionAnalytics::OnStarCompletedByWildcard(GetCompletedStars());
    const bool roundCompleted =
        SettleCompletedBinders(IsBinderComplete(binderId) ? std::vector{binderId} : std::vector<int>());
    PlayerSetting::Save();
    rt::Log::Info("{0} wildcard used binder={1} card={2} roundCompleted={3}", tag, binderId, cardId,
                  roundCompleted);
    return true;
}

CardCollectionStorePurchaseResult CardCollectionManager::PurchaseStoreBag(int storeBag) {
    const auto refused = [storeBag](const char* why) {
        return CardCollectionStorePurchaseResult{.Error = why, .StoreBag = storeBag};
    };
    const CardCollectionStoreBag* bag = CardCollectionConfig::GetStoreBag(storeBag);
    if (!IsActiveEvent()) return refused("event");
    if (IsCardCollectionClosed()) return refused("closed");
    if (!bag || bag->Stars < 0 || bag->Rewards.empty()) return refused("config");
    if (!std::ranges::all_of(bag->Rewards, IsValidStoreReward)) return refused("reward");
    // Last of the checks because it spends: a refusal above must not cost any stars.
    if (!CardCollectionSave::TrySpendStars(bag->Stars)) return refused("stars");

    CardCollectionStorePurchaseResult result{
        .Success = true, .StoreBag = storeBag, .StarsSpent = bag->Stars, .Rewards = bag->Rewards};
    // The list names a bag once for each copy, so id 3 with count 2 becomes 3, 3. Nothing is
    // opened here; `OpenWaitingBags` does that.
    for (const auto& [id, count] : bag->Rewards)
        if (IsCardBagRewardId(id)) result.CardBags.insert(result.CardBags.end(), count, id);
    const int tickets = CountReward(bag->Rewards, 0),
              wildcards = CountReward(bag->Rewards, CardRewardIdWildcard);
    if (tickets > 0) RewindCoinData::SetCount(RewindCoinData::Count() + tickets);
    CardCollectionSave::AddPendingWildcards(wildcards);
    CardCollectionSave::AddPendingBags(result.CardBags);
    PlayerSetting::Save();
    rt::Log::Info("{0} purchase store bag {1}: stars-{2} tickets+{3} cardBags={4} wildcards={5}",
                  CardCollectionConfig::LogTag, storeBag, bag->Stars, tickets, int(result.CardBags.size()),
                  wildcards);
    return result;
}
