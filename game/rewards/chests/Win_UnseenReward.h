#pragma once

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
        for (const int item : won.items) cards.push_back({Card::CardType::Avatar, item});
        if (won.cards > 0) cards.push_back({Card::CardType::Cards, won.cards});
        return cards;
    }
};
