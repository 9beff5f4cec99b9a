/*
 * Turns a `CareerRewards::Unseen` into cards for the inherited window, which lays them out in the
 * order built here: items first, then cards, stars and tickets.
 */
#pragma once

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/level/CareerRewards.h"
#include "game/rewards/chests/Win_LevelChestReward.h"

/// Lists what the way to the map has paid unseen. Opened with that `CareerRewards::Unseen`.
class Win_UnseenReward : public Win_LevelChestReward {
public:
    static void Describe(rt::Fields<Win_UnseenReward>& saved) { saved.Inherit<Win_LevelChestReward>(); }

private:
    std::vector<Card> CardsOf(const std::any& parameter) const override {
        const auto won = ParameterAs<CareerRewards::Unseen>(parameter);
        std::vector<Card> cards;
        // An item takes its piece counts as they stand when the window opens, so an incomplete one
        // shows as 3/5. The counts below get no card when they are zero.
        for (const int item : won.items)
            cards.push_back({Card::CardType::Avatar, item, AvatarManager::PiecesCollected(item),
                             AvatarManager::PiecesNeeded(item)});
        if (won.newCards > 0) cards.push_back({Card::CardType::Cards, won.newCards});
        if (won.stars > 0) cards.push_back({Card::CardType::Stars, won.stars});
        if (won.tickets > 0) cards.push_back({Card::CardType::Tickets, won.tickets});
        return cards;
    }
};
