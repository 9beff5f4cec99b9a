// Each slot of a bag rolls its stars, then draws a card that has so many.

#include <algorithm>

#include "game/cardcollection/rules/CardCollectionAnalytics.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"

namespace {

// Opens card bags for the event and gathers those still owed. Each way in ends in one core
// routine, which rolls stars for a slot, draws a card by weight, puts it in the save in memory at
// once, then settles full binders and writes the save at its end. Because a card counts as owned
// as soon as it is drawn, the next slot of the same bag already sees it. The steps after the draw
// have a fixed order, since settling may end the round and clear the cards. Several results can be
// merged into one, so a list of bags is shown as a single opening.
struct Candidate {
    const CardCollectionBinderCard* card;
    float weight;
};

// Lists the cards of one star count that may be drawn, with the weight of the chosen pool. A card
// whose weight there is 0 or less is out of that pool. `exclude` holds save tokens of binder and
// card, not bare card ids.
std::vector<Candidate> CollectCandidates(int cardStar, bool pool2, bool onlyUnowned,
                                         const std::set<std::string>& exclude) {
    std::vector<Candidate> candidates;
    for (const auto& [binder, cards] : CardCollectionConfig::BinderCards())
        for (const CardCollectionBinderCard& card : cards) {
            const float weight = pool2 ? card.DropPool2 : card.DropPool1;
            if (card.CardStar == cardStar && weight > 0 &&
                !(onlyUnowned && CardCollectionSave::IsCollected(binder, card.CardId)) &&
                !exclude.contains(CardCollectionSave::Token(binder, card.CardId)))
                candidates.push_back({&card, weight});
        }
    return candidates;
}

// Walks the list, taking each weight off a random share of the total until nothing is left. With
// weights 1 and 3 and a random 0.5, `left` starts at 2, is 1 after the first and -2 after the
// second, so index 1 wins. The list must not be empty; `DrawCard` checks that.
size_t GetRandomWeightedIndex(const std::vector<Candidate>& candidates) {
    float total = 0;
    for (const Candidate& candidate : candidates) total += candidate.weight;
    float left = total * rt::Random::Shared().Float();
    for (size_t index = 0; index < candidates.size(); ++index)
        if ((left -= candidates[index].weight) <= 0) return index;
    // Float rounding can leave a tiny rest after the last weight, so the last card takes it.
    return candidates.size() - 1;
}

CardCollectionDraw TakeCard(const CardCollectionBinderCard& card) {
    // Must be read before the card is collected, as the stars, the pity count and the answer all
    // depend on it.
    const bool isNew = !CardCollectionSave::IsCollected(card.BinderId, card.CardId);
    isNew ? CardCollectionSave::CollectCard(card.BinderId, card.CardId)
          : CardCollectionSave::AddStars(card.CardStar);
    // Pity counts the repeats in a row for this star count: a new card sets it to 0, a repeat adds
    // 1. A repeat also pays as many stars as the card has.
    CardCollectionSave::SetPity(card.CardStar, isNew ? 0 : CardCollectionSave::GetPity(card.CardStar) + 1);
    return {card.BinderId, card.CardId, card.CardStar, isNew, isNew ? 0 : card.CardStar};
}

void Append(const CardCollectionBagResult& bag, CardCollectionBagResult& all) {
    // Holds until a first bag has succeeded, so the start of the whole range comes from that one,
    // while `ProgressAfter` follows the latest.
    if (!all.Success) all.ProgressBefore = bag.ProgressBefore;
    all.BagType = std::max(all.BagType, bag.BagType);
    all.Cards.insert(all.Cards.end(), bag.Cards.begin(), bag.Cards.end());
    all.StarsGained += bag.StarsGained;
    all.NewCount += bag.NewCount;
    all.CompletedBinders.insert(all.CompletedBinders.end(), bag.CompletedBinders.begin(),
                                bag.CompletedBinders.end());
    all.ProgressAfter = bag.ProgressAfter;
    all.RoundCompleted |= bag.RoundCompleted;
    all.Success |= bag.Success;
}

}   // namespace

CardCollectionBagResult CardCollectionManager::OpenBag(int bagType, const Drawn& onDrawn) {
    return OpenBagCore(bagType, 0, onDrawn);
}

CardCollectionBagResult CardCollectionManager::OpenWaitingBags() {
    const PlayerSetting::Together together;
    CardCollectionBagResult all;
    // The count is taken once, so the loop ends even if bags join the list meanwhile. It also
    // stops when a round ends, as the rest of the list may be paid out by then and `front()` would
    // have nothing to read.
    for (size_t left = CardCollectionSave::PendingBags().size(); left > 0 && !all.RoundCompleted; --left) {
        const CardCollectionBagResult bag =
            OpenBag(CardCollectionSave::PendingBags().front(), CardCollectionSave::RemoveFirstPendingBag);
        if (bag.Cards.empty()) CardCollectionSave::RemoveFirstPendingBag();   // or it would wait for ever
        Append(bag, all);
    }
    return all;
}

