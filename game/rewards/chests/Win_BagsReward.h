#pragma once

#include "game/rewards/chests/Win_LevelChestReward.h"

/// Lists what bags that were opened together have paid. Opened with those cards.
class Win_BagsReward : public Win_LevelChestReward {
public:
    static void Describe(rt::Fields<Win_BagsReward>& saved) { saved.Inherit<Win_LevelChestReward>(); }

private:
    std::vector<Card> CardsOf(const std::any& parameter) const override {
        return ParameterAs<std::vector<Card>>(parameter);
    }
};
