#pragma once

#include "game/remoteconfig/RewardPlans.h"
#include "game/rewards/chests/Win_LevelChestReward.h"

/// Lists all that a star bag has paid. Opened with its `HeroStarConfig`.
class Win_HeroStarReward : public Win_LevelChestReward {
public:
    static void Describe(rt::Fields<Win_HeroStarReward>& saved) { saved.Inherit<Win_LevelChestReward>(); }

private:
    std::vector<Card> CardsOf(const std::any& parameter) const override {
        return Card::Of(ParameterAs<HeroStarConfig>(parameter));
    }
};