CardCollectionBagResult CardCollectionManager::OpenBagAtScene(int bagType, int sceneId) {
    if (sceneId <= 0)
        rt::Log::Error("{0} open bag at invalid scene {1}", CardCollectionConfig::LogTag, sceneId);
    return OpenBagCore(bagType, sceneId, {});
}

CardCollectionBagResult CardCollectionManager::OpenBagCore(int bagType, int claimedSceneId,
                                                           const Drawn& onDrawn) {
    constexpr const char* tag = CardCollectionConfig::LogTag;
    // The early returns below leave `Success` unset and change nothing, neither the lists nor the
    // scene.
    CardCollectionBagResult result{.BagType = bagType};
    if (!IsActiveEvent()) {
        rt::Log::Error("{0} open bag skipped: no active event save", tag);
        return result;
    }
    const auto slots = CardCollectionConfig::GetBagDrop(bagType);
    if (slots.empty()) {
        rt::Log::Error("{0} open bag skipped: no drop table for bag type {1}", tag, bagType);
        return result;
    }

    result.ProgressBefore = CardCollectionSave::CollectionProgress();
    std::set<std::string> drawn;
    for (const CardCollectionBagSlot& slot : slots) {
        const int star = RollStar(slot);
        const CardCollectionBinderCard* card = DrawCard(star, drawn);
        if (!card) {
            rt::Log::Error("{0} no candidate for star {1} (bag {2}, slot {3})", tag, star, bagType,
                           slot.CardSlot);
            // A slot without a card is skipped and the others still pay, so a bag can succeed with
            // fewer cards than slots.
            continue;
        }
        drawn.insert(CardCollectionSave::Token(card->BinderId, card->CardId));
        const CardCollectionDraw& draw = result.Cards.emplace_back(TakeCard(*card));
        result.NewCount += draw.IsNew;
        result.StarsGained += draw.StarsGained;
    }
    // Before a round can end, which may pay for the bags that are left
    if (onDrawn && !result.Cards.empty()) onDrawn();
    if (claimedSceneId > 0) CardCollectionSave::MarkSceneClaimed(claimedSceneId);
    // Has to come before `SettleBinders`: the end of a round clears the cards, and no star count
    // would look complete any more.
    CardCollectionAnalytics::OnBagDrawn(result.NewCount > 0 ? GetCompletedStars() : std::vector<int>());
    SettleBinders(result);
    result.ProgressAfter = CardCollectionSave::CollectionProgress();
    result.Success = true;
    PlayerSetting::Save();
    rt::Log::Info(
        "{0} open bag type={1} cards={2} new={3} stars+={4} progress {5}->{6} round={7} roundCompleted={8}",
        tag, bagType, int(result.Cards.size()), result.NewCount, result.StarsGained, result.ProgressBefore,
        result.ProgressAfter, CardCollectionSave::Round(), result.RoundCompleted);
    return result;
}

// Splits the range from 0 to the sum in three parts. With drops 70, 20 and 10, a roll of 85 is
// past 70 but below 90, so it gives 2 stars. A slot without weights gives 1 star.
int CardCollectionManager::RollStar(const CardCollectionBagSlot& slot) {
    const int sum = slot.DropStar1 + slot.DropStar2 + slot.DropStar3;
    if (sum < 1) return 1;
    const int roll = rt::Random::Shared().Int(0, sum);
    return roll < slot.DropStar1 ? 1 : roll < slot.DropStar1 + slot.DropStar2 ? 2 : 3;
}

const CardCollectionBinderCard* CardCollectionManager::DrawCard(int cardStar,
                                                                const std::set<std::string>& exclude) {
    const bool pool2 = CollectCandidates(cardStar, false, true, {}).empty();   // pool 1 has nothing new left
    const int repeat = CardCollectionConfig::GetPityRepeat(cardStar);
    // With a repeat value of 3, three repeats in a row bring pity to 3, and the next draw of that
    // star count takes only cards not owned yet. A value below 1 turns this off.
    const bool hasPity = repeat >= 1 && CardCollectionSave::GetPity(cardStar) >= repeat;
    std::vector<Candidate> candidates = CollectCandidates(cardStar, pool2, hasPity, exclude);
    // Nothing new may be left to draw, so the pity rule gives way first, and the ban on repeats
    // within the bag only after it.
    if (candidates.empty()) candidates = CollectCandidates(cardStar, pool2, false, exclude);
    if (candidates.empty()) candidates = CollectCandidates(cardStar, pool2, false, {});   // twice in one bag
    return candidates.empty() ? nullptr : candidates[GetRandomWeightedIndex(candidates)].card;
}

std::vector<CardCollectionTourChestPoint> CardCollectionManager::CollectPendingBags() {
    if (!PZ::CardFlags::CardCollectionEnabled() || !IsActiveEvent()) return {};
    return CardCollectionConfig::GetTourChestScenesInRange(CardCollectionSave::LastClaimedScene(),
                                                           GameProgress::RawProgress());
}

// The scene is marked as claimed in the same save as the cards, so a bag is not paid without its
// mark.
CardCollectionBagResult CardCollectionManager::OpenPendingBagAndAdvance(CardCollectionTourChestPoint point) {
    return OpenBagAtScene(point.BagType, point.SceneId);
}
